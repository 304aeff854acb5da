/*
 * Answers talk that orders nothing, using only fixed texts and what the script holds. Questions go
 * from the narrowest subject to the widest: an episode, a character, the cast, then the progress
 * of the whole script. Where the question asks for more than these facts, the answer admits it
 * first and gives the facts anyway.
 */
import type { CharacterModel } from "../../../api/scripts/CharacterModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { episodesInText } from "./episodesInText";
import type { Talk } from "./readTalk";
import { hasScenes } from "./scriptProgress";

const REPLIES: Readonly<Record<Exclude<Talk, "question">, string>> = {
  wait: "好的，我先不动。您想好了再告诉我。",
  thanks: "不客气！还想写什么、改什么，随时告诉我。",
  praise: "好的，剧本就保持现在这样。还想写什么、改什么，随时告诉我。",
  greeting: "你好！想写什么故事，或者想改哪里，直接告诉我就好。",
};

const ABOUT_CAST = /角色|人物|主角|[男女]主|反派|配角/;
/** What the script itself can tell: "一共几集", "写到哪里了", "改好了吗", "片名叫什么". */
const ABOUT_PROGRESS = /[几多少][集个场]|哪|[写改做][完好到了]|[没未]写|进度|[片剧]名|标题/;
const ABOUT_REASONS = /为[什啥何]|怎么会?|干嘛/;
const UNSURE = "这个我说不准。";

/** What the assistant says to somebody who orders nothing, as well as the script can tell. */
export function replyToTalk(talk: Talk, text: string, script: ScriptModel): string {
  if (talk !== "question") return REPLIES[talk];
  const { characters, episodes } = script;
  if (episodes.length === 0) return "剧本还没有开始。说说您的故事，我来写大纲、分集和场景。";

  // Only the first number counts. If the script has no such episode, the question falls through to
  // the checks below.
  const [number] = episodesInText(text);
  const episode = episodes.find(({ episodeNumber }) => episodeNumber === number);
  if (episode) return `${ABOUT_REASONS.test(text) ? UNSURE : ""}${aboutEpisode(episode)}`;
  // An empty name has to be skipped, because includes("") is true for every text.
  const person = characters.find(({ name }) => name && text.includes(name));
  if (person) return `${asksWhoIs(person, text) ? "" : UNSURE}${aboutPerson(person)}`;
  if (ABOUT_CAST.test(text))
    return `一共 ${characters.length} 个角色：${characters.map(({ name }) => name).join("、")}。`;
  return `${ABOUT_PROGRESS.test(text) ? "" : UNSURE}${progressOf(script)}`;
}

/**
 * Puts "某" in place of the name, so the pattern is fixed and a name with special characters can't
 * break it. "林夏是谁" becomes "某是谁" and matches.
 */
const asksWhoIs = ({ name }: CharacterModel, text: string) =>
  /谁是某|某(?:这个?[人角色]*)?是(?:谁|什么|干|做)/.test(text.replaceAll(name, "某"));

const aboutEpisode = ({ episodeNumber, title, description, scenes }: EpisodeModel) =>
  [
    `第 ${episodeNumber} 集《${title}》`,
    scenes.length > 0 ? `有 ${scenes.length} 个场景` : "还没有场景",
    description && `：${description}`,
  ].join("");

/**
 * An empty role or description drops out together with the words and the colon around it.
 */
const aboutPerson = ({ name, role, description }: CharacterModel) =>
  `${name}${role && `是${role}`}${description && `：${description}`}`;

/**
 * Needs at least one episode: with none, nothing would be missing and the script would count as
 * complete. If only the first of three has scenes, the text names "2、3".
 */
function progressOf({ title, episodes }: ScriptModel): string {
  const missing = episodes.filter((episode) => !hasScenes(episode));
  const numbers = missing.map(({ episodeNumber }) => episodeNumber).join("、");
  const state =
    missing.length === 0
      ? "每一集都有场景了"
      : missing.length === episodes.length
        ? "都还没有场景"
        : `第 ${numbers} 集还没有场景`;
  return `《${title}》一共 ${episodes.length} 集，${state}。`;
}
