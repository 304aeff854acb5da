import { autorun, makeAutoObservable, observableRef, runInAction } from "mobx";
import { isPassing, messageOf } from "../../../api/ApiError";
import { session } from "../../../api/Session";
import type { EpisodeVisit, FilmForm, UnansweredPost } from "../../../scripts/episodePage";
import {
  generateVideoCover,
  isVideoPublished,
  publishVideoToPlatform,
} from "../../../api/videoPublish";
import { bestEffort } from "../../../kernel/bestEffort";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { RequestKey } from "../../../kernel/RequestKey";
import { Scope } from "../../../kernel/Scope";
import { downloadFile } from "../../../media/downloadFile";
import { firstFrame } from "../../../media/firstFrame";
import { limitImageSize } from "../../../media/limitImageSize";
import { storedMedia } from "../../../media/storedMedia";
import { picker } from "../../../platform/picker";
import { newPosts } from "../../../posts/newPosts";
import { deleteArrived, isOutSince } from "../../../posts/publish/withdrawPost";
import { OwnedList } from "../../../saved/OwnedList";
import { uploadFile } from "../../../upload/uploadFile";
import { withPatience } from "../../../upload/withPatience";
import { confirm } from "../../../ui/confirm";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

export const CATEGORIES = [
  "剧情",
  "喜剧",
  "爱情",
  "悬疑",
  "科幻",
  "动作",
  "恐怖",
  "纪录片",
  "其他",
] as const;

const LONGEST_COVER_SIDE = 1920;
/** Often enough for whoever types, and seldom enough for the browser. */
const KEEP_AFTER_MS = 300;
const DAY_MS = 24 * 60 * 60_000;
const AGAIN = { title: "再次发布", text: "该视频已发布，要再发布一次吗？" };

/** What each person has published from this device, for servers that can't be asked. */
const publishedHere = new OwnedList("published_videos", (record) => ({ url: record.text("url") }));

/** Publishes the finished video of an episode, or hands it to the phone. */
export class EpisodeController {
  readonly scope = new Scope();
  readonly publishing = new OneAtATime();
  readonly pickingCover = new OneAtATime();
  readonly downloading = new OneAtATime();
  form: FilmForm;
  /** Whether the video is out: since before this visit, or just now. */
  post: "none" | "earlier" | "new";
  /** The form as the last post has it, or as it was at first. */
  settled: FilmForm;
  readonly #visit: EpisodeVisit;
  readonly #keep: (visit: EpisodeVisit) => void;
  readonly #key: RequestKey;
  #unanswered: UnansweredPost | undefined;

  /** `keep` has a reload open the form as it is. */
  constructor(visit: EpisodeVisit, keep: (visit: EpisodeVisit) => void) {
    this.#visit = visit;
    this.#keep = keep;
    this.#key = new RequestKey(visit.kept?.key);
    this.#unanswered = visit.kept?.unanswered;
    this.post = visit.kept?.isOut ? "earlier" : "none";
    this.settled = visit.kept?.settled ?? firstFormOf(visit);
    this.form = visit.kept?.form ?? this.settled;
    makeAutoObservable(this, { form: observableRef, settled: observableRef });
  }

