/*
 * Opens a page on which a person picks the part of a picture to keep, and resolves with that part.
 * The controller holds the picture and its state, `CropArea` holds the view that the person moves,
 * and `finish` joins the two. Removing the page with a file delivers the result; removing it
 * without one means cancel.
 */
import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { S } from "../i18n/S";
import { usePage, usePageController } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { CloseButton } from "../ui/CloseButton";
import { GradientButton } from "../ui/GradientButton";
import { Spinner } from "../ui/Spinner";
import { CropArea, type CropView } from "./CropArea";
import type { ImageCropShape } from "./cropPicture";
import { ImageCropEditorController } from "./ImageCropEditorController";
import styles from "./cropPage.module.css";

interface Props {
  /** A file, or the address of a picture whose pixels the app may read. */
  source: Blob | string;
  title: string;
  shape?: ImageCropShape;
  /** Ignored for a circle. */
  aspectRatio?: number;
  outputWidth?: number;
  hintText?: string;
  /** If `deliver` returns false, the page stays open for another try. */
  deliver?: (part: File) => Promise<boolean>;
}

/** Returns the chosen part as a PNG, or nothing if the person cancels. */
export function openImageCropEditor(props: Props): Promise<File | undefined> {
  return pages.openPage(<ImageCropEditorPage {...props} />);
}

const ImageCropEditorPage = observer((props: Props) => {
  const { source, title, shape = "rectangle", outputWidth = 720 } = props;
  // Without a `deliver`, each cropped part is accepted, so the page closes at once with it.
  const { hintText = "使用双指进行缩放", deliver = async () => true } = props;
  // A circle needs a square frame, so 16 / 9 passed along with "circle" still becomes 1.
  const aspectRatio = shape === "circle" ? 1 : (props.aspectRatio ?? 1);
  const page = usePage();
  const controller = usePageController(() => new ImageCropEditorController(source));
  const { image, state } = controller;
  const area = useRef<CropView>(null);

  async function finish() {
    // The view is read at the moment of the tap. The button is disabled unless the state is
    // "ready", and `CropArea` is rendered in each state.
    const { shown } = area.current!;
    const part = await controller.crop({ shape, outputWidth, ...shown }, deliver);
    // No part means that cropping or delivery failed, and the page stays as it is.
    if (part) pages.remove(page, part);
  }

  return (
    <main className={styles.page}>
      <header>
        <CloseButton />
        <h1>{title}</h1>
      </header>
      <CropArea ref={area} image={image} shape={shape} aspectRatio={aspectRatio} hint={hintText}>
        {state === "loading" && <Spinner size={32} />}
        {state === "failed" && <strong>预览失败</strong>}
      </CropArea>
      <footer>
        <button type="button" onClick={() => pages.remove(page)}>
          {S.cancel}
        </button>
        <GradientButton
          busy={state === "cropping"}
          disabled={state !== "ready"}
          onClick={() => void finish()}
        >
          完成
        </GradientButton>
      </footer>
    </main>
  );
});
