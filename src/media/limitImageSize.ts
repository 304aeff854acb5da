export interface ImageLimits {
  readonly maxBytes?: number;
  /** In pixels, if the picture must be smaller than uploads usually are. */
  readonly longestSide?: number;
}

/**
 * Shrinks a picture to the size in which pictures are uploaded, unless it is animated. Removes its metadata:
 * where, when and with what device it was taken.
 */
export function limitImageSize(picture: File, limits: ImageLimits = {}): Promise<File> {
  // Shrinking takes a phone a second or more, during which the page would freeze.
  const worker = new Worker(new URL("./limitImageSize.worker.ts", import.meta.url), {
    type: "module",
  });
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
    worker.postMessage([picture, limits]);
  }).finally(() => worker.terminate());
}

/** Adapts the file extension, as a picture that was drawn again may have another type than before. */
function nameFor(type: string, { name, type: former }: File): string {
  return type === former ? name : name.replace(/\.[^.]*$|$/, `.${type.split("/")[1]}`);
}
