/*
 * Keeps the faces that people make and decides which of their pictures each person may see or use.
 * `Market` answers who owns or has bought a face, `Shop` closes orders when an offer shrinks, and
 * `FacePictures` holds the picture files and their addresses. Incoming addresses pass through
 * `admitted`, and `put` then works out which pictures are on offer before it stores the face. A
 * change also records the pictures that buyers keep, and removes files only after the new state is
 * stored.
 */
import { randomUUID } from "node:crypto";
import type { Account } from "../people/Accounts";
import { inBackground } from "../inBackground";
import { castLook } from "../media/castLooks";
import { ownFile } from "../media/ownMedia";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Face, FaceDetails, RemovedPicture } from "./Face";
import type { Market } from "./Market";
import type { FacePictures } from "./FacePictures";
import type { Shop } from "./Shop";
import type { Look } from "../aiStandIn/painter/figures/person";

export const MOST_FACE_IMAGES = 50;
const MOST_ON_OFFER = 200;

export class Faces {
  private readonly faces: Collection<Face>;

  constructor(
    store: Store,
    private readonly clock: () => number,
    private readonly market: Market,
    private readonly shop: Shop,
    private readonly pictures: FacePictures,
  ) {
    this.faces = store.collection("faces");
  }

  onOffer(visitor: Account | undefined): Face[] {
    const open = this.market
      .shownTo(visitor, this.faces.all())
      .filter((face) => face.isPublic && offeredOf(face).length > 0);
    // The cut comes before the sorting by sales, so a face beyond the first 200 is left out
    // however well it sells.
    const shown = open.toReversed().slice(0, MOST_ON_OFFER);
    // Counts the sales once per face, as the comparison below runs many times. Faces with equal
    // sales keep their reversed order, because the sort is stable.
    const sales = new Map(shown.map((face) => [face, this.market.sales(face)]));
    return shown.toSorted((a, b) => sales.get(b)! - sales.get(a)!);
  }

  madeBy({ id }: Account): Face[] {
    return this.faces.where("ownerId", id).toReversed();
  }

  usableBy(person: Account): Face[] {
    return this.faces
      .all()
      .filter((face) => this.market.mayUse(face, person))
      .toReversed();
  }

  /**
   * The owner gets all pictures and a stranger only those on offer. A buyer also gets back the
   * removed ones, each at its former position.
   */
  picturesFor(person: Pick<Account, "id"> | undefined, face: Face): readonly string[] {
    if (person?.id === face.ownerId) return face.imageUrls;
    if (!person || !this.market.hasBought(person, face)) return offeredOf(face);
    // Undoes the removals from last to first. If a, b, c were on offer and only b stayed, the list
    // holds c at 2, then a at 0. Reading from the end gives a, b and then a, b, c.
    return (face.removedPictures ?? [])
      .filter(({ buyerIds }) => buyerIds.includes(person.id))
      .reduceRight((urls, { url, index }) => urls.toSpliced(index, 0, url), offeredOf(face));
  }

  mayUsePictures(personId: string, urls: readonly string[]): boolean {
    // Addresses that are not own files are ignored here, and a list without own files passes.
    const files = urls.map(ownFile).filter((file) => file !== undefined);
    if (files.length === 0) return true;
    const person = { id: personId };
    const faces = this.faces.all();
    const guarded = faces.flatMap(allPicturesOf).map(ownFile);
    const granted = faces
      .filter((face) => isFree(face) || this.market.mayUse(face, person))
      .flatMap((face) => this.picturesFor(person, face))
      .map(ownFile);
    // A file that belongs to no face is not guarded and passes. One that a face holds must be
    // granted by at least one face, and a single refused file fails the whole list.
    return files.every((file) => granted.includes(file) || !guarded.includes(file));
  }

  isGone(url: string): boolean {
    return this.pictures.isGone(ownFile(url) ?? url);
  }

  /** Knows only the looks of the people on the sample pictures `cast-*`. */
  lookOf(url: string): Look | undefined {
    return castLook(this.pictures.keyAt(ownFile(url) ?? "") ?? "");
  }

  find(id: string, visitor: Account | undefined): Face {
    return this.market.find(this.faces, id, visitor);
  }

  findOwn(id: string, owner: Account): Face {
    return this.market.findOwn(this.faces, id, owner);
  }

  add(owner: Account, details: FaceDetails): Face {
    const now = this.clock();
    // `admitted` gets an empty face, so each picture must belong to the owner by `ownerOf`. A
    // public face offers all its pictures from the start, while in a private one all count as
    // unoffered.
    return this.put(
      {
        ...details,
        imageUrls: this.admitted({ ownerId: owner.id, imageUrls: [] }, details.imageUrls),
        id: randomUUID(),
        ownerId: owner.id,
        createdAt: now,
        updatedAt: now,
      },
      details.isPublic,
    );
  }

  /** Another device may still send former addresses. */
  placesIn({ imageUrls }: Pick<Face, "imageUrls">, urls: readonly string[]): string[] {
    // Addresses that the face holds now stay as they are, and only the others are looked up.
    return urls.map((url) => (imageUrls.includes(url) ? url : this.pictures.placeOf(url)));
  }

