/*
 * Shows a slot for one reference picture: a button to add it or, once there is one, the picture
 * with buttons to replace and remove it. The component keeps no picture itself; the parent gets
 * the new file through onImageSelected and passes it back as currentImage.
 */
import { partOfScreen } from "../../media/ShownSize";
import { Icon } from "../../ui/Icon";
import addIcon from "./assets/add.svg";
import editIcon from "./assets/edit.svg";
import styles from "./ImagePickerWidget.module.css";
import { ImageViewer } from "../../media/ImageViewer";
import { pickReferenceImage } from "./pickReferenceImage";

interface Props {
  /** The picked picture, or the path where it is stored on the phone. */
  currentImage?: Blob | string;
  /**
   * Also describes the picture to screen readers once it is shown.
   */
  title: string;
  subtitle: string;
  /**
   * In pixels. The empty slot may grow beyond it to fit its texts, while a slot with a picture has
   * exactly this height.
   */
  height?: number;
  onImageSelected: (file: File) => void;
  /**
   * Without it, the picture has no button to remove it.
   */
  onRemove?: () => void;
}

export function ImagePickerWidget(props: Props) {
  const { currentImage, title, subtitle, height = 180, onRemove } = props;

  // Serves both adding and replacing. pickReferenceImage returns undefined after a cancelled
  // choice or a problem, which it reports itself, so the current picture then stays.
  async function select() {
    const file = await pickReferenceImage();
    if (file) props.onImageSelected(file);
  }

  if (!currentImage)
    return (
      <button
        type="button"
        className={styles.slot}
        style={{ minHeight: height }}
        onClick={() => void select()}
      >
        <img src={addIcon} alt="" />
        <strong>{title}</strong>
        <small>{subtitle}</small>
      </button>
    );

  return (
    <div className={styles.slot} style={{ height }}>
      <ImageViewer
        source={currentImage}
        shown={partOfScreen(1)}
        isOwn
        alt={title}
        fit="contain"
        enableFullscreen
      />
      {onRemove && (
        <button type="button" className={styles.remove} aria-label="移除图片" onClick={onRemove}>
          <Icon name="close" size={18} />
        </button>
      )}
      <button type="button" className={styles.replace} onClick={() => void select()}>
        <img src={editIcon} alt="" width={14} height={14} />
        更换
      </button>
    </div>
  );
}
