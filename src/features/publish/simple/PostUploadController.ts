/*
 * Holds the form for a new post and publishes it. publish() first looks for a problem, then lets
 * send() store, upload and create in that order, and answers whether the post is out. The media
 * live in a MediaList that shares this controller's scope, so they end with it.
 */
import { makeAutoObservable } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { RequestKey } from "../../../kernel/RequestKey";
import { Scope } from "../../../kernel/Scope";
import { createPost, PUBLISH_SCOPE } from "../../../posts/publish/createPost";
import { textMistake } from "../../../ui/form/textMistake";
import { decideByTap } from "../../../ui/decide";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { MediaList } from "../media/MediaList";

export const LONGEST_TITLE = 100;
export const LONGEST_TEXT = 1000;

/** Creates a post directly, without the publishing queue and without drafts. */
export class PostUploadController {
  readonly scope = new Scope();
  readonly media = new MediaList();
  readonly publishing = new OneAtATime();
  title = "";
  text = "";
  readonly #key = new RequestKey();

  constructor() {
    makeAutoObservable(this);
  }

  onOpen(): void {
    this.media.begin(this.scope);
  }

  get isBegun(): boolean {
    // Only media count; a title or text alone doesn't.
    return !this.media.isEmpty;
  }

  setTitle(title: string): void {
    this.title = title;
  }

  setText(text: string): void {
    this.text = text;
  }

  async publish(): Promise<boolean> {
    const problem = this.problem;
    if (problem) CustomSnackBar.showCenterToast(problem);
    if (problem) return false;
    try {
      const isOut = await this.publishing.run(() => this.send());
      if (isOut) CustomSnackBar.showCenterToast("发布成功！");
      // A run that gives no result counts as not published.
      return isOut ?? false;
    } catch (error) {
      // Once the scope has ended, an error is no longer shown.
      if (!this.scope.ended) CustomSnackBar.showCenterToast(`发布失败：${messageOf(error)}`);
      return false;
    }
  }

  private get problem(): string | undefined {
    // The first mistake found is the one reported, the title before the text.
    const mistake =
      textMistake("帖子标题", this.title, LONGEST_TITLE) ??
      textMistake("帖子内容", this.text, LONGEST_TEXT);
    if (mistake) return mistake;
    if (this.media.isEmpty) return "发布失败：mediaItems 不能为空";
    return this.media.isMixed ? "图片和视频不能同时发布" : undefined;
  }

  private async send(): Promise<boolean> {
    await this.media.prepared();
    // Uploads one after another. The first failure throws, so no post is created from part of the
    // media.
    for (const item of this.media.items) await item.upload();
    // Must be read after the uploads, since upload() replaces each item's plain data and
    // `mediaUrls` takes its addresses from there.
    const items = this.media.plain;
    const post = {
      title: this.title.trim(),
      description: this.text.trim(),
      contentType: this.media.hasVideo ? "VIDEO" : "IMAGE_SET",
      mediaUrls: items.flatMap(({ url }) => url ?? []),
      coverUrl: items[0]?.cover,
      scope: PUBLISH_SCOPE.circle,
      isAi: items.some(({ isGenerated }) => isGenerated) ? 0 : 1,
    } as const;
    const once = decideByTap(this.#key.for(post));
    if (once) await createPost(post, { once });
    // Without a decision nothing was created, so publish() shows no success and the page stays.
    return once !== undefined;
  }
}
