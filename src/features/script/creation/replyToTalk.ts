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
/** What the script itself can tell. */
const ABOUT_PROGRESS = /几|多少|多长|哪|写|完|进度|到|名/;

/** What the assistant says to somebody who orders nothing, as well as the script can tell. */
export function replyToTalk(talk: Talk, text: string, script: ScriptModel): string {
  if (talk !== "question") return REPLIES[talk];
  const { characters, episodes } = script;
  if (episodes.length === 0) return "剧本还没有开始。说说您的故事，我来写大纲、分集和场景。";

  const [number] = episodesInText(text);
  const episode = episodes.find(({ episodeNumber }) => episodeNumber === number);
  if (episode) return aboutEpisode(episode);
  const person = characters.find(({ name }) => name && text.includes(name));
  if (person) return aboutPerson(person);
  if (ABOUT_CAST.test(text))
    return `一共 ${characters.length} 个角色：${characters.map(({ name }) => name).join("、")}。`;
  return `${ABOUT_PROGRESS.test(text) ? "" : "这个我说不好，得您来定。"}${progressOf(script)}`;
}

const aboutEpisode = ({ episodeNumber, title, description, scenes }: EpisodeModel) =>
  [
    `第 ${episodeNumber} 集《${title}》`,
    scenes.length > 0 ? `有 ${scenes.length} 个场景` : "还没有场景",
    description && `：${description}`,
  ].join("");

const aboutPerson = ({ name, role, description }: CharacterModel) =>
  `${name}${role && `是${role}`}${description && `：${description}`}`;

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
