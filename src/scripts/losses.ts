import type { EpisodeModel } from "../api/scripts/EpisodeModel";
import type { SceneModel } from "../api/scripts/SceneModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import type { ShotModel } from "../api/scripts/ShotModel";
import { withoutNames } from "./castNames";
import { isNumberedTitle } from "./episodeTitle";
import { promptsByHand } from "./promptsByHand";

/** What a person could lose, and the words that follow its number, as in "3 个场景". */
const UNITS = {
  outline: "集大纲",
  scene: "个场景",
  shot: "个镜头",
  picture: "张图片",
  clip: "段视频",
  film: "部成片",
  prompt: "处您亲手写的提示词",
};

interface Belonging {
  readonly kind: keyof typeof UNITS;
  /** Empty for pictures and videos, which are recognised by their address. */
  readonly text: string;
}

export type Belongings = ReadonlyMap<string, Belonging>;

/** What the assistant may usually replace without a question, since the person can undo that. */
export const RESTORABLE: readonly Belonging["kind"][] = ["scene", "shot", "prompt"];

/** A text of which at least this share is left counts as changed, not as replaced. */
const LEAST_LEFT = 0.25;

/** A text counts as a shortened version of another if at least this share of it occurs there. */
const LEAST_KNOWN = 0.5;

/**
 * Finds what the script would lose by becoming `next`. Leaves out what is `agreed`: names from `namesOf`, or
 * whole kinds such as "scene".
 */
export function lossesBetween(
  script: ScriptModel,
  next: ScriptModel,
  agreed: ReadonlySet<string> = new Set(),
): Belongings {
  const left = belongingsOf(next);
  const isLost = ([mark, { text }]: [string, Belonging]) => {
    const found = left.get(mark);
    return !found || !isLeftIn(found.text, text);
  };
  const losses = [...lostOutline(script, next), ...[...belongingsOf(script)].filter(isLost)];
  const isAgreed = ([mark, belonging]: [string, Belonging]) =>
    agreed.has(belonging.kind) || agreed.has(nameOf(mark, belonging));
  return new Map(losses.filter((loss) => !isAgreed(loss)));
}

/** Returns none if at least as much is left as lost, since the outline wasn't replaced then. */
function lostOutline(script: ScriptModel, next: ScriptModel): [string, Belonging][] {
  const following = outlineOf(next);
  const plots = new Set(following.map(plotOf));
  const isTold = (episode: EpisodeModel) => {
    const plot = plotOf(episode);
    // Looks for the plot in all episodes, since it may have moved to another one.
    if (plots.has(plot)) return true;
    const now = following.find(({ id }) => id === episode.id);
    return now && (isLeftIn(now.title + now.description, plot) || isCutFrom(plot, now.description));
  };
  const outline = outlineOf(script);
  const lost = outline.filter((episode) => !isTold(episode));
  const left = outline.filter((episode) => plotOf(episode) && !lost.includes(episode));
  if (lost.length <= left.length || !lost.some(plotOf)) return [];
  return lost.map((each) => [`outline ${each.id}`, { kind: "outline", text: plotOf(each) }]);
}

const outlineOf = (script: ScriptModel): EpisodeModel[] =>
  script.episodes
    .filter(({ title, description }) => title || description)
    .map((episode) =>
      episode.copyWith({
        title: withoutNames(episode.title, script),
        description: withoutNames(episode.description, script),
      }),
    );

const plotOf = ({ title, description }: EpisodeModel): string =>
  description || (isNumberedTitle(title) ? "" : title);

export const namesOf = (losses: Belongings): string[] =>
  [...losses].map(([mark, belonging]) => nameOf(mark, belonging));

const nameOf = (mark: string, { kind, text }: Belonging) => (text ? `${kind} ${text}` : mark);

/** Counts the losses of each kind, such as "3 个场景、18 张图片". */
export function describeLosses(losses: Belongings): string {
  const kinds = [...losses.values()].map(({ kind }) => kind);
  return Object.entries(UNITS)
    .map(([kind, unit]) => ({ count: kinds.filter((each) => each === kind).length, unit }))
    .flatMap(({ count, unit }) => (count > 0 ? `${count} ${unit}` : []))
    .join("、");
}

function belongingsOf(script: ScriptModel): Belongings {
  const belongings = new Map<string, Belonging>();
  const add = (kind: Belonging["kind"], mark: string | undefined) =>
    mark && belongings.set(mark, { kind, text: "" });
  const addText = (kind: Belonging["kind"], mark: string, text: string) =>
    text && belongings.set(mark, { kind, text: withoutNames(text, script) });

  for (const [mark, text] of promptsByHand(script)) addText("prompt", mark, text);
  for (const { finalVideoUrl, scenes } of script.episodes) {
    add("film", finalVideoUrl);
    for (const scene of scenes) {
      addText("scene", scene.id, textOf(scene));
      for (const shot of scene.shots) {
        addText("shot", `${scene.id} ${shot.shotNumber}`, planOf(shot));
        for (const url of shot.generatedImages) add("picture", url);
        add("picture", shot.selectedImageUrl);
        add("clip", shot.generatedVideoUrl);
      }
    }
  }
  return belongings;
}

export const textOf = ({ description, stageDirection, dialogues }: SceneModel): string =>
  [description, stageDirection, ...dialogues.map(({ content }) => content)].join("");

const planOf = ({ description, imagePrompt }: ShotModel) => description + imagePrompt;

/** Whether `text` is the `former` one, or a reworded version of it. */
export const isLeftIn = (text: string, former: string): boolean =>
  text === former || holds(text, former, LEAST_LEFT);

const isCutFrom = (former: string, text: string): boolean =>
  text !== "" && holds(former, text, LEAST_KNOWN);

function holds(text: string, other: string, share: number): boolean {
  const pairs = pairsOf(text);
  const wanted = pairsOf(other);
  return [...wanted].filter((pair) => pairs.has(pair)).length >= wanted.size * share;
}

const pairsOf = (text: string) =>
  new Set([...text].map((sign, index, signs) => sign + (signs[index + 1] ?? "")));
