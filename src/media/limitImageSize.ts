/** Browsers can't draw much larger ones. */
const LARGEST_SIDE = 4096;

export interface ImageLimits {
  readonly picture: File;
  readonly side: number;
  readonly maxBytes: number;
}

/**
 * Makes a picture small enough to lie within a square of this side, and compresses one of more than
 * `maxBytes`, unless it moves. Takes out of any where, when and with what it was taken.
 */
export function limitImageSize(
  picture: File,
  side = LARGEST_SIDE,
  maxBytes = Infinity,
): Promise<File> {
  // It takes a phone a second and more, for which the page would stand still.
  const worker = new Worker(new URL("./limitImageSize.worker.ts", import.meta.url), {
    type: "module",
  });
  const limits: ImageLimits = { picture, side, maxBytes };
  return new Promise<File>((resolve, reject) => {
    const fail = () => reject(new Error("这张图片打不开"));
    worker.addEventListener("error", fail);
    worker.addEventListener("message", ({ data: made }: MessageEvent<Blob | undefined>) => {
      if (!made) return fail();
      const { type } = made;
      resolve(
        new File([made], nameFor(type, picture), { type, lastModified: picture.lastModified }),
      );
    });
    worker.postMessage(limits);
  }).finally(() => worker.terminate());
}

/** A picture that was drawn anew may be of another kind than before. */
function nameFor(type: string, { name, type: former }: File): string {
  return type === former ? name : name.replace(/\.[^.]*$|$/, `.${type.split("/")[1]}`);
}
