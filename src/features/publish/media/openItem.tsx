/*
 * Opens an item at full size: a picture in the image viewer, a video on a page of its own. Both
 * prefer the file on the phone to the stored copy.
 */
import { useState } from "react";
import { pages } from "../../../kernel/PageStack";
import { openFullscreenImage } from "../../../media/FullscreenImageViewer";
import { storedMedia } from "../../../media/storedMedia";
import { useFileAddress } from "../../../media/useFileAddress";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import { Spinner } from "../../../ui/Spinner";
import { TitleBar } from "../../../ui/TitleBar";
import type { MediaItem } from "./MediaItem";
import styles from "./openItem.module.css";

export function openItem({ plain, isVideo }: MediaItem, tile: HTMLImageElement | null): void {
  const source = plain.path ?? plain.url;
  // The page gets the plain data as of now and doesn't follow later changes to the item.
  if (isVideo) void pages.openPage(<VideoPage item={plain} />);
  else if (source) void openFullscreenImage({ source, isOwn: true, tile, closingTaps: 1 });
}

function VideoPage({ item }: { item: PublishItem }) {
  // Hooks must run on every render, so this one is called without a path too. The check of
  // `item.path` below keeps such an item from waiting at the spinner.
  const own = useFileAddress(item.path ?? "");
  const stored = item.url && storedMedia.normalizePlaybackUrl(item.url);
  return (
    <main className={styles.page}>
      <TitleBar title="视频预览" />
      {item.path && own === "" ? <Spinner size={32} /> : <Player address={own || stored} />}
    </main>
  );
}

function Player({ address }: { address: string | undefined }) {
  const [hasFailed, setFailed] = useState(false);
  if (!address || hasFailed) return <p>无法加载视频</p>;
  return <video src={address} controls autoPlay playsInline onError={() => setFailed(true)} />;
}
