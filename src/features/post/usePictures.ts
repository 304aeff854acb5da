import { useRef } from "react";
import { openPostPictures } from "../../posts/PostPictures";
import type { PostPageController } from "./PostPageController";

export interface OnPost {
  page: PostPageController;
  onComments: (isWriting: boolean) => void;
}

/** The buttons in `box` must have the same order as `urls`, since each picture grows out of its button. */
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
      onTurn,
    });
  }
  return { box, open };
}
