import { session } from "../api/Session";
import { isVideo, type Post } from "../posts/Post";
import { formPages } from "./formPages";
import { readRecipe } from "./recipe";

/** Opens the form that makes the same as a post. */
export async function createSame(post: Post): Promise<void> {
  if (!(await session.login())) return;
  const { id, title, description, aiPromptSummary } = post;
  // Not every post tells its words, and the form that follows one has no place for others.
  const recipe = readRecipe(aiPromptSummary).settings.prompt
    ? aiPromptSummary
    : { ...aiPromptSummary, prompt: description || title };
  const original = { postId: id, title, coverUrl: post.coverUrl };
  await formPages[isVideo(post) ? "video" : "image"].open({ original, recipe });
}
