export interface ImageLimits {
  readonly maxBytes?: number;
  /** In pixels, where it is to be shorter than usual. */
  readonly longestSide?: number;
}

/**
 * Makes a picture as small as pictures are sent, unless it moves. Takes out of any where, when and with what
 * it was taken.
 */
export function limitImageSize(picture: File, limits: ImageLimits = {}): Promise<File> {
  // It takes a phone a second and more, for which the page would stand still.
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

/** A picture that was drawn anew may be of another kind than before. */
function nameFor(type: string, { name, type: former }: File): string {
  return type === former ? name : name.replace(/\.[^.]*$|$/, `.${type.split("/")[1]}`);
}
