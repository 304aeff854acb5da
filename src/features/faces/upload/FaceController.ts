import { autorun, compareStructural, makeAutoObservable, observableRef } from "mobx";
import { explain, isPassing, messageOf } from "../../../api/ApiError";
import { doSurely } from "../../../api/doSurely";
import { FaceModel } from "../../../api/FaceModel";
import { createFace, deleteFaceImages, getFace, updateFace } from "../../../api/faces";
import { session } from "../../../api/Session";
import type { FaceVisit } from "../uploadFacePage";
import { bestEffort } from "../../../kernel/bestEffort";
import type { Decision } from "../../../kernel/Decision";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { Scope } from "../../../kernel/Scope";
import { keepOwnFace } from "../../../saved/faceLists";
import { Unsent } from "../../../saved/Unsent";
import { mergeForm } from "../../../scripts/merge";
import { askToBeFree } from "../../../ui/form/askToBeFree";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import {
  detailsOf,
  type FaceCreation,
  type FaceForm,
  formOf,
  nameProblem,
  priceProblem,
  tagsOf,
  type UnsentFace,
} from "./faceForm";
import { FaceMissing, FacePhoto } from "./FacePhoto";

/**
 * A new face is created just before its first picture is uploaded. Pictures are uploaded at once, but
 * changed details are only saved by `finish`.
 */
export class FaceController {
  readonly scope = new Scope();
  readonly isKept = true;
  readonly isEdit: boolean;
  form: FaceForm = formOf();
  photos: FacePhoto[] = [];
  /** The face as the server has it, as far as the phone knows. */
  private face: FaceModel | undefined = undefined;
  private creation: FaceCreation | undefined = undefined;
  readonly #finishing = new OneAtATime();
  readonly #owner = session.currentUser?.id;
  readonly #keep: (visit: FaceVisit) => void;
  readonly #unsent: Unsent;
  #id: Promise<string> | undefined;
  /**
   * Pictures that were removed from the form after their upload had failed. The server may have them all the
   * same.
   */
  readonly #givenUp: FacePhoto[] = [];
  /** Pictures that the server has stored, although their upload seemed to fail. */
  readonly #unwanted = new Set<string>();

  /** `keep` stores the face for a reload. */
  constructor({ isEdit = false, faceData }: FaceVisit, keep: (visit: FaceVisit) => void) {
    this.isEdit = isEdit;
    this.#keep = keep;
    this.resume({ faceData });
    makeAutoObservable<this, "face" | "creation">(this, {
      isEdit: false,
      form: observableRef,
      face: observableRef,
      creation: observableRef,
    });
    this.#unsent = new Unsent(() => `face/${isEdit ? faceData?.id : "new"}`, this);
  }

