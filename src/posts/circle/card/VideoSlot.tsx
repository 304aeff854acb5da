import { observer } from "mobx-react-lite";
import { PlainImage } from "../../../media/PlainImage";
import { partOfScreen } from "../../../media/ShownSize";
import { usePictureShape } from "../../../media/usePictureShape";
import type { PlayerCore } from "../../../player/PlayerCore";
import { Still } from "../../../player/Still";
import { VideoPicture } from "../../../player/VideoPicture";
import { posterOf, type Post } from "../../Post";
import { formatDuration } from "../../../ui/format/formatDuration";
import { Icon } from "../../../ui/Icon";
import type { CircleList } from "../CircleList";
import type { CirclePlayer } from "../CirclePlayer";
import styles from "./VideoSlot.module.css";

const WIDE = 16 / 9;
/** A video whose shape differs more from its cover's is shown whole. */
const ALIKE = 0.05;

interface Props {
  list: CircleList;
  post: Post;
  onOpen: () => void;
}

/** A video's place in its card: its cover, or the player while it is here. */
export const VideoSlot = observer(({ list, post, onOpen }: Props) => {
  const { player } = list;
  const poster = posterOf(post);
  const { shape, onLoad } = usePictureShape(poster, partOfScreen(1), WIDE);
  const isHere = player.isIn(list, post);
  const isAtRest = !isHere && !player.startsAlone;
  const still = player.left.get(post.id)?.picture;

  return (
    <div
      className={styles.slot}
      data-video={isAtRest ? undefined : post.id}
      style={{ width: shape < 1 ? "60%" : "100%", aspectRatio: shape }}
    >
      <PlainImage
        className={styles.cover}
        url={poster}
        shown={partOfScreen(1)}
        fallback={<Icon name="play" size={40} />}
        onLoad={onLoad}
      />
      {still && <Still picture={still} />}
      {isHere && <Picture core={player.core} shape={shape} />}
      <button type="button" className={styles.open} aria-label="播放视频" onClick={onOpen}>
        {isAtRest && <Icon name="play" size={28} />}
      </button>
      {isHere && <Controls player={player} />}
    </div>
  );
});

const Picture = observer(({ core, shape }: { core: PlayerCore; shape: number }) => {
  const isAlike = core.aspect === 0 || Math.abs(core.aspect / shape - 1) < ALIKE;
  return (
    <div className={styles.video} data-whole={!isAlike && core.hasPicture}>
      <VideoPicture player={core} fit={isAlike ? "cover" : "contain"} />
    </div>
  );
});

const Controls = observer(({ player }: { player: CirclePlayer }) => {
  const { core } = player;
  if (core.duration === 0) return null;
  return (
    <>
      <button
        type="button"
        className={styles.sound}
        aria-label="声音"
        aria-pressed={!core.isMuted}
        onClick={() => player.toggleMute()}
      >
        <Icon name={core.isMuted ? "muted" : "volume"} size={20} />
      </button>
      <time className={styles.rest}>
        {formatDuration(Math.floor(core.duration - core.position))}
      </time>
    </>
  );
});
