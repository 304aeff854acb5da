/*
 * Turns an order into finished files: pictures painted or repainted by the studio, and videos made
 * from an opening frame, words and perhaps a voice. `make` gathers the references, hands a job to
 * the studio and passes the outcome to `keep`, which stores the files and a record under the
 * address of the picture or video. Later orders build on these records: a picture can be painted
 * again as a frame, its people recognised in copies, and videos joined. Files are read through the
 * routes of the app, so `open` has to be called before that.
 */
import { buffer } from "node:stream/consumers";
import type { FastifyInstance } from "fastify";
import type { Faces } from "../market/Faces";
import { coverOf } from "../media/coverOf";
import { ownMedia } from "../media/ownMedia";
import type { Size } from "../media/svg";
import { Refusal } from "../Refusal";
import { isUpload, MADE, type ObjectStorage } from "../storage/ObjectStorage";
import type { ReferenceUploads } from "../storage/ReferenceUploads";
import type { Collection, Store } from "../store";
import type { FilmJob, Frame, PictureJob, Print, Source } from "../aiStandIn/painter/jobs";
import type { Look } from "../aiStandIn/painter/figures/person";
import { isCopy } from "../aiStandIn/painter/imprint";
import { Studio } from "../aiStandIn/painter/Studio";
import type { Result, StoredSource, Work } from "./Assets";

/** How a picture was painted, so that a video can paint it again and set it in motion. */
interface Recipe extends Omit<PictureJob, "sources"> {
  /**
   * Addresses instead of loaded pictures, so `sourcesFor` has to load them before the studio can
   * paint.
   */
  readonly sources: readonly StoredSource[];
}

interface Made extends Size {
  /** The address of the picture or video. */
  readonly id: string;
  /**
   * Set for videos alone; `keep` and `join` tell a video from a picture by it.
   */
  readonly seconds?: number | undefined;
  readonly recipe?: Recipe | undefined;
  readonly cast?: readonly Look[];
  readonly imprint?: readonly number[];
}

/** A picture with its small copy, or a video with its cover. */
type Finished = Print & Omit<Made, "id">;

/** The app sends references of at most 10 MB. */
const LARGEST_REFERENCE_MB = 50;
const LARGEST_REFERENCE = LARGEST_REFERENCE_MB * 1024 ** 2;
const LONGEST_JOIN = 60;
const LONGEST_SIDE = 4096;
const SHORT_SIDES: Readonly<Record<string, number>> = { "480p": 480, "720p": 720, "1080p": 1080 };

/** What each effect turns a photo into, in words for the painter. */
const EFFECTS: Readonly<Record<string, string>> = {
  lanterns: "夜晚，放天灯",
  galaxy: "穿越星河，宇宙",
  ink: "水墨",
};

/** Makes pictures and videos, and stores them where everybody who knows their address can see them. */
export class Workshop {
  private readonly made: Collection<Made>;
  /** By the address of the picture. Finding one in the database would read all of them. */
  private imprints: Map<string, Uint8Array> | undefined;
  private readonly studio = new Studio();
  private app: FastifyInstance | undefined;

  constructor(
    store: Store,
    private readonly storage: ObjectStorage,
    private readonly uploads: ReferenceUploads,
    private readonly faces: Faces,
  ) {
    this.made = store.collection("made");
  }

  /** Pictures, clips and voices are read through the routes of `app`. */
  open(app: FastifyInstance): void {
    this.app = app;
  }

  close(): Promise<void> {
    return this.studio.close();
  }

  /**
   * A video order gives one result and uses just the first photo, as its opening frame. For
   * pictures, a `strength` together with a photo means repainting that photo; otherwise the photos
   * are references. The pictures are made side by side, and one failure fails the order.
   */
  async make(
    ownerId: string,
    id: string,
    work: Work,
    photos: readonly Buffer[] = [],
  ): Promise<Result[]> {
    if (work.type === "video")
      return [await this.keep(ownerId, id, await this.film(id, work, photos[0]))];
    const [picture] = work.strength === undefined ? [] : photos;
    const references = picture ? [] : await this.referencesFor(work, photos);
    return Promise.all(
      Array.from({ length: work.count }, async (_, index) => {
        // Also the seed, so an order of three has the seeds `id-1` to `id-3`, and a task carried
        // out again uses the same ones.
        const name = `${id}-${index + 1}`;
        const painting = picture
          ? this.repaint(name, work, picture)
          : this.paint(name, work, photos, references);
        return this.keep(ownerId, name, await painting);
      }),
    );
  }

