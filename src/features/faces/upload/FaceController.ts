import { autorun, compareStructural, makeAutoObservable, observableRef } from "mobx";
import { explain, isPassing, messageOf } from "../../../api/ApiError";
import { doSurely } from "../../../api/doSurely";
import { FaceModel } from "../../../api/FaceModel";
import { createFace, deleteFaceImages, getFace, updateFace } from "../../../api/faces";
import { session } from "../../../api/Session";
import type { FaceCreation, FaceForm, FaceVisit } from "../uploadFacePage";
import { bestEffort } from "../../../kernel/bestEffort";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { Scope } from "../../../kernel/Scope";
import { keepOwnFace } from "../../../saved/keptFaces";
import { mergeForm } from "../../../scripts/merge";
import { askToBeFree } from "../../../ui/form/askToBeFree";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { detailsOf, formOf, nameProblem, priceProblem, tagsOf } from "./faceForm";
import { FaceMissing, FacePhoto } from "./FacePhoto";

/** Often enough for whoever types, and seldom enough for the browser. */
const KEEP_AFTER_MS = 300;

/**
 * Makes a face or changes one. Pictures come and go on the server at once, the rest when the person is
 * done. A new face is made with its first picture, so that nobody leaves empty ones behind.
 */
export class FaceController {
  readonly scope = new Scope();
  readonly isEdit: boolean;
  form: FaceForm;
  photos: FacePhoto[] = [];
  /** As the server last told it; none until it is made. */
  private face: FaceModel | undefined = undefined;
  readonly #finishing = new OneAtATime();
  readonly #owner = session.currentUser?.id;
  readonly #keep: (visit: FaceVisit) => void;
  #creation: FaceCreation | undefined;
  #id: Promise<string> | undefined;
  /** Pictures that failed and were removed from sight. */
  readonly #givenUp: FacePhoto[] = [];

  /** `keep` remembers what the page is to open with after a reload. */
  constructor({ isEdit = false, faceData, kept }: FaceVisit, keep: (visit: FaceVisit) => void) {
    this.isEdit = isEdit;
    this.#keep = keep;
    this.#creation = kept?.creation;
    if (faceData?.id) this.show(new FaceModel(faceData as Partial<FaceModel>));
    this.form = kept?.form ?? formOf(this.face);
    makeAutoObservable<this, "face">(this, {
      isEdit: false,
      form: observableRef,
      face: observableRef,
    });
  }

