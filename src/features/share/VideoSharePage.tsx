/*
 * Shows one shared video to someone who opened its link. The page's controller loads the post, and
 * until an address is known, or once loading has failed, a waiting view takes the player's place.
 * An address passed in as a prop lets the video show before the post has arrived.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../kernel/PageContext";
import { CustomAvatar } from "../../media/CustomAvatar";
import { storedMedia } from "../../media/storedMedia";
import { playbackUrl } from "../../posts/Post";
import { pictureOf } from "./pictureOf";
import { SharePageController } from "./SharePageController";
import { ShareWaiting } from "./ShareWaiting";
import { SharedVideo } from "./SharedVideo";

interface Props {
  postId: string;
  coverUrl?: string | undefined;
  videoUrl?: string | undefined;
}

export const VideoSharePage = observer(({ postId, coverUrl, videoUrl }: Props) => {
  const page = usePageController(() => new SharePageController("video", postId));
  const { value: post, error } = page.post;
  // Once the post is there, only its own address counts. If that is empty, the waiting view shows
  // even when `videoUrl` was given.
  const address = post ? playbackUrl(post) : videoUrl;
  if (!address || error) return <ShareWaiting page={page} text="加载视频中..." />;
  return (
    <SharedVideo
      post={post}
      url={storedMedia.smartOptimizeVideoUrl(address)}
      coverUrl={coverUrl || (post ? pictureOf(post) : "")}
      avatar={
        post && <CustomAvatar url={post.author.avatarUrl} name={post.author.name} size={40} />
      }
      onOpenApp={() => page.openApp()}
    />
  );
});
