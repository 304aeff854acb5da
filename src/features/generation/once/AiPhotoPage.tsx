import { pages } from "../../../kernel/PageStack";
import { firstCharacters } from "../../../ui/format/firstCharacters";
import { GradientButton } from "../../../ui/GradientButton";
import { TitleBar } from "../../../ui/TitleBar";
import { AiPhotoForm, LONGEST_PROMPT, type PhotoEntries } from "./AiPhotoForm";
import styles from "./AiPhotoPage.module.css";
import left from "./assets/portrait-left.webp";
import right from "./assets/portrait-right.webp";
import { askForSuitablePhotos } from "./PhotoGuide";
import { useKeptEntries } from "./useKeptEntries";

interface Props {
  kept?: PhotoEntries;
  initialPrompt: string;
}

/** Photos of oneself as one has never been. */
export function AiPhotoPage({ kept, initialPrompt }: Props) {
  const [entries, edit] = useKeptEntries<PhotoEntries>(
    () =>
      kept ?? {
        isJoint: false,
        pictures: [],
        prompt: firstCharacters(initialPrompt, LONGEST_PROMPT),
      },
  );

  async function begin() {
    if (await askForSuitablePhotos())
      void pages.openOverlay(<AiPhotoForm first={entries} onEdit={edit} />);
  }

  return (
    <main className={styles.page}>
      <TitleBar />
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
}
