/*
 * Draws the tile of a picture already chosen for a form, and the button tile for adding one.
 * `MediumTile` observes its `FileUpload`, so a change of `upload.state` redraws it: a spinner
 * covers the picture during "sending", a retry button during "failed", and in other states the
 * picture shows bare. Neither tile keeps state, so replacing, removing and adding are left to the
 * callbacks of the form around them.
 */
import { bestEffort } from "../../../kernel/bestEffort";
import { observer } from "mobx-react-lite";
import { ImageViewer } from "../../../media/ImageViewer";
import { partOfScreen } from "../../../media/ShownSize";
import type { FileUpload } from "../../../upload/FileUpload";
import { Spinner } from "../../../ui/Spinner";
import styles from "./MediumTile.module.css";

interface Props {
  upload: FileUpload;
  /** What the picture is used for, such as 首帧. */
  name: string;
  fit?: "cover" | "contain";
  onReplace: () => void;
  onRemove: () => void;
}

/**
 * Retrying calls `send` on the same upload, so the user needn't choose the picture again. The two
 * callbacks are gathered in `acts`.
 */
export const MediumTile = observer(({ upload, name, fit = "cover", ...acts }: Props) => (
  <div className={styles.tile}>
    <ImageViewer
      source={upload.source}
      shown={partOfScreen(1 / 2)}
      isOwn
      alt={name}
      fit={fit}
      enableFullscreen
    />
    <span className={styles.name}>{name}</span>
    {upload.state === "sending" && (
      <span className={styles.veil}>
        <Spinner label="上传中" />
      </span>
    )}
    {upload.state === "failed" && (
      <button
        type="button"
        className={styles.veil}
        aria-label={`重新上传${name}`}
        onClick={() => bestEffort(upload.send())}
      >
        上传失败
        <br />
        点击重试
      </button>
    )}
    <div className={styles.acts}>
      <button type="button" aria-label={`替换${name}`} onClick={acts.onReplace}>
        替换
      </button>
      <button type="button" aria-label={`删除${name}`} onClick={acts.onRemove}>
        删除
      </button>
    </div>
  </div>
));

interface AddProps {
  label: string;
  /**
   * A missing or empty hint leaves out the small line.
   */
  hint?: string;
  onAdd: () => void;
}

export function AddTile({ label, hint, onAdd }: AddProps) {
  return (
    <button type="button" className={styles.add} onClick={onAdd}>
      <span className={styles.plus} aria-hidden />
      {label}
      {hint && <small>{hint}</small>}
    </button>
  );
}
