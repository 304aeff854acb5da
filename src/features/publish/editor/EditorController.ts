import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { CIRCLE_TAB, HOME_TAB, homePage } from "../../../services/homePage";
import { session } from "../../../api/Session";
import { pages } from "../../../kernel/PageStack";
import { Scope } from "../../../kernel/Scope";
import { countCharacters } from "../../../ui/format/countCharacters";
import { PUBLISH_SCOPE } from "../../../posts/publish/createPost";
import type { EditorVisit } from "../../../posts/publish/editorPage";
import { draftOf, type UnsentPost } from "../../../posts/publish/draftOf";
import { publishQueue } from "../../../posts/publish/publishQueue";
import { postDrafts } from "../../../saved/postDrafts";
import { DraftKeeper, type Writing } from "../../../ui/form/DraftKeeper";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { chosenFiles } from "../chooseMedia";
import { firstPost } from "./firstPost";
import { MediaItem } from "../media/MediaItem";
import { MediaList } from "../media/MediaList";

export const LONGEST_TITLE = 20;
export const LONGEST_TEXT = 500;

type Details = Pick<UnsentPost, "title" | "description" | "city" | "isAi" | "scope" | "draftId">;

/** A post of pictures or of one video, while it is written. */
export class EditorController implements Writing {
  readonly scope = new Scope();
  readonly draft = new DraftKeeper(this);
  readonly media: MediaList;
  private post: UnsentPost;
  readonly #visit: EditorVisit;
  readonly #keep: (visit: EditorVisit) => void;
  /** A second tap on publish, after a failure, means the same post. */
  readonly #once: string;

  /** `keep` remembers what the editor is to open with after a reload. */
  constructor(visit: EditorVisit, keep: (visit: EditorVisit) => void) {
    this.#visit = visit;
    this.#keep = keep;
    this.#once = visit.once ?? crypto.randomUUID();
    this.post = firstPost(visit);
    this.media = new MediaList(firstMedia(this.post, visit), {
      mode: visit.circleMediaMode,
      isLocked: this.post.fromAssets,
      onChange: () => this.keepToCircle(),
      onGenerated: () => this.edit({ isAi: 0 }),
    });
    makeAutoObservable<this, "post">(this, { post: observableRef });
  }

  onOpen(): void {
    this.draft.begin();
    this.media.begin(this.scope);
  }

  keep(): void {
    const { circleMediaMode, lockPublishScopeToCircle } = this.#visit;
    const unsent = this.written;
    this.#keep({ circleMediaMode, lockPublishScopeToCircle, once: this.#once, unsent });
  }

  get written(): UnsentPost {
    return { ...this.post, items: this.media.plain };
  }

  get isBegun(): boolean {
    const { title, description } = this.post;
    return !this.media.isEmpty || title.trim() !== "" || description.trim() !== "";
  }

  get obstacle(): string | undefined {
    if (this.media.isEmpty) return "请先添加图片或视频";
    return this.media.isPreparing ? "图片或视频仍在处理中，请稍后再保存" : undefined;
  }

  get isForCircleOnly(): boolean {
    const { circleMediaMode, lockPublishScopeToCircle } = this.#visit;
    return !!circleMediaMode || lockPublishScopeToCircle === true || this.media.mode === "post";
  }

  get heading(): string {
    if (this.#visit.circleMediaMode) return this.media.mode === "video" ? "发表视频" : "帖子";
    return ["发布至澜朵圈", "发布至首页", "同步发布"][this.post.scope]!;
  }

  get details(): Details {
    return this.post;
  }

  edit(changes: Partial<Details>): void {
    this.post = { ...this.post, ...changes };
  }

  /** Hands the post to the queue, which goes on without the editor. */
  async publish(): Promise<void> {
    const problem = this.problem;
    if (problem) return CustomSnackBar.showCenterToast(problem);
    if (!session.requireLogin()) return;
    try {
      if (await this.draft.handOver(() => this.enqueue())) this.showWhereItAppears();
    } catch (error) {
      CustomSnackBar.showCenterToast(messageOf(error));
    }
  }

  async save(owner: string | undefined): Promise<string> {
    await this.media.prepared();
    const draftId = await postDrafts.save(draftOf(this.written), this.post.draftId, owner);
    // Whoever stays after all goes on with the same draft.
    this.edit({ draftId });
    return "已保存到草稿箱";
  }

  private async enqueue(): Promise<void> {
    await this.media.prepared();
    const { title, description, ...rest } = this.written;
    await publishQueue.enqueue({
      ...rest,
      once: this.#once,
      title: title.trim(),
      description: description.trim(),
    });
  }

  private showWhereItAppears(): void {
    const isForCircle = this.post.scope === PUBLISH_SCOPE.circle;
    const { location, args } = homePage.to({ selectedIndex: isForCircle ? CIRCLE_TAB : HOME_TAB });
    pages.reset(location, args);
  }

  private get problem(): string | undefined {
    const { title, description } = this.post;
    if (this.media.isMixed) return "图片和视频不能同时发布";
    if (!title.trim()) return "请输入帖子标题";
    if (countCharacters(title) > LONGEST_TITLE) return `帖子标题不能超过${LONGEST_TITLE}个字`;
    if (!description.trim()) return "请输入帖子内容";
    if (countCharacters(description) > LONGEST_TEXT) return `帖子内容不能超过${LONGEST_TEXT}个字`;
    return undefined;
  }

  /** Pictures go nowhere else. */
  private keepToCircle(): void {
    if (this.isForCircleOnly) this.edit({ scope: PUBLISH_SCOPE.circle });
  }
}

function firstMedia({ items }: UnsentPost, { unsent, picked }: EditorVisit): MediaItem[] {
  const { images = [], videos = [] } = (!unsent && picked) || {};
  const chosen = [...chosenFiles("image", images), ...chosenFiles("video", videos)];
  return [...items.map((item) => new MediaItem(item)), ...chosen.map(MediaItem.of)];
}
