/*
 * Loads the post of a share page and leads on to the download guide. After the request,
 * fetchShared checks that the post suits the kind of page and has something to show. If not, it
 * throws an ApiError with a text for the visitor, so an unsuitable post reaches the page by the
 * same way as a failed request.
 */
import { ApiError, isPassing } from "../../api/ApiError";
import { segment } from "../../api/request";
import { Destination } from "../../kernel/Destination";
import { Loaded } from "../../kernel/Loaded";
import { heedInstallOffers } from "../../platform/installPrompt";
import { isVideo, type Post, playbackUrl } from "../../posts/Post";
import { getPostById } from "../../posts/calls/postById";
import type { SharedKind } from "../../posts/share/sharedPost";

export class SharePageController {
  readonly post: Loaded<Post>;

  constructor(
    readonly kind: SharedKind,
    readonly postId: string,
  ) {
    // Kind and id are bound in here, so a refresh or retry asks for the same post.
    this.post = new Loaded(() => fetchShared(kind, postId));
  }

  onOpen(): void {
    // The browser may offer to install the app before the download guide opens. This keeps the offer.
    heedInstallOffers();
    void this.post.refresh();
  }

  retry(): void {
    this.post.set(undefined);
    void this.post.refresh();
  }

  openApp(): void {
    const { error } = this.post;
    // After an error that won't pass, the guide opens for the app alone, as the post can't be
    // shown. After a passing one the id is kept, since the post may still be there.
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
  // The kind is checked before the address, so a picture post is told apart from a video whose
  // file is missing.
  if (!isVideo(post)) return "该帖子不是视频内容";
  return playbackUrl(post) ? undefined : "视频文件不存在";
}

function faultOfPictures({ contentType, imageUrls }: Post): string | undefined {
  if (!["IMAGE", "IMAGE_SET", "IMAGE_TEXT"].includes(contentType)) return "该帖子不是图片内容";
  return imageUrls.length > 0 ? undefined : "图片文件不存在";
}

interface DownloadGuideVisit {
  /** The post that the person wants to see in the app. Empty for the app alone. */
  readonly postId: string;
  /**
   * Part of the visit but not of the address, which carries only postId.
   */
  readonly postType: SharedKind;
}

const downloadGuidePage = new Destination<DownloadGuideVisit>(
  ({ postId }) => `/download-guide?postId=${segment(postId)}`,
);