  checkRoom(accountId: string): void {
    this.storage.room.check(accountId);
  }

  /**
   * Refuses in a fixed order: faces not bought, references gone, references too large. Sizes come
   * last, since by then each uploaded key is known to be in the storage.
   */
  checkReferences(accountId: string, work: Work): void {
    const references = referencesOf(work);
    if (!this.faces.mayUsePictures(accountId, references)) throw new Refusal(403, "请先购买该人脸");
    const keys = this.storage.uploadsAmong(accountId, references);
    const isThere = keys.every((key) => this.storage.has(key));
    if (!isThere || references.some((url) => this.faces.isGone(url)))
      throw new Refusal(410, "参考素材已过期，请再试一次");
    if (keys.some((key) => this.storage.get(key).size > LARGEST_REFERENCE))
      throw new Refusal(413, `参考素材不能超过${LARGEST_REFERENCE_MB}MB`);
  }

  takeUploads(accountId: string, work: Work): void {
    this.uploads.take(accountId, referencesOf(work));
  }

  forgetUploads(accountId: string, work: Work, running: readonly Work[]): Promise<void> {
    const needed = running.flatMap(referencesOf);
    // With references a and b, of which a running task also needs b, only a is forgotten.
    const spent = referencesOf(work).filter((url) => !needed.includes(url));
    return this.uploads.forget(accountId, spent);
  }

  async join(ownerId: string, urls: readonly string[]): Promise<string> {
    const films = urls
      .map((url) => this.made.get(url))
      .filter((made) => made?.seconds !== undefined);
    const [first] = films;
    // Addresses that aren't videos made here were filtered out above, so a shorter list shows that
    // there was one. An address given twice counts twice.
    if (films.length < urls.length) throw new Refusal(400, "只能拼接在澜朵生成的视频");
    if (!first || films.length < 2) throw new Refusal(400, "至少需要2个视频才能进行拼接");
    if (films.length > LONGEST_JOIN) throw new Refusal(400, `最多拼接${LONGEST_JOIN}个视频`);
    // Positions count from 1 for the message: if only the third video differs in size from the
    // first, `odd` is [3].
    const odd = films.flatMap((film, index) =>
      film?.width !== first.width || film.height !== first.height ? [index + 1] : [],
    );
    if (odd.length > 0)
      throw new Refusal(400, `第${odd.join("、")}个视频与第1个画面比例不同，无法拼接`);

    const bytes = await Promise.all(urls.map((url) => this.read(url)));
    const seconds = films.reduce((total, film) => total + film!.seconds!, 0);
    const name = `film-${crypto.randomUUID()}`;
    const film = await this.studio.joinFilms({
      films: bytes.filter((each) => each !== undefined),
      seconds,
      seed: name,
    });
    const thumbnail = (await this.read(coverOf(first.id)!))!;
    const { width, height } = first;
    const finished = { bytes: film, thumbnail, width, height, seconds };
    return (await this.keep(ownerId, name, finished)).url;
  }

  private async paint(
    name: string,
    { prompt, seen: words = prompt, width, height, manner, setting, sources = [] }: Work,
    photos: readonly Buffer[],
    references: readonly Source[],
  ): Promise<Finished> {
    const recipe: Recipe = {
      words,
      seed: name,
      pixels: { width, height },
      manner,
      setting,
      sources,
    };
    const { bytes, thumbnail, cast, imprint } = await this.studio.paint({
      ...recipe,
      sources: references,
    });
    const hasPhotos =
      photos.length > 0 || sources.some((source) => "url" in source && isUpload(source.url));
    // The looks of people in these photos aren't stored.
    const origin = hasPhotos ? {} : { recipe, cast, imprint };
    // Without a recipe and an imprint, `frameAt` falls back to the stored file, and `recognise`
    // can't find the picture.
    return { bytes, thumbnail, width, height, ...origin };
  }

