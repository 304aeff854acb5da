import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import type { EpisodeVisit } from "../../../api/scripts/episodePage";
import { generateVideoCover, publishVideoToPlatform } from "../../../api/videoPublish";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { RequestKey } from "../../../kernel/RequestKey";
import { DownloadUtils } from "../../../media/DownloadUtils";
import { firstFrame } from "../../../media/firstFrame";
import { limitImageSize } from "../../../media/limitImageSize";
import { OssUrlHelper } from "../../../media/OssUrlHelper";
import { picker } from "../../../platform/picker";
import { uploadFile } from "../../../upload/uploadFile";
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
const AGAIN = { title: "再次发布", text: "该视频已发布，要再发布一次吗？" };

interface Form {
  readonly title: string;
  readonly description: string;
  /** As typed, with commas between them. */
  readonly tags: string;
  readonly category: string;
  readonly isPublic: boolean;
}

/** Publishes the finished video of an episode, or hands it to the phone. */
export class EpisodeController {
  form: Form;
  coverUrl: string;
  /** Goes before the episode's own cover. */
  pickedCover: File | undefined = undefined;
  state: "editing" | "publishing" | "published" = "editing";
  /** True from the first publishing on, also while the person edits further. */
  hasPublished = false;
  readonly downloading = new OneAtATime();
  readonly #visit: EpisodeVisit;
  readonly #key = new RequestKey();

  constructor(visit: EpisodeVisit) {
    const { title = "", description = "", thumbnailUrl = "" } = visit.episode ?? {};
    this.#visit = visit;
    this.form = { title, description, tags: "", category: CATEGORIES[0], isPublic: true };
    this.coverUrl = thumbnailUrl;
    makeAutoObservable(this, { form: observableRef, pickedCover: observableRef });
  }

  get videoUrl(): string {
    return this.#visit.videoUrl || this.#visit.episode?.finalVideoUrl || "";
  }

  /** What changed can be published again. */
  edit(changes: Partial<Form>): void {
    this.form = { ...this.form, ...changes };
    if (this.state === "published") this.state = "editing";
  }

  async pickCover(): Promise<void> {
    try {
      const picked = await picker.pickImage();
      if (!picked) return;
      this.showPicked(await limitImageSize(picked, LONGEST_COVER_SIDE));
      CustomSnackBar.showCenterToast("封面已选择");
    } catch (error) {
      CustomSnackBar.showCenterToast(`选择封面失败：${messageOf(error)}`);
    }
  }

  async publish(): Promise<void> {
    const problem = this.problem;
    if (problem) return CustomSnackBar.showCenterToast(problem);
    if (this.state === "publishing") return;
    if (this.state === "published" && !(await confirm(AGAIN))) return;
    this.enter("publishing");
    try {
      await this.prepareCover();
      const { title, description, tags, category, isPublic } = this.form;
      const video = {
        episodeId: this.episodeId,
        title: title.trim(),
        description: description.trim(),
        tags: tags
          .split(",")
          .map((tag) => tag.trim())
          .filter(Boolean),
        category,
        isPublic,
        videoUrl: this.videoUrl,
        coverUrl: this.coverUrl,
      };
      await publishVideoToPlatform(video, this.#key.for(video));
      this.#key.renew();
      this.enter("published");
      CustomSnackBar.showCenterToast("视频发布成功！");
    } catch (error) {
      this.enter("editing");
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
        const isSaved = await DownloadUtils.downloadFile(name, this.videoUrl);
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

  /** The picked one, the episode's own or, without either, one made from the video. */
  private async prepareCover(): Promise<void> {
    if (this.pickedCover) {
      const { fileUrl } = await uploadFile(this.pickedCover);
      return this.showCover(fileUrl);
    }
    if (this.coverUrl) return;
    const made = await generateVideoCover(this.videoUrl).catch(() => frameOf(this.videoUrl));
    if (!made) throw new MissingCover("请先为视频选择或生成封面图");
    this.showCover(made);
  }

  private showPicked(cover: File): void {
    this.pickedCover = cover;
    this.edit({});
  }

  private showCover(url: string): void {
    this.coverUrl = url;
    this.pickedCover = undefined;
  }

  private enter(state: EpisodeController["state"]): void {
    this.state = state;
    this.hasPublished ||= state === "published";
  }
}

async function frameOf(videoUrl: string): Promise<string | undefined> {
  const frame = await firstFrame(OssUrlHelper.normalizePlaybackUrl(videoUrl));
  return frame && (await uploadFile(frame)).fileUrl;
}

class MissingCover extends Error {}
