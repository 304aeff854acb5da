/*
 * Shows a video in the page with its poster, a tap area to play and pause, and buttons for sound
 * and full screen. The component owns one `PlayerCore` for as long as it is mounted, and puts that
 * player's video element into its box by hand. Effects open and close the address, and pause the
 * video while it is inactive or another page covers its own. The parts on top observe the player,
 * so they follow its state without further wiring.
 */
import { observer } from "mobx-react-lite";
import {
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { CachedImage } from "../media/CachedImage";
import { partOfScreen } from "../media/ShownSize";
import { normalizeVideoUrl } from "../media/videoUrl";
import { Spinner } from "../ui/Spinner";
import enlarge from "./assets/enlarge.svg";
import play from "./assets/play.svg";
import shrink from "./assets/shrink.svg";
import styles from "./MediaKitPlayerWidget.module.css";
import { PlayerCore } from "./PlayerCore";
import { UnmuteButton } from "./UnmuteButton";
import { useFullscreen } from "./useFullscreen";

interface Props {
  /** Only a web address plays. */
  url?: string;
  /**
   * Shown until the player's `hasMoved` becomes true.
   */
  posterUrl?: string;
  fit?: "cover" | "contain";
  loadingText?: string;
  /**
   * Also starts the video again whenever it comes back into view, even if the person had paused
   * it.
   */
  autoPlay?: boolean;
  /** False for a video that is out of view, as in a pager. */
  active?: boolean;
  hideFullscreenButton?: boolean;
}

export const MediaKitPlayerWidget = observer((props: Props) => {
  const { posterUrl = "", fit = "contain", loadingText } = props;
  const address = webAddress(props.url ?? "");
  const player = useInlinePlayer(address, props);
  const box = useRef<HTMLDivElement>(null);
  // React doesn't render the video element, so it is inserted here, before the browser paints. It
  // goes in front of React's own children, whose order stays as it was.
  useLayoutEffect(() => box.current?.prepend(player.video), [player]);

  return (
    <div ref={box} className={styles.box} data-fit={fit}>
      {posterUrl.trim() && !player.hasMoved && (
        <CachedImage
          className={styles.poster}
          url={posterUrl}
          shown={partOfScreen(1)}
          fit={fit}
          placeholder={<span />}
          errorView={<span />}
        />
      )}
      <TapArea player={player} disabled={!address} />
      <UnmuteButton player={player} />
      {address && !props.hideFullscreenButton && <FullscreenButton box={box} />}
      {player.state === "loading" && loadingText && (
        <p className={styles.loadingText} role="status">
          {loadingText}
        </p>
      )}
    </div>
  );
});

function useInlinePlayer(
  address: string | undefined,
  { autoPlay = false, active = true }: Props,
): PlayerCore {
  // The function makes sure that a player is created once, not on every render.
  const [player] = useState(() => new PlayerCore());
  const page = usePage();
  const isShown = active && !pages.isCovered(page);

  // Reads the latest `isShown` and `autoPlay` without being a dependency. Otherwise the effect
  // that opens the address would close and reopen the video whenever either changed.
  const startByItself = useEffectEvent(() => {
    if (isShown && autoPlay) player.play();
  });

  // Runs again only for a new address: the cleanup closes the old video before the next one opens.
  // It also closes the video when the component goes away.
  useEffect(() => {
    if (!address) return;
    player.open(address);
    startByItself();
    return () => player.close();
  }, [player, address]);

  // Without `autoPlay`, a video that was paused by leaving the view stays paused on return, until
  // a tap.
  useEffect(() => {
    if (isShown) startByItself();
    else player.pause();
  }, [player, isShown]);

  return player;
}

/**
 * An observer of its own, so that a change between playing and loading needs to render only this
 * button.
 */
const TapArea = observer(({ player, disabled }: { player: PlayerCore; disabled: boolean }) => {
  const { state, isPlaying } = player;
  return (
    <button
      type="button"
      className={styles.tap}
      aria-label={isPlaying ? "暂停" : "播放"}
      disabled={disabled}
      onClick={() => player.togglePlay()}
    >
      {state !== "playing" && (
        <span className={styles.circle} data-state={state}>
          {state === "loading" || state === "stalled" ? (
            <Spinner size={20} />
          ) : (
            <img src={play} alt="" />
          )}
        </span>
      )}
    </button>
  );
});

function FullscreenButton({ box }: { box: RefObject<HTMLElement | null> }) {
  const { isFullscreen, toggle } = useFullscreen(box);
  return (
    <button
      type="button"
      className={styles.fullscreen}
      aria-label={isFullscreen ? "退出全屏" : "全屏"}
      onClick={toggle}
    >
      <img src={isFullscreen ? shrink : enlarge} alt="" />
    </button>
  );
}

/**
 * A normalized address that begins with something else, such as `blob:`, counts as none. The
 * player then opens nothing, the tap area is disabled and the fullscreen button is left out.
 */
function webAddress(url: string): string | undefined {
  const address = normalizeVideoUrl(url);
  return address?.startsWith("http") ? address : undefined;
}
