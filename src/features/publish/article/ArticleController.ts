import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { session } from "../../../api/Session";
import { Scope } from "../../../kernel/Scope";
import { filesInUse } from "../../../media/filesInUse";
import { postFiles } from "../../../media/postFiles";
import { LocalFileError } from "../../../upload/uploadErrors";
import { readLocalFile } from "../../../platform/readLocalFile";
import { readArticle } from "../../../posts/article";
import { countCharacters } from "../../../ui/format/countCharacters";
import type { PublishRequest } from "../../../posts/publish/PublishRequest";
import { PUBLISH_SCOPE, wasWithdrawn } from "../../../posts/publish/createPost";
import { createPostOnce } from "../../../posts/publish/createPostOnce";
import { DRAFT_IN_DOUBT, withdrawPost } from "../../../posts/publish/withdrawPost";
import { overBreaks } from "../../../upload/overBreaks";
import { endingOf } from "../../../upload/fileTypes";
import { withPatience } from "../../../upload/withPatience";
import { uploadFile } from "../../../upload/uploadFile";
import { type DraftContent, postDrafts } from "../../../saved/postDrafts";
import {
  DraftKeeper,
  type DraftPlace,
  type DraftVisit,
  type Writing,
} from "../../../ui/form/DraftKeeper";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type Chosen, choosePictures } from "../chooseMedia";
import { type Arriving, type Article, articleIn, draftOf, EMPTY, isAiIn } from "./Article";
import type { ArticleBody } from "./ArticleBody";
import { asText, picturesIn, seenIn, writeArticle } from "./articleRules";
import { drawCover } from "./drawCover";
import { LARGEST_UPLOAD_MB, largestUpload } from "../../../upload/uploadLimits";

export const LONGEST_TITLE = 20;
export const LONGEST_BODY = 20_000;
const MOST_PICTURES = 9;

const sizeOf = async (one: Chosen) => ("file" in one ? (await one.file).size : 0);
const isFile = (place: string) => place.startsWith("/");
const tell = (text: string) => CustomSnackBar.showCenterToast(text);

interface Upload {
  readonly current: number;
  readonly total: number;
  /** It goes on by itself once the network is back. */
  readonly isOffline?: boolean;
}

/** A long article while it is written. */
export class ArticleController implements Writing {
  readonly scope = new Scope();
  readonly draft: DraftKeeper;
  article: Article;
  /** How many pictures are on their way, and the one whose turn it is. */
  upload: Upload | undefined = undefined;
  #body: ArticleBody | undefined;
  /** Settles once the pictures chosen last belong to the article. */
  #arrival: Promise<void> = Promise.resolve();

  /** `remember` has a reload find the draft. */
  constructor(visit: DraftVisit, remember: (place: DraftPlace) => void) {
    this.draft = new DraftKeeper(this, visit, remember);
    const { found } = this.draft;
    this.article = found ? articleIn(found) : EMPTY;
    const { sent } = this.article;
    if (sent && !visit.place?.held)
      this.article = { ...this.article, sent: { ...sent, isFormer: true, isRetried: false } };
    makeAutoObservable(this, { article: observableRef, upload: observableRef });
  }

  onOpen(): void {
    this.draft.begin();
  }

  // Each by itself, so that a keystroke in one place redraws no other.
  get title(): string {
    return this.article.title;
  }

  get city(): Article["city"] {
    return this.article.city;
  }

  get isAi(): PublishRequest["isAi"] {
    return isAiIn(this.article);
  }

  /** In characters as a reader counts them; a picture is one. */
  get length(): number {
    return countCharacters(seenIn(asText(this.article.parts)));
  }

  get isReady(): boolean {
    return this.title.trim() !== "" && this.upload === undefined;
  }

  get isBegun(): boolean {
    return this.title.trim() !== "" || this.length > 0 || this.upload !== undefined;
  }

  edit(changes: Partial<Article>): void {
    const { sent } = this.article;
    this.article = { ...this.article, sent: sent && { ...sent, isOutdated: true }, ...changes };
  }

  begin(body: ArticleBody): void {
    this.#body = body;
    void this.bringPictures();
  }

  /** Takes over what stands in the editor. */
  follow(body: ArticleBody): void {
    this.edit({ parts: body.parts });
  }

