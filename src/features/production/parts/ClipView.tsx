/*
 * Shows a video as a still that can be tapped, and puts the player in its stead once it is tapped.
 * Which one is shown depends on `controller.playing`, which the tap sets by way of `play`.
 */
import { observer } from "mobx-react-lite";
import { storedMedia } from "../../../media/storedMedia";
import { MediaKitPlayerWidget } from "../../../player/MediaKitPlayerWidget";
import { Icon } from "../../../ui/Icon";
import type { ProductionController } from "../ProductionController";
import { ShotPicture } from "./ShotPicture";
import styles from "./ClipView.module.css";

interface Props {
  /**
   * Two views with the same place would both turn into players at one tap.
   */
  controller: ProductionController;
  /** Identifies the video among all videos on the page. */
  place: string;
  url: string;
  /**
   * Without it the still is a frame of the video itself.
   */
  posterUrl: string | undefined;
  label: string;
}

export const ClipView = observer(({ controller, place, url, posterUrl, label }: Props) => {
  // As `playing` holds one place, starting another video turns this one back into a still. The
  // address is the player's key, so a clip made anew gets a new player.
  if (controller.playing === place)
    return (
      <MediaKitPlayerWidget
        key={url}
        url={storedMedia.smartOptimizeVideoUrl(url)}
        posterUrl={posterUrl}
        autoPlay
      />
    );
  return (
    <button
      type="button"
      className={styles.still}
      aria-label={`播放${label}`}
      onClick={() => controller.play(place)}
    >
      {posterUrl ? (
        <ShotPicture url={posterUrl} />
      ) : (
        // Begins slightly after the start, since an iPhone would show no picture otherwise.
        <video src={`${url}#t=0.001`} preload="metadata" muted playsInline />
      )}
      <span>
        <Icon name="play" size={28} />
      </span>
    </button>
  );
});
