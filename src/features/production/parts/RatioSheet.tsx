/*
 * Asks for a ratio in a sheet from below. `askForRatio` opens it as an overlay, and a tap removes
 * that page with the chosen value, which is how the answer gets back to the caller. The sign
 * beside each choice is a frame drawn in its shape.
 */
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { BottomSheet } from "../../../ui/BottomSheet";
import { Icon } from "../../../ui/Icon";
import styles from "./RatioSheet.module.css";

const RATIOS = [
  { value: "16:9", caption: "横屏宽屏" },
  { value: "1:1", caption: "正方形" },
  { value: "9:16", caption: "竖屏短视频" },
  { value: "4:3", caption: "传统横屏" },
  { value: "3:4", caption: "传统竖屏" },
] as const;

/**
 * The answer may be `undefined`, so callers have to be ready for no choice.
 */
export const askForRatio = (current: string): Promise<string | undefined> =>
  pages.openOverlay(<RatioSheet current={current} />);

function RatioSheet({ current }: { current: string }) {
  const page = usePage();
  return (
    <BottomSheet label="选择视频比例">
      <div className={styles.sheet}>
        <h1>选择视频比例</h1>
        <p>选择适合的视频比例来生成图像和视频内容</p>
        {RATIOS.map(({ value, caption }) => (
          <button
            key={value}
            type="button"
            aria-pressed={value === current}
            onClick={() => pages.remove(page, value)}
          >
            <RatioSign ratio={value} />
            <span>
              <strong>{value}</strong>
              <small>{caption}</small>
            </span>
            {value === current && <Icon name="check" size={20} />}
          </button>
        ))}
      </div>
    </BottomSheet>
  );
}

export const RatioSign = ({ ratio }: { ratio: string }) => (
  <span className={styles.sign} aria-hidden>
    <i data-tall={isTall(ratio)} style={{ aspectRatio: ratio.replace(":", " / ") }} />
  </span>
);

/**
 * "9:16" gives 16 > 9 and is tall, "16:9" is not, and neither is the square "1:1". A missing
 * height counts as 1.
 */
function isTall(ratio: string): boolean {
  const [width = 1, height = 1] = ratio.split(":").map(Number);
  return height > width;
}
