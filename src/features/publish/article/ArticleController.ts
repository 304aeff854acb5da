/*
 * Holds the state of an article being written and turns it into a post. The editor's text comes in
 * through `readBody`, and `edit` replaces the immutable `article`, which marks an attempt to
 * publish as outdated. `publish` checks the article and has the draft keeper call `send`, which
 * records the attempt in `article.sent` before it asks the server for the post. That record
 * carries the key under which a retry is sent, so it has to outlive failures and reach the draft.
 * Pictures go by names in the article and are swapped for their places when it is sent or stored.
 */
import { autorun, makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { session } from "../../../api/Session";
import { now } from "../../../kernel/clock";
import { type Decision, underKey } from "../../../kernel/Decision";
import { Scope } from "../../../kernel/Scope";
import { readArticle } from "../../../posts/article";
import { countCharacters } from "../../../ui/format/countCharacters";
import { MOST_PICTURES, type PublishRequest } from "../../../posts/publish/PublishRequest";
import { PUBLISH_SCOPE, wasWithdrawn } from "../../../posts/publish/createPost";
import { createPostOnce } from "../../../posts/publish/createPostOnce";
import { DRAFT_IN_DOUBT, withdrawPost } from "../../../posts/publish/withdrawPost";
import { withRetries } from "../../../upload/withRetries";
import { uploadFile } from "../../../upload/uploadFile";
import { type DraftContent, postDrafts } from "../../../saved/postDrafts";
import {
  DraftKeeper,
  type DraftPlace,
  type DraftVisit,
  type Writing,
} from "../../../ui/form/DraftKeeper";
import { textMistake } from "../../../ui/form/textMistake";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { choosePictures } from "../chooseMedia";
import { ArrivingPictures } from "./ArrivingPictures";
import { type Article, articleIn, draftOf, EMPTY, isAiIn } from "./Article";
import type { ArticleBody } from "./ArticleBody";
import { asText, type Insert, picturesIn, seenIn, writeArticle } from "./articleRules";
import { drawCover } from "./drawCover";

export const LONGEST_TITLE = 20;
export const LONGEST_BODY = 20_000;
const TOO_MANY = `最多添加${MOST_PICTURES}张图片`;

const tell = (text: string) => CustomSnackBar.showCenterToast(text);

export class ArticleController implements Writing {
  readonly scope = new Scope();
  readonly draft: DraftKeeper;
  /**
   * Replaced as a whole and never changed in place, since MobX only watches the reference.
   */
  article: Article;
  readonly pictures: ArrivingPictures;
  #body: ArticleBody | undefined;

  /** `remember` stores where the draft lies, so that a reload finds it. */
  constructor(visit: DraftVisit, remember: (place: DraftPlace) => void) {
    // The keeper comes first, because the article starts from the draft that it finds.
    this.draft = new DraftKeeper(this, visit, remember);
    const { found } = this.draft;
    this.article = found ? articleIn(found) : EMPTY;
    const { sent } = this.article;
    // Unless the visit's place is held, an attempt in the draft counts as one of an earlier visit.
    // `takeBack` doesn't try to withdraw such an attempt.
    if (sent && !visit.place?.held)
      this.article = { ...this.article, sent: { ...sent, isFormer: true, isRetried: false } };
    // The callback looks up the body when it runs, because the editor only arrives later, with
    // `begin`.
    this.pictures = new ArrivingPictures(this.scope, (name) => this.#body?.removePictures([name]));
    makeAutoObservable(this, { article: observableRef, pictures: false });
  }

  onOpen(): void {
    this.draft.begin();
  }

  // These values have getters of their own, so that typing in one field doesn't redraw the others.
  get title(): string {
    return this.article.title;
  }

  get city(): Article["city"] {
    return this.article.city;
  }

  /**
   * The article's parts with each picture's name replaced by its present place, as needed outside
   * this editor.
   */
  private get parts(): readonly Insert[] {
    return this.article.parts.map(({ insert }) =>
      typeof insert === "string"
        ? { insert }
        : { insert: { image: this.pictures.placeOf(insert.image) } },
    );
  }

  get isAi(): PublishRequest["isAi"] {
    return isAiIn(this.article);
  }

  /** Line breaks don't count, and a picture counts as one character. */
  get length(): number {
    return countCharacters(seenIn(asText(this.article.parts)));
  }

  get isReady(): boolean {
    return this.title.trim() !== "" && !this.pictures.progress;
  }

  /**
   * Spaces alone don't make a title, but a single picture makes a body, as it counts toward the
   * length.
   */
  get isBegun(): boolean {
    return this.title.trim() !== "" || this.length > 0;
  }

  /**
   * Since `changes` are spread last, a caller that passes `sent` sets the record itself and
   * thereby leaves out the outdated mark. Other changes add the mark, which makes `send` withdraw
   * the former post first.
   */
  edit(changes: Partial<Article>): void {
    const { sent } = this.article;
    this.article = { ...this.article, sent: sent && { ...sent, isOutdated: true }, ...changes };
  }

  /**
   * Connects the editor once it exists. The autorun shows the pictures at once and again whenever
   * the article or the look of a picture changes; the caller must call the returned function to
   * stop it.
   */
  begin(body: ArticleBody): () => void {
    this.#body = body;
    this.pictures.follow(picturesIn(this.article.parts));
    return autorun(() => this.showPictures());
  }

  private showPictures(): void {
    for (const name of picturesIn(this.article.parts))
      this.#body?.showPicture(name, this.pictures.lookOf(name));
  }

  /**
   * Takes over the editor's text. Equal parts don't reach `edit`, because that would mark an
   * attempt as outdated without a real change.
   */
  readBody(): void {
    const parts = this.#body?.parts;
    if (!parts) return;
    // Pasting a picture over itself makes a new element for it, but leaves the text as it was.
    if (JSON.stringify(parts) === JSON.stringify(this.article.parts)) return this.showPictures();
    this.edit({ parts });
    this.pictures.follow(picturesIn(parts));
  }

  async addPictures(): Promise<void> {
    const body = this.#body;
    if (!body || !session.requireLogin()) return;
    await body.holdPlace();
    // Reads the body before counting, so that the room is that of the text now in the editor.
    this.readBody();
    const room = MOST_PICTURES - picturesIn(this.article.parts).length;
    if (room <= 0) return tell(TOO_MANY);
    const chosen = await choosePictures(room);
    // The page may have closed while the writer was choosing.
    if (chosen.length === 0 || this.scope.ended) return;
    // Choices with a `url` are noted as generated, while chosen files are taken in under a name.
    this.takeAsGenerated(chosen.flatMap((one) => ("url" in one ? one.url : [])));
    body.insertPictures(
      chosen.map((one) => ("url" in one ? one.url : this.pictures.take(one.file))),
    );
  }

  /** Leaves out pictures that can't be pasted or are too many, with a message. */
  admit(pasted: readonly Insert[], others: number): readonly Insert[] {
    const pictures = picturesIn(pasted);
    if (pictures.length === 0) return pasted;
    if (!session.requireLogin()) return [];
    const room = Math.max(MOST_PICTURES - others, 0);
    // Gives one entry for each picture within the room, undefined where it can't be taken. With
    // room for 1 and 2 pasted, `names` has 1 entry.
    const names = pictures.slice(0, room).map((address) => this.pictures.takePasted(address));
    if (pictures.length > room) tell(TOO_MANY);
    else if (names.includes(undefined)) tell("有图片无法粘贴，请先保存到相册再添加");
    return pasted.flatMap(({ insert }): Insert | [] => {
      if (typeof insert === "string") return { insert };
      // Pictures come in the same order as `names`, so each takes the next entry. Once the entries
      // run out, `shift` gives undefined and the picture is dropped like one that failed.
      const image = names.shift();
      return image ? { insert: { image } } : [];
    });
  }

  /** Notes that these pictures are by an AI, and drops an earlier declaration that no AI was involved. */
  private takeAsGenerated(urls: readonly string[]): void {
    if (urls.length === 0) return;
    const { declared, generated } = this.article;
    this.edit({
      generated: [...generated, ...urls],
      declared: declared === 1 ? undefined : declared,
    });
  }

  /**
   * Resolves to true only if the hand-over succeeded, which tells the page to close. Failures
   * become a message and false instead of a rejection, without a message if the page has already
   * closed.
   */
  async publish(): Promise<boolean> {
    this.readBody();
    const problem = this.problem;
    if (problem) tell(problem);
    if (problem || !session.requireLogin()) return false;
    try {
      const isOut = await this.draft.handOver((once) => this.send(once));
      if (isOut) tell("发布成功");
      return isOut;
    } catch (error) {
      if (!this.scope.ended) tell(`发布失败：${messageOf(error)}`);
      return false;
    }
  }

  /**
   * Brings the article up to date with the editor and waits for its pictures to be kept.
   */
  async prepared(): Promise<void> {
    this.readBody();
    await this.pictures.kept;
  }

  /**
   * Tries to undo an attempt to publish, and returns a warning if the post may still exist. An
   * attempt of an earlier visit is left alone and gives a warning only if it was retried in this
   * one.
   */
  async takeBack(): Promise<string | undefined> {
    const { sent } = this.article;
    if (sent?.isFormer) return sent.isRetried ? DRAFT_IN_DOUBT : undefined;
    // A page closes by itself when somebody else signs in, who can't withdraw the writer's post.
    if (!this.scope.ended) await this.withdraw().catch(() => {});
    // A successful withdrawal clears `sent`, so a record that is still here means doubt.
    return this.article.sent && DRAFT_IN_DOUBT;
  }

  private async withdraw(): Promise<void> {
    const { sent } = this.article;
    if (sent && (await withdrawPost(sent.once, sent.trace))) this.edit({ sent: undefined });
  }

  /**
   * The first reason not to publish, or undefined. Uploads are checked first, since `writeArticle`
   * leaves out pictures that are still on the phone. A body of exactly 20,000 characters passes,
   * and 20,001 is refused.
   */
  private get problem(): string | undefined {
    if (this.pictures.progress) return "图片上传中，请稍后发布";
    const mistake = textMistake("帖子标题", this.title.trim(), LONGEST_TITLE);
    if (mistake) return mistake;
    if (!writeArticle(this.parts)) return "请输入帖子内容";
    if (this.length > LONGEST_BODY) return `帖子内容不能超过${LONGEST_BODY}个字`;
    return undefined;
  }

  get written(): DraftContent {
    return draftOf({ ...this.article, parts: this.parts });
  }

  /**
   * Creates the post for a decision to publish. An unchanged former attempt is repeated with its
   * key, cover and starting time; otherwise the key comes from `decision`.
   */
  private async send(decision: Decision): Promise<void> {
    // Read before the first wait, as somebody else may have signed in by the time the draft is
    // deleted.
    const owner = session.currentUser?.id;
    if (this.article.sent?.isOutdated) await this.withdraw();
    const { parts } = this;
    const { title, city } = this.article;
    const description = writeArticle(parts);
    // A picture used twice is listed once here, but stays in both places in the description.
    const mediaUrls = [...new Set(picturesIn(parts))];
    const former = this.article.sent?.isOutdated ? undefined : this.article.sent;
    // A retry keeps its cover, so none is drawn or uploaded again. Otherwise the first picture
    // serves, and only an article without pictures gets a drawn cover.
    const coverUrl =
      former?.coverUrl ?? mediaUrls[0] ?? (await this.drawnCover(title.trim(), description));
    const since = former?.trace?.since ?? now();
    const trace = { title: title.trim(), fileUrl: coverUrl, since };
    const { once = underKey(decision), isFormer } = former ?? {};
    const sent = { once, coverUrl, trace, isFormer, isRetried: isFormer };
    // The record must be in the article before the draft is held and the request goes out, so that
    // the key isn't lost with the answer. A draft that can't be held doesn't stop the publishing.
    this.edit({ sent });
    await this.draft.hold().catch(() => {});
    const post = {
      title: title.trim(),
      description,
      mediaUrls,
      isAi: this.isAi,
      contentType: "IMAGE_TEXT",
      coverUrl,
      scope: PUBLISH_SCOPE.circle,
      adcode: city.adcode,
    } as const;
    try {
      // The time is passed only for a repeated attempt; a first one gives undefined.
      const create = () => createPostOnce(post, { once }, former && since);
      await withRetries(create, this.scope.signal);
    } catch (error) {
      // The former post was withdrawn, so its key is of no more use. With `sent` cleared, the
      // second run has no former attempt and can't come through here again.
      if (former && wasWithdrawn(error)) {
        this.edit({ sent: undefined });
        return this.send(decision);
      }
      // Keeps the key for a retry and closes the span of time in which the post may have been
      // created.
      this.edit({ sent: { ...sent, trace: { ...trace, until: now() } } });
      throw error;
    }
    // The post exists, even if deleting its draft fails.
    await postDrafts.letGo(this.draft.drafts, owner).catch(() => {});
  }

  private async drawnCover(title: string, description: string): Promise<string> {
    const cover = await drawCover(title, readArticle(description).text);
    return uploadFile(cover, { signal: this.scope.signal });
  }
}
