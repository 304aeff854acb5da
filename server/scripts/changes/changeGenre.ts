/*
 * Tells a script anew as another kind of story, with its people and its number of episodes.
 * changeGenre reads the kind from the words and finds its tale; it gives undefined for a mere mood
 * and throws when the wish concerns one place or a genre the script already has. outlineAs gathers
 * what the script holds into a wish for a new outline, and withOutline lays that outline over a
 * copy of the script, matching characters and episodes by index.
 */
import { Refusal } from "../../Refusal";
import { patternOf } from "../story/patternOf";
import { taleFor } from "../story/readWish";
import { moodIn, type Tale, TALES } from "../story/tales";
import { ideaOf } from "../story/teller";
import { type Outline, outlineOf } from "../story/writeOutline";
import { writeScenes } from "../story/writeScenes";
import type { AppScript } from "./AppScript";
import { asNew } from "./asNew";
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
/**
 * The first group is the kind, the second a word such as 题材 or 剧. A capturing group inside the
 * source of any of the tales' kinds would shift the second index and break the test for a mood
 * below.
 */
const GENRE = new RegExp(
  `^(?:轻|温情|温馨|都市|现代|黑色|${KINDS})?(${KINDS})((?:题材|类型|短剧|故事|片|剧)?)(?:风格)?的?$`,
);

/** Tells the same idea with the same people anew, as another kind of story: "改成喜剧". */
export function changeGenre({ script, place }: Instruction, wanted: string): AppScript | undefined {
  const [, kind = "", form] = GENRE.exec(wanted) ?? [];
  const tale = taleFor(kind);
  // "改成搞笑的" is content with funny scenes.
  const isMood = !form && kind !== tale.genre && moodAlone(kind);
  if (!kind || isMood) return undefined;
  // A genre belongs to the whole script, so an episode or scene gets an example with a mood
  // instead, or with 紧张 if the kind names none.
  if (place)
    throw new Declined(
      `只能把整部剧改成${wanted}。${place}里可以加一场戏`,
      `${place}更${moodIn(kind)?.name ?? "紧张"}`,
    );
  if (tale.genre === script.genre) throw new Refusal(422, `这部剧已经是“${tale.genre}”了`);
  return withOutline(script, outlineAs(tale, script, wanted));
}

function outlineAs(tale: Tale, script: AppScript, wanted: string): Outline {
  const { title = "", description = "", characters, episodes } = script;
  // A title counts as one of the tales' own only if a known pattern covers it from end to end.
  // Such a title is left out of the wish; one that somebody wrote is passed on.
  const isOurs = TALES.some(({ titles }) =>
    titles.some((known) => patternOf(known).exec(title)?.[0] === title),
  );
  const wish = {
    tale,
    idea: ideaOf(description) || undefined,
    title: isOurs ? undefined : title || undefined,
    episodeCount: episodes.length,
    names: [],
    characters: characters.map((each) => ({ ...NOBODY, ...each })),
  };
  return outlineOf(wish, title + wanted);
}

/**
 * Fills the fields that a character in the script may lack, before the character's own values are
 * laid over them.
 */
const NOBODY = { name: "", role: "", description: "", tags: [] };

/** What an overview says beyond the idea. */
const plotIn = (overview: string): string => overview.split("\n")[1] ?? "";

/** Episodes that had scenes get new ones. */
function withOutline(script: AppScript, outline: Outline): AppScript {
  const { genre, title } = outline;
  // What its author has shortened or written anew stays as it is.
  const { description = "" } = script;
  // Compares the second lines of both texts. If the present plot is a beginning of the new one,
  // the present description stays. A description of one line has an empty plot, which every string
  // starts with, so it stays too.
  const isKept = description && plotIn(outline.overview).startsWith(plotIn(description));
  const overview = isKept ? description : outline.overview;
  // The outline's values win over the player's, while fields it doesn't have, such as ids,
  // survive. A character beyond the end of the outline is copied unchanged. This has to come
  // before the episodes, whose new scenes are cast with these people.
  const characters = script.characters.map((player, index) => ({
    ...player,
    ...outline.characters[index],
  }));
  const episodes = script.episodes.map((episode, index) => {
    const told = outline.episodes[index];
    if (!told) return episode;
    const texts = { title: told.title, description: told.summary };
    const chapter = { genre, overview, cast: characters, ...texts };
    // An episode without scenes stays without them and gets only its new title and description.
    const scenes = episode.scenes.length > 0 ? writeScenes(chapter).map(asNew) : [];
    return { ...episode, ...texts, scenes };
  });
  return { ...script, title, genre, description: overview, characters, episodes };
}
