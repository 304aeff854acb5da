/*
 * Shows one picture of a face with its upload state, and lets the person retry or remove it. The
 * look follows `photo.state`, which the controller and the photo change; clicks only call the
 * controller. While the photo is busy there is no remove button, so a removal can't start during
 * an upload.
 */
import { observer } from "mobx-react-lite";
import { CachedImage } from "../../../media/CachedImage";
import { LocalImage } from "../../../media/LocalImage";
import { partOfScreen } from "../../../media/ShownSize";
import { decide } from "../../../ui/decide";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import type { FaceController } from "./FaceController";
import type { FacePhoto } from "./FacePhoto";
import styles from "./PhotoTile.module.css";

interface Props {
  face: FaceController;
  photo: FacePhoto;
  name: string;
}

export const PhotoTile = observer(({ face, photo, name }: Props) => {
  async function remove() {
    // Without an address the server hasn't confirmed the picture, so it goes at once and without a
    // question.
    if (!photo.url) return face.giveUp(photo);
    const once = await askToRemove(face);
    if (once) await face.remove(photo, once);
  }

  return (
    <div
      ref={photo.source instanceof File ? bringIntoSight : undefined}
      className={styles.tile}
      data-state={photo.state}
    >
      <PhotoPicture photo={photo} name={name} />
      {photo.isBusy && (
        <span className={styles.veil}>
          <Spinner label={photo.state === "uploading" ? `${name}上传中` : `${name}删除中`} />
        </span>
      )}
      {photo.state === "refused" && (
        <span className={styles.veil}>
          上传失败
          <small>{photo.problem}</small>
        </span>
      )}
      {photo.state === "failed" && (
        <button
          type="button"
          className={styles.veil}
          aria-label={`重新上传${name}`}
          onClick={() => void face.upload(photo)}
        >
          <Icon name="refresh" />
          上传失败
          <small>点击重试</small>
        </button>
      )}
      {photo.state === "uploaded" && (
        <span className={styles.done} role="img" aria-label={`${name}已上传`}>
          <Icon name="check" size={14} />
        </span>
      )}
      {!photo.isBusy && (
        <button
          type="button"
          className={styles.remove}
          aria-label={`删除${name}`}
          onClick={() => void remove()}
        >
          <Icon name="clear" size={18} />
        </button>
      )}
    </div>
  );
});

/**
 * Scrolls only to photos picked during this visit. React calls a ref with null when the tile goes
 * away, hence the `?.`. As the function stays the same between renders, a redraw doesn't scroll
 * again.
 */
const bringIntoSight = (tile: Element | null) =>
  tile?.scrollIntoView({ behavior: "smooth", block: "nearest" });

/** Buyers are only mentioned for an existing face, since a new one has none. */
const askToRemove = ({ isEdit }: FaceController) =>
  decide({
    title: "确认删除",
    text: `确定要删除这张图片吗？此操作无法撤销。${isEdit ? "如果已有用户购买此人脸，他们仍可继续使用这张图片。" : ""}`,
    cancelLabel: "取消",
    confirmLabel: "删除",
  });

/**
 * Prefers the local file, so a picked picture stays on screen after its upload and needn't be
 * downloaded. A copy from an earlier visit has neither file nor address until it is read, and
 * shows nothing.
 */
const PhotoPicture = observer(({ photo, name }: Omit<Props, "face">) => {
  const { file, url } = photo;
  const look = { alt: name, errorView: <Icon name="picture" size={32} /> };
  if (file) return <LocalImage file={file} {...look} />;
  return url && <CachedImage url={url} shown={partOfScreen(1 / 2, 1)} {...look} />;
});
