/*
 * Lets a person pick one of a shot's generated pictures in a bottom sheet. A tap removes the
 * sheet's page and hands over the address of the tapped picture, which becomes the result of the
 * promise that opening the sheet returned. Nothing is stored here, so the caller has to pass the
 * choice on.
 */
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { partOfScreen } from "../../../media/ShownSize";
import { BottomSheet } from "../../../ui/BottomSheet";
import { pictureOf } from "../shotRules";
import styles from "./ShotCard.module.css";

/**
 * The result may be undefined, in which case there is no choice to store.
 */
export const choosePicture = (shot: ShotModel): Promise<string | undefined> =>
  pages.openOverlay(<PictureSheet shot={shot} />);

function PictureSheet({ shot }: { shot: ShotModel }) {
  const page = usePage();
  return (
    <BottomSheet label="选择图片">
      <div className={styles.pictures}>
        <h1>选择图片</h1>
        {shot.generatedImages.map((url, index) => (
          <button
            key={url}
            type="button"
            aria-label={`第${index + 1}张`}
            aria-pressed={url === pictureOf(shot)}
            onClick={() => pages.remove(page, url)}
          >
            <CachedImage url={url} shown={partOfScreen(1 / 2)} />
            <span className={styles.number}>{index + 1}</span>
          </button>
        ))}
      </div>
    </BottomSheet>
  );
}
