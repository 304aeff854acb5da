/*
 * Holds a post while it is being written and hands it to the publishing queue. Texts, city and
 * scope lie in `post`, pictures and videos in `media`, and the AI declaration is derived from both
 * the media and the author's decision; `whole` joins them for drafts and publishing. `DraftKeeper`
 * reads this state through the `Writing` interface. `onOpen` starts the draft and the media, which
 * the constructor only builds.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { CIRCLE_TAB, HOME_TAB, homePage } from "../../../services/homePage";
import { session } from "../../../api/Session";
import type { Decision } from "../../../kernel/Decision";
import type { Target } from "../../../kernel/Destination";
import { Scope } from "../../../kernel/Scope";
import { textMistake } from "../../../ui/form/textMistake";
import { PUBLISH_SCOPE } from "../../../posts/publish/createPost";
import type { EditorVisit } from "../../../posts/publish/editorPage";
import { draftOf, type UnsentPost } from "../../../posts/publish/draftOf";
import type { PublishRequest } from "../../../posts/publish/PublishRequest";
import { publishQueue } from "../../../posts/publish/publishQueue";
import type { DraftContent } from "../../../saved/postDrafts";
import { DraftKeeper, type DraftPlace, type Writing } from "../../../ui/form/DraftKeeper";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { chosenFiles } from "../chooseMedia";
import { openingPost } from "./openingPost";
import { MediaItem } from "../media/MediaItem";
import { MediaList } from "../media/MediaList";

export const LONGEST_TITLE = 20;
export const LONGEST_TEXT = 500;

type Details = Pick<UnsentPost, "title" | "description" | "city" | "scope">;

export class EditorController implements Writing {
  readonly scope = new Scope();
  readonly draft: DraftKeeper;
  readonly media: MediaList;
  /**
   * Replaced as a whole by `edit`, never changed in place, since just the reference is observed.
   * Its `items` and `isAi` are those from the opening; `whole` has the current ones.
   */
  private post: UnsentPost;
  /** While this is undefined, `isAi` depends on the pictures and videos. */
  private declared: PublishRequest["isAi"] | undefined;
  readonly #visit: EditorVisit;

  /** `remember` stores where the draft lies, so that a reload finds it. */
  constructor(visit: EditorVisit, remember: (place: DraftPlace) => void) {
    this.#visit = visit;
    // The order matters: the post may come from the draft that was found, and the media come from
    // the post.
    this.draft = new DraftKeeper(this, visit, remember);
    this.post = openingPost(visit, this.draft.found);
    this.media = new MediaList(firstMedia(this.post, visit), {
      mode: visit.circleMediaMode,
      isLocked: this.post.fromAssets,
      onChange: () => this.keepToCircle(),
      // A newly added generated work cancels an earlier "not made by AI", so the author has to
      // declare that again.
      onGenerated: () => this.declared === 1 && this.declare(undefined),
    });
    // A stored value that differs from what the media suggest must have been decided by the
    // author, so it is kept. If both agree, the declaration goes on following the media.
    if (this.post.isAi !== this.isAi) this.declared = this.post.isAi;
    makeAutoObservable<this, "post">(this, { post: observableRef });
  }

  onOpen(): void {
    this.draft.begin();
    this.media.begin(this.scope);
  }

  get written(): DraftContent {
    return draftOf(this.whole);
  }

  /**
   * Spaces alone don't count as a beginning, and neither does a chosen city or scope.
   */
  get isBegun(): boolean {
    const { title, description } = this.post;
    return !this.media.isEmpty || title.trim() !== "" || description.trim() !== "";
  }

  get obstacle(): string | undefined {
    return this.media.isPreparing ? "图片或视频仍在处理中，请稍后再保存" : undefined;
  }

  get isForCircleOnly(): boolean {
    const { circleMediaMode, lockPublishScopeToCircle } = this.#visit;
    return !!circleMediaMode || lockPublishScopeToCircle === true || this.media.mode === "post";
  }

  get heading(): string {
    if (this.#visit.circleMediaMode) return this.media.mode === "video" ? "发表视频" : "帖子";
    // The scope serves as the index, so its values 0 to 2 must match the order of these headings.
    return ["发布至澜朵圈", "发布至首页", "同步发布"][this.post.scope]!;
  }

  get details(): Details {
    return this.post;
  }

  get isAi(): PublishRequest["isAi"] {
    return this.declared ?? (this.media.hasGenerated ? 0 : 1);
  }

  /**
   * Passing undefined gives the decision back to the media.
   */
  declare(isAi: PublishRequest["isAi"] | undefined): void {
    this.declared = isAi;
  }

  edit(changes: Partial<Details>): void {
    this.post = { ...this.post, ...changes };
  }

  /** Hands the post to the publishing queue, which continues without the editor. */
  async publish(): Promise<Target | undefined> {
    const problem = this.problem;
    if (problem) CustomSnackBar.showCenterToast(problem);
    // A post with a mistake stops here before the login is asked for.
    if (problem || !session.requireLogin()) return undefined;
    try {
      const isOnItsWay = await this.draft.handOver((once) => this.enqueue(once));
      const isForCircle = this.post.scope === PUBLISH_SCOPE.circle;
      const selectedIndex = isForCircle ? CIRCLE_TAB : HOME_TAB;
      // If the handover doesn't go through, the result is undefined and the editor stays where it
      // is.
      return isOnItsWay ? homePage.to({ selectedIndex }) : undefined;
    } catch (error) {
      CustomSnackBar.showCenterToast(messageOf(error));
      return undefined;
    }
  }

  prepared(): Promise<void> {
    return this.media.prepared();
  }

  private get whole(): UnsentPost {
    return { ...this.post, isAi: this.isAi, items: this.media.plain };
  }

  private enqueue(once: Decision): Promise<void> {
    const { title, description, ...rest } = this.whole;
    // Texts are trimmed for publishing alone; the post in the editor keeps its spaces.
    const texts = { title: title.trim(), description: description.trim() };
    return publishQueue.enqueue({ ...rest, ...texts, once }, this.draft.drafts);
  }

  /**
   * Gives just the first problem, with mixed media before the title and the title before the text.
   */
  private get problem(): string | undefined {
    const { title, description } = this.post;
    if (this.media.isMixed) return "图片和视频不能同时发布";
    return (
      textMistake("帖子标题", title, LONGEST_TITLE) ??
      textMistake("帖子内容", description, LONGEST_TEXT)
    );
  }

  /**
   * Runs after changes to the media, because their mode can become "post" and thereby restrict the
   * scope. It doesn't restore the former scope later.
   */
  private keepToCircle(): void {
    if (this.isForCircleOnly) this.edit({ scope: PUBLISH_SCOPE.circle });
  }
}

/**
 * Items the post already has come first, then newly picked pictures, then videos.
 */
function firstMedia({ items }: UnsentPost, { picked }: EditorVisit): MediaItem[] {
  const { images = [], videos = [] } = picked ?? {};
  const chosen = [...chosenFiles("image", images), ...chosenFiles("video", videos)];
  return [...items.map((item) => new MediaItem(item)), ...chosen.map(MediaItem.of)];
}