  async addPictures(): Promise<void> {
    const body = this.#body;
    if (this.upload) return tell("图片上传中，请稍候");
    if (!body || !session.requireLogin()) return;
    const place = body.place;
    const room = MOST_PICTURES - picturesIn(this.article.parts).length;
    if (room <= 0) return tell(`最多添加${MOST_PICTURES}张图片`);
    const chosen = await choosePictures(room);
    if (chosen.length === 0 || this.scope.ended) return;
    this.takeAsGenerated(chosen.flatMap((one) => ("url" in one ? one.url : [])));
    this.setUpload({ current: 1, total: chosen.length });
    await (this.#arrival = this.receive(chosen, place));
    await this.bringPictures();
  }

  /** Whoever said that no AI had a part in it didn't speak of these. */
  private takeAsGenerated(urls: readonly string[]): void {
    if (urls.length === 0) return;
    const { declared, generated } = this.article;
    this.edit({
      generated: [...generated, ...urls],
      declared: declared === 1 ? undefined : declared,
    });
  }

  /** Puts the pictures where a reload and a draft find them. */
  private async receive(chosen: readonly Chosen[], at: number): Promise<void> {
    try {
      const sizes = await Promise.all(chosen.map(sizeOf));
      if (Math.max(...sizes) > largestUpload("picture"))
        tell(`从相册中发表的图片不能超过${LARGEST_UPLOAD_MB.picture}MB`);
      else this.edit({ arriving: { at, pictures: await this.placesOf(chosen) } });
    } catch (error) {
      tell(`图片上传失败：${messageOf(error)}`);
    }
    if (this.article.arriving) await this.draft.hold().catch(() => {});
    else this.setUpload(undefined);
  }

  private placesOf(chosen: readonly Chosen[]): Promise<string[]> {
    return Promise.all(chosen.map((one) => placeOf(one, this.scope)));
  }

  /** Uploads what was chosen, now or before a reload, and puts it where it was to go. */
  private async bringPictures(): Promise<void> {
    const { arriving } = this.article;
    if (!arriving) return;
    for (const place of arriving.pictures)
      if (isFile(place)) this.scope.add(filesInUse.hold(place));
    try {
      const urls = await this.uploaded(arriving);
      this.#body?.insertPictures(urls, arriving.at);
    } catch (error) {
      // Whoever left the page finds the pictures in the draft.
      if (this.scope.ended) return;
      tell(`图片上传失败：${messageOf(error)}`);
    }
    // In one step: the app may end before the editor tells of them.
    this.edit({ parts: this.#body?.parts ?? this.article.parts, arriving: undefined });
    this.setUpload(undefined);
  }

  /** Tells whether the article is out. */
  async publish(): Promise<boolean> {
    const problem = this.problem;
    if (problem) tell(problem);
    if (problem || !session.requireLogin()) return false;
    try {
      const isOut = await this.draft.handOver(() => this.send());
      if (isOut) tell("发布成功");
      return isOut;
    } catch (error) {
      if (!this.scope.ended) tell(`发布失败：${messageOf(error)}`);
      return false;
    }
  }

  prepared(): Promise<void> {
    return this.#arrival;
  }

  /** Without a network the draft remembers that the post may be there. */
  async takeBack(): Promise<string | undefined> {
    const { sent } = this.article;
    if (sent?.isFormer) return sent.isRetried ? DRAFT_IN_DOUBT : undefined;
    await this.withdraw().catch(() => {});
    return this.article.sent && DRAFT_IN_DOUBT;
  }

  /** Takes back what an earlier try may have published, and forgets that try once nobody can see it. */
  private async withdraw(): Promise<void> {
    const { sent } = this.article;
    if (sent && (await withdrawPost(sent.once, sent.trace))) this.edit({ sent: undefined });
  }

  private get problem(): string | undefined {
    const { title, parts } = this.article;
    if (this.upload) return "图片上传中，请稍后发布";
    if (!title.trim()) return "请输入帖子标题";
    if (countCharacters(title.trim()) > LONGEST_TITLE)
      return `帖子标题不能超过${LONGEST_TITLE}个字`;
    if (!writeArticle(parts)) return "请输入帖子内容";
    if (this.length > LONGEST_BODY) return `帖子内容不能超过${LONGEST_BODY}个字`;
    return undefined;
  }

  get written(): DraftContent {
    return draftOf(this.article);
  }

  private async send(): Promise<void> {
    const owner = session.currentUser?.id;
    if (this.article.sent?.isOutdated) await this.withdraw();
    const { title, parts, city } = this.article;
    const description = writeArticle(parts);
    const mediaUrls = [...new Set(picturesIn(parts))];
    const former = this.article.sent?.isOutdated ? undefined : this.article.sent;
    const coverUrl =
      former?.coverUrl ?? mediaUrls[0] ?? (await this.drawnCover(title.trim(), description));
    const since = former?.trace?.since ?? Date.now();
    const trace = { title: title.trim(), fileUrl: coverUrl, since };
    const { once = crypto.randomUUID(), isFormer } = former ?? {};
    const sent = { once, coverUrl, trace, isFormer, isRetried: isFormer };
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
      const create = () => createPostOnce(post, { once }, former && since);
      await withPatience(create, this.scope.signal);
    } catch (error) {
      if (former && wasWithdrawn(error)) {
        this.edit({ sent: undefined });
        return this.send();
      }
      this.edit({ sent: { ...sent, trace: { ...trace, until: Date.now() } } });
      throw error;
    }
    // The post is there, whatever becomes of its draft.
    await postDrafts.letGo(this.draft.drafts, owner).catch(() => {});
  }

  private async drawnCover(title: string, description: string): Promise<string> {
    const cover = await drawCover(title, readArticle(description).text);
    return (await uploadFile(cover, { signal: this.scope.signal })).fileUrl;
  }

  /** All of them or, if one fails, none. */
  private async uploaded({ at, pictures }: Arriving): Promise<readonly string[]> {
    const { signal } = this.scope;
    for (const [index, picture] of pictures.entries()) {
      if (!isFile(picture)) continue;
      const upload = { current: index + 1, total: pictures.length };
      const send = () => {
        this.setUpload(upload);
        return uploadPicture(picture, signal);
      };
      const onLost = () => this.setUpload({ ...upload, isOffline: true });
      pictures = pictures.with(index, await overBreaks(send, signal, onLost));
      // A reload sends only the others.
      this.edit({ arriving: { at, pictures } });
    }
    return pictures;
  }

  private setUpload(upload: ArticleController["upload"]): void {
    this.upload = upload;
  }
}

async function uploadPicture(path: string, signal: AbortSignal): Promise<string> {
  const file = await readLocalFile(path);
  if (!file) throw new LocalFileError("找不到可上传的本地文件");
  return (await uploadFile(file, { signal })).fileUrl;
}

/** A reload finds the file there; the phone's album would have to be asked again. */
async function placeOf(chosen: Chosen, scope: Scope): Promise<string> {
  if ("url" in chosen) return chosen.url;
  const file = await chosen.file;
  return postFiles.keep(`${crypto.randomUUID()}.${endingOf(file.name)}`, file, scope);
}