  async change(face: Face, changes: Partial<FaceDetails>): Promise<Face> {
    const imageUrls = this.admitted(face, changes.imageUrls ?? face.imageUrls);
    const isLess = offeredOf(face).some((url) => !imageUrls.includes(url));
    // Must run before `removedBeside`: a buyer whose payment is noticed only here is then among
    // `buyersOf` and keeps the removed pictures.
    if (isLess || (changes.price ?? face.price) !== face.price) this.shop.closeOrders(face);
    // Without `isPublic` in the changes, `put` falls back to false, so new pictures stay
    // unoffered.
    const kept = this.put(
      {
        ...face,
        ...changes,
        imageUrls,
        removedPictures: this.removedBeside(face, imageUrls),
        updatedAt: this.clock(),
      },
      changes.isPublic,
    );
    const changed = face.isPublic && !kept.isPublic ? this.withNewAddresses(kept) : kept;
    // Reads the stored faces after the writes above, so a picture that this face or another one of
    // the owner still holds is not dropped.
    const held = this.faces.where("ownerId", face.ownerId).flatMap(allPicturesOf);
    const dropped = allPicturesOf(face).filter((url) => !held.includes(url));
    await this.pictures.remove(face.ownerId, dropped);
    return changed;
  }

  /**
   * Stores the files first and leaves the face alone. The pictures join it only when the caller
   * runs the returned function, which works without waiting.
   */
  async prepareImages(face: Face, images: readonly Buffer[]): Promise<() => string[]> {
    const urls = await this.pictures.add(face.ownerId, images);
    return () => this.addImages(face, urls);
  }

  private addImages({ id, ownerId }: Face, urls: string[]): string[] {
    // Reads the face again, as other pictures may have been added meanwhile.
    const face = this.faces.get(id)!;
    // With 48 pictures stored, 2 more are accepted and 3 are refused, as 51 exceeds 50. The files
    // are already stored by then and have to be removed again.
    if (face.imageUrls.length + urls.length > MOST_FACE_IMAGES) {
      inBackground(() => this.pictures.remove(ownerId, urls));
      throw new Refusal(400, `最多上传${MOST_FACE_IMAGES}张图片`);
    }
    // `put` runs without `isOffered`, so added pictures stay unoffered until a change sets
    // `isPublic` to true.
    this.put({ ...face, imageUrls: [...face.imageUrls, ...urls], updatedAt: this.clock() });
    return urls;
  }

  private admitted(face: Pick<Face, "ownerId" | "imageUrls">, urls: readonly string[]): string[] {
    // Pictures that are gone drop out silently before the check of ownership, so they cause no
    // refusal.
    const present = this.placesIn(face, urls).filter((url) => !this.pictures.isGone(url));
    const isOwn = (url: string) =>
      face.imageUrls.includes(url) || this.pictures.ownerOf(url) === face.ownerId;
    if (!present.every(isOwn)) throw new Refusal(403, "只能使用自己上传的图片");
    return present;
  }

  /** The pictures that buyers keep although the face shows only `imageUrls` from now on. */
  private removedBeside(face: Face, imageUrls: readonly string[]): RemovedPicture[] {
    const buyerIds = this.market.buyersOf(face);
    // `index` is the place among the offered pictures, not among all of them, because
    // `picturesFor` inserts into the offered list.
    const removed = offeredOf(face).flatMap((url, index) =>
      buyerIds.length === 0 || imageUrls.includes(url)
        ? []
        : [{ url: this.pictures.readdress(url), index, buyerIds }],
    );
    // `picturesFor` reads this list from its end.
    return [...(face.removedPictures ?? []), ...removed.toReversed()];
  }

  /** Gives new addresses to the pictures that were on offer, as anybody may have kept the former ones. */
  private withNewAddresses(face: Face): Face {
    const seen = offeredOf(face);
    const imageUrls = face.imageUrls.map((url) =>
      seen.includes(url) ? this.pictures.move(url) : url,
    );
    const moved = { ...face, imageUrls };
    // Stores directly instead of through `put`, which would find the new addresses unknown and
    // mark them as unoffered.
    this.faces.put(moved);
    return moved;
  }

  /**
   * A face without a picture becomes private. With `isOffered`, a public one offers all its
   * pictures.
   */
  private put(face: Face, isOffered = false): Face {
    const { imageUrls, unofferedUrls = [] } = face;
    const known = this.faces.get(face.id)?.imageUrls ?? [];
    // If a and b are stored with b unoffered, saving a, b, c without `isOffered` leaves b and c
    // unoffered, and only a stays on offer. `known` must therefore be read before the face is
    // stored.
    const isUnoffered = (url: string) => !known.includes(url) || unofferedUrls.includes(url);
    const isPublic = face.isPublic && imageUrls.length > 0;
    const kept = {
      ...face,
      isPublic,
      unofferedUrls: isPublic && isOffered ? [] : imageUrls.filter(isUnoffered),
    };
    this.faces.put(kept);
    if (!isPublic) this.shop.closeOrders(kept);
    return kept;
  }
}

const allPicturesOf = ({ imageUrls, removedPictures = [] }: Face) => [
  ...imageUrls,
  ...removedPictures.map(({ url }) => url),
];

export const offeredOf = ({ imageUrls, unofferedUrls = [] }: Face) =>
  imageUrls.filter((url) => !unofferedUrls.includes(url));

const isFree = ({ isPublic, price }: Face) => isPublic && price === 0;
