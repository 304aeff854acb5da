/*
 * Lets a person move and zoom a picture in a frame, and lets the parent read the result through
 * `ref`. An effect puts the given image element into the frame, since React renders nothing there.
 * `PictureMotion` receives the fingers' moves and holds the place, while a `ResizeObserver` sets
 * the first place and later rescales it with the frame.
 */
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef } from "react";
import { trackFingers } from "../ui/trackFingers";
import styles from "./CropArea.module.css";
import type { Crop, ImageCropShape } from "./cropPicture";
import { PictureMotion } from "./PictureMotion";
import { AT_REST, cover, naturalSize, type Placement, scaledBy } from "./placement";

export interface CropView {
  /**
   * In pixels of the frame as it is on the screen now, so read it at the moment of cropping.
   */
  readonly shown: Pick<Crop, "frame" | "place">;
}

interface Props {
  ref: Ref<CropView>;
  image: HTMLImageElement | undefined;
  shape?: ImageCropShape;
  aspectRatio: number;
  /** Where the picture lies at first, with `x` and `y` in units of the frame's width. */
  place?: Placement | undefined;
  hint: string;
  children?: ReactNode;
}

export function CropArea(props: Props) {
  const { ref, image, shape = "rectangle", aspectRatio, place = AT_REST, hint, children } = props;
  const area = useRef<HTMLDivElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  const motion = useRef<PictureMotion>(null);

  useImperativeHandle(ref, () => ({
    // A getter, so each read measures anew. A frame 300 wide with a ratio of 1.5 gives 300 by 200.
    get shown() {
      const width = frame.current!.clientWidth;
      const size = { width, height: width / aspectRatio };
      return { frame: size, place: motion.current?.settled ?? scaledBy(width, place) };
    },
  }));

  // `place` is compared by identity: a new object with the same numbers runs this again and puts
  // the picture back to where it began.
  useEffect(() => {
    if (!image) return frame.current!.replaceChildren();
    const size = naturalSize(image);
    // Unzoomed, the picture is just large enough to cover the frame.
    frame.current!.dataset.isFilledBy = size.width / size.height > aspectRatio ? "height" : "width";
    frame.current!.replaceChildren(image);

    const moving = new PictureMotion(image, frame.current!, {
      min: 1,
      max: 4,
      sizeIn: (box) => cover(size, box),
    });
    motion.current = moving;
    // 0 means not yet measured. The first measurement places the picture; a later change from 300
    // to 360 scales its place by 1.2.
    let width = 0;
    const resizing = new ResizeObserver(() => {
      const former = width;
      width = frame.current!.clientWidth;
      if (former) moving.resize(width / former);
      else moving.put(scaledBy(width, place));
    });
    resizing.observe(frame.current!);
    const stopTracking = trackFingers(area.current!, moving);
    return () => {
      resizing.disconnect();
      stopTracking();
    };
  }, [image, aspectRatio, place]);

  return (
    <div ref={area} className={styles.area} onDragStart={(event) => event.preventDefault()}>
      <div
        ref={frame}
        className={styles.frame}
        data-shape={shape}
        style={{ aspectRatio, "--ratio": aspectRatio } as React.CSSProperties}
      />
      <p>{hint}</p>
      {children}
    </div>
  );
}
