/*
 * Builds a card from plain DOM elements, without React or any handlers. `drawCard` nests the
 * results of `element` and `picture` and returns an article that the caller must insert into the
 * page.
 */
import { UsernameDisplay } from "../../ui/format/UsernameDisplay";
import { formatWaterfallCardStatCount } from "../../ui/format/formatWaterfallCardStatCount";
import { coverOf, isVideo } from "../Post";
import type { CardFace } from "./CardFace";
import { titleOf } from "./titleOf";
import styles from "./WaterfallCard.module.css";

/** A card as `WaterfallCard` shows it, to look at only, for the moment before the app is there. */
export function drawCard(face: CardFace): HTMLElement {
  const title = titleOf(face);
  const card = element("article", styles.card, [
    element("span", styles.cover, [picture(coverOf(face))]),
    ...(face.isAi === 0 ? [element("span", styles.generated, ["AI生成"])] : []),
    ...(title ? [element("p", styles.title, [title])] : []),
    element("div", styles.author, [
      picture(face.author.avatarUrl),
      element("span", undefined, [UsernameDisplay.toShortUsername(face.author.name)]),
      element("div", styles.like, [formatWaterfallCardStatCount(face.likes)]),
    ]),
  ]);
  // Written for both cases, as "true" or "false", so styles must compare the value.
  card.dataset.video = String(isVideo(face));
  return card;
}

/**
 * Strings are appended as text nodes, so markup in a title or name is shown as text and not
 * parsed.
 */
function element(name: string, className = "", children: readonly (Node | string)[]): HTMLElement {
  const made = document.createElement(name);
  made.className = className;
  made.append(...children);
  return made;
}

/**
 * Setting `src` starts the loading, even before the image is in the page.
 */
function picture(url: string): HTMLImageElement {
  const image = new Image();
  image.src = url;
  return image;
}
