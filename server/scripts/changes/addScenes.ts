/*
 * Adds new moments to a script, either for a mood or for an event in the person's words. A mood is
 * served from the tales' moments that the script doesn't contain yet, one for each episode chosen;
 * an event is turned into a moment of its own. addMoment then writes the moment into the episode's
 * description and, where scenes exist, adds one at the end. An order that fits neither gives
 * undefined, and one that fits but has no room or no clear place is refused.
 */
import { randomUUID } from "node:crypto";
import { Refusal } from "../../Refusal";
import type { Draft, Scene } from "../Project";
import { readNumber } from "../story/numbers";
import { patternOf } from "../story/patternOf";
import { asSentence } from "../story/sentencesOf";
import { type Moment, type Mood, moodIn, moodNamed, taleOf } from "../story/tales";
import { ideaOf, type Player, teller } from "../story/teller";
import { ownMoments } from "../story/writeScenes";
import { type AppEpisode, type AppScene, type AppScript, withEpisode } from "./AppScript";
import type { Instruction } from "./Instruction";

/** What people say around a mood. Next to any other word it isn't the mood alone that they want. */
const AROUND_MOOD =
  "整体|整个|整部|全剧|剧情|剧本|剧|故事|气氛|氛围|感觉|风格|基调|结尾|结局|最后|内容|元素|情节|桥段|场景|戏|线|" +
  "把|给|让|改|写|换|变|弄|成|为|得|的|再|更|稍微|加入|增加|添加|加|来|多|有|要|都|也|里|一?点儿?|一?些|一?[场段个]|大|能|人|心|感|应该";
/**
 * A mood needs one of these words beside it to count as a wish for change.
 */
const MORE = /让|更|再|加|点|些|多|来|[改写换变弄][成为得的]/;
const ENDING = /^(?:把|让|给)?(?:故事|全剧)?的?(?:结尾|结局|最后)/;
const ONE_SCENE = /一[场段个]|[加来]个/;

const SHORTEST_EVENT = 3;
/** "让剧情更合理", "让他们多一点互动": what is to be different, and nothing that could happen. */
const MANNER =
  /^(?:更|这|整|全|每|剧|故事|情节|节奏|气氛|氛围|台词|对[白话]|结[尾局]|开头|画面|观众|人[看觉想]|它)|多一?[点些]|(?:更.{1,4}|一?点儿?|一些)$/;

/** "把第3集的结尾改得更悲伤", "整体再温暖一点" */
export function addMood(instruction: Instruction): AppScript | undefined {
  const { script, place, words } = instruction;
  const mood = moodAlone(words);
  if (!mood || !MORE.test(words)) return undefined;
  const moments = unused(script, mood);
  // A single episode is meant where a scene is named, or where no place is given and the words
  // speak of the ending or of one scene. A named scene is then refused by episodeFor.
  const isSingle = instruction.scene || (!place && (ENDING.test(words) || ONE_SCENE.test(words)));
  // Without a place, the moments are spread over the story, and no more episodes are chosen than
  // there are moments left.
  const everywhere = place ? instruction.episodes : spread(script.episodes, moments.length);
  const episodes = isSingle ? [episodeFor(instruction)] : everywhere;
  if (episodes.length === 0 || episodes.length > moments.length)
    throw new Refusal(
      422,
      `这样的新戏只剩 ${moments.length} 场了，请说说发生什么，比如：${exampleOf(script)}`,
    );
  // Each step works on the script that the step before returned, so no earlier addition is lost.
  // The check above makes sure that there is a moment for every episode.
  return episodes.reduce(
    (changed, episode, index) => addMoment(changed, episode, moments[index]!),
    script,
  );
}

/** "第2集让林夏在码头丢了钥匙": it happens in the person's words. */
export function addEvent(instruction: Instruction, event: string): AppScript | undefined {
  // Undefined here means that the words tell how the story should be, as "剧情更合理" does, or are too
  // short to tell of anything happening.
  if (event.length < SHORTEST_EVENT || MANNER.test(event)) return undefined;
  const [moment] = ownMoments(asSentence(event));
  return moment && addMoment(instruction.script, episodeFor(instruction), moment);
}

/** "把结局改成林夏离开了小镇" */
export const addEnding = (instruction: Instruction, event: string): AppScript | undefined =>
  instruction.script.characters.some(({ name }) => name && event.includes(name))
    ? addEvent(instruction, event)
    : undefined;

