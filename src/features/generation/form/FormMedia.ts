/*
 * Holds the files of a generation form, a list of references and three single places, together
 * with their uploads. A picked picture is first made small enough, then shown in its place and
 * then sent. Since people can change the form during each of these waits, methods look at the
 * current state again afterwards. `round` marks off pictures begun before the form was emptied or
 * ended, and `preparing` lets `problemFor` hold back a run meanwhile.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../../api/ApiError";
import type { GenerationModel, Need } from "../../../generation/GenerationModel";
import { mapMedia, type RunMedia } from "../../../generation/GenerationJob";
import { limitImageSize } from "../../../media/limitImageSize";
import { problemWith } from "../../../generation/references/pickReferenceImage";
import { FileUpload } from "../../../upload/FileUpload";
import { largestUpload } from "../../../upload/uploadLimits";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

export type Single = "firstFrame" | "lastFrame" | "audio";

const toast = (text: string) => CustomSnackBar.showCenterToast(text);

export class FormMedia {
  references: readonly FileUpload[] = [];
  firstFrame: FileUpload | undefined = undefined;
  lastFrame: FileUpload | undefined = undefined;
  audio: FileUpload | undefined = undefined;
  /**
   * A count, not a flag, because batches may overlap: with two under way, the end of the first
   * leaves 1 and still blocks a run.
   */
  private preparing = 0;
  /**
   * Goes up whenever the present files are given up. `prepare` compares it before and after its
   * wait. Nothing on screen depends on it, so it is not observed.
   */
  private round = 0;

  constructor(places?: RunMedia) {
    this.restore(places);
    makeAutoObservable<this, "round">(this, {
      round: false,
      references: observableRef,
      firstFrame: observableRef,
      lastFrame: observableRef,
      audio: observableRef,
    });
  }

  restore(places: RunMedia = { references: [] }): void {
    // If these files are shown already, they stay, so that their uploads go on.
    if (JSON.stringify(places) === JSON.stringify(this.places)) return;
    // This also starts a new round, so pictures being prepared for the former content do not slip
    // into the restored one.
    this.end();
    const { references, firstFrame, lastFrame, audio } = places;
    this.references = references.map((place) => new FileUpload(place));
    this.firstFrame = known(firstFrame);
    this.lastFrame = known(lastFrame);
    this.audio = known(audio);
  }

  /**
   * The lost files are remembered as upload objects, not by position, so files added or exchanged
   * during the check are left alone.
   */
  async dropLost(): Promise<void> {
    const { all } = this;
    const areThere = await Promise.all(all.map((upload) => upload.findAgain()));
    const lost = new Set(all.filter((_, index) => !areThere[index]));
    if (lost.size === 0) return;
    this.leaveOut(lost);
    toast("参考素材已删除，请重新添加");
  }

  get isEmpty(): boolean {
    return this.all.length === 0;
  }

  get urls(): RunMedia {
    return mapMedia(this, ({ url }) => url);
  }

  /** The paths or addresses of the files, by which a reload finds them. */
  get places(): RunMedia {
    return mapMedia(this, ({ place }) => place);
  }

  /**
   * Returns the first obstacle as a text to show, or undefined. For references, one picture is
   * enough to meet a "required".
   */
  problemFor(model: GenerationModel): string | undefined {
    const { references, firstFrame, lastFrame, audio } = this;
    const needs: readonly [Need, FileUpload | undefined, string][] = [
      [model.references, references[0], "请上传参考图片"],
      [model.firstFrame, firstFrame, "请上传首帧图片"],
      [model.lastFrame, lastFrame, "请上传尾帧图片"],
      [model.audio, audio, "请上传音频"],
    ];
    // Must come before the search for missing files: a picture being made smaller is in no place
    // yet and would be reported as missing.
    if (this.preparing > 0) return "素材上传中，请稍候";
    const missing = needs.find(([need, given]) => need === "required" && !given);
    if (missing) return missing[2];
    // A failed upload does not block here, as `sendMissing` sends it again before the run.
    if (this.all.some(({ state }) => state === "sending")) return "素材上传中，请稍候";
    return undefined;
  }

  async addReferences(files: readonly File[], most: number): Promise<void> {
    // With a limit of 4 and 3 pictures shown, room is 1: of two picked files the first is taken
    // and a toast says so.
    const room = Math.max(most - this.references.length, 0);
    if (files.length > room)
      toast(room > 0 ? `已自动为您选择了前${room}张图片` : `最多只能添加${most}张参考图片`);
    const uploads = await this.prepare(files.slice(0, room));
    // The list is read again after the wait, so pictures added or removed meanwhile are respected.
    // The uploads then start without being awaited.
    this.show([...this.references, ...uploads]);
    for (const upload of uploads) void sendReference(upload);
  }

  async replaceReference(former: FileUpload, file: File): Promise<void> {
    const [upload] = await this.prepare([file]);
    // The former picture stays on show during the wait. If the new file could not be used, nothing
    // changes; if the former was removed meanwhile, the new one is dropped.
    if (!upload || !this.references.includes(former)) return;
    former.remove();
    this.show(this.references.map((each) => (each === former ? upload : each)));
    void sendReference(upload);
  }

  removeReference(upload: FileUpload): void {
    upload.remove();
    this.show(this.references.filter((each) => each !== upload));
  }

  limitReferences(most: number): void {
    // `slice` makes a copy, so removing does not disturb the loop. A limit of `Infinity` gives an
    // empty copy and removes nothing.
    for (const upload of this.references.slice(most)) this.removeReference(upload);
  }

  /**
   * Audio skips `prepare`, which is for pictures only. A failed upload is told by `sendAndTell`
   * and does not reject.
   */
  async set(place: Single, file: File): Promise<void> {
    const [upload] = place === "audio" ? [new FileUpload(file)] : await this.prepare([file]);
    if (!upload) return;
    this.put(place, upload);
    if (place === "audio") await sendAndTell(upload, "音频上传失败，请重试", "音频上传成功");
    else await sendAndTell(upload, "图片上传失败，请重试");
  }

  remove(place: Single): void {
    this.put(place, undefined);
  }

  swapFrames(): void {
    // Assigned directly, not through `put`, which would remove the uploads that are only changing
    // places.
    [this.firstFrame, this.lastFrame] = [this.lastFrame, this.firstFrame];
  }

  /**
   * Rejects as soon as one upload fails; `FormController.prepare` turns that into its message.
   */
  async sendMissing(): Promise<void> {
    await Promise.all(this.all.map((upload) => upload.send()));
  }

  release(): void {
    for (const upload of this.all) upload.release();
  }

  /**
   * Ends the uploads but leaves the files in their places, whereas `clear` removes both.
   */
  end(): void {
    this.round++;
    for (const upload of this.all) upload.end();
  }

  clear(): void {
    this.round++;
    for (const upload of this.all) upload.remove();
    this.references = [];
    this.firstFrame = this.lastFrame = this.audio = undefined;
  }

  /**
   * Gives an empty list if the round changed during the wait. `prepared` deals with the failure of
   * each file itself, so the count comes down again.
   */
  private async prepare(files: readonly File[]): Promise<readonly FileUpload[]> {
    const { round } = this;
    this.notePreparing(1);
    const uploads = await prepared(files);
    this.notePreparing(-1);
    return round === this.round ? uploads : [];
  }

  /**
   * A method of its own, so that the change after an `await` still happens inside a MobX action;
   * `show` and `put` serve this too.
   */
  private notePreparing(change: 1 | -1): void {
    this.preparing += change;
  }

  private get all(): readonly FileUpload[] {
    const { references, firstFrame, lastFrame, audio } = this;
    return [...references, firstFrame, lastFrame, audio].filter((upload) => upload !== undefined);
  }

  private leaveOut(lost: ReadonlySet<FileUpload | undefined>): void {
    this.references = this.references.filter((upload) => !lost.has(upload));
    for (const place of ["firstFrame", "lastFrame", "audio"] as const)
      if (lost.has(this[place])) this[place] = undefined;
  }

  private show(references: readonly FileUpload[]): void {
    this.references = references;
  }

  /**
   * Whatever was in the place is removed first, so a replaced file does not keep its upload.
   */
  private put(place: Single, upload: FileUpload | undefined): void {
    this[place]?.remove();
    this[place] = upload;
  }
}

const sendReference = (upload: FileUpload) =>
  sendAndTell(upload, "图片上传失败，请重试", "参考图片上传成功");

async function sendAndTell(upload: FileUpload, failed: string, done?: string): Promise<void> {
  try {
    await upload.send();
    // An upload that finishes without an address is not announced as a success.
    if (done && upload.url) toast(done);
  } catch {
    toast(failed);
  }
}

const known = (place: string | undefined) => (place ? new FileUpload(place) : undefined);

/**
 * A file that fails or is refused gets its own toast and drops out, while the others go on. The
 * result keeps the order in which the files were picked.
 */
async function prepared(files: readonly File[]): Promise<FileUpload[]> {
  const uploads = await Promise.all(
    files.map(async (file) => {
      try {
        const small = await limitImageSize(file, { maxBytes: largestUpload("reference") });
        const problem = problemWith(small);
        if (!problem) return new FileUpload(small);
        toast(problem);
      } catch (error) {
        toast(`选择图片失败: ${messageOf(error)}`);
      }
      return undefined;
    }),
  );
  return uploads.filter((upload) => upload !== undefined);
}
