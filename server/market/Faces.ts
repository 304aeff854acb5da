import { randomUUID } from "node:crypto";
import type { Account } from "../people/Accounts";
import { ownFile } from "../media/ownMedia";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Face, FaceDetails } from "./Face";
import type { Market } from "./Market";
import type { FacePictures } from "./FacePictures";

export const MOST_FACE_IMAGES = 50;
const MOST_ON_OFFER = 200;

/** The faces that people make, show and sell. Lists begin with the newest unless they say otherwise. */
export class Faces {
  private readonly faces: Collection<Face>;

  constructor(
    store: Store,
    private readonly clock: () => number,
    private readonly market: Market,
    private readonly pictures: FacePictures,
  ) {
    this.faces = store.collection("faces");
    // Earlier versions offered faces without pictures too.
    const bare = this.faces.all().filter((face) => face.isPublic && face.imageUrls.length === 0);
    bare.forEach((face) => this.put(face));
  }

  /** The newest ones, the best sold first. */
  onOffer(): Face[] {
    const open = this.faces.all().filter(({ isPublic }) => isPublic);
    const shown = open.toReversed().slice(0, MOST_ON_OFFER);
    const sales = new Map(shown.map((face) => [face, this.market.sales(face)]));
    return shown.toSorted((a, b) => sales.get(b)! - sales.get(a)!);
  }

  madeBy({ id }: Account): Face[] {
    return this.faces.where("ownerId", id).toReversed();
  }

  /** Those that the person made or bought. */
  usableBy(person: Account): Face[] {
    return this.faces
      .all()
      .filter((face) => this.market.mayUse(face, person))
      .toReversed();
  }

  /** Pictures of a face are for those who may use it; others are for everybody. */
  mayUsePictures(personId: string, urls: readonly string[]): boolean {
    const files = urls.map(ownFile).filter((file) => file !== undefined);
    if (files.length === 0) return true;
    const shown = this.faces
      .all()
      .filter((face) => face.imageUrls.map(ownFile).some((file) => file && files.includes(file)));
    return shown.every((face) => isFree(face) || this.market.mayUse(face, { id: personId }));
  }

  find(id: string, visitor: Account | undefined): Face {
    return this.market.find(this.faces, id, visitor);
  }

  findOwn(id: string, owner: Account): Face {
    return this.market.findOwn(this.faces, id, owner);
  }

  add(owner: Account, details: FaceDetails): Face {
    const now = this.clock();
    return this.put({
      ...details,
      id: randomUUID(),
      ownerId: owner.id,
      createdAt: now,
      updatedAt: now,
    });
  }

  /** Pictures that the face no longer shows are gone for good. */
  async change(face: Face, changes: Partial<FaceDetails>): Promise<Face> {
    const { imageUrls = face.imageUrls } = changes;
    const dropped = face.imageUrls.filter((url) => !imageUrls.includes(url));
    const changed = this.put({ ...face, ...changes, updatedAt: this.clock() });
    await this.pictures.remove(face.ownerId, dropped);
    return changed;
  }

  /** Stores pictures. Gives the step that adds them to the face, and tells their addresses. */
  async prepareImages(face: Face, images: readonly Buffer[]): Promise<() => string[]> {
    const urls = await this.pictures.add(face.ownerId, images);
    return () => this.addImages(face, urls);
  }

  private addImages({ id, ownerId }: Face, urls: string[]): string[] {
    // Others may have arrived meanwhile.
    const face = this.faces.get(id)!;
    if (face.imageUrls.length + urls.length > MOST_FACE_IMAGES) {
      void this.pictures.remove(ownerId, urls);
      throw new Refusal(400, `最多上传${MOST_FACE_IMAGES}张图片`);
    }
    this.put({ ...face, imageUrls: [...face.imageUrls, ...urls], updatedAt: this.clock() });
    return urls;
  }

  /** Nobody buys a face that has no picture. */
  private put(face: Face): Face {
    const kept = { ...face, isPublic: face.isPublic && face.imageUrls.length > 0 };
    this.faces.put(kept);
    return kept;
  }
}

const isFree = ({ isPublic, price }: Face) => isPublic && price === 0;
