/*
 * Lets the person pick a face for one character, in a sheet opened as an overlay. The faces come
 * from the shared lists, not from the caller, so a refresh through the loader updates the open
 * sheet. Tapping a face removes the sheet with that face's id, which becomes the result of the
 * promise.
 */
import { observer } from "mobx-react-lite";
import type { CharacterModel } from "../../../api/scripts/CharacterModel";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { partOfScreen } from "../../../media/ShownSize";
import { BottomSheet } from "../../../ui/BottomSheet";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import tab from "../parts/tab.module.css";
import { availableFaces, type FaceLoader } from "./faces";
import styles from "./Faces.module.css";

/**
 * The loader belongs to the caller, so a refresh begun here also shows as loading there, and the
 * reverse.
 */
interface Props {
  character: CharacterModel;
  cast: readonly CharacterModel[];
  loader: FaceLoader;
}

/**
 * Resolves to the id of the chosen face, or to undefined if none was chosen. Saving the choice is
 * left to the caller.
 */
export const chooseFace = (props: Props): Promise<string | undefined> =>
  pages.openOverlay(<FaceSheet {...props} />);

const FaceSheet = observer(({ character, cast, loader }: Props) => {
  const page = usePage();
  // Read during rendering, so that the observer follows the lists and draws new faces when they
  // arrive.
  const faces = availableFaces();
  // Marks faces that anyone in the cast has, including this character. The mark doesn't block a
  // choice, so two characters can share a face. Characters without a face add undefined, which
  // matches no id.
  const used = new Set(cast.map(({ faceId }) => faceId));

  return (
    <BottomSheet label={`为角色"${character.name}"选择人脸`}>
      <div className={styles.sheet}>
        <h1>为角色"{character.name}"选择人脸</h1>
        <div className={styles.ways}>
          <button
            type="button"
            className={tab.act}
            onClick={() => void pages.open("/director/upload-face")}
          >
            上传人脸
          </button>
          <button
            type="button"
            className={tab.main}
            onClick={() => void pages.open("/face/market")}
          >
            人脸市场
          </button>
        </div>
        <div className={`${tab.title} ${styles.owned}`}>
          <h2>已拥有的人脸 ({faces.length})</h2>
          <button
            type="button"
            className={tab.act}
            disabled={loader.isLoading}
            onClick={() => void loader.load()}
          >
            {loader.isLoading ? <Spinner size={14} /> : <Icon name="refresh" size={14} />}
            刷新
          </button>
        </div>
        {faces.length === 0 && (
          <div className={tab.empty}>
            {loader.isLoading ? <Spinner /> : <Icon name="person" size={40} />}
            暂无已拥有的人脸
            <small>前往人脸市场购买或上传自己的人脸</small>
          </div>
        )}
        <div className={styles.faces}>
          {faces.map(({ id, name, description, imageUrls }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === character.faceId}
              onClick={() => pages.remove(page, id)}
            >
              <span className={styles.picture}>
                {imageUrls[0] ? (
                  <CachedImage
                    url={imageUrls[0]}
                    shown={partOfScreen(1 / 3, 3 / 4)}
                    loading="lazy"
                  />
                ) : (
                  <small>未上传图片</small>
                )}
                {used.has(id) && (
                  <i role="img" aria-label="已关联">
                    <Icon name="check" size={14} />
                  </i>
                )}
              </span>
              <strong>{name}</strong>
              {description && <small>{description}</small>}
            </button>
          ))}
        </div>
      </div>
    </BottomSheet>
  );
});
