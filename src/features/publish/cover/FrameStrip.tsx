/*
 * Shows the album button and the video's frames in a row, and lets the person select a frame by
 * tapping or by swiping along the strip. Both ways end in `chooseFrame`, which keeps the index in
 * range.
 */
import { observer } from "mobx-react-lite";
import { type CSSProperties, useEffect, useRef } from "react";
import { UniversalImage } from "../../../media/UniversalImage";
import { Icon } from "../../../ui/Icon";
import { trackFingers } from "../../../ui/trackFingers";
import { type CoverEditorController, FRAMES } from "./CoverEditorController";
import styles from "./FrameStrip.module.css";

export const FrameStrip = observer(({ controller }: { controller: CoverEditorController }) => {
  // `chosen` is undefined while the album picture is selected, which marks the album button as
  // pressed.
  const { frames, frame: chosen, album } = controller;
  const strip = useRef<HTMLDivElement>(null);

  // The callbacks read the controller directly instead of values from a render, so tracking
  // needn't restart whenever the selection changes.
  useEffect(() => {
    let start = 0;
    return trackFingers(strip.current!, {
      begin: () => void (start = controller.frame ?? controller.lastFrame),
      move({ travel }) {
        const cell = strip.current!.clientWidth / FRAMES;
        // Counts from the frame where the swipe began: in a strip of 320 pixels a cell is 40 wide,
        // so 90 pixels to the right from frame 2 select frame 4.
        controller.chooseFrame(start + Math.round(travel.x / cell));
      },
    });
  }, [controller]);

  // The index can serve as a key because frames are only added at the end and never reordered.
  return (
    <div className={styles.strip} style={{ "--frames": FRAMES } as CSSProperties}>
      <div className={styles.album}>
        <button
          type="button"
          aria-label="相册"
          aria-pressed={chosen === undefined}
          onClick={() => void controller.chooseAlbum()}
        >
          {album && (
            <UniversalImage source={album} shown="whole" isOwn width="100%" height="100%" />
          )}
          <span hidden={album !== undefined}>
            <Icon name="picture" size={20} />
            相册
          </span>
        </button>
        {album && (
          <button
            type="button"
            className={styles.clear}
            aria-label="移除相册封面"
            onClick={() => controller.clearAlbum()}
          >
            <Icon name="close" size={12} />
          </button>
        )}
      </div>
      <div ref={strip} className={styles.frames} role="group" aria-label="视频画面">
        {frames.map((frame, index) => (
          <button
            key={index}
            type="button"
            aria-label={`第${index + 1}帧`}
            aria-pressed={index === chosen}
            onClick={() => controller.chooseFrame(index)}
          >
            <UniversalImage
              source={frame}
              shown="whole"
              width="100%"
              height="100%"
              placeholder={<span />}
            />
          </button>
        ))}
      </div>
    </div>
  );
});
