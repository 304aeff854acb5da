/*
 * Takes scenes, lines and events out of a script, and shortens episodes. Each form's handler first
 * settles what is meant, then hands over to one of two helpers: one drops scenes together with the
 * sentences that tell of them, the other filters dialogue lines. An episode without scenes loses a
 * sentence of its description instead. Handlers return undefined for requests that aren't theirs,
 * and throw when a request is understood but can't be carried out. Scenes and lines are matched by
 * identity, so they must come from the same script that is being changed.
 */
import { Refusal } from "../../../Refusal";
import { SPEECH } from "../saidOfText";
import { sentencesOf } from "../story/sentencesOf";
import { isSceneOf } from "../story/writeScenes";
import { NARRATORS } from "./addLine";
import {
  type AppEpisode,
  type AppLine,
  type AppScene,
  type AppScript,
  isSame,
  withEpisode,
} from "./AppScript";
import { unusedName } from "./changePeople";
import { Declined } from "./Declined";
import { heroOf } from "./exampleOf";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";
import { scenesAbout } from "./scenesAbout";
import { spread } from "./spotFor";

export const REMOVAL_FORMS: readonly Form[] = [
  ["删掉(整[场集个]|这[场集])?戏?", removeScene, "删除第二集最后一场"],
  ["删掉[^“]*“{…}”(这?一?句)?(话|台词)?", removeLine, "删掉“你怎么一点都不怕？”这句话"],
  ["删掉(所有|全部)?的?{旁白|字幕|画外音}了?", removeSpeech, "旁白都不要了"],
  ["删掉{}说?的(所有|全部)?(台词|对白|话)", removeSpeech, "删掉第1集林夏的台词"],
  [
    "(剧本|整体)?(内容|篇幅)?(太(长|啰嗦|拖沓?)了?|(缩短|精简|压缩|更短|更少)(到|成|掉)?{一半|一点|})",
    shorten,
    "第2集太长了",
    "第2集和第3集都短一点",
  ],
  ["(少|减|砍|删)掉?{一半|一点|一场戏}", shorten, "第2集砍一半", "第3集少一场戏"],
];

export const REMOVED_EVENT_FORMS: readonly Form[] = [
  ["删掉让?{…}(的一场戏|的戏|的情节|的剧情)?", removeEvent, "删掉第3集周屿求救的戏"],
];

const NAMES_SCENE = /(?:情节|剧情|桥段|的戏|那条线)了?$/;
const SHORTEST_DEED = 2;

export function removeScene({
  script,
  place,
  episodes,
  scene,
}: Instruction): AppScript | undefined {
  const [episode] = episodes;
  if (!place || !episode) return undefined;
  if (!scene) {
    const named = `第${episode.episodeNumber}集`;
    // The advice has to work when the user repeats it, so it names a first scene only if the
    // episode has one.
    throw episode.scenes.length > 0
      ? new Declined("整集还删不了，可以删掉一场戏", `删掉${named}第1场`)
      : new Declined("整集还删不了，可以让它讲别的", `${named}的梗概改成${heroOf(script)}去了海边`);
  }
  return withoutScenes(script, episode, [scene]);
}

function shorten(instruction: Instruction, amount: string): AppScript | undefined {
  const { script, place, episodes, scene } = instruction;
  if (!place && episodes.length !== 1)
    throw new Declined(
      "请说出想缩短哪一集",
      ...episodes.map(({ episodeNumber }) => `第${episodeNumber}集短一点`),
    );
  if (scene) return undefined;
  return episodes.reduce((whole, episode) => {
    const { episodeNumber, scenes } = episode;
    const count = leftOf(scenes.length, amount);
    // Also catches an episode without scenes, where the count would be -1, and one with a single
    // scene, where it would be 0.
    if (count < 1 || count > scenes.length)
      throw new Refusal(422, `第${episodeNumber}集只有 ${scenes.length} 场戏，不能再短了`);
    return withSomeScenes(whole, episode, count);
  }, script);
}

/**
 * For "half" it rounds up what stays: 5 scenes become 3. Otherwise one scene goes. A single scene
 * can't be halved, so it gives 0, which the caller refuses.
 */
function leftOf(count: number, amount: string): number {
  return amount.includes("半") && count > 1 ? Math.ceil(count / 2) : count - 1;
}

const isToldBy = (episode: AppEpisode, { description = "" }: AppScene) =>
  eventsOf(episode).includes(description);

/**
 * Keeps scenes told in the episode's description before the others, which only fill the places
 * left: for a count of 3 with 2 told scenes, the others get 3 - 2 = 1. The order of the kept ones
 * doesn't matter, because they only serve to find the scenes to remove.
 */
function withSomeScenes(script: AppScript, episode: AppEpisode, count: number): AppScript {
  const [own, ours] = [true, false].map((isOwn) =>
    episode.scenes.filter((scene) => isToldBy(episode, scene) === isOwn),
  ) as [AppScene[], AppScene[]];
  const kept = [...spread(own, count), ...spread(ours, Math.max(0, count - own.length))];
  const others = episode.scenes.filter((scene) => !kept.includes(scene));
  return withoutScenes(script, episode, others);
}

