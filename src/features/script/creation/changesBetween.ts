/*
 * Tells in short Chinese sentences what differs between two versions of a script. `allChanges`
 * finds the renamed characters first, then a `Comparison` walks down from the script to its
 * characters, episodes and scenes, where texts are split into sentences and compared as lists.
 * Every step yields `Change` objects, which `summaryOf` turns into text, or into counts by place
 * if there are too many. `newIn` uses the same changes but keeps those that add something.
 */
import { diffIndices } from "node-diff3";
import type { CharacterModel } from "../../../api/scripts/CharacterModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { describeLosses, lossesBetween } from "../../../scripts/losses";

/** If there are more changes, those in the same place are only counted, as in "第2集：改了 5 处". */
const MOST_CHANGES = 8;
const LONGEST_QUOTE = 40;
/**
 * How many characters are shown ahead of a difference, so that it can be read in context.
 */
const BEFORE_PLACE = 12;

interface Change {
  /** Such as "第2集第3场". */
  readonly place: string;
  readonly text: string;
  /** Whether the script says something here that it didn't say before. */
  readonly isNew: boolean;
}

export const changesBetween = (former: ScriptModel, script: ScriptModel): readonly string[] =>
  summaryOf(allChanges(former, script));

/** What `script` has that `former` lacks: words, pictures and videos. */
export function newIn(script: ScriptModel, former: ScriptModel): readonly string[] {
  const changes = allChanges(former, script).filter(({ isNew }) => isNew);
  // Asks what would be lost by going from `script` back to `former`, which is what `script` has
  // more.
  const others = describeLosses(lossesBetween(script, former, new Set(["outline", "scene"])));
  return [...summaryOf(changes), ...(others ? [others] : [])];
}

function summaryOf(changes: readonly Change[]): readonly string[] {
  // Eight changes are still told one by one. From nine on, each place gets one line, in the order
  // in which it first appears, and a place with a single change keeps its full text.
  if (changes.length <= MOST_CHANGES) return changes.map(({ text }) => text);
  const places = [...new Set(changes.map(({ place }) => place))];
  return places.map((place) => {
    const [first, ...more] = changes.filter((change) => change.place === place);
    return more.length > 0 ? `${place}：改了 ${more.length + 1} 处` : first!.text;
  });
}

function allChanges(former: ScriptModel, script: ScriptModel): Change[] {
  // Matches characters by id. Newcomers, and those who had no name before, aren't renamings.
  const renamings = script.characters.flatMap(({ id, name }) => {
    const before = former.characters.find((each) => each.id === id)?.name;
    return before && before !== name ? [{ before, name }] : [];
  });
  /** Puts the new names into a former text, so that a renaming isn't listed again for each text. */
  const renamed = (text: string) =>
    renamings.reduce((rest, { before, name }) => rest.replaceAll(before, name), text);

  // Counts how often the new name has been gained. If 林小夏 becomes 小夏, the 小夏 within the former 林小夏
  // isn't counted as having been there before.
  return [
    ...renamings.map(({ before, name }) => ({
      place: name,
      text: `${before} → ${name}（${countIn(script, name) - countIn(former, name, before)} 处）`,
      isNew: true,
    })),
    ...new Comparison(renamed).ofScripts(former, script),
  ];
}

/**
 * Carries `renamed` through all levels, so that each comparison can tell a renaming from a real
 * change.
 */
class Comparison {
  constructor(private readonly renamed: (text: string) => string) {}

  ofScripts(former: ScriptModel, script: ScriptModel): Change[] {
    return [
      ...this.ofValues("剧本", "标题", titled(former.title), titled(script.title)),
      ...this.ofValues("剧本", "类型", former.genre, script.genre),
      ...this.ofTexts("故事概要", former.description, script.description),
      ...ofParts(
        former.characters,
        script.characters,
        ({ name }) => `角色${name}`,
        (before, character) => this.ofCharacters(before, character),
      ),
      ...ofParts(
        former.episodes,
        script.episodes,
        ({ episodeNumber, title }) => `第${episodeNumber}集${titled(title)}`,
        (before, episode) => this.ofEpisodes(before, episode),
      ),
    ];
  }

