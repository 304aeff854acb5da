/*
 * Holds the form for publishing an episode's video, and picks covers, publishes and downloads.
 * Publishing checks the form, takes a decision from the tap, asks if the video is already out,
 * sees to a cover and then sends everything under a request key. The difference between form and
 * settled tells what the person has edited, and so what must be kept for the next visit. If an
 * attempt fails with an unclear outcome, a trace stays in the controller, so that the next attempt
 * can replace a post that may exist.
 */
import { compareStructural, makeAutoObservable, observableRef, runInAction } from "mobx";
import { isPassing, messageOf } from "../../../api/ApiError";
import { session } from "../../../api/Session";
import {
  type EpisodeVideo,
  generateVideoCover,
  isVideoPublished,
  publishVideoToPlatform,
} from "../../../api/videoPublish";
import { bestEffort } from "../../../kernel/bestEffort";
import { now } from "../../../kernel/clock";
import { type Decision, underKey } from "../../../kernel/Decision";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { type KeptRequestKey, RequestKey } from "../../../kernel/RequestKey";
import { Scope } from "../../../kernel/Scope";
import { tapGuard } from "../../../kernel/TapGuard";
import { downloadFile } from "../../../media/downloadFile";
import { firstFrame } from "../../../media/firstFrame";
import { limitImageSize } from "../../../media/limitImageSize";
import { storedMedia } from "../../../media/storedMedia";
import { picker } from "../../../platform/picker";
import { readLocalFile } from "../../../platform/readLocalFile";
import { newPosts } from "../../../posts/newPosts";
import { deleteArrived, isOutSince, type Trace } from "../../../posts/publish/withdrawPost";
import { OwnedList } from "../../../saved/OwnedList";
import { Unsent } from "../../../saved/Unsent";
import type { EpisodeVisit } from "../../../scripts/scriptPages";
import { mergeForm } from "../../../scripts/merge";
import { ownCopies } from "../../../upload/ownCopies";
import { uploadFile } from "../../../upload/uploadFile";
import { withRetries } from "../../../upload/withRetries";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { decide, decideByTap } from "../../../ui/decide";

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

const DAY_MS = 24 * 60 * 60_000;
const AGAIN = { title: "再次发布", text: "该视频已发布，要再发布一次吗？" };

/** The episode videos that each person has published from this device. Only read if the server can't tell. */
const publishedHere = new OwnedList("published_videos", (record) => ({ url: record.text("url") }));

interface FilmForm {
  readonly title: string;
  readonly description: string;
  /** The tags as typed. */
  readonly tags: string;
  readonly category: string;
  readonly isPublic: boolean;
  readonly coverUrl: string;
  /** The path of a cover that was chosen on the phone, until it is uploaded. Empty if there is none. */
  readonly ownCover: string;
}

interface UnsentFilm {
  readonly form: FilmForm;
  /**
   * Stored along with the form, because only the two together show a later visit which fields were
   * edited.
   */
  readonly settled: FilmForm;
  /**
   * Kept so that a later visit can go on with the key of an attempt that was never settled.
   */
  readonly key: KeptRequestKey;
}

export class EpisodeController {
  readonly scope = new Scope();
  readonly isKept = true;
  /**
   * Publishing, picking a cover and downloading each have a guard of their own, so a download can
   * run beside a publication, and each button shows its own state.
   */
  readonly publishing = new OneAtATime();
  readonly pickingCover = new OneAtATime();
  readonly downloading = new OneAtATime();
  form: FilmForm;
  /** Whether the video is published: since before this visit, or just now. */
  publication: "none" | "earlier" | "new" = "none";
  /**
   * What edits are measured against: first the values from the episode, later the form as last
   * published.
   */
  settled: FilmForm;
  readonly #visit: EpisodeVisit;
  readonly #unsent: Unsent;
  readonly #key = new RequestKey();
  /** Identifies the post that a failed attempt of this visit may have created. */
  #trace: (Trace & { readonly video: EpisodeVideo }) | undefined;

  constructor(visit: EpisodeVisit) {
    this.#visit = visit;
    const first = firstFormOf(visit);
    this.form = this.settled = first;
    // Forms are replaced as a whole and never changed in place, so it is enough for MobX to watch
    // the references.
    makeAutoObservable(this, { form: observableRef, settled: observableRef });
    // Needs the visit and the first form in place, since it works with the episode's id and with
    // the state of this controller. It must also come before the merge, which expects any restored
    // form to be there already.
    this.#unsent = new Unsent(() => `film/${this.episodeId}`, this);
    // The episode may have changed since the last visit. Fields that the person hasn't edited take the new
    // values.
    this.form = mergeForm(this.settled, this.form, first);
    // Must follow the merge, which compares with the old settled form. For example, an untouched
    // description "旧信" becomes "两封旧信", while an edited title stays.
    this.settled = first;
  }