function removeEvent(instruction: Instruction, event: string): AppScript | undefined {
  const { script, words, place, episodes, scene } = instruction;
  const { names, deed } = readEvent(event, script);
  const [who] = names;
  // Nothing but a name, perhaps with "这个角色", means the person and not an event.
  if (!place && who && /^(?:这?个?(?:角色|人物))?$/.test(event.replace(who, "")))
    throw new Declined(`人物还删不了，可以换成别人`, `把${who}改名为${unusedName(script)}`);
  // Without a place, the words must say that a scene or plot is meant. A deed of one character
  // would match too much.
  const isEvent = (place || NAMES_SCENE.test(words)) && !scene && deed.length >= SHORTEST_DEED;
  if (!isEvent || SPEECH.test(deed) || TOO_MUCH.test(event)) return undefined;
  // In "周屿求救，改成他逃走" the part behind the last comma, "他逃走", is a replacement and not an event to
  // delete.
  const [, instead] = /，(?:改成|换成|让)?([^，]{2,})$/.exec(event) ?? [];
  if (instead) throw new Declined("请直接说改成什么", `${place || "结局"}改成${instead}`);
  // A scene is removed only if it is the single match. With none or several, the search goes on in
  // the outlines of episodes that have no scenes, and is refused if that isn't clear either.
  const [meant, ...others] = scenesAbout(names.join("") + deed, script, episodes);
  if (meant && others.length === 0) return withoutScenes(script, meant.episode, [meant.scene]);
  return removeFromOutline(instruction, [...names, deed]);
}

const TOO_MUCH = /^(?:那么|这么|太)/;
const AROUND_DEED =
  /^(?:[和跟与在去]|[那这][场段])+|(?:[了的着]|[那这]一?[场段个条](?:戏|线|情节|剧情|桥段)?)+$/g;

function readEvent(event: string, { characters }: AppScript) {
  const names = characters.flatMap(({ name }) => (name && event.includes(name) ? name : []));
  // "和唐豆看电影的" loses the name and becomes "和看电影的", then loses the particles at both ends and
  // becomes "看电影". The names must go first, or the particles next to them wouldn't be at an end.
  const deed = names.reduce((rest, name) => rest.replace(name, ""), event).replace(AROUND_DEED, "");
  return { names, deed };
}

/** Removes an event from an episode that has no scenes. */
function removeFromOutline({ script, place, episodes }: Instruction, signs: readonly string[]) {
  const found = episodes
    .filter(({ scenes }) => scenes.length === 0)
    .flatMap((episode) => eventsOf(episode).map((event) => ({ episode, event })))
    .filter(({ event }) => signs.every((sign) => event.includes(sign)));
  const [only, ...others] = found;
  if (!only || others.length > 0)
    throw new Declined(`看不出${place}哪一场有“${signs.join("")}”，请说场次`, `删掉${place}第1场`);
  const left = eventsOf(only.episode).filter((event) => event !== only.event);
  // An episode must keep something to tell, so its last sentence stays.
  if (left.length === 0) throw new Refusal(422, `${place}只讲了这一件事，不能删掉`);
  return withEpisode(script, only.episode, { description: left.join("") });
}

const eventsOf = ({ description = "" }: AppEpisode) => sentencesOf(description);

/** Removes scenes, and the sentences about them from the episode's description. */
export function withoutScenes(
  script: AppScript,
  episode: AppEpisode,
  removed: readonly AppScene[],
): AppScript {
  const isGone = (event: string) => removed.some((scene) => isSceneOf(event, scene));
  // If no sentence tells of a removed scene, the description is passed on untouched rather than
  // joined anew from its sentences.
  return withEpisode(script, episode, {
    scenes: episode.scenes.filter((scene) => !removed.includes(scene)),
    description: eventsOf(episode).some(isGone)
      ? eventsOf(episode)
          .filter((event) => !isGone(event))
          .join("")
      : episode.description,
  });
}

function removeLine(instruction: Instruction, words: string): AppScript {
  const { episodes, scene } = instruction;
  const scenes = scene ? [scene] : episodes.flatMap((episode) => episode.scenes);
  const lines = scenes.flatMap(({ dialogues }) => dialogues);
  const whole = lines.filter(({ content }) => content === words);
  // Whole lines win over lines that merely contain the words: "怕。" means the line "怕。" even if
  // another one says "我怕。". Several matches on the same level are refused.
  const meant = whole.length > 0 ? whole : lines.filter(({ content }) => content?.includes(words));
  if (meant.length > 1)
    throw new Refusal(422, `有 ${meant.length} 句“${words}”，请写出整句，或说出是哪一场`);
  return withoutLines(instruction, (line) => meant.includes(line), `“${words}”这句台词`);
}

function removeSpeech(instruction: Instruction, speaker: string): AppScript | undefined {
  const isKnown = instruction.script.characters.some(({ name }) => name === speaker);
  // A narrator can be silenced in the whole script, but a member of the cast only where a place is
  // named.
  if (!NARRATORS.includes(speaker) && !(isKnown && instruction.place)) return undefined;
  return withoutLines(
    instruction,
    ({ characterName }) => characterName === speaker,
    `${speaker}的台词`,
  );
}

function withoutLines(instruction: Instruction, isMeant: (line: AppLine) => boolean, name: string) {
  const changed = inScenes(instruction, (scene) => ({
    ...scene,
    dialogues: scene.dialogues.filter((line) => !isMeant(line)),
  }));
  // If nothing matched, the script is unchanged, and the user hears that instead of getting an
  // empty success.
  if (isSame(changed, instruction.script))
    throw new Refusal(422, `${instruction.place || "剧本"}里没有${name}`);
  return changed;
}