  private ofCharacters(former: CharacterModel, character: CharacterModel): Change[] {
    const { name, role, tags, description } = character;
    return [
      ...this.ofValues(name, "的身份", former.role, role),
      ...this.ofValues(name, "的标签", former.tags.join("、"), tags.join("、")),
      ...this.ofTexts(`${name}的介绍`, former.description, description),
    ];
  }

  private ofEpisodes(former: EpisodeModel, episode: EpisodeModel): Change[] {
    const place = `第${episode.episodeNumber}集`;
    // Uses the episode's present number, also for scenes that have been removed from it.
    const placeOf = ({ sceneNumber }: SceneModel) => `${place}第${sceneNumber}场`;
    return [
      ...this.ofValues(place, "标题", titled(former.title), titled(episode.title)),
      ...this.ofTexts(`${place}简介`, former.description, episode.description),
      ...ofParts(
        former.scenes,
        episode.scenes,
        placeOf,
        (before, scene) => this.ofScenes(placeOf(scene), before, scene),
        place,
      ),
    ];
  }

  private ofScenes(place: string, former: SceneModel, scene: SceneModel): Change[] {
    return [
      ...this.ofValues(place, "地点", former.location, scene.location),
      ...this.ofValues(place, "时间", former.timeOfDay, scene.timeOfDay),
      ...this.ofLines(place, linesOf(former), linesOf(scene)),
    ];
  }

  private ofValues(place: string, what: string, before: string, now: string): Change[] {
    // A value that differs just by a new name is covered by the renaming and isn't listed.
    if ([before, this.renamed(before)].includes(now)) return [];
    // Without a former value there is no arrow, and a value that was removed shows as "（空）", which
    // doesn't count as new.
    const text = `${place}${what}：${before && `${before}→`}${now || "（空）"}`;
    return [{ place, text, isNew: now !== "" }];
  }

  private ofTexts(place: string, before: string, now: string): Change[] {
    return this.ofLines(place, sentencesOf(before), sentencesOf(now));
  }

  private ofLines(place: string, before: readonly string[], now: readonly string[]): Change[] {
    // Puts new names in unless the line is still there word for word. Otherwise a sentence that
    // kept the former name would look changed.
    const formerly = before.map((line) => (now.includes(line) ? line : this.renamed(line)));
    // Each stretch that differs has the lines that went and those that came. They are paired by
    // position, and whatever is left over becomes an addition or a removal: two gone and one come
    // give a replacement and a removal.
    return diffIndices(formerly, [...now]).flatMap(
      ({ buffer1Content: gone, buffer2Content: come }) =>
        Array.from({ length: Math.max(gone.length, come.length) }, (_, index) => {
          const [from = "", to = ""] = [gone[index], come[index]];
          // A line that has merely moved appears as added, but it was there before and so isn't
          // new.
          const isNew = to !== "" && !formerly.includes(to);
          return { place, text: `${place}：${replacement(from, to)}`, isNew };
        }),
    );
  }
}

/**
 * Compares two lists of parts. `place` is given for scenes: their additions and removals are then
 * filed under the episode, and a change of order is told.
 */
