/*
 * Hands the painting of pictures and films to workers that run the functions of `jobs.ts`. Callers
 * get promises, and the methods share nothing but those workers. A film is cut into parts that are
 * requested together and joined once they are all there.
 */
import type { Size } from "../../media/svg";
import { Workers } from "../../workers/Workers";
import type { FilmJob, JoinJob, JOBS, Picture, PictureJob, Print } from "./jobs";
import { FRAMES_PER_PART, FRAMES_PER_SECOND } from "./pace";

const LONGEST_MS = 10 * 60_000;

export class Studio {
  private readonly workers = new Workers<typeof JOBS>(
    new URL("./jobs.ts", import.meta.url),
    LONGEST_MS,
  );

  paint(job: PictureJob): Promise<Picture> {
    return this.workers.work("paint", job);
  }

  repaint(job: Parameters<typeof JOBS.repaint>[0]): Promise<Print> {
    return this.workers.work("repaint", job);
  }

  async film(job: FilmJob, voice?: Uint8Array): Promise<Uint8Array> {
    // Rounds up so that a shorter last part is still painted: 100 frames at 40 a part give 2.5, so
    // 3 parts.
    const count = Math.ceil((job.seconds * FRAMES_PER_SECOND) / FRAMES_PER_PART);
    // `Promise.all` keeps the order of `part`, whichever worker finishes first, and fails as soon
    // as one part does.
    const parts = await Promise.all(
      Array.from({ length: count }, (_, part) => this.workers.work("filmPart", { ...job, part })),
    );
    return this.workers.work("joinParts", { ...job, parts, voice });
  }

  /** The first frame of a film. */
  cover(job: FilmJob): Promise<Uint8Array> {
    return this.workers.work("cover", job);
  }

  measure(picture: Uint8Array): Promise<Size> {
    return this.workers.work("measure", picture);
  }

  imprint(picture: Uint8Array): Promise<readonly number[]> {
    return this.workers.work("imprint", picture);
  }

  joinFilms(job: JoinJob): Promise<Uint8Array> {
    return this.workers.work("joinFilms", job);
  }

  close(): Promise<void> {
    return this.workers.close();
  }
}
