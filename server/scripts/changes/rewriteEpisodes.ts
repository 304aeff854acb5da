import { SAID_OF_TEXT } from "../saidOfText";
import { sentencesOf } from "../story/sentencesOf";
import { moodIn } from "../story/tales";
import { Told } from "../story/Told";
import { isSceneOf, writeScenes } from "../story/writeScenes";
import { asNew, isNew } from "./addScenes";
import { type AppEpisode, type AppScene, type AppScript, withEpisodes } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

const ANEW = "(重写|重新(写|生成|来)|重来|再写|换一?[个版种](?:写法|说法)?)";
const END = "{开头|开场|结尾|结局|大结局}";
const SPOKEN = "(对白|对话|台词)";
const SOMEHOW = "(，((要(?!有)|写得|更|别(那么|这么|太))[^，]{1,8}|[^，]{1,10}[点些]))?";
export const SPEECH = /对白|对话|台词|说话|的话|语气|语言|文笔/;
/** All that is written is plain Chinese of today, in the third person. */
export const MANNER =
  /流行语|网络[用语]|有梗|方言|[东西南北川京粤沪]话|四川|粤语|古[风文]|文言|古代人|古装腔|半文半白|英[文语]|日[文语]|诗意|押韵|第[一二]人称|金句/;
/** What another telling can be. */
const SMOOTHER = /自然|流畅|通顺|顺|写实|真实|口语|生动|精彩|好看|转场|合理|连贯|逻辑|丰满|饱满/;
/** Another telling is no slower, and no funnier. */
const BEYOND = /节奏|多写|长|细|详/;

export const ANEW_FORMS: readonly Form[] = [
  [`把(${ANEW}|写)(一下|一遍|一版|写)?`, rewriteEpisodes, "第1集重写一下", "第1集写吧"],
  [`把?(剧本|全部|所有|整个|都)+${ANEW}(一下|一遍|一版)?`, rewriteAll, "全部重写一遍"],
  [`${ANEW}(一下|一遍)?(全部|所有|整个|剧本)+(分?集|剧集|内容)?`, rewriteAll, "重写全部"],
  [`把(剧本)?${END}(${ANEW}|另取)(一个|一遍)?了?`, rewriteEnd, "结局重新写"],
  [`${ANEW}(一个|一下)?(剧本)?${END}`, rewriteEnd, "重写第2集的开头"],
  [
    `把${SPOKEN}(都|全部?|再)*(${ANEW}|改了)(一遍|一版|一下|一次)?${SOMEHOW}`,
    rewriteSpeech,
    "第3集的对白重新写",
    "第2集的对白重写一下，要接地气",
  ],
  [
    `${ANEW}(一?下|所有|全部)*的?${SPOKEN}${SOMEHOW}`,
    rewriteSpeech,
    "重写第1集第2场的对白",
    "重写第2集的对白，口语化一点",
  ],
];

/** What no other form knows how to do. */
export const RETOLD_FORMS: readonly Form[] = [
  ["{…}一点", retell, "第2集的转场自然点", "第1集的台词口语化一点"],
];

/** Each episode is compared with the whole script, and the server answers nobody else meanwhile. */
const MOST_AT_ONCE = 100;

/** "第1集重写一下", "重写第2集第3场": the same story in other words. */
export function rewriteEpisodes({
  script,
  place,
  episodes,
  scene,
}: Instruction): AppScript | undefined {
  // "太水了，重写" is said of what has just been written.
  if (!place) return rewriteLast(script);
  if (episodes.length > MOST_AT_ONCE)
    throw new Declined(`一次最多重写 ${MOST_AT_ONCE} 集`, `重写前${MOST_AT_ONCE}集`);
  return withScenes(script, episodes, (episode, told) => {
    const description = scene ? eventOf(episode, scene) : (episode.description ?? "");
    const written = writeAnew(script, episode, description, told);
    return scene ? episode.scenes.flatMap((each) => (each === scene ? written : each)) : written;
  });
}

/** "全部重写一遍": what is written, since an outline alone has nothing to tell in other words. */
function rewriteAll(instruction: Instruction): AppScript | undefined {
  const { place, script, scene } = instruction;
  const written = instruction.episodes.filter(({ scenes }) => scenes.length > 0);
  if (scene || written.length === 0) return undefined;
  return rewriteEpisodes({ ...instruction, script, place: place || "全部", episodes: written });
}

function rewriteLast(script: AppScript): AppScript | undefined {
  const last = script.episodes.findLast(({ scenes }) => scenes.length > 0);
  const place = `第${last?.episodeNumber}集`;
  return last && rewriteEpisodes({ script, words: "", place, episodes: [last], scene: undefined });
}

/** "第2集的转场自然点": another telling is an honest try, and changes nothing else. */
function retell(instruction: Instruction): AppScript | undefined {
  const { script, words, episodes, scene } = instruction;
  const [episode, ...others] = episodes;
  const isOfText =
    SAID_OF_TEXT.test(words) &&
    !MANNER.test(words) &&
    !/[多少]/.test(words) &&
    !script.characters.some(({ name }) => name && words.includes(name));
  if (!instruction.place || !episode?.scenes.length || others.length > 0 || !isOfText)
    return undefined;
  // "重写第4集，写实一点": told once more, it would be as it was before.
  if ((scene ? [scene] : episode.scenes).every(isNew)) return script;
  if (BEYOND.test(words) || moodIn(words)) return undefined;
  if (SPEECH.test(words)) return rewriteSpeech(instruction);
  return SMOOTHER.test(words) ? rewriteEpisodes(instruction) : undefined;
}

/** "结局重新写", "重写第2集的开头": the last scene, or the first. */
function rewriteEnd(instruction: Instruction, end: string): AppScript | undefined {
  const { place, episodes, scene } = instruction;
  const index = end.startsWith("开") ? 0 : -1;
  const episode = episodes.at(index);
  const meant = episode?.scenes.at(index);
  if (!meant || scene || (place && episodes.length > 1)) return undefined;
  return rewriteEpisodes({ ...instruction, place: end, episodes: [episode!], scene: meant });
}

/** "第3集的对白重新写": the scenes stay, and what is made of them. */
function rewriteSpeech({ script, place, episodes, scene }: Instruction): AppScript | undefined {
  if (!place || episodes.length > MOST_AT_ONCE) return undefined;
  return withScenes(script, episodes, (episode, told) =>
    episode.scenes.map((each) => {
      if (scene && each !== scene) return each;
      const [written] = writeAnew(script, episode, eventOf(episode, each), told);
      return { ...each, dialogues: written?.dialogues ?? each.dialogues };
    }),
  );
}

const textOf = (scene: AppScene): string => JSON.stringify(scene);

/** Each scene is written with a view to all others, as they are by then. */
function withScenes(
  script: AppScript,
  episodes: readonly AppEpisode[],
  write: (episode: AppEpisode, told: Told) => readonly AppScene[],
): AppScript {
  const told = new Told(script.episodes.flatMap(({ scenes }) => scenes.map(textOf)));
  return withEpisodes(script, episodes, (episode) => {
    const scenes = write(episode, told);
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

/** What happens in the scene, as the episode's description says it. */
const eventOf = ({ description = "" }: AppEpisode, scene: AppScene): string =>
  sentencesOf(description).find((event) => isSceneOf(event, scene)) ?? scene.description ?? "";