function ofParts<Part extends { readonly id: string }>(
  before: readonly Part[],
  now: readonly Part[],
  nameOf: (part: Part) => string,
  compare: (former: Part, part: Part) => Change[],
  place?: string,
): Change[] {
  const told = (what: "新增" | "删掉了", part: Part) => {
    const name = nameOf(part);
    return { place: place ?? name, text: what + name, isNew: what === "新增" };
  };
  // The former parts that haven't found their counterpart yet. Those left at the end were removed.
  const gone = new Set(before);
  const changes = now.flatMap((part) => {
    // The id goes first. A part with an unknown id is matched with an unclaimed one that has no
    // differences, so that mere new ids don't show as a removal and an addition.
    const earlier =
      before.find(({ id }) => id === part.id) ??
      before.find((each) => gone.has(each) && compare(each, part).length === 0);
    if (!earlier) return told("新增", part);
    gone.delete(earlier);
    return compare(earlier, part);
  });
  const order = now
    .map(({ id }) => before.findIndex((each) => each.id === id))
    .filter((at) => at >= 0);
  // The former positions must rise. [1, 0] means a change of order, while [0, 2] only shows that
  // something between them is gone. The first one is compared with undefined, which gives false.
  const isMoved = order.some((at, index) => at < order[index - 1]!);
  return [
    ...[...gone].map((part) => told("删掉了", part)),
    ...(place && isMoved ? [{ place, text: `${place}：场景换了顺序`, isNew: false }] : []),
    ...changes,
  ];
}

/**
 * Expects that at least one side has text. Both sides are cut around the first difference, so that
 * it stays visible in long sentences.
 */
function replacement(from: string, to: string): string {
  if (!from) return `加了${shortened(to, 0)}`;
  if (!to) return `删掉了${shortened(from, 0)}`;
  const at = firstDifference(from, to);
  return `${shortened(from, at)}→${shortened(to, at)}`;
}

const titled = (title: string) => title && `《${title}》`;

/** Counts a name in the story's texts. Leaves out the places where it is only a part of the `longer` name. */
const countIn = (script: ScriptModel, name: string, longer = ""): number =>
  JSON.stringify(storyOf(script)).replaceAll(longer, "").split(name).length - 1;

const storyOf = ({ title, description, characters, episodes }: ScriptModel) => [
  title,
  description,
  characters.map(({ name, role, description: about }) => [name, role, about]),
  episodes.map((episode) => [
    episode.title,
    episode.description,
    episode.scenes.map((scene) => [scene.location, linesOf(scene)]),
  ]),
];

/**
 * The set drops sentences that the direction repeats from the description, which would otherwise
 * be told twice. A line of dialogue is one unit with its speaker and manner, so a change in either
 * shows up.
 */
const linesOf = ({ description, stageDirection, dialogues }: SceneModel): string[] => [
  ...new Set([...sentencesOf(description), ...sentencesOf(stageDirection)]),
  ...dialogues.map(({ characterName, content, emotion, action }) => {
    const manner = [emotion, action].filter(Boolean).join("，");
    return `${characterName}的一句台词“${content}”${manner && `（${manner}）`}`;
  }),
];

/**
 * Splits after a sentence mark or a line break, but not ahead of a closing quote, which stays with
 * its sentence: "走。”他说。" gives "走。”" and "他说。". Blank pieces are dropped, and the rest is put in
 * quotes, which `shortened` relies on.
 */
const sentencesOf = (text: string): string[] =>
  text
    .split(/(?<=[。！？!?]”?|\n)(?!”)/)
    .flatMap((sentence) => (sentence.trim() ? `“${sentence.trim()}”` : []));

function firstDifference(one: string, other: string): number {
  let at = 0;
  while (at < one.length && one[at] === other[at]) at++;
  return at;
}

/**
 * Cuts what stands between the first opening and the last closing quote mark, and leaves the words
 * around it whole. `place` is a position in the full text, so `start` is taken off to get the one
 * within the quote.
 */
const shortened = (text: string, place: number): string =>
  text.replace(/(?<=“)(.*)(?=”)/s, (quote, _, start: number) => {
    // Begins 12 characters ahead of the difference, but early enough to fill 40. With 67
    // characters, a start of 1 and a difference at 64, that is the lower of 51 and 27, so 27. A
    // short quote gives a negative number and begins at 0, uncut.
    const from = Math.max(0, Math.min(place - start - BEFORE_PLACE, quote.length - LONGEST_QUOTE));
    const part = quote.slice(from, from + LONGEST_QUOTE);
    return `${from > 0 ? "…" : ""}${part}${from + LONGEST_QUOTE < quote.length ? "…" : ""}`;
  });
