import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { S } from "../i18n/S";
import { usePage, usePageController } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { GradientButton } from "../ui/GradientButton";
import { Icon } from "../ui/Icon";
import { Spinner } from "../ui/Spinner";
import { trackFingers } from "../ui/trackFingers";
import type { ImageCropShape } from "./cropPicture";
import { ImageCropEditorController } from "./ImageCropEditorController";
import styles from "./ImageCropEditorPage.module.css";
import { PictureMotion } from "./PictureMotion";
import { cover, naturalSize } from "./placement";

interface Props {
  /** What the person picked, or the address of a picture whose server lets others read it. */
  source: Blob | string;
  title: string;
  shape?: ImageCropShape;
  /** The frame's width by its height. A circle needs none. */
  aspectRatio?: number;
  /** In pixels. */
  outputWidth?: number;
  hintText?: string;
}

/** Lets the person choose a part of a picture. Gives it as a PNG, or nothing if they change their mind. */
export function openImageCropEditor(props: Props): Promise<File | undefined> {
  return pages.openPage(<ImageCropEditorPage {...props} />);
}

const ImageCropEditorPage = observer((props: Props) => {
  const { source, title, shape = "rectangle", outputWidth = 720 } = props;
  const { hintText = "使用双指进行缩放" } = props;
  const aspectRatio = shape === "circle" ? 1 : (props.aspectRatio ?? 1);
  const page = usePage();
  const controller = usePageController(() => new ImageCropEditorController(source));
  const { image, state } = controller;
  const area = useRef<HTMLDivElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  const motion = useRef<PictureMotion>(null);

  useEffect(() => {
    if (!image) return;
    const { width, height } = naturalSize(image);
    // At rest the picture is just large enough to cover the frame.
    image.style.cssText = width / height > aspectRatio ? "height: 100%" : "width: 100%";
    image.draggable = false;
    frame.current!.replaceChildren(image);

    const moving = new PictureMotion(image, frame.current!, {
      min: 1,
      max: 4,
      sizeIn: (box) => cover({ width, height }, box),
    });
    motion.current = moving;
    const resizing = new ResizeObserver(() => moving.reset());
    resizing.observe(frame.current!);
    const stopTracking = trackFingers(area.current!, moving);
    return () => {
      resizing.disconnect();
      stopTracking();
    };
  }, [image, aspectRatio]);

  async function finish() {
    const width = frame.current!.clientWidth;
    const file = await controller.crop({
      shape,
      outputWidth,
      frame: { width, height: width / aspectRatio },
      place: motion.current!.settled,
    });
    if (file) pages.remove(page, file);
  }

  return (
    <main className={styles.page}>
      <header>
        <button type="button" aria-label="关闭" onClick={() => pages.remove(page)}>
          <Icon name="close" />
        </button>
        <h1>{title}</h1>
      </header>
      <div ref={area} className={styles.area}>
        <div
          ref={frame}
          className={styles.frame}
          data-shape={shape}
          style={{ aspectRatio, "--ratio": aspectRatio } as React.CSSProperties}
        />
        <p>{hintText}</p>
        {state === "loading" && <Spinner size={32} />}
        {state === "failed" && <strong>预览失败</strong>}
      </div>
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
