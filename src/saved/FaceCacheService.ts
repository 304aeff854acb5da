import { FaceModel } from "../api/FaceModel";
import { getUserAccessibleFaces, getUserFaces } from "../api/faces";
import { session } from "../api/Session";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { OwnedList } from "./OwnedList";

type Owner = string | undefined;

const FRESH_MS = 60 * 60_000;
const queue = new KeyedQueue();

/** One of the server's lists, with the time at which the whole of it came. */
class KeptFaces {
  readonly #key: string;
  readonly #fetch: () => Promise<FaceModel[]>;
  readonly #list: OwnedList<FaceModel>;

  constructor(key: string, fetch: () => Promise<FaceModel[]>) {
    this.#key = key;
    this.#fetch = fetch;
    this.#list = new OwnedList(key, FaceModel.fromMap, (face) => face.toMap());
  }

  read(): Promise<FaceModel[]> {
    return queue.run(this.#key, async () => {
      const owner = session.currentUser?.id;
      const kept = this.#list.read(owner);
      if (this.#isFresh(owner)) return kept;
      try {
        return await this.#renew(owner);
      } catch (failure) {
        const isStillSignedIn = session.currentUser?.id === owner;
        if (kept.length > 0 && isStillSignedIn) return kept;
        throw failure;
      }
    });
  }

  /** Waits for a list that is on its way, which would overwrite the change. */
  change(edit: (faces: FaceModel[]) => FaceModel[]): Promise<void> {
    const owner = session.currentUser?.id;
    return queue.run(this.#key, () => written(this.#list.change(edit, owner)));
  }

  expire(): Promise<void> {
    const owner = session.currentUser?.id;
    return queue.run(this.#key, () => written(GStorage.localCache.delete(this.#stampKey(owner))));
  }

  async #renew(owner: Owner): Promise<FaceModel[]> {
    const faces = await this.#fetch();
    await written(this.#list.replace(faces, owner));
    await written(GStorage.localCache.put(this.#stampKey(owner), Date.now()));
    return faces;
  }

  #isFresh(owner: Owner): boolean {
    return Date.now() - GStorage.localCache.get(this.#stampKey(owner), 0) <= FRESH_MS;
  }

  #stampKey(owner: Owner): string {
    return ownedKey(`${this.#key}_fetched_at`, owner);
  }
}

const own = new KeptFaces("cached_user_faces", getUserFaces);
const accessible = new KeptFaces("cached_user_accessible_faces", getUserAccessibleFaces);

/** The signed-in person's faces, kept for an hour, and longer while the server can't be reached. */
export const FaceCacheService = {
  getUserFaces: () => own.read(),
  getUserAccessibleFaces: () => accessible.read(),

  /** Replaces the face wherever it is kept. */
  async updateFaceInCache(face: FaceModel): Promise<void> {
    const update = (faces: FaceModel[]) => faces.map((kept) => (kept.id === face.id ? face : kept));
    await Promise.all([own.change(update), accessible.change(update)]);
  },

  /** Puts a face that the person just made at the top. */
  async addFaceToCache(face: FaceModel): Promise<void> {
    const add = (faces: FaceModel[]) => [face, ...faces.filter((kept) => kept.id !== face.id)];
    await Promise.all([own.change(add), accessible.change(add)]);
  },

  /** After a purchase: the next reader gets the bought face too. */
  expireAccessibleFaces: () => accessible.expire(),
};

/** A full disk costs only the next start its copy. */
async function written(writing: Promise<void>): Promise<void> {
  await writing.catch((error: unknown) => console.warn("The faces can't be kept", error));
}
