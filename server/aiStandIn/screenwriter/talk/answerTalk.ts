/*
 * Words the reply to a message that only talks about the script, and returns undefined for a
 * message that is something else. The patterns of `smallTalk` decide which kind of talk it is.
 * Thanks, greetings and the like get a fixed reply, while a question is looked up first in a table
 * of general answers and then among facts read from the script. The script is read but never
 * changed here. Both lookups stop at the first match, so the order of the patterns is part of the
 * behaviour.
 */
import type { AppCharacter, AppEpisode, AppScript } from "../changes/AppScript";
import { exampleOf } from "../changes/exampleOf";
import { NUMBER, readNumber } from "../../../readNumber";
import { MOST_EPISODES, wishedEpisodes } from "../story/readWish";
import { asSentence, sentencesOf } from "../story/sentencesOf";
import { isChat, isPlainQuestion, readTalk } from "./smallTalk";

/**
 * Replies are looked up by the kind of talk, so every `Talk` needs an entry here.
 */
const REPLIES = {
  wait: "好的，我先不动。",
  farewell: "好的，下次见！",
  complaint: "没写到您心里，抱歉。",
  thanks: "不客气！",
  praise: "好的！",
  greeting: "你好！",
  aside: "好的，剧本没有动。",
  question: "这个我说不准。",
};
const BEGIN = "想写什么故事，说一句就行，比如：讲一个外卖员捡到一封旧信。";

/**
 * Searched before the script is looked at, so these answers also work when there is no episode
 * yet. The first pattern stops at "第", "到" and "了", which leaves "写到第几集了" to `progressOf`.
 */
const GENERAL: readonly (readonly [RegExp, string])[] = [
  [
    /(?:一般|通常|写)[^第到了]*[几多]少?集|[几多]少?集.*合适/,
    `集数由您定：不说的话我写 ${wishedEpisodes("")} 集，一次最多 ${MOST_EPISODES} 集。`,
  ],
  [
    /^[你您](?:是[谁什机真]|叫|(?:会|能|可以)[写做干改]?[什啥哪])/,
    "我是剧本助手，写大纲、分集和场景，也按您说的改。",
  ],
  [/导出|下载|分享|发给/, "点右上角的“更多”，再点“导出剧本”。"],
  [/保存/, "点右上角的“更多”，再点“保存”。"],
  [/发布|上传/, "点右上角的“上传到剧本市场”就行。"],
  [/视频|成片|片子|画面|拍(?!.*多[长久])/, "场景写好以后，点“后期制作”，就能生成图片和视频。"],
  [/错别字|矛盾|漏洞|不通/, "错字和矛盾我自己看不出来，您看到了就告诉我，我来改。"],
  [/(?:怎么|如何)(?:开始|[写改加删换](?![的得]))|^[^第]*写什么(?!了)/, "用一句话告诉我就行。"],
];

/**
 * A number without "第" counts only at the very start: "3集讲什么" asks about episode 3, but "写3集"
 * gives an amount.
 */
const EPISODE = new RegExp(`(?:第\\s*|^(?=\\d))(${NUMBER})\\s*[集话]`);
const WHERE = /哪[几些一]?集/;
const ABOUT_CAST = /都有谁|角色|人物|主角|[男女]主|反派|配角/;
const ABOUT_END = /结局|结尾|最后/;
const ABOUT_STORY = /(?:故事|剧本?|这部?|大纲)[^，第]{0,4}[讲说写]的?是?[了的]?(?:什么|啥)/;
const ABOUT_SCRIPT =
  /[几多]少?[集场]|[写改做](?:完|好了|到)|[没未]写|进度|[片剧]名|标题|叫什么|是什么(?:类型|题材)|讲/;
/** Questions that the script itself answers, such as "都有谁". */
const TOLD =
  /哪[几些一]?集|都有谁|怎么写的|谁是某|某(?:这个?[人角色]*)?是(?:谁|什么|啥|干|做)|[讲说写]的?(?:是|了)?(?:什么|啥|哪)|[几多]少?[集个场]|[写改做](?:完|好了|到)|没写|写了?没|内容|进度|叫什么|什么(?:类型|题材)|有(?:谁|哪些)|(?:结局|标题|片名)是什么/;

