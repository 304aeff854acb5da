/*
 * Shows the video player with a poster, without one, with a clip that can't be played, and with a
 * source that changes while it is mounted. Player only adds a sized box around the widget and
 * passes all props through.
 */
import { type ComponentProps, useState } from "react";
import { MediaKitPlayerWidget } from "../../player/MediaKitPlayerWidget";
import { ChoiceChips } from "../../ui/form/ChoiceChips";
import type { GalleryGroup } from "./GalleryGroup";
import styles from "./Players.module.css";

const clip = (file: string) => `${location.origin}/media/clips/${file}`;

/**
 * The empty value stands for no clip. It matches the state Switching starts with, so "无" is the
 * chip chosen at first.
 */
const CLIPS = [
  { value: "", label: "无" },
  { value: clip("harbour.mp4"), label: "海港" },
  { value: clip("city.mp4"), label: "城市" },
  { value: clip("lanterns.mp4"), label: "灯笼" },
];

export const Players: GalleryGroup = {
  title: "视频",
  specimens: {
    封面: () => <Player url={clip("harbour.mp4")} posterUrl={clip("harbour.jpg")} fit="cover" />,
    竖屏: () => <Player url={clip("city.mp4")} />,
    无法播放: () => <Player url={clip("none.mp4")} />,
    自动播放: Switching,
  },
};

function Player(props: ComponentProps<typeof MediaKitPlayerWidget>) {
  return (
    <div className={styles.box}>
      <MediaKitPlayerWidget {...props} />
    </div>
  );
}

/**
 * The same Player stays mounted when another chip is chosen; only its url prop changes, which
 * exercises switching within one player.
 */
function Switching() {
  const [url, setUrl] = useState("");
  return (
    <>
      <ChoiceChips label="视频" options={CLIPS} value={url} onChange={setUrl} />
      <Player url={url} autoPlay loadingText="视频加载中..." />
    </>
  );
}