  onOpen(): void {
    this.scope.add(this.#unsent.keep());
    // This search only lets the notice appear early, so nothing waits for it. Without a trace,
    // send searches again before it publishes.
    if (this.videoUrl) bestEffort(this.findPost());
  }

  /**
   * An empty address in the visit falls through to the episode's final video. If both are missing
   * the result is empty, and the page shows no form.
   */
  get videoUrl(): string {
    return this.#visit.videoUrl || this.#visit.episode?.finalVideoUrl || "";
  }

  /** Whether the form has changes that aren't published. */
  get isBegun(): boolean {
    return !compareStructural(this.form, this.settled);
  }

  /**
   * Undefined means that there is nothing to keep. A form without edits is still kept while a
   * request key is in use, as after an attempt whose answer was lost.
   */
  get unsent(): UnsentFilm | undefined {
    const { form, settled, isBegun } = this;
    const key = this.#key.kept;
    return isBegun || key.key ? { form, settled, key } : undefined;
  }

  get isSending(): boolean {
    return this.publishing.isBusy;
  }

  /**
   * The defaults build on one another: a missing form falls back to settled, and a missing settled
   * to the present one. Called without anything, this drops all edits and the key.
   */
  resume({ settled = this.settled, form = settled, key = {} }: Partial<UnsentFilm> = {}): void {
    this.settled = settled;
    this.form = form;
    this.#key.kept = key;
  }

  edit(changes: Partial<FilmForm>): void {
    this.form = { ...this.form, ...changes };
  }

  async pickCover(): Promise<void> {
    try {
      const picked = await picker.pickImage();
      if (!picked) return;
      // The guard starts after the picker has closed, so it covers only shrinking and copying the
      // picture.
      await this.pickingCover.run(async () => {
        const cover = await limitImageSize(picked);
        // Only the path of our own copy goes into the form. The upload waits until the video is
        // published, and coverUrl stays untouched until then.
        this.edit({ ownCover: await ownCopies.keep(cover) });
      });
      CustomSnackBar.showCenterToast("封面已选择");
    } catch (error) {
      CustomSnackBar.showCenterToast(`选择封面失败：${messageOf(error)}`);
    }
  }

  async publish(): Promise<void> {
    const problem = this.problem;
    if (problem) return CustomSnackBar.showCenterToast(problem);
    const once = decideByTap();
    // The tap gave no decision, as with the second tap of a double tap, so this ends without a
    // message.
    if (!once) return;
    try {
      // The result is false if the person was asked about publishing again and declined, and then
      // no success is announced.
      const isOut = await this.publishing.run(() => this.send(once));
      if (isOut) CustomSnackBar.showCenterToast("视频发布成功！");
    } catch (error) {
      CustomSnackBar.showCenterToast(
        error instanceof MissingCover ? error.message : `发布失败：${messageOf(error)}`,
      );
    }
  }

  download(): Promise<void> {
    return this.downloading.run(async () => {
      // Slashes are taken out because they would act as folders in the file name. The time in the
      // name keeps repeated downloads apart.
      const id = (this.#visit.episodeId || "unknown").replace(/[/\\]/g, "");
      const name = `episode_${id}_${now()}.mp4`;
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

  /**
   * The first thing that keeps the form from being sent, or undefined if nothing does. A title of
   * blanks counts as missing.
   */
  private get problem(): string | undefined {
    if (!this.form.title.trim()) return "请输入视频标题";
    return this.episodeId ? undefined : "缺少剧集ID，无法发布视频";
  }

  /**
   * Both what is sent and what two attempts are compared by. As the texts are trimmed, an extra
   * blank around the title doesn't make it a different video.
   */
  private get video(): EpisodeVideo {
    const { title, description, tags, category, isPublic, coverUrl } = this.form;
    return {
      episodeId: this.episodeId,
      title: title.trim(),
      description: description.trim(),
      tags: tagsIn(tags),
      category,
      isPublic,
      videoUrl: this.videoUrl,
      coverUrl,
    };
  }

  /**
   * Answers whether the video went out. A failure is passed on to publish, but only after the
   * trace and the key have been brought in line with it.
   */
  private async send(decision: Decision): Promise<boolean> {
    // Noted before the first wait, so that the whole attempt belongs to the person who began it,
    // even if the account changes meanwhile.
    const author = session.currentUser?.id;
    const former = this.#trace;
    // With a trace, this attempt continues one that was already decided on in this visit, so the
    // person isn't asked again.
    const once = former ? decision : await this.askAboutPost(decision);
    if (!once) return false;
    await this.prepareCover();
    // Read only after the cover is prepared, since that step can change coverUrl. The same
    // snapshot is sent, compared and finally settled.
    const { form, video } = this;
    // An earlier attempt may have published the video with other details. Deletes that post, since the
    // new one replaces it.
    if (former && !compareStructural(former.video, video)) await deleteArrived(former, once);
    // The start of the first unclear attempt is carried along, so the period to search for a post
    // covers all attempts since.
    const since = former?.since ?? now();
    const trace = { video, title: video.title, fileUrl: video.videoUrl, since };
    this.#trace = trace;
    // Made outside the function below, so every retry goes out under the same key.
    const sent = underKey(once, this.#key.for(video));
    // The person may have signed out meanwhile.
    const publish = async () => {
      // Being inside the retried function, this check is repeated before each try.
      session.insistOn(author, "请重新发布");
      return publishVideoToPlatform(video, sent);
    };
    try {
      const postId = await withRetries(publish, this.scope.signal);
      // A private video isn't announced among the new posts.
      if (postId && form.isPublic) newPosts.send(postId);
      this.#trace = undefined;
    } catch (failure) {
      // If the answer was lost or the page was closed, the video may be published in spite of the failure.
      const mayBeOut = isPassing(failure) || this.scope.ended;
      this.#trace = mayBeOut ? { ...trace, until: now() } : undefined;
      // After a clear refusal the next attempt starts afresh. After an unclear failure the key
      // stays, as does the trace that leads to the possible post.
      if (!mayBeOut) this.#key.renew();
      throw failure;
    }
    bestEffort(publishedHere.change((videos) => [...videos, { url: video.videoUrl }], author));
    // Settles the form that was sent rather than the present one, so an edit made meanwhile would
    // still count as unpublished.
    this.settle(form);
    // The button stays, so a quick second tap would offer to publish the video again.
    tapGuard.noteChange();
    return true;
  }

  /**
   * Gives the decision to go on with, or undefined if the person declines. The first decision is
   * enough if no post is found; otherwise the answer to the question takes its place.
   */
  private async askAboutPost(decision: Decision): Promise<Decision | undefined> {
    await this.findPost();
    if (this.publication === "none") return decision;
    const again = await decide(AGAIN);
    // A deliberate second post needs a key of its own, as under the old one it could pass for a
    // repeat of the first request.
    if (again) this.#key.renew();
    return again;
  }

  private async findPost(): Promise<void> {
    // Only null or undefined from the server leads on to the device's list and then to a search of
    // the last 24 hours. A plain false is final.
    const isPublished =
      (await isVideoPublished(this.videoUrl)) ??
      (publishedHere.read().some(({ url }) => url === this.videoUrl) ||
        // An earlier visit may have published the video without receiving the answer.
        (await isOutSince(this.videoUrl, now() - DAY_MS)));
    // This code runs after a wait, outside the action that MobX made of the method, so the change
    // needs an action of its own.
    runInAction(() => {
      // If a post is found, "new" is left alone, since the post may be the one just published
      // here.
      if (!isPublished) this.publication = "none";
      else if (this.publication === "none") this.publication = "earlier";
    });
  }

  /**
   * With the key renewed and both forms equal, there is nothing left to keep for a later visit.
   */
  private settle(form: FilmForm): void {
    this.publication = "new";
    this.settled = form;
    this.#key.renew();
  }

  /**
   * A cover from the phone comes first, then the address already in the form. Only without either
   * is one made from the video.
   */
  private async prepareCover(): Promise<void> {
    const { coverUrl, ownCover } = this.form;
    if (ownCover) return this.sendCover(ownCover);
    if (coverUrl) return;
    // The first frame is the fallback for a failed call. If neither way yields a cover, the
    // attempt ends with a message instead of a post without one.
    const made = await generateVideoCover(this.videoUrl).catch(() => frameOf(this.videoUrl));
    if (!made) throw new MissingCover("请先为视频选择或生成封面图");
    this.takeMade(made);
  }

  private async sendCover(path: string): Promise<void> {
    const cover = await readLocalFile(path);
    const coverUrl = cover && (await uploadFile(cover));
    // If the file is gone, its path is cleared as well, so the next attempt can turn to coverUrl
    // or a made cover. If the upload throws, this line isn't reached and the path stays for
    // another try.
    this.edit({ ownCover: "", ...(coverUrl && { coverUrl }) });
    if (!coverUrl) throw new MissingCover("封面图片已不在手机上，请重新选择");
    // The copy may go only now that the upload has given an address, because a failed upload needs
    // it again.
    bestEffort(ownCopies.delete(path));
  }

  /** A cover made from the video doesn't count as an edit. */
  private takeMade(coverUrl: string): void {
    this.settled = { ...this.settled, coverUrl };
    this.edit({ coverUrl });
  }
}

function firstFormOf({ episode }: EpisodeVisit): FilmForm {
  // The defaults here apply to undefined only, so the two fields that may be null are caught once
  // more below.
  const { title = "", description = "", thumbnailUrl = "" } = episode ?? {};
  return {
    title,
    description: description ?? "",
    coverUrl: thumbnailUrl ?? "",
    ownCover: "",
    tags: "",
    category: CATEGORIES[0],
    isPublic: true,
  };
}

/**
 * Splits at the Western comma, the Chinese comma and the enumeration comma, and drops empty parts:
 * "古, 海、" gives ["古", "海"].
 */
const tagsIn = (text: string) =>
  text
    .split(/[,，、]/)
    .map((tag) => tag.trim())
    .filter(Boolean);

/**
 * Undefined if the video yields no frame, which prepareCover then reports as a missing cover.
 */
async function frameOf(videoUrl: string): Promise<string | undefined> {
  const frame = await firstFrame(storedMedia.normalizePlaybackUrl(videoUrl));
  return frame && uploadFile(frame);
}

/**
 * Marks a failure whose message is complete in itself, so publish shows it without the prefix that
 * other errors get.
 */
class MissingCover extends Error {}
