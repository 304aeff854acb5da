/** Browsers can't draw much larger ones. */
const LARGEST_SIDE = 4096;

export interface ImageLimits {
  readonly picture: File;
  readonly side: number;
  readonly maxBytes: number;
}

/** What became of a picture. Without a smaller one it stays as it is. */
export interface LimitedImage {
  readonly isBroken?: boolean;
  readonly smaller?: Blob;
}

/**
 * Makes a picture small enough to lie within a square of this side, and compresses one of more than
 * `maxBytes`. Also draws one anew that tells where, when or with what it was taken. Others are left alone, and
 * so is one that moves.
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
    worker.addEventListener("message", ({ data }: MessageEvent<LimitedImage>) => {
      if (data.isBroken) return fail();
      const { smaller } = data;
      const { name, lastModified } = picture;
      resolve(smaller ? new File([smaller], name, { type: smaller.type, lastModified }) : picture);
    });
    worker.postMessage(limits);
  }).finally(() => worker.terminate());
}
