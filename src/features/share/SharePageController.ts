import { ApiError, isPassing } from "../../api/ApiError";
import { Loaded } from "../../kernel/Loaded";
import { heedInstallOffers } from "../../platform/installPrompt";
import { isVideo, type Post, playbackUrl } from "../../posts/Post";
import { getPostById } from "../../posts/calls/postById";
import type { SharedKind } from "../../posts/share/sharedPost";
import { downloadGuidePage } from "./downloadGuidePage";

/** A post behind a shared link, which says whether pictures or a video are to be seen. */
export class SharePageController {
  readonly post: Loaded<Post>;

  constructor(
    readonly kind: SharedKind,
    readonly postId: string,
  ) {
    this.post = new Loaded(() => fetchShared(kind, postId));
  }

  onOpen(): void {
    // A browser makes its offer once, maybe before the guide is open.
    heedInstallOffers();
    void this.post.refresh();
  }

  retry(): void {
    this.post.set(undefined);
    void this.post.refresh();
  }

  /** Where the post can't be had, the app alone is worth the way. */
  openApp(): void {
    const { error } = this.post;
    const postId = error && !isPassing(error) ? "" : this.postId;
    void downloadGuidePage.open({ postId, postType: this.kind });
  }
}

async function fetchShared(kind: SharedKind, postId: string): Promise<Post> {
  const post = await getPostById(postId);
  const fault = kind === "video" ? faultOfVideo(post) : faultOfPictures(post);
  if (fault) throw new ApiError(fault);
  return post;
}

function faultOfVideo(post: Post): string | undefined {
  if (!isVideo(post)) return "该帖子不是视频内容";
  return playbackUrl(post) ? undefined : "视频文件不存在";
}

/** Articles are shared as pictures too. */
function faultOfPictures({ contentType, imageUrls }: Post): string | undefined {
  if (!["IMAGE", "IMAGE_SET", "IMAGE_TEXT"].includes(contentType)) return "该帖子不是图片内容";
  return imageUrls.length > 0 ? undefined : "图片文件不存在";
}
