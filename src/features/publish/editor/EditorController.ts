import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { CIRCLE_TAB, HOME_TAB, homePage } from "../../../api/homePage";
import { session } from "../../../api/Session";
import { pages } from "../../../kernel/PageStack";
import { Scope } from "../../../kernel/Scope";
import { countCharacters } from "../../../ui/format/countCharacters";
import { PUBLISH_SCOPE } from "../../../posts/publish/createPost";
import type { EditorVisit } from "../../../posts/publish/editorPage";
import { pickMediaForPublish } from "../../../posts/publish/pickMedia";
import { draftOf, type UnsentPost } from "../../../posts/publish/draftOf";
import { publishQueue } from "../../../posts/publish/publishQueue";
import { MOST_PICTURES } from "../../../posts/publish/PublishRequest";
import { DraftService } from "../../../saved/DraftService";
import { DraftKeeper, type Writing } from "../../../ui/form/DraftKeeper";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type Chosen, chosenFiles, choosePictures, chooseVideo } from "../chooseMedia";
import { firstPost } from "./firstPost";
import { MediaItem } from "./MediaItem";

export const LONGEST_TITLE = 20;
export const LONGEST_TEXT = 500;

type Details = Pick<UnsentPost, "title" | "description" | "city" | "isAi" | "scope" | "draftId">;

/** A post of pictures or of one video, while it is written. */
export class EditorController implements Writing {
  readonly scope = new Scope();
  readonly draft = new DraftKeeper(this);
  media: readonly MediaItem[];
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
    const { images = [], videos = [] } = (!visit.unsent && visit.picked) || {};
    const picked = [...chosenFiles("image", images), ...chosenFiles("video", videos)];
    this.media = [
      ...this.post.items.map((item) => new MediaItem(item)),
      ...picked.map(MediaItem.of),
    ];
    makeAutoObservable<this, "post">(this, { media: observableRef, post: observableRef });
  }

  onOpen(): void {
    this.show(this.media);
    this.draft.begin();
    for (const item of this.media) void this.begin(item);
    this.scope.add(() => this.media.forEach((item) => item.end()));
  }

  keep(): void {
    const { circleMediaMode, lockPublishScopeToCircle } = this.#visit;
    const unsent = this.written;
    this.#keep({ circleMediaMode, lockPublishScopeToCircle, once: this.#once, unsent });
  }

  /** The post as it stands, without files that nobody could find again yet. */
  get written(): UnsentPost {
    const items = this.media.map(({ plain }) => plain).filter(({ path, url }) => path ?? url);
    return { ...this.post, items };
  }

  get isBegun(): boolean {
    const { title, description } = this.post;
    return this.media.length > 0 || title.trim() !== "" || description.trim() !== "";
  }

  get isVideo(): boolean {
    return this.media.some((item) => item.isVideo);
  }

  /** Generated works stay as they are. */
  get isLocked(): boolean {
    return this.post.fromAssets;
  }

  get mediaMode(): EditorVisit["circleMediaMode"] {
    if (this.#visit.circleMediaMode) return this.#visit.circleMediaMode;
    if (this.media.length === 0) return undefined;
    return this.isVideo ? "video" : "post";
  }

  get room(): number {
    return this.mediaMode === "video" ? 1 - this.media.length : MOST_PICTURES - this.media.length;
  }

  get isForCircleOnly(): boolean {
    const { circleMediaMode, lockPublishScopeToCircle } = this.#visit;
    return !!circleMediaMode || lockPublishScopeToCircle === true || this.mediaMode === "post";
  }

  get heading(): string {
    if (this.#visit.circleMediaMode) return this.mediaMode === "video" ? "发表视频" : "帖子";
    return ["发布至澜朵圈", "发布至首页", "同步发布"][this.post.scope]!;
  }

  get details(): Details {
    return this.post;
  }

  edit(changes: Partial<Details>): void {
    this.post = { ...this.post, ...changes };
  }

  /** Lets the person choose more, or something in the place of an item. */
  async choose(replaced?: MediaItem): Promise<void> {
    const chosen = await this.ask(replaced ? 1 : this.room);
    if (!this.scope.ended) this.add(chosen, replaced);
  }

  remove(item: MediaItem): void {
    item.end();
    this.show(this.media.filter((other) => other !== item));
  }

  /** The first picture is the cover. */
  move(item: MediaItem, index: number): void {
    const others = this.media.filter((other) => other !== item);
    if (index >= 0 && index <= others.length) this.media = others.toSpliced(index, 0, item);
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
    await this.prepared();
    const draftId = await DraftService.saveDraft(draftOf(this.written), this.post.draftId, owner);
    // Whoever stays after all goes on with the same draft.
    this.edit({ draftId });
    return "已保存到草稿箱";
  }

  private async enqueue(): Promise<void> {
    await this.prepared();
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
    if (this.isVideo && this.media.length > 1) return "图片和视频不能同时发布";
    if (!title.trim()) return "请输入帖子标题";
    if (countCharacters(title) > LONGEST_TITLE) return `帖子标题不能超过${LONGEST_TITLE}个字`;
    if (!description.trim()) return "请输入帖子内容";
    if (countCharacters(description) > LONGEST_TEXT) return `帖子内容不能超过${LONGEST_TEXT}个字`;
    return undefined;
  }

  private async ask(room: number): Promise<readonly Chosen[]> {
    if (this.mediaMode === "video") return chooseVideo();
    if (this.mediaMode === "post") return choosePictures(room);
    const { images = [], videos = [] } = (await pickMediaForPublish(room)) ?? {};
    return [...chosenFiles("image", images), ...chosenFiles("video", videos)];
  }

  private add(chosen: readonly Chosen[], replaced?: MediaItem): void {
    const items = chosen.map(MediaItem.of);
    if (items.length === 0) return;
    const at = replaced ? this.media.indexOf(replaced) : -1;
    this.show(at < 0 ? [...this.media, ...items] : this.media.toSpliced(at, 1, ...items));
    replaced?.end();
    for (const item of items) void this.begin(item);
  }

  private async begin(item: MediaItem): Promise<void> {
    try {
      await item.begin();
    } catch (error) {
      this.remove(item);
      CustomSnackBar.showCenterToast(`选择媒体失败：${messageOf(error)}`);
    }
  }

  /** Pictures go to the circle only. */
  private show(media: readonly MediaItem[]): void {
    this.media = media;
    if (this.isForCircleOnly) this.edit({ scope: PUBLISH_SCOPE.circle });
  }

  private async prepared(): Promise<void> {
    await Promise.allSettled(this.media.map((item) => item.prepared));
  }
}
