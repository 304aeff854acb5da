interface Wish {
  accept: string;
  multiple?: boolean;
  /** Opens the rear camera in place of the album, on phones. */
  capture?: boolean;
}

const IMAGES = "image/*";
const VIDEOS = "video/*";

/**
 * Opens the phone's file picker or camera. Returns the chosen files, or nothing if the person cancels.
 * Browsers allow this only shortly after a tap.
 */
export const picker = {
  pickImages: (multiple = true): Promise<File[]> => pick({ accept: IMAGES, multiple }),
  pickImage: (): Promise<File | undefined> => first({ accept: IMAGES }),
  pickVideo: (): Promise<File | undefined> => first({ accept: VIDEOS }),
  takePhoto: (): Promise<File[]> => pick({ accept: IMAGES, capture: true }),
  pickAudio: (): Promise<File | undefined> => first({ accept: "audio/*" }),
  recordVideo: (): Promise<File | undefined> => first({ accept: VIDEOS, capture: true }),
};

const first = async (wish: Wish) => (await pick(wish))[0];

function pick({ accept, multiple = false, capture = false }: Wish): Promise<File[]> {
  // Without a tap the browser would do nothing, and never say so.
  if (navigator.userActivation?.isActive === false) return Promise.reject(new Error("请再点一次"));

  const input = document.createElement("input");
  input.type = "file";
  input.accept = accept;
  input.multiple = multiple;
  if (capture) input.setAttribute("capture", "environment");
  // Some browsers forget an input that isn't part of the page.
  input.hidden = true;
  document.body.append(input);

  return new Promise<File[]>((resolve) => {
    input.addEventListener("change", () => resolve([...(input.files ?? [])]));
    input.addEventListener("cancel", () => resolve([]));
    input.click();
  }).finally(() => input.remove());
}