/** "再写一集，讲林夏第一次见到大海", "再来一集搞笑的", or whatever the writer thinks of. */
export function addEpisode(
  { script, place }: Instruction,
  count: string,
  event: string,
): AppScript | undefined {
  // Without an event, the episode gets a twist (反转) that the script hasn't used.
  const mood = event ? moodAlone(event) : moodNamed("反转");
  if (place || (!mood && event.length < SHORTEST_EVENT)) return undefined;
  if (readNumber(count) !== 1) throw new Refusal(422, "一次只能写一集，请说：再写一集");
  const [moment] = mood ? unused(script, mood) : [];
  if (mood && !moment)
    throw new Refusal(422, `请说说这一集讲什么，比如：再写一集，讲${heroOf(script)}第一次见到大海`);

  // Counts on from the highest number, not from the length: 1, 2 and 5 are followed by 6. The 0
  // makes the first episode of an empty script number 1.
  const number = Math.max(0, ...script.episodes.map(({ episodeNumber = 0 }) => episodeNumber)) + 1;
  const episode = {
    id: `new_${randomUUID().slice(0, 8)}`,
    episodeNumber: number,
    title: moment?.title ?? `第${number}集`,
    description: moment ? tellerFor(script).tell(moment.gist) : asSentence(event),
    scenes: [],
  };
  return { ...script, episodes: [...script.episodes, episode] };
}

/**
 * An empty name falls back to 主角 as well, so that the examples built from it still read as
 * sentences.
 */
export const heroOf = ({ characters }: AppScript): string => characters[0]?.name || "主角";

export const exampleOf = (script: AppScript): string => `第1集让${heroOf(script)}在码头丢了钥匙`;

/** The mood, where a person speaks of nothing else. */
export function moodAlone(words: string): Mood | undefined {
  // Takes the mood's own words and those in AROUND_MOOD out of the order, and accepts the mood
  // only if nothing is left. If 悲伤 is a word of the mood, "结局再悲伤一点" passes, but "让林夏再悲伤一点" leaves
  // 林夏 and doesn't.
  const mood = moodIn(words);
  if (!mood || words.includes("节奏")) return undefined;
  const known = new RegExp(`${mood.name}|${mood.words.source}|${AROUND_MOOD}`, "g");
  return words.replace(known, "") ? undefined : mood;
}

function unused(script: AppScript, { moments }: Mood): readonly Moment[] {
  // The whole script is searched as text, so a moment counts as used wherever it appears, be it in
  // a description or in a scene.
  const text = JSON.stringify(script);
  return moments.filter(({ gist }) => !patternOf(gist).test(text));
}

/** Some of the episodes, from all over the story. */
function spread<T>(episodes: readonly T[], count: number): T[] {
  // Seven episodes and a count of three give the 2nd, 4th and 7th. The last one is always among
  // them, unless the count or the list is empty.
  const most = Math.min(count, episodes.length);
  return Array.from(
    { length: most },
    (_, index) => episodes[Math.floor(((index + 1) * episodes.length) / most) - 1]!,
  );
}

/** The one episode that gets a new scene. */
function episodeFor({ script, words, place, episodes, scene }: Instruction): AppEpisode {
  // An ending without a place means the script's last episode. In other cases the instruction must
  // come down to exactly one episode, and to no scene in it.
  const [episode, ...others] = !place && ENDING.test(words) ? script.episodes.slice(-1) : episodes;
  if (!episode || others.length > 0 || scene)
    throw new Refusal(
      422,
      `新的一场戏要加在哪一集里？比如：第${episodes.at(-1)?.episodeNumber}集${words.replace(/^把/, "")}`,
    );
  return episode;
}

export function addMoment(
  script: AppScript,
  episode: AppEpisode,
  moment: Moment,
  cast?: readonly Player[],
): AppScript {
  const { scene, tell } = tellerFor(script, cast);
  const number = episode.scenes.length + 1;
  // An episode without scenes gets the moment in its description only: a lone scene would make it
  // look written, while its scenes can still be written from that description. The person's own
  // words go in unchanged, and other moments are told with the cast's names.
  return withEpisode(script, episode, {
    description: `${episode.description ?? ""}${moment.own ?? tell(moment.gist)}`,
    scenes: number > 1 ? [...episode.scenes, asNew(scene(moment, number))] : [],
  });
}

const tellerFor = (
  { genre = "", description = "", characters }: AppScript,
  cast: readonly Player[] = characters,
) => teller(taleOf(genre), ideaOf(description), cast);

/** Not the form of a kept scene's id: the app will create this one when it saves. */
export const asNew = (scene: Draft<Scene>): AppScene => ({
  id: `new_${randomUUID().slice(0, 8)}`,
  sceneNumber: scene.scene_number,
  location: scene.location,
  timeOfDay: scene.time_of_day,
  description: scene.description,
  stageDirection: scene.stage_direction,
  dialogues: scene.dialogues ?? [],
});
