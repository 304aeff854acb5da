/*
 * Writes scenes anew, from whole episodes down to a single scene or just its dialogue. The
 * functions narrow an instruction to episodes and perhaps a scene, and then meet in one helper
 * that runs the writer episode by episode. The episodes share a record of the scene texts told so
 * far, which the writer receives so that it can avoid them. Without a place, the episodes written
 * last are meant.
 */
import { sentencesOf } from "../story/sentencesOf";
import { Told } from "../story/Told";
import { isSceneOf, isWritersLine, writeScenes } from "../story/writeScenes";
import {
  type AppEpisode,
  type AppLine,
  type AppScene,
  type AppScript,
  latestWritten,
  withEpisodes,
} from "./AppScript";
import { asNew, isNew } from "./asNew";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

const ANEW = "(重写|再?改一?改|理一理|重新(写|生成|来)|重来|再写|换一?[个版种](?:写法|说法)?)";
const ALL = "(?:剧本|全部|所有|整个|都|分?集|剧集|内容)";
const END = "开头|开场|结尾|大?结局";
export const ANEW_FORMS: readonly Form[] = [
  [
    `把(剧本)?{${ALL}*|${END}}(${ANEW}|写)(一个|一下|一遍|一版|写)?了?`,
    rewrite,
    "第1集重写一下",
    "全部重写一遍",
    "结局重新写",
  ],
  [`${ANEW}(一个|一下|一遍)?(剧本)?{${ALL}+|${END}}`, rewrite, "重写全部", "重写第2集的开头"],
];

/** Rewriting many episodes takes a while. */
const MOST_AT_ONCE = 100;

export function rewriteEpisodes({
  script,
  place,
  episodes,
  scene,
}: Instruction): AppScript | undefined {
  if (!place) return rewriteLast(script);
  if (episodes.length > MOST_AT_ONCE)
    throw new Declined(`一次最多重写 ${MOST_AT_ONCE} 集`, `重写前${MOST_AT_ONCE}集`);
  return withScenes(script, episodes, (episode, told) => {
    // For a single scene, only its own event is given to the writer. The result takes the scene's
    // position, even if it is more than one scene.
    const description = scene ? eventOf(episode, scene) : (episode.description ?? "");
    const written = writeAnew(script, episode, description, told);
    return scene ? episode.scenes.flatMap((each) => (each === scene ? written : each)) : written;
  });
}

function rewrite(instruction: Instruction, what: string): AppScript | undefined {
  if (!what) return rewriteEpisodes(instruction);
  if (!new RegExp(ALL).test(what)) return rewriteEnd(instruction, what);
  const episodes = instruction.episodes.filter(({ scenes }) => scenes.length > 0);
  // Episodes that have no scenes yet are skipped. The place falls back to the words for "all",
  // since without one only the latest episodes would be rewritten.
  return instruction.scene || episodes.length === 0
    ? undefined
    : rewriteEpisodes({ ...instruction, place: instruction.place || what, episodes });
}

function rewriteLast(script: AppScript): AppScript | undefined {
  const episodes = latestWritten(script);
  // A place must be given here, or the call would lead straight back to this function.
  return episodes.length > 0
    ? rewriteEpisodes({ script, words: "", place: "刚写的", episodes, scene: undefined })
    : undefined;
}

function rewriteEnd(instruction: Instruction, end: string): AppScript | undefined {
  const { place, episodes, scene } = instruction;
  // The same index picks the episode and the scene in it: the first of the first, or the last of
  // the last.
  const index = end.startsWith("开") ? 0 : -1;
  const episode = episodes.at(index);
  const meant = episode?.scenes.at(index);
  if (!meant || scene || (place && episodes.length > 1)) return undefined;
  return rewriteEpisodes({ ...instruction, place: end, episodes: [episode!], scene: meant });
}

export function rewriteSpeech({ script, episodes, scene }: Instruction): AppScript | undefined {
  if (episodes.length > MOST_AT_ONCE) return undefined;
  return withScenes(script, episodes, (episode, told) =>
    episode.scenes.map((each) => {
      // Scenes that count as new are left alone, as they have just been written.
      if ((scene && each !== scene) || isNew(each)) return each;
      const [written] = writeAnew(script, episode, eventOf(episode, each), told);
      return written ? { ...each, dialogues: withOwnLines(each, written) } : each;
    }),
  );
}

/**
 * Puts the lines that the writer didn't write back among the new ones, at their former index. A
 * last line stays last: if it was third of 3 and there are now 5 new lines, it goes behind the
 * fifth.
 */
function withOwnLines({ dialogues }: AppScene, written: AppScene): readonly AppLine[] {
  const last = dialogues.length - 1;
  return dialogues.reduce(
    (lines, line, index) =>
      isWritersLine(line.content ?? "")
        ? lines
        : lines.toSpliced(index === last ? lines.length : index, 0, line),
    written.dialogues,
  );
}

const textOf = (scene: AppScene): string => JSON.stringify(scene);

function withScenes(
  script: AppScript,
  episodes: readonly AppEpisode[],
  write: (episode: AppEpisode, told: Told) => readonly AppScene[],
): AppScript {
  const told = new Told(script.episodes.flatMap(({ scenes }) => scenes.map(textOf)));
  return withEpisodes(script, episodes, (episode) => {
    const scenes = write(episode, told);
    // The former scenes leave the record only after their episode is written. Removed earlier,
    // they could come back word for word in the very scenes meant to replace them.
    for (const former of episode.scenes) if (!scenes.includes(former)) told.remove(textOf(former));
    return { ...episode, scenes };
  });
}

function writeAnew(
  { genre = "", description: overview = "", characters: cast }: AppScript,
  { title = "" }: AppEpisode,
  description: string,
  told: Told,
): readonly AppScene[] {
  return writeScenes({ genre, overview, cast, title, description }, told).map(asNew);
}

/**
 * Prefers the sentence in the episode's description that tells of the scene, and falls back to the
 * scene's own description.
 */
const eventOf = ({ description = "" }: AppEpisode, scene: AppScene): string =>
  sentencesOf(description).find((event) => isSceneOf(event, scene)) ?? scene.description ?? "";
