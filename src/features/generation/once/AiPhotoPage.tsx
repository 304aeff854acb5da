/*
 * Shows the entry page for making a photo and opens the form sheet over it. The page owns the
 * form, so entries outlive the sheet. The button leads through the photo guide first, while a form
 * that already holds a picture opens its sheet directly, both on arrival and when the page is
 * uncovered. Text and tint colours follow the measured brightness of the background.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import type { Remembered } from "../../../generation/FormMemory";
import { usePage, usePageEvents } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import {
  ImageBrightnessAnalyzer,
  NEUTRAL_BRIGHTNESS,
} from "../../../media/ImageBrightnessAnalyzer";
import { useBarsAbove } from "../../../media/useBarsAbove";
import { useBrightness } from "../../../media/useBrightness";
import { firstCharacters } from "../../../ui/format/firstCharacters";
import { GradientButton } from "../../../ui/GradientButton";
import { TitleBar } from "../../../ui/TitleBar";
import { AiPhotoForm, LONGEST_PROMPT, type PhotoEntries } from "./AiPhotoForm";
import styles from "./AiPhotoPage.module.css";
import dusk from "./assets/dusk.webp";
import left from "./assets/portrait-left.webp";
import right from "./assets/portrait-right.webp";
import { askForSuitablePhotos } from "./PhotoGuide";
import { useOneShotForm } from "./useOneShotForm";

interface Props extends Remembered<PhotoEntries> {
  initialPrompt: string;
}

export const AiPhotoPage = observer((props: Props) => {
  const { initialPrompt } = props;
  const page = usePage();
  // A given prompt passes undefined as the place, so that form isn't stored under "ai-photo". The
  // prompt is cut to the length the text box allows.
  const form = useOneShotForm<PhotoEntries>(initialPrompt ? undefined : "ai-photo", props, () => ({
    isJoint: false,
    pictures: [],
    prompt: firstCharacters(initialPrompt, LONGEST_PROMPT),
  }));
  // The neutral value stands in until the measurement is there.
  const brightness = useBrightness(dusk) ?? NEUTRAL_BRIGHTNESS;
  useBarsAbove(brightness);

  const openForm = () => void pages.openOverlay(<AiPhotoForm form={form} />);
  // An effect event reads the latest entries and page, though the effect below runs only once.
  // Empty places don't count as pictures, and the test for the top page prevents opening the sheet
  // underneath or on top of another one.
  const showPhoto = useEffectEvent(() => {
    if (form.entries.pictures.some(Boolean) && pages.top === page) openForm();
  });
  useEffect(() => showPhoto(), []);
  usePageEvents({ uncovered: showPhoto });

  async function begin() {
    // Leaving the guide without confirming gives no true value, and the form stays closed.
    if (await askForSuitablePhotos()) openForm();
  }

  return (
    <main className={styles.page}>
      <div className={styles.backdrop} style={{ color: tintFor(brightness) }} />
      <div
        className={styles.bar}
        style={{ color: ImageBrightnessAnalyzer.getRecommendedForegroundColor(brightness) }}
      >
        <TitleBar />
      </div>
      <div className={styles.gallery} aria-hidden>
        <img src={left} alt="" />
        <img src={right} alt="" />
        <span />
      </div>
      <h1>圆梦相片</h1>
      <p>生成属于自己的人生照片</p>
      <GradientButton className={styles.begin} onClick={() => void begin()}>
        立即生成
      </GradientButton>
    </main>
  );
});

/**
 * Darkens a bright background and lightens a dark one: 0.8 gives translucent black, 0.2
 * translucent white, and 0.5 nothing. Exactly 0.7 and 0.3 also give nothing.
 */
function tintFor(brightness: number): string {
  if (brightness > 0.7) return "rgb(0 0 0 / 0.3)";
  return brightness < 0.3 ? "rgb(255 255 255 / 0.2)" : "transparent";
}
