import { columnsFor, GAP, Masonry } from "../features/feed/grid/Masonry";
import type { CardFace } from "../posts/card/CardFace";
import { cardHeight } from "../posts/card/cardHeight";
import { drawCard } from "../posts/card/drawCard";
import { keptFaces } from "../posts/card/keptFaces";
import { askForFirstPosts } from "../posts/firstPosts";
import { firstTextScale } from "./firstTextScale";
import styles from "./firstCards.module.css";

/** The app waits no longer for the covers: taps must work soon, too. */
const PATIENCE_MS = 1000;

/** Enough for the first screen. */
const MOST = innerWidth < 600 ? 6 : 12;

const HOME = ["/", "/home"];

let screen: HTMLElement | undefined;

/**
 * Shows the first cards of the home feed while the app itself is still on its way. Resolves when
 * their covers are there.
 */
export async function showFirstCards(): Promise<void> {
  if (!HOME.includes(location.pathname)) return;
  await Promise.race([draw(), new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);
}

/** The app's own page covers them by now. */
export function removeFirstCards(): void {
  screen?.remove();
}

async function draw(): Promise<void> {
  const faces = keptFaces.read() ?? (await askForFirstPosts());
  if (!faces) return;
  const cards = faces.slice(0, MOST).map((face) => ({ face, card: drawCard(face) }));
  // Lets the covers set out: getting the fonts ready, to know how high the cards are, takes as long.
  await Promise.resolve();
  place(cards);

  screen = document.createElement("div");
  screen.className = styles.screen!;
  screen.inert = true;
  screen.append(...cards.map(({ card }) => card));
  document.body.prepend(screen);
  const pictures = [...screen.querySelectorAll("img")];
  await Promise.allSettled(pictures.map((picture) => picture.decode()));
}

/** Puts them where the app will have them too. */
function place(cards: readonly { face: CardFace; card: HTMLElement }[]): void {
  const columns = columnsFor(innerWidth);
  const width = (innerWidth - GAP) / columns - GAP;
  const look = { width, textScale: firstTextScale.apply(), showPublishTime: false };
  const tiles = cards.map(({ face }) => ({ id: face.id, height: cardHeight(face, look) }));
  const { spots } = new Masonry().arrange(tiles, columns);

  for (const [index, { card }] of cards.entries()) {
    const { column, top } = spots[index]!;
    card.style.width = `${width}px`;
    card.style.translate = `${GAP + column * (width + GAP)}px ${top}px`;
  }
}
