import { useRef } from "react";
import { openPostPictures } from "../../posts/PostPictures";
import type { PostPageController } from "./PostPageController";

export interface OnPost {
  page: PostPageController;
  /** Leads to the comments; missing where there are none. */
  onComments?: ((isWriting: boolean) => void) | undefined;
}

/** Opens pictures as large as the screen out of the buttons in `box`, which come in the same order. */
export function usePictures({ page, onComments }: OnPost, urls: readonly string[]) {
  const box = useRef<HTMLDivElement>(null);
  const tileAt = (index: number) =>
    box.current?.querySelectorAll("button")[index]?.querySelector("img");

  function open(start: number, onTurn?: (index: number) => void) {
    openPostPictures({
      shown: page.shown,
      urls,
      start,
      tileAt,
      onComments,
      ...(onTurn && { onTurn }),
    });
  }
  return { box, open };
}