  /** Reads the stored references and recognises the photos, once for all pictures of an order. */
  private async referencesFor(
    { prompt, seen: words = prompt, sources = [] }: Work,
    photos: readonly Buffer[],
  ): Promise<Source[]> {
    const stored = await this.sourcesFor({ words, sources });
    const sent = photos.map((bytes) => this.recognise({ bytes, isFace: true, words: "" }));
    return [...stored, ...(await Promise.all(sent))];
  }

  private async repaint(
    name: string,
    { prompt: words, width, height, strength = 1 }: Work,
    picture: Buffer,
  ): Promise<Finished> {
    const pixels = { width, height };
    const print = await this.studio.repaint({ picture, words, seed: name, pixels, strength });
    return { ...print, ...pixels };
  }

  private async film(id: string, work: Work, photo?: Buffer): Promise<Finished> {
    const { prompt, seconds = 5, sources = [], frames = {}, effect, manner } = work;
    const words = [EFFECTS[effect ?? ""], prompt].filter(Boolean).join("，");
    const first = photo ? { picture: photo } : await this.frameAt(frames.first);
    // The first known size wins: the one asked for, that of the first frame's job, the measured
    // one of its picture, then 16:9. A width of 0 counts as not asked for.
    const size = work.width
      ? work
      : first && "pixels" in first
        ? first.pixels
        : first && (await this.studio.measure(first.picture));
    const pixels = filmSize(size ?? { width: 16, height: 9 }, work.resolution);
    // The sources matter only here, when there is no first frame and the opening picture has to be
    // painted.
    const opening = first ?? (await this.jobFor({ words, seed: id, pixels, manner, sources }));
    // An effect ends on the opening frame changed by the effect's words, and takes precedence over
    // a given last frame.
    const last = effect ? changed(opening, EFFECTS[effect]!) : await this.frameAt(frames.last);
    const voice = frames.voice ? await this.read(frames.voice) : undefined;
    // Throwing makes the task fail and be paid back, instead of giving a video without its voice.
    if (frames.voice && !voice) throw new Error(`Nothing to hear at ${frames.voice}`);

    const job: FilmJob = {
      id,
      words: voice ? `${words}，开口说话` : words,
      pixels,
      seconds,
      first: opening,
      last,
    };
    const [bytes, thumbnail] = await Promise.all([
      this.studio.film(job, voice),
      this.studio.cover(job),
    ]);
    return { bytes, thumbnail, ...pixels, seconds };
  }

  /**
   * Gives a job that paints the picture again if its recipe is complete, or else the bytes of the
   * file. Without an address there is no frame, but an address that can't be read throws, which
   * fails the task.
   */
  private async frameAt(url: string | undefined): Promise<Frame | undefined> {
    if (!url) return undefined;
    const { recipe, imprint } = this.made.get(url) ?? {};
    // Recipes without an imprint are from an earlier version, and would now give another picture.
    if (recipe && imprint) {
      const job = await this.jobFor(recipe);
      // Paints the picture again only if all its references are still there, or it would come out differently.
      if (job.sources.length === recipe.sources.length) return job;
    }
    const picture = await this.read(url);
    if (!picture) throw new Error(`No picture at ${url}`);
    return { picture };
  }

  private async jobFor(recipe: Recipe): Promise<PictureJob> {
    return { ...recipe, sources: await this.sourcesFor(recipe) };
  }

  /** Leaves out references that can't be read. */
  private async sourcesFor(recipe: Pick<Recipe, "words" | "sources">): Promise<Source[]> {
    const load = async (source: StoredSource): Promise<Source | undefined> => {
      if (!("url" in source)) return source;
      // A known look makes reading the file unnecessary. The first person of a picture made here
      // comes before the faces.
      const look = this.made.get(source.url)?.cast?.[0] ?? this.faces.lookOf(source.url);
      if (look) return { look };
      const bytes = await this.read(source.url);
      const { isFace = false, words = recipe.words } = source;
      return bytes && this.recognise({ bytes, isFace, words });
    };
    // Keeps the order of the sources. A list shorter than the recipe's tells `frameAt` that some
    // are gone.
    const sources = await Promise.all(recipe.sources.map(load));
    return sources.filter((source) => source !== undefined);
  }

