export interface ImageLimits {
  readonly maxBytes?: number;
  /** In pixels, in place of the usual 1920. Ignored if one side is more than twice as long as the other. */
  readonly longestSide?: number;
}

const finished = new WeakSet<File>();

/**
 * Removes a picture's metadata, and shrinks a large picture unless it is a GIF, or an animated PNG or WebP.
 * The result may still exceed `maxBytes`. Photos that the browser can't show become JPEGs.
 */
export async function limitImageSize(picture: File, limits?: ImageLimits): Promise<File> {
  // Most pictures come here twice: when they are picked, and when they are sent.
  if (!limits && finished.has(picture)) return picture;
  const made = await draw(picture, limits);
  finished.add(made);
  return made;
}

function draw(picture: File, limits: ImageLimits = {}): Promise<File> {
  // Shrinking a large picture here would freeze the page for a moment.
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

function nameFor(type: string, { name, type: former }: File): string {
  return type === former ? name : name.replace(/\.[^.]*$|$/, `.${type.split("/")[1]}`);
}
