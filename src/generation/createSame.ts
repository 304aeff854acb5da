/*
 * Opens the form for a new work with the settings of a post, after login. The post's recipe gets a
 * prompt if it needs one, and a notice takes the form's place if the kind or the settings don't
 * allow a start.
 */
import { session } from "../api/Session";
import type { Post, PostContentType } from "../posts/Post";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { formPages } from "./formPages";
import type { WorkKind } from "./GenerationModel";
import { readRecipe, withPrompt } from "./recipe";

const KINDS: Partial<Record<PostContentType, WorkKind>> = { IMAGE_SET: "image", VIDEO: "video" };

export async function createSame(post: Post): Promise<void> {
  if (!(await session.login())) return;
  const { id, title, description, aiPromptSummary } = post;
  const kind = KINDS[post.contentType];
  if (!kind) return CustomSnackBar.showNotice("提示", "当前模板类型暂不支持");

  // An empty description also gives way to the title.
  const recipe = withPrompt(aiPromptSummary, description || title);
  const { prompt, scene } = readRecipe(recipe).settings;
  if (!prompt && !scene) return CustomSnackBar.showNotice("提示", "当前模板参数缺失");

  await formPages[kind].open({ original: { postId: id, title, coverUrl: post.coverUrl }, recipe });
}
