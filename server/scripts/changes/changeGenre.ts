import { Refusal } from "../../Refusal";
import { taleFor } from "../story/readWish";
import { moodIn, TALES } from "../story/tales";
import { patternOf } from "../story/patternOf";
import { ideaOf } from "../story/teller";
import { outlineOf } from "../story/writeOutline";
import { writeScenes } from "../story/writeScenes";
import { asNew } from "./addScenes";

import type { AppScript } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { moodAlone } from "./moodAlone";

export const GENRE_FORMS: readonly Form[] = [
  [
    "把(剧本)?(类型|题材|风格|背景|时代|年代)?(改成|改|应?该?是|还是|想?要|想写)?{}",
    changeGenre,
    "改成喜剧",
    "把整个故事改成古装剧",
  ],
];

const KINDS = TALES.map(({ kinds }) => kinds.source).join("|");
const GENRE = new RegExp(
  `^(?:轻|温情|温馨|都市|现代|黑色|${KINDS})?(${KINDS})((?:题材|类型|短剧|故事|片|剧)?)(?:风格)?的?$`,
);

/** What an overview says beyond the idea. */
const plotIn = (overview: string): string => overview.split("\n")[1] ?? "";

/** Tells the same idea with the same people anew, as another kind of story: "改成喜剧". */
export function changeGenre({ script, place }: Instruction, wanted: string): AppScript | undefined {
  const [, kind = "", form] = GENRE.exec(wanted) ?? [];
  const tale = taleFor(kind);
  // "改成搞笑的" is content with funny scenes.
  const isMood = !form && kind !== tale.genre && moodAlone(kind);
  if (!kind || isMood) return undefined;
  if (place)
    throw new Declined(
      `只能把整部剧改成${wanted}。${place}里可以加一场戏`,
      `${place}更${moodIn(kind)?.name ?? "紧张"}`,
    );
  if (tale.genre === script.genre) throw new Refusal(422, `这部剧已经是“${tale.genre}”了`);

  const former = script.title ?? "";
  const isOwnTitle = !TALES.some(({ titles }) =>
    titles.some((title) => patternOf(title).exec(former)?.[0] === former),
  );
  const idea = ideaOf(script.description ?? "");
  const outline = outlineOf(
    {
      tale,
      idea: idea || undefined,
      title: isOwnTitle && former ? former : undefined,
      episodeCount: script.episodes.length,
      names: [],
      characters: script.characters.map(
        ({ name = "", role = "", description = "", tags = [] }) => ({
          name,
          role,
          description,
          tags,
        }),
      ),
    },
    former + wanted,
  );
  const { genre, title } = outline;
  // What its author has shortened or written anew stays as it is.
  const { description = "" } = script;
  const overview =
    description && plotIn(outline.overview).startsWith(plotIn(description))
      ? description
      : outline.overview;
  const characters = script.characters.map((player, index) => ({
    ...player,
    ...outline.characters[index],
  }));
  const episodes = script.episodes.map((episode, index) => {
    const told = outline.episodes[index];
    if (!told) return episode;
    const chapter = {
      genre,
      overview,
      cast: characters,
      title: told.title,
      description: told.summary,
    };
    const scenes = episode.scenes.length > 0 ? writeScenes(chapter).map(asNew) : [];
    return { ...episode, title: told.title, description: told.summary, scenes };
  });
  return { ...script, title, genre, description: overview, characters, episodes };
}
