/*
 * Thinks up a new title for the whole script or for the episodes an instruction names, when the
 * user wants one but doesn't give it. Judgements such as "too plain" must first pass a filter on
 * their wording; plain requests go straight to the invention. Both ways end in one search, which
 * walks a list of candidates from behind the current title and takes the first that meets the
 * wish. Wording the search can't handle yields undefined, while a search without a result throws a
 * refusal with an example to say instead.
 */
import { NUMBER, readNumber } from "../../../readNumber";
import { plotsFor } from "../story/plotFor";
import { taleOf } from "../story/tales";
import { ideaOf, teller } from "../story/teller";
import { knownTitlesFor, turned } from "../story/writeScenes";
import { type AppEpisode, type AppScript, withEpisodes } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

export const INVENTED_TITLE_FORMS: readonly Form[] = [
  [
    "把?(剧本)?的?(标题|名字){…}",
    improveTitle,
    "标题太土了，换一个更好听的",
    "片名要四个字的",
    "第1集的标题太长了",
    "第1集的标题改得更有悬念",
  ],
  [
    "(都|再|给我?|来)*(另取|个)一?个?{[^“《，]*的|新|短}?(标题|名字?)(，[^，]+[点些])?",
    inventTitle,
    "换个标题",
    "给第2集起个名",
  ],
];

const EPISODE_TITLES =
  `不速之客 来客 没说完的话 旧账 一步之遥 天亮以前 半句话 半句真话 赌约 下一个路口 半盏灯 话到嘴边 回声 各怀心事 再给我一天
  灯火未熄 余温 回头路 同路人 最后的机会 狭路相逢 归途 夜雨 远方 同路的人 多出来的人 重新开始 老地方 门外有人 先别说出去 如约而至 破晓`.split(
    /\s+/,
  );

/** Matches "换一个更好听的" and "要四个字的". */
const WISH =
  /^(?:都|也|请|全部?|还|可以|能|，)*(?:(?:(?:再|重新?)?[换改起取想写]|要|带|(?=统一))(?:统一)?(?:[成了个]|一[个下换改])*(?:得.+|，?.*[的些点字短长关])?$|[再更]|太|不够|有点|不太|不好|别.*[长短]|[写取起]得|好?[土俗]|[^，]{1,6}[点些]$|.{1,2}个?字|个.*的$)/;
/**
 * Wishes that picking from a list of ready titles can't meet, such as a pun or another language.
 * They are looked for in all the words of the instruction, not only in the captured wish.
 */
const UNKNOWN =
  /加(?!点)|[英外日韩]文|押韵|包含|[有带].{0,4}字|原来|以前|之前|改回|字体|字号|颜色|[大小]一?点|谐音|对仗|格式|统一(?![成为改])/;
/**
 * A title of up to this many characters is returned unchanged if a shorter one is wanted and none
 * is found.
 */
const SHORT = 3;
/** Matches "跟面包有关的", and captures "面包". */
const ABOUT = /(?:[跟和与](.{1,6}?)(?:有关|相关)|关于(.{1,6}?)的?$)/;
const LENGTH = new RegExp(`(${NUMBER})个?字`);

function improveTitle(instruction: Instruction, wish: string): AppScript | undefined {
  // Without an episode, "名字太土了" may be about a person.
  const isOfPerson = !instruction.place && /^把?名字/.test(instruction.words);
  return isOfPerson || !WISH.test(wish) ? undefined : inventTitle(instruction, wish);
}

function inventTitle(instruction: Instruction, wish: string): AppScript | undefined {
  const { script, words, place, scene, episodes } = instruction;
  if (scene || UNKNOWN.test(words)) return undefined;
  const [thing] = ABOUT.exec(wish)?.slice(1).filter(Boolean) ?? [];
  const about = thing && [`${thing}与我们`, `最后的${thing}`, `${thing}的秘密`, `那年的${thing}`];
  if (!place) return { ...script, title: nextOf(about || titlesFor(script), wish, script) };
  // Starts with the titles of all episodes and grows with each new one, so that two episodes
  // changed together don't get the same title.
  const taken = new Set(script.episodes.map(({ title }) => title));
  return withEpisodes(script, episodes, (episode) => {
    const { description = "", episodeNumber = 0 } = episode;
    const titles = about || [
      ...knownTitlesFor(description),
      ...turned(EPISODE_TITLES, episodeNumber),
    ];
    const title = nextOf(titles, wish, episode, taken);
    taken.add(title);
    return { ...episode, title };
  });
}

function titlesFor({ genre = "", description = "", characters, episodes }: AppScript) {
  const [tale, idea] = [taleOf(genre), ideaOf(description)];
  const { tell } = teller(tale, idea, characters);
  return [
    ...plotsFor(tale, idea).flatMap((plot) => plot.titles.map(tell)),
    ...episodes.flatMap((episode) => knownTitlesFor(episode.description ?? "")),
  ];
}

function nextOf(
  titles: readonly string[],
  wish: string,
  { title = "", episodeNumber }: Pick<AppEpisode, "title" | "episodeNumber">,
  taken: ReadonlySet<string | undefined> = new Set([title]),
): string {
  const [, count] = LENGTH.exec(wish) ?? [];
  // A title that isn't in the list gives -1 + 1 = 0, so the search begins at the front. One at
  // index 2 gives 3, and the titles before it come last, so asking again moves on instead of going
  // back to the first.
  const start = titles.indexOf(title) + 1;
  const next = [...titles.slice(start), ...titles.slice(0, start)].find((each) => {
    if (taken.has(each)) return false;
    if (count) return each.length === readNumber(count);
    if (/[太么]长|短/.test(wish)) return each.length < title.length;
    return !/[太么]短|长/.test(wish) || each.length > title.length;
  });
  if (next) return next;
  if (/短/.test(wish) && title.length <= SHORT) return title;
  const place = episodeNumber ? `第${episodeNumber}集的标题` : "标题";
  throw new Declined("一时想不出这样的标题，请直接告诉我", `把${place}改成《雾里有人》`);
}