  onOpen(): void {
    const { isEdit } = this;
    this.scope.add(this.#unsent.keep());
    this.scope.add(autorun(() => this.#keep({ isEdit, faceData: this.faceData })));
    if (this.face) bestEffort(this.findFace());
    // Continues the uploads that an earlier visit left unfinished.
    for (const photo of this.photos) if (photo.state === "failed") void this.upload(photo);
  }

  get isFinishing(): boolean {
    return this.#finishing.isBusy;
  }

  get isBusy(): boolean {
    return this.photos.some(({ isBusy }) => isBusy);
  }

  get canFinish(): boolean {
    return this.face !== undefined && !this.isBusy && !this.problem && !this.photoProblem;
  }

  /** Whether pictures are waiting for their new face to be created. */
  get isCreating(): boolean {
    return this.face === undefined && this.isBusy;
  }

  get missing(): number {
    return this.photos.filter(({ state }) => state === "failed" || state === "refused").length;
  }

  get unsent(): UnsentFace | undefined {
    const { form, faceData, creation, isChanged } = this;
    const waiting = this.photos.flatMap(({ place }) => place ?? []);
    const isSaved = !isChanged && !creation && waiting.length === 0;
    return isSaved ? undefined : { form, faceData, creation, waiting };
  }

  get isSending(): boolean {
    return this.isFinishing;
  }

  resume({ form, faceData, creation, waiting = [] }: Partial<UnsentFace> = {}): void {
    const known = new Map(this.photos.map((photo) => [photo.place, photo]));
    this.photos = [
      ...this.photos.filter(({ place }) => !place),
      ...waiting.map((path) => known.get(path) ?? new FacePhoto({ copy: path })),
    ];
    if (faceData?.id) this.show(new FaceModel(faceData));
    this.creation = creation;
    this.form = form ?? formOf(this.face);
  }

  get problem(): string | undefined {
    return nameProblem(this.form) ?? priceProblem(this.form);
  }

  get photoProblem(): string | undefined {
    const isBare = this.form.isPublic && this.urls.length === 0;
    return isBare ? "公开的人脸至少需要一张照片" : undefined;
  }

  get nameProblem(): string | undefined {
    return this.face && nameProblem(this.form);
  }

  edit(changes: Partial<FaceForm>): void {
    this.form = { ...this.form, ...changes };
  }

  /** A tag that exists already stays in the input, so that the person notices. */
  addTag(): void {
    const tags = tagsOf(this.form);
    if (tags !== this.form.tags) this.edit({ tags, newTag: "" });
  }

  removeTag(tag: string): void {
    this.edit({ tags: this.form.tags.filter((other) => other !== tag) });
  }

  /** Whether pictures can be added. If not, shows why. */
  mayPick(): boolean {
    const problem = this.face ? undefined : this.problem;
    if (problem) CustomSnackBar.showCenterToast(problem);
    return !problem;
  }

  async add(files: readonly File[]): Promise<void> {
    const photos = files.map((file) => new FacePhoto(file));
    this.photos.push(...photos);
    await Promise.all(photos.map((photo) => this.upload(photo)));
  }

  async upload(photo: FacePhoto): Promise<void> {
    try {
      await photo.upload(() => this.findFace());
      this.noteArrived(photo);
      this.tell(`${this.nameOf(photo)}上传成功`);
    } catch (error) {
      if (error instanceof FaceMissing) return;
      this.tell(`${this.nameOf(photo)}上传失败: ${messageOf(error)}`);
    }
  }

  /** Removes a picture that the server hasn't confirmed. */
  giveUp(photo: FacePhoto): void {
    this.#givenUp.push(photo);
    this.drop(photo);
    photo.deleteCopy();
  }

  async remove(photo: FacePhoto, once: Decision): Promise<void> {
    photo.enter("removing");
    try {
      await deletePicture(await this.findFace(), photo.url!, once);
      this.drop(photo);
      this.notePhotos();
      this.tell("图片已删除");
    } catch (error) {
      photo.enter("uploaded");
      this.tell(`删除失败: ${messageOf(error)}`);
    }
  }

  async finish(once: Decision): Promise<boolean> {
    if (!session.requireLogin()) return false;
    const isSaved = await this.#finishing.run(
      async () => (await this.hasPrice()) && this.save(once),
    );
    return isSaved ?? false;
  }

  private async hasPrice(): Promise<boolean> {
    if (!this.form.isPublic || this.form.price.trim()) return true;
    const isFree = (await askToBeFree()) !== undefined;
    if (isFree) this.edit({ price: "0" });
    return isFree;
  }

  private async save(once: Decision): Promise<boolean> {
    try {
      const id = await this.findFace();
      await this.findGivenUp(id);
      const face = await doSurely({
        look: () => this.read(id),
        act: (known = this.face!) => this.send(known, once),
        resultBetween: (_, present) => (this.isSavedAs(present) ? present : undefined),
      });
      this.settle(face);
      CustomSnackBar.showCenterToast(`人脸"${face.name}"已${this.isEdit ? "更新" : "创建"}成功！`);
      return true;
    } catch (error) {
      CustomSnackBar.showCenterToast(explain("更新失败", error));
      return false;
    }
  }

  private async send(known: FaceModel, once: Decision): Promise<FaceModel> {
    const problem = this.problem ?? this.photoProblem;
    if (problem) throw new Error(problem);
    return updateFace(known, { ...detailsOf(this.form), imageUrls: this.urls }, once);
  }

  private isSavedAs({ imageUrls }: FaceModel): boolean {
    return !this.isChanged && !imageUrls.some((url) => this.#unwanted.has(url));
  }

  private get isChanged(): boolean {
    return !compareStructural(detailsOf(this.form), detailsOf(formOf(this.face)));
  }

  private get urls(): string[] {
    return this.photos.flatMap(({ url }) => url ?? []);
  }

  /** Creates or loads the face once for all pictures. If that fails, the next call tries again. */
  private findFace(): Promise<string> {
    this.#id ??= (this.face ? this.read(this.face.id) : this.create()).then(
      ({ id }) => id,
      (error: unknown) => {
        this.#id = undefined;
        this.tell(`${this.face ? "加载失败" : "创建失败"}: ${messageOf(error)}`);
        throw new FaceMissing(messageOf(error));
      },
    );
    return this.#id;
  }

  /** Loads the face and merges it into the form, since another device may have changed it. */
  private async read(id: string): Promise<FaceModel> {
    const face = await getFace(id);
    this.edit(mergeForm(formOf(this.face), this.form, formOf(face)));
    this.show(face);
    return face;
  }

  /** If the answer to an earlier request was lost, sends the same request again. */
  private async create(): Promise<FaceModel> {
    if (this.problem) throw new Error(this.problem);
    const { details, once } = (this.creation ??= {
      details: { ...detailsOf(this.form), imageUrls: [] },
      once: crypto.randomUUID(),
    });
    try {
      const face = await createFace(details, once);
      this.note(face);
      return face;
    } catch (error) {
      if (!isPassing(error)) this.endCreation();
      throw error;
    }
  }

  /** Uploads end in any order, so the server may have the pictures in another order than this page. */
  private show(face: FaceModel): void {
    const shown = new Map(this.photos.map((photo) => [photo.url, photo]));
    const stored = face.imageUrls
      .filter((url) => !this.#unwanted.has(url))
      .map((url) => shown.get(url) ?? new FacePhoto(url));
    const picked = this.photos.filter((photo) => photo.isPicked && stored.includes(photo));
    const waiting = this.photos.filter(({ url }) => !url);
    this.face = face;
    this.photos = [
      ...stored.map((photo) => (photo.isPicked ? picked.shift()! : photo)),
      ...waiting,
    ];
  }

  /** If the server may have failed pictures, sends them again to learn their addresses. */
  private async findGivenUp(id: string): Promise<void> {
    const givenUp = [...this.#givenUp, ...this.photos].filter(
      ({ state, file }) => state === "failed" && file,
    );
    if (givenUp.length === 0) return;
    const { imageUrls } = await getFace(id);
    if (imageUrls.every((url) => this.urls.includes(url))) return;
    const urls = await Promise.all(givenUp.map((photo) => photo.send(id)));
    for (const url of urls) this.#unwanted.add(url);
    for (const photo of givenUp) this.drop(photo);
  }

  /** Also removes a duplicate: an earlier visit may have uploaded the same picture already. */
  private noteArrived(photo: FacePhoto): void {
    this.photos = this.photos.filter((other) => other === photo || other.url !== photo.url);
    this.notePhotos();
    // If the page has closed, the copy stays, and the next visit sends it again.
    if (!this.scope.ended) photo.deleteCopy();
  }

  private notePhotos(): void {
    if (!this.face) return;
    // The server takes a face without pictures off the market.
    const isPublic = this.face.isPublic && this.urls.length > 0;
    this.note(this.face.copyWith({ imageUrls: this.urls, isPublic }));
  }

  private settle(face: FaceModel): void {
    this.note(face);
    this.form = formOf(face);
    for (const photo of this.photos.filter(({ url }) => !url)) this.giveUp(photo);
  }

  private endCreation(): void {
    this.creation = undefined;
  }

  private note(face: FaceModel): void {
    this.face = face;
    this.endCreation();
    // An upload may finish after its owner has logged out.
    if (session.currentUser?.id === this.#owner) bestEffort(keepOwnFace(face));
  }

  private drop(photo: FacePhoto): void {
    this.photos = this.photos.filter((other) => other !== photo);
  }

  private get faceData(): FaceVisit["faceData"] {
    if (!this.face) return undefined;
    const { id, name, description, tags, isPublic, price, imageUrls } = this.face;
    return { id, name, description, tags, isPublic, price, imageUrls };
  }

  private nameOf(photo: FacePhoto): string {
    const picked = this.photos.filter(({ isPicked }) => isPicked);
    return `图片${picked.indexOf(photo) + 1}`;
  }

  private tell(text: string): void {
    if (!this.scope.ended) CustomSnackBar.showCenterToast(text);
  }
}

async function deletePicture(faceId: string, url: string, once: Decision): Promise<void> {
  try {
    await deleteFaceImages(faceId, [url], once);
  } catch (error) {
    // The call may have deleted the picture, although its answer was lost.
    const { imageUrls } = await getFace(faceId);
    if (imageUrls.includes(url)) throw error;
  }
}
