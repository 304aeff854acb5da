import { storedMedia } from "../../media/storedMedia";
import { isVideo, type Post, posterOf } from "../../posts/Post";

/** Sharp on a phone, where an uploaded photo may be several times as heavy. */
const WIDTH = 1080;

export const picturesOf = ({ imageUrls }: Post) =>
  imageUrls.map((url) => storedMedia.thumbnailUrl(url, WIDTH));

/** The picture that shows first: a video's own, or the first of several. */
export const pictureOf = (post: Post) =>
  isVideo(post) ? posterOf(post) : (picturesOf(post)[0] ?? "");