export function answerTalk(text: string, script: AppScript): string | undefined {
  const isBegun = script.episodes.length > 0;
  const talk =
    isBegun && isPlainQuestion(text)
      ? "question"
      : (readTalk(text, isBegun) ?? (isBegun && isChat(text) ? "aside" : undefined));
  if (!talk) return undefined;
  const next = isBegun
    ? `想改哪里，直接告诉我，比如：${exampleOf({ script, words: text })}。`
    : BEGIN;
  if (talk === "farewell") return REPLIES.farewell;
  if (talk !== "question") return REPLIES[talk] + next;

  const [, general] = GENERAL.find(([words]) => words.test(text)) ?? [];
  if (general) return general + next;
  const people = script.characters.filter(({ name }) => name && text.includes(name));
  const fact = isBegun ? factAbout(text, people, script) : "";
  // With each name turned into "某", "唐豆是谁" becomes "某是谁", which `TOLD` can match whatever the
  // characters are called.
  const said = people.reduce((left, { name }) => left.replaceAll(name!, "某"), text);
  return fact && TOLD.test(said) ? fact : REPLIES.question + fact + next;
}

/**
 * The most specific subject wins: a numbered episode, then people named in the text, then general
 * topics. An empty result means that no fact was found.
 */
function factAbout(text: string, people: readonly AppCharacter[], script: AppScript): string {
  const { characters, episodes } = script;
  const [, number] = EPISODE.exec(text) ?? [];
  if (number) {
    const episode = episodes.find(({ episodeNumber }) => episodeNumber === readNumber(number));
    return episode ? aboutEpisode(episode) : `剧本里没有第 ${readNumber(number)} 集。`;
  }
  if (people.length > 0 && WHERE.test(text))
    return people.map((one) => whereIs(one, script)).join("");
  if (people.length > 0) return people.map(aboutPerson).join("");
  if (ABOUT_CAST.test(text))
    return `一共 ${characters.length} 个角色：${characters.map(({ name }) => name).join("、")}。`;
  // There is a last episode, because `answerTalk` asks for facts only when the script has
  // episodes.
  if (ABOUT_END.test(text)) return aboutEpisode(episodes.at(-1)!);
  if (ABOUT_STORY.test(text) && script.description) return storyOf(script);
  return ABOUT_SCRIPT.test(text) ? progressOf(script) : "";
}

const aboutEpisode = ({ episodeNumber, title, description, scenes }: AppEpisode) =>
  asSentence(
    `第 ${episodeNumber} 集《${title}》${scenes.length > 0 ? `有 ${scenes.length} 个场景` : "还没有场景"}` +
      (description ? `：${description}` : ""),
  );

const aboutPerson = ({ name, role, description }: AppCharacter) =>
  asSentence(`${name}${role ? `是${role}` : ""}${description ? `：${description}` : ""}`);

function whereIs({ name = "" }: AppCharacter, { episodes }: AppScript): string {
  // Searches the episode's whole JSON, so a name in its title, description or scenes counts as an
  // appearance.
  const numbers = episodes
    .filter((episode) => JSON.stringify(episode).includes(name))
    .map(({ episodeNumber }) => episodeNumber);
  return numbers.length > 0 ? `${name}在第 ${numbers.join("、")} 集。` : `${name}还没有出场。`;
}

const storyOf = ({ title, description = "" }: AppScript) =>
  asSentence(`《${title}》讲的是：${sentencesOf(description)[0] ?? ""}`);

function progressOf({ title, genre, episodes }: AppScript): string {
  const missing = episodes.filter(({ scenes }) => scenes.length === 0);
  const numbers = missing.map(({ episodeNumber }) => episodeNumber).join("、");
  const some = numbers ? `第 ${numbers} 集还没有场景` : "每一集都有场景了";
  // If episodes 2 and 3 of three lack scenes, they are listed as "第 2、3 集还没有场景"; if all three do,
  // the list gives way to "都还没有场景".
  const state = missing.length === episodes.length ? "都还没有场景" : some;
  return `《${title}》${genre ? `是${genre}短剧，` : ""}一共 ${episodes.length} 集，${state}。`;
}
