/*
 * Draws the home feed's first cards without waiting for the app. The cards come from those kept on
 * the device or else from a request, with a kept activity in front. They go into firstScreen,
 * where arrange measures them and sets their places in columns.
 */
import { drawActivity } from "../features/feed/discover/drawActivity";
import { keptActivity } from "../features/feed/discover/keptActivity";
import { isHome } from "../kernel/isHome";
import { columnsFor, GAP, Masonry } from "../posts/grid/Masonry";
import { drawCard } from "../posts/card/drawCard";
import { keptCards } from "../posts/card/keptCards";
import { firstScreen } from "./firstScreen";
import { prefetchPosts } from "../posts/calls/prefetchedPosts";
import styles from "./firstCards.module.css";

/** The app starts after this time even if the cards' pictures haven't loaded, since taps must work soon. */
const PATIENCE_MS = 1000;

/**
 * Counts the activity card too, so with one on a narrow screen at most five posts show.
 */
const MOST = innerWidth < 600 ? 6 : 12;

export async function showFirstCards(): Promise<void> {
  if (!isHome(location.pathname) || isOtherTabKept()) return;
  await firstScreen.wait(draw(), PATIENCE_MS);
}

function isOtherTabKept(): boolean {
  // An index of 0 or none at all means the first tab, whose cards may show.
  return Boolean(history.state?.marks[0]?.args?.selectedIndex);
}

async function draw(): Promise<void> {
  const faces = keptCards.read() ?? (await prefetchPosts(MOST));
  if (faces.length === 0) return;
  const activity = keptActivity.read();
  const cards = [...(activity ? [drawActivity(activity)] : []), ...faces.map(drawCard)].slice(
    0,
    MOST,
  );
  // Lets the pictures start loading first.
  await Promise.resolve();

  const screen = document.createElement("div");
  screen.className = styles.screen!;
  screen.append(...cards);
  // Not awaited yet: show() puts the screen into the document at once, and arrange needs it there
  // to measure heights.
  const shown = firstScreen.show(screen);
  arrange(cards);
  await shown;
}

function arrange(cards: readonly HTMLElement[]): void {
  const columns = columnsFor(innerWidth);
  // Leaves a gap on both sides and between columns: at 390 px with two columns and a gap of 8,
  // each is 183 wide.
  const width = (innerWidth - GAP) / columns - GAP;
  // Widths come before the heights are read, since text wraps by width.
  for (const card of cards) card.style.width = `${width}px`;

  const blocks = cards.map((card, index) => ({ id: String(index), height: card.offsetHeight }));
  const { spots } = new Masonry().arrange(blocks, columns);
  for (const [index, { column, top }] of spots.entries())
    cards[index]!.style.translate = `${GAP + column * (width + GAP)}px ${top}px`;
}
