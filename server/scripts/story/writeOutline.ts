import { Dice } from "../../media/Dice";
import { castOf, type Player } from "./castOf";
import { PLOT } from "./plot";
import { readWish } from "./readWish";
import { teller } from "./teller";

export interface Outline {
  readonly title: string;
  readonly overview: string;
  readonly genre: string;
  readonly characters: readonly Player[];
  readonly episodes: readonly {
    readonly episode_number: number;
    readonly title: string;
    readonly summary: string;
  }[];
}

const OVERVIEW =
  "{idea}。{A}原本只想{wish}，直到一枚没有署名的{thing}出现在门口。" +
  "为了{goal}，{A}与来历不明的{B}结成临时同盟，却不知道，{C}早已等在前面。";

/** Writes a story's outline. The same request always gets the same story. */
export function writeOutline(request: string): Outline {
  const { world, idea, title, episodeCount, names } = readWish(request);
  const dice = new Dice(request);
  const characters = castOf(world, dice, names);
  const tell = teller(world, characters, idea);
  return {
    title: title ?? dice.pick(world.titles),
    overview: tell(OVERVIEW),
    genre: world.genre,
    characters,
    episodes: chaptersOf(episodeCount).map((scenes, index) => ({
      episode_number: index + 1,
      title: scenes[0]!.title,
      summary: tell(scenes.map(({ gist }) => gist).join("")),
    })),
  };
}

/** Cuts the plot into as many episodes as are wanted. */
function chaptersOf(count: number) {
  const start = (index: number) => Math.round((index * PLOT.length) / count);
  return Array.from({ length: count }, (_, index) => PLOT.slice(start(index), start(index + 1)));
}
