/*
 * Defines how a picture appears inside the Quill editor: a span with the image, a note and a
 * button to remove it. `create` builds the element and `value` reads the address or name back from
 * it, while `show` later updates place, preview and note without touching that value. Images that
 * fail to load are tried again.
 */
import Embed from "quill/blots/embed";
import { escapeText } from "quill/blots/text";
import { imageAddress } from "../../../media/imageAddress";
import { networkReturns } from "../../../platform/networkReturns";
import styles from "./ArticlePicture.module.css";

const FIRST_PAUSE_MS = 1000;

export interface PictureLook {
  readonly place: string;
  /** The address of the local file, for an `img` element. */
  readonly preview?: string | undefined;
  readonly note?: string | undefined;
}

export class ArticlePicture extends Embed {
  static override blotName = "image";
  static override tagName = "span";
  static override className = styles.picture!;

  static override create(url: string): HTMLElement {
    const node = super.create(url) as HTMLElement;
    node.dataset.url = url;

    const image = new Image();
    image.alt = "";
    image.decoding = "async";
    image.draggable = false;
    // The listeners have to be there before `src` is set below.
    loadUntilShown(image);
    // A name that starts with "/" isn't loaded from here; its image appears once `show` gets a
    // preview.
    if (!url.startsWith("/")) image.src = imageAddress(url, "whole") ?? "";

    const remove = document.createElement("button");
    remove.type = "button";
    remove.ariaLabel = "移除图片";
    node.append(image, document.createElement("small"), remove);
    return node;
  }

  static override value(node: HTMLElement): string {
    return node.dataset.url ?? "";
  }

  /**
   * Writes only what differs, because it is called for all pictures whenever one of them changes.
   */
  static show(node: HTMLElement, { place, preview, note = "" }: PictureLook): void {
    if (node.dataset.place !== place) node.dataset.place = place;
    const image = node.querySelector("img");
    // There is no `img` in the node while the message about a failed load stands in its place.
    if (image && preview && image.src !== preview) image.src = preview;
    const label = node.querySelector("small")!;
    if (label.textContent !== note) label.textContent = note;
  }

  /** Copies the picture with its present place, since other articles don't know its name. */
  html(): string {
    // Without a place the value itself is used, so a picture that was never shown still copies
    // with an address.
    const { url = "", place = url } = (this.domNode as HTMLElement).dataset;
    const address = escapeText(place);
    return `<span class="${styles.picture}" data-url="${address}"><img src="${address}"></span>`;
  }
}

/** Loads an image again after each failure, since the network may have been away. */
function loadUntilShown(image: HTMLImageElement): void {
  const failure = new Text("图片加载失败");
  let pause = FIRST_PAUSE_MS;
  const loadAgain = async () => {
    image.replaceWith(failure);
    await networkReturns(new AbortController().signal, pause);
    // The pause grows from 1000 to 2000, then 4000, and so on.
    pause *= 2;
    // Setting the same address again restarts the load. If the picture has left the document
    // meanwhile, the attempts end here.
    if (failure.isConnected) image.setAttribute("src", image.src);
  };
  // On a first load without failure the message has no parent, so this does nothing.
  image.addEventListener("load", () => failure.replaceWith(image));
  image.addEventListener("error", () => void loadAgain());
}
