/*
 * Offers the camera and the album as sources of pictures, hands what was picked to the controller,
 * and shows a tile for each of its photos.
 */
import { observer } from "mobx-react-lite";
import { picker } from "../../../platform/picker";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FormSection } from "../../../ui/form/FormSection";
import { Icon } from "../../../ui/Icon";
import type { FaceController } from "./FaceController";
import styles from "./FacePhotos.module.css";
import { PhotoTile } from "./PhotoTile";

export const FacePhotos = observer(({ face }: { face: FaceController }) => {
  // Asks `mayPick` before the picker opens, so nobody chooses pictures that a missing name would
  // then block.
  async function add(pick: () => Promise<readonly File[]>) {
    if (!face.mayPick()) return;
    // A rejected pick becomes `undefined` and shows the message. An empty list still counts as an
    // answer and adds nothing, without a message.
    const files = await pick().catch(() => undefined);
    if (files) await face.add(files);
    else CustomSnackBar.showCenterToast("选择图片失败，请重试");
  }

  return (
    <>
      <FormSection title="上传照片" aside={face.photoProblem}>
        <div className={styles.ways}>
          <button type="button" onClick={() => void add(picker.takePhoto)}>
            <Icon name="camera" />
            拍照
          </button>
          <button type="button" onClick={() => void add(picker.pickImages)}>
            <Icon name="picture" />
            从相册选择
          </button>
        </div>
      </FormSection>
      {face.photos.length > 0 && (
        <FormSection title={`图片 (${face.photos.length})`}>
          <div className={styles.grid}>
            {face.photos.map((photo, index) => (
              <PhotoTile key={photo.id} face={face} photo={photo} name={`图片${index + 1}`} />
            ))}
          </div>
        </FormSection>
      )}
    </>
  );
});