  /** For a copy of a picture painted here, gives the looks of the first person in it, if they are stored. */
  private async recognise(given: Extract<Source, { bytes: Uint8Array }>): Promise<Source> {
    const seen = await this.studio.imprint(given.bytes);
    // Built at first use and then kept up to date by `keep`. Nothing is awaited between the test
    // and the assignment, so calls running side by side build it once.
    this.imprints ??= new Map(
      this.made
        .all()
        .flatMap(({ id, imprint }) => (imprint ? [[id, Uint8Array.from(imprint)]] : [])),
    );
    const original = [...this.imprints].find(([, imprint]) => isCopy(seen, imprint));
    const look = original && this.made.get(original[0])?.cast?.[0];
    return look ? { look } : given;
  }

  /** Reads a file of this server. Other addresses aren't fetched, as they may lead anywhere. */
  private async read(url: string): Promise<Buffer | undefined> {
    const path = ownMedia(url);
    if (!this.app || !path) return undefined;
    // As a stream, since `inject` also makes a text of any other reply, and fails if the text is too long.
    const reply = await this.app.inject({ url: path, payloadAsStream: true });
    const size = Number(reply.headers["content-length"] ?? 0);
    if (reply.statusCode === 200 && size <= LARGEST_REFERENCE) return buffer(reply.stream());
    // The body of an unwanted reply is still an open stream, which has to be released.
    reply.stream().destroy();
    return undefined;
  }

  private async keep(
    ownerId: string,
    name: string,
    { bytes, thumbnail, ...details }: Finished,
  ): Promise<Result> {
    const { width, height, seconds, imprint } = details;
    const type = seconds === undefined ? "image" : "video";
    // A picture named x is stored as x-small.jpg and x.jpg, a video as x.jpg for its cover and
    // x.mp4.
    const [small, whole, format] =
      type === "image" ? ["-small.jpg", ".jpg", "image/jpeg"] : [".jpg", ".mp4", "video/mp4"];
    const path = MADE + name;
    const thumbnailUrl = await this.storage.add(path + small, "image/jpeg", thumbnail, ownerId);
    const url = await this.storage.add(path + whole, format, bytes, ownerId);
    // The address is the key, as `frameAt` and `join` look records up by it. The bytes stay out of
    // the record.
    this.made.put({ id: url, ...details });
    // If the map isn't built yet, nothing is lost: it will be read from the records, including
    // this one.
    if (imprint) this.imprints?.set(url, Uint8Array.from(imprint));
    return { type, url, thumbnailUrl, width, height, seconds };
  }
}

/**
 * Sources without an address are left out, as they have no file to check or forget. The voice is
 * included, so the checks on references apply to it too.
 */
function referencesOf({ sources = [], frames = {} }: Work): string[] {
  const pictures = sources.map((source) => ("url" in source ? source.url : undefined));
  const { first, last, voice } = frames;
  return [...pictures, first, last, voice].filter((url) => url !== undefined);
}

/** The width and height of a video must be even numbers. */
function filmSize({ width, height }: Size, resolution = "720p"): Size {
  // Brings the shorter side to the resolution, unless the longer one would exceed 4096. At 480p,
  // 16 × 9 becomes 853.33 × 480, rounded to 854 × 480. At 1080p, 1000 × 4000 is held to a factor
  // of 1.024 and gives 1024 × 4096.
  const scale = Math.min(
    (SHORT_SIDES[resolution] ?? 720) / Math.min(width, height),
    LONGEST_SIDE / Math.max(width, height),
  );
  return {
    width: 2 * Math.round((width * scale) / 2),
    height: 2 * Math.round((height * scale) / 2),
  };
}

/**
 * A job's own words say what is in the picture, so the new words go in front of them. A ready
 * picture just gets the new words.
 */
const changed = (frame: Frame, words: string): Frame =>
  "picture" in frame ? { ...frame, words } : { ...frame, words: `${words}，${frame.words}` };