  onOpen(): void {
    if (this.face) bestEffort(this.findFace());
    this.scope.add(autorun(() => this.keep(), { delay: KEEP_AFTER_MS }));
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

  /** The first pictures wait for the face that is to take them. */
  get isCreating(): boolean {
    return this.face === undefined && this.isBusy;
  }

  /** How many pictures are not on the server, and not on their way. */
  get missing(): number {
    return this.photos.filter(({ state }) => state === "failed" || state === "refused").length;
  }

  /** Whether leaving would lose something, or leave new pictures of a face on offer to its owner alone. */
  get isFilledIn(): boolean {
    const isOpen = (photo: FacePhoto) =>
      photo.state !== "uploaded" || (photo.isPicked && this.face?.isPublic);
    return this.isChanged || this.photos.some(isOpen);
  }

  /** What keeps a face from being made of the form. */
  get problem(): string | undefined {
    return nameProblem(this.form) ?? priceProblem(this.form);
  }

  /** What keeps the face from being on offer. */
  get photoProblem(): string | undefined {
    const isBare = this.form.isPublic && this.urls.length === 0;
    return isBare ? "公开的人脸至少需要一张照片" : undefined;
  }

  /** Whoever hasn't come to the name yet needs no reminder. */
  get nameProblem(): string | undefined {
    return this.face && nameProblem(this.form);
  }

  edit(changes: Partial<FaceForm>): void {
    this.form = { ...this.form, ...changes };
  }

  /** What is there already stays in the field, for its writer to see. */
  addTag(): void {
    const tags = tagsOf(this.form);
    if (tags !== this.form.tags) this.edit({ tags, newTag: "" });
  }

  removeTag(tag: string): void {
    this.edit({ tags: this.form.tags.filter((other) => other !== tag) });
  }

  /** A face that had a price begins with that. */
  setPublic(isPublic: boolean): void {
    this.edit({ isPublic, price: isPublic ? String(this.face?.price ?? 0) : "" });
  }

  /** Says what is missing, if a face can't be made yet. */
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
      this.notePhotos();
      this.tell(`${this.nameOf(photo)}上传成功`);
    } catch (error) {
      if (error instanceof FaceMissing) return;
      this.tell(`${this.nameOf(photo)}上传失败: ${messageOf(error)}`);
    }
  }

  async remove(photo: FacePhoto): Promise<void> {
    if (!photo.url) {
      this.#givenUp.push(photo);
      return this.drop(photo);
    }
    photo.enter("removing");
    try {
      await deletePicture(await this.findFace(), photo.url);
      this.drop(photo);
      this.notePhotos();
      this.tell("图片已删除");
    } catch (error) {
      photo.enter("uploaded");
      this.tell(`删除失败: ${messageOf(error)}`);
    }
  }

  /** Tells whether all is saved; if not, it has said why. */
  async finish(): Promise<boolean> {
    if (!session.requireLogin()) return false;
    const isSaved = await this.#finishing.run(async () => (await this.hasPrice()) && this.save());
    return isSaved ?? false;
  }

  private async hasPrice(): Promise<boolean> {
    if (!this.form.isPublic || this.form.price.trim()) return true;
    const isFree = await askToBeFree();
    if (isFree) this.edit({ price: "0" });
    return isFree;
  }

  private async save(): Promise<boolean> {
    try {
      const id = await this.findFace();
      await this.deleteGivenUp(id);
      const face = await doSurely({
        look: () => this.read(id),
        act: (known = this.face!) => this.send(known),
        resultBetween: (_, present) => (this.isChanged ? undefined : present),
      });
      this.note(face);
      this.tell(`人脸"${face.name}"已${this.isEdit ? "更新" : "创建"}成功！`);
      return true;
    } catch (error) {
      this.tell(explain("更新失败", error));
      return false;
    }
  }

  private async send(known: FaceModel): Promise<FaceModel> {
    const problem = this.problem ?? this.photoProblem;
    if (problem) throw new Error(problem);
    return updateFace(known, { ...detailsOf(this.form), imageUrls: this.urls });
  }

  private get isChanged(): boolean {
    return !compareStructural(detailsOf(this.form), detailsOf(formOf(this.face)));
  }

  private get urls(): string[] {
    return this.photos.flatMap(({ url }) => url ?? []);
  }

  /** The face's id. The face is made, or read anew, once for all who need it. */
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

  /** What the page shows may be older than what another device did. */
  private async read(id: string): Promise<FaceModel> {
    const face = await getFace(id);
    this.edit(mergeForm(formOf(this.face), this.form, formOf(face)));
    this.show(face);
    return face;
  }

  /** Asks for the same as before as long as an answer may have been lost: changes since then are sent at the end. */
  private async create(): Promise<FaceModel> {
    if (this.problem) throw new Error(this.problem);
    this.#creation ??= {
      // Nobody sees it before its maker is done.
      details: { ...detailsOf({ ...this.form, isPublic: false }), imageUrls: [] },
      once: crypto.randomUUID(),
    };
    this.keep();
    try {
      const face = await createFace(this.#creation.details, this.#creation.once);
      this.note(face);
      return face;
    } catch (error) {
      if (!isPassing(error)) this.#creation = undefined;
      throw error;
    }
  }

  /** Pictures arrive in any order: those picked here share their places in the order of their picking. */
  private show(face: FaceModel): void {
    const shown = new Map(this.photos.map((photo) => [photo.url, photo]));
    const stored = face.imageUrls.map((url) => shown.get(url) ?? new FacePhoto(url));
    const picked = this.photos.filter((photo) => photo.isPicked && stored.includes(photo));
    const waiting = this.photos.filter(({ url }) => !url);
    this.face = face;
    this.photos = [
      ...stored.map((photo) => (photo.isPicked ? picked.shift()! : photo)),
      ...waiting,
    ];
  }

  /** A picture whose answer was lost has arrived all the same. Sent again, it tells where it lies. */
  private async deleteGivenUp(id: string): Promise<void> {
    const givenUp = [...this.#givenUp, ...this.photos].filter(({ state }) => state === "failed");
    if (givenUp.length === 0) return;
    const { imageUrls } = await getFace(id);
    if (imageUrls.every((url) => this.urls.includes(url))) return;
    const urls = await Promise.all(givenUp.map((photo) => photo.send(id)));
    for (const url of urls) await deletePicture(id, url);
    this.photos = this.photos.filter((photo) => !givenUp.includes(photo));
  }

  private notePhotos(): void {
    if (!this.face) return;
    // Without a picture the server takes it off the market.
    const isPublic = this.face.isPublic && this.urls.length > 0;
    this.note(this.face.copyWith({ imageUrls: this.urls, isPublic }));
  }

  private note(face: FaceModel): void {
    this.face = face;
    // An upload may outlive its person's login.
    if (session.currentUser?.id === this.#owner) bestEffort(keepOwnFace(face));
  }

  private drop(photo: FacePhoto): void {
    this.photos = this.photos.filter((other) => other !== photo);
  }

  private keep(): void {
    const { isEdit, form, face } = this;
    if (this.scope.ended) return;
    this.#keep({
      isEdit,
      faceData: face && { id: face.id, ...detailsOf(formOf(face)), imageUrls: face.imageUrls },
      kept: { form, creation: this.#creation },
    });
  }

  /** Counted among those picked here. */
  private nameOf(photo: FacePhoto): string {
    const picked = this.photos.filter(({ isPicked }) => isPicked);
    return `图片${picked.indexOf(photo) + 1}`;
  }

  private tell(text: string): void {
    if (!this.scope.ended) CustomSnackBar.showCenterToast(text);
  }
}

async function deletePicture(faceId: string, url: string): Promise<void> {
  try {
    await deleteFaceImages(faceId, [url]);
  } catch (error) {
    // It may have gone with an earlier try whose answer was lost.
    const { imageUrls } = await getFace(faceId);
    if (imageUrls.includes(url)) throw error;
  }
}
