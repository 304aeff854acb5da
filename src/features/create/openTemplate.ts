import { openPost, type PostVisit } from "../../posts/openPost";
import { isVideo } from "../../posts/Post";
import { PostOnShow } from "../../posts/PostOnShow";

export function openTemplate(visit: PostVisit): void {
  const { post } = visit;
  void openPost({ ...visit, isTemplate: true });
  // Tells if the video was deleted since. The page of pictures does so by itself.
  if (isVideo(post)) void new PostOnShow(post).refresh();
}
