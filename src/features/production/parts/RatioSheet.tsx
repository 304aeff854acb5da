import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { BottomSheet } from "../../../ui/BottomSheet";
import { Icon } from "../../../ui/Icon";
import styles from "./RatioSheet.module.css";
import { RatioSign } from "./RatioSign";
import { RATIOS } from "./ratios";

/** Gives the chosen shape for pictures and videos, or none. */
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