  onOpen(): void {
    this.scope.add(autorun(() => this.#remember(), { delay: KEEP_AFTER_MS }));
    if (this.videoUrl) bestEffort(this.findPost());
  }

  get videoUrl(): string {
    return this.#visit.videoUrl || this.#visit.episode?.finalVideoUrl || "";
  }

  /** Something was typed that no post has yet. */
  get isEdited(): boolean {
    return JSON.stringify(this.form) !== JSON.stringify(this.settled);
  }

  edit(changes: Partial<FilmForm>): void {
    this.form = { ...this.form, ...changes };
  }

  async pickCover(): Promise<void> {
    try {
      const picked = await picker.pickImage();
      if (!picked) return;
      await this.pickingCover.run(async () => {
        const cover = await limitImageSize(picked, LONGEST_COVER_SIDE);
        const { fileUrl } = await uploadFile(cover, { signal: this.scope.signal });
        this.edit({ coverUrl: fileUrl });
      });
      CustomSnackBar.showCenterToast("封面已选择");
    } catch (error) {
      if (!this.scope.ended) CustomSnackBar.showCenterToast(`选择封面失败：${messageOf(error)}`);
    }
  }

  async publish(): Promise<void> {
    const problem = this.problem;
    if (problem) return CustomSnackBar.showCenterToast(problem);
    try {
      const isOut = await this.publishing.run(() => this.send());
      if (isOut) CustomSnackBar.showCenterToast("视频发布成功！");
    } catch (error) {
      CustomSnackBar.showCenterToast(
        error instanceof MissingCover ? error.message : `发布失败：${messageOf(error)}`,
      );
    }
  }

  download(): Promise<void> {
    return this.downloading.run(async () => {
      const id = (this.#visit.episodeId || "unknown").replace(/[/\\]/g, "");
      const name = `episode_${id}_${Date.now()}.mp4`;
      try {
        const isSaved = await downloadFile(name, this.videoUrl);
        if (isSaved) CustomSnackBar.showCenterToast(`视频下载完成：${name}`);
      } catch (error) {
        CustomSnackBar.showCenterToast(`下载失败：${messageOf(error)}`);
      }
    });
  }

  private get episodeId(): string {
    return this.#visit.episodeId || this.#visit.episode?.id || "";
  }

  private get problem(): string | undefined {
    if (!this.form.title.trim()) return "请输入视频标题";
    return this.episodeId ? undefined : "缺少剧集ID，无法发布视频";
  }

  /** Tells whether a post was made. */
  private async send(): Promise<boolean> {
    if (!this.#unanswered && !(await this.mayPublish())) return false;
    await this.prepareCover();
    const { form } = this;
    const video = {
      ...form,
      episodeId: this.episodeId,
      title: form.title.trim(),
      description: form.description.trim(),
      tags: tagsIn(form.tags),
      videoUrl: this.videoUrl,
    };
    const once = this.#key.for(video);
    const former = this.#unanswered;
    // What it may have published has other words by now: this one takes its place.
    if (former && former.once !== once) await deleteArrived(former.trace);
    const since = former?.trace.since ?? Date.now();
    const trace = { title: video.title, fileUrl: video.videoUrl, since };
    this.#unanswered = { once, trace };
    // A reload while the answer is under way must not lose the key.
    this.#remember();
    const author = session.currentUser?.id;
    try {
      const publish = () => publishVideoToPlatform(video, once);
      const postId = await withPatience(publish, this.scope.signal);
      if (postId && form.isPublic) newPosts.send(postId);
      this.#unanswered = undefined;
    } catch (failure) {
      const until = Date.now();
      this.#unanswered = isPassing(failure) ? { once, trace: { ...trace, until } } : undefined;
      throw failure;
    }
    bestEffort(publishedHere.change((videos) => [...videos, { url: video.videoUrl }], author));
    this.#key.renew();
    this.settle(form);
    this.#remember();
    return true;
  }

  /** The person may have published the video before, from here or elsewhere. */
  private async mayPublish(): Promise<boolean> {
    await this.findPost();
    if (this.post === "none") return true;
    if (!(await confirm(AGAIN))) return false;
    this.#key.renew();
    return true;
  }

  private async findPost(): Promise<void> {
    const isPublished =
      (await isVideoPublished(this.videoUrl)) ??
      (publishedHere.read().some(({ url }) => url === this.videoUrl) ||
        // An earlier visit may have ended without an answer.
        (await isOutSince(this.videoUrl, Date.now() - DAY_MS)));
    runInAction(() => {
      if (!isPublished) this.post = "none";
      else if (this.post === "none") this.post = "earlier";
    });
  }

  private settle(form: FilmForm): void {
    this.post = "new";
    this.settled = form;
  }

  /** Without one, makes it from the video. */
  private async prepareCover(): Promise<void> {
    if (this.form.coverUrl) return;
    const made = await generateVideoCover(this.videoUrl).catch(() => frameOf(this.videoUrl));
    if (!made) throw new MissingCover("请先为视频选择或生成封面图");
    this.edit({ coverUrl: made });
  }

  #remember(): void {
    const { form, settled } = this;
    const isOut = this.post !== "none";
    const kept = { form, settled, key: this.#key.kept, isOut, unanswered: this.#unanswered };
    // The browser keeps plain data only, and an episode comes as more than that.
    this.#keep(JSON.parse(JSON.stringify({ ...this.#visit, kept })) as EpisodeVisit);
  }
}

function firstFormOf({ episode }: EpisodeVisit): FilmForm {
  const { title = "", description = "", thumbnailUrl = "" } = episode ?? {};
  return {
    title,
    description: description ?? "",
    coverUrl: thumbnailUrl ?? "",
    tags: "",
    category: CATEGORIES[0],
    isPublic: true,
  };
}

const tagsIn = (text: string) =>
  text
    .split(/[,，、]/)
    .map((tag) => tag.trim())
    .filter(Boolean);

async function frameOf(videoUrl: string): Promise<string | undefined> {
  const frame = await firstFrame(storedMedia.normalizePlaybackUrl(videoUrl));
  return frame && (await uploadFile(frame)).fileUrl;
}

class MissingCover extends Error {}
