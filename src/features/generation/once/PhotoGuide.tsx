/*
 * Shows examples of suitable and unsuitable photos and asks the user to confirm having seen them.
 * `askForSuitablePhotos` opens the sheet as an overlay, and its button closes the page with
 * `true`, which settles the promise. The sheet doesn't look at any photo; it only informs.
 */
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { BottomSheet } from "../../../ui/BottomSheet";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import { SheetHeader } from "../../../ui/SheetHeader";
import noPerson from "./assets/bad-1.webp";
import blurred from "./assets/bad-2.webp";
import man from "./assets/good-1.webp";
import woman from "./assets/good-2.webp";
import styles from "./PhotoGuide.module.css";

/**
 * Sections are drawn in this order. `isGood` chooses the tick or the cross and is passed to the
 * styles as `data-good`. Titles and photo texts serve as React keys, so a title must be unique
 * here and a text within its section.
 */
const EXAMPLES = [
  {
    title: "正确照片示例",
    isGood: true,
    photos: [
      { src: man, text: "至少一张人像" },
      { src: woman, text: "人像清晰" },
    ],
  },
  {
    title: "错误照片示例",
    isGood: false,
    photos: [
      { src: noPerson, text: "选图均无人像" },
      { src: blurred, text: "图片模糊" },
    ],
  },
];

/**
 * Only the button gives `true`. The type allows undefined too, so callers should go on only with a
 * truthy result.
 */
export const askForSuitablePhotos = (): Promise<boolean | undefined> =>
  pages.openOverlay(<PhotoGuide />);

function PhotoGuide() {
  const page = usePage();
  return (
    <BottomSheet label="选图说明">
      <div className={styles.sheet}>
        <SheetHeader title="选图说明" />
        {EXAMPLES.map(({ title, isGood, photos }) => (
          <section key={title} data-good={isGood}>
            <h2>{title}</h2>
            <div>
              {photos.map(({ src, text }) => (
                <figure key={text}>
                  <img src={src} alt="" />
                  <figcaption>
                    <Icon name={isGood ? "check" : "close"} size={14} />
                    {text}
                  </figcaption>
                </figure>
              ))}
            </div>
          </section>
        ))}
        <GradientButton onClick={() => pages.remove(page, true)}>已经了解，开始选图</GradientButton>
      </div>
    </BottomSheet>
  );
}
