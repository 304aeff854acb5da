/*
 * Turns a free request into a Wish. readWish rewrites spoken phrases with plainRequest, cuts the
 * text into clauses and sorts them with isRequest: clauses that tell something become the idea
 * through ideaIn and storyIn, while title and ending are read from those that only ask. The tale
 * and the number of episodes come from the request as it was typed. The patterns are assembled
 * from shared word lists, so a change to one list reaches several of them.
 */
import { KIND } from "../people/relations";
import { GO_AHEAD } from "../requests/requestsNothing";
import type { Character } from "./castFor";
import { NUMBER, readNumber } from "../../../readNumber";
import { isPeople, peopleIn } from "./peopleIn";
import { plainRequest } from "./plainRequest";
import { aboutSubject } from "./plotFor";
import { premiseOf } from "./premise";
import { asSentence, sentencesOf } from "./sentencesOf";
import { COMMON_WORD, OTHER_SURNAME, SURE_SURNAME, SURNAME } from "./surnames";
import { type Mood, moodIn, MOODS, type Tale, TALES } from "./tales";

export interface Wish {
  readonly tale: Tale;
  /**
   * Undefined if the request tells no story and names no subject.
   */
  readonly idea: string | undefined;
  /** If left out, `plotFor` chooses one. */
  readonly plot?: Tale | undefined;
  readonly title: string | undefined;
  readonly episodeCount: number;
  /** An empty name is left to the screenwriter. */
  readonly names: readonly string[];
  readonly ending?: Mood | undefined;
  /** By episode. */
  readonly events?: readonly (readonly string[])[];
  /** The cast that the new outline keeps, and newcomers. */
  readonly characters?: readonly Character[];
}

const USUAL_EPISODES = 6;

export const MOST_EPISODES = 24;
/**
 * In characters. A shorter text counts as no idea, and cuts that would leave less are undone or
 * end in an empty text.
 */
const SHORTEST_IDEA = 4;

/**
 * countsIn reads the number as the first group, so no capturing group may be put in front of this
 * one.
 */
const COUNT = `(${NUMBER})\\s*(?:集|episodes?)`;
const PLEASE =
  "(?:开始|继续|接着|现在)(?=[写编创])|(?:老师|大神|亲|大大)?[你您]好|(?:老师|大家|[早晚]上|[上中下]午)好|请|(?:麻烦|谢谢|辛苦|拜托)(?:[你您]?了|[你您])?|帮[我忙]|给我|能不能|可不可以|有没有可能|有没有(?=[写讲]|关于)|(?:能|可以)(?=帮|给我|写)|我?想要?|我?要|please";
const WRITE =
  "写(?:一?写|一下)?|讲讲|说说|拍|创作|生成|设计|做|编|看|来|弄|整|搞(?!笑)|想(?=一?个)";
const SOME = "一?[个部篇段]";
const COUNTED = `(?:${NUMBER})[位名只对条群]|[两三四五几]个|[三四五六几](?=姐妹|兄弟|闺蜜|口人)`;
const FORM = "微?短剧|电视剧|剧本|大纲|故事|script";
/**
 * The first group holds a title in 《》, the second one that follows a word such as 片名; readWish
 * takes whichever is set.
 */
const TITLE =
  /《([^《》]{1,60})》|^(?:片名|剧名|标题|名字(?!叫[小阿老大]?\p{Script=Han}(?:[，。]|$)))(?!还?没)(?:叫做?|是|为)?[《“]?([^《》“”，。！？；\s]+)/u;
/**
 * Only sources with a letter are joined. The source of an empty pattern is (?:), which as an
 * alternative would match at every position.
 */
const MANNERS = [...TALES.map(({ kinds }) => kinds), ...MOODS.map(({ words }) => words)]
  .map(({ source }) => source)
  .filter((source) => /\p{L}/u.test(source));
const OTHER_MANNERS =
  "动作|犯罪|战争|传记|音乐|体育|纪录|年代|其他|警匪|都市|民国|清穿|群像|励志|侦探(?=故事|片|剧|短剧)|狗血|(?:重生|穿越|霸总)文?|(?:末[世日]|修仙|种田|宠|复仇|[爽甜虐])文|(?<=末[世日]|悬疑|言情|[科玄]幻|仙侠)文|sci-?fi";
const MANNER = [...MANNERS, OTHER_MANNERS].join("|");
const SORT = "(?:题材|风格|类型?)的?";
const FILM = "微?电影|[影大短]?片|题材";

/** Words that tell no story, such as "你看着办" and "可以吗". */
const FREE =
  "要?有笑有泪|要有|可以[吗么]|[行好成](?:不[行好成]|[吗么])|怎么样|(?:该?怎么|如何|咋)写(?:比较|才)?|名字还?没想好|有点?意思|就成|随便|随意|都行|你(?:看着|来|自己)?(?:办|定|决定|发挥)|(?:我也?)?(?:不知道|没想好)(?:[写讲]?(?:什么|啥))?(?:好)?";
const WISHED =
  "希望|最好|就?[行好够]了?|即可|结局|结尾|开头|开放式?|反派|反转|悬念|钩子|节奏|主题|留(?!下来)下?|都|啥都?|很|是|要有?|爽|[拿用](?=这)|中带|[给发](?:抖音|快手|视频号|朋友圈)(?:看|上)?的?|[吧呗啊呀哦吗呢]";

/**
 * Alternation takes the first branch that fits, so whole phrases stand before the single
 * characters at the end, which would otherwise break them up. With the g flag it suits replace,
 * but test would keep its position between calls.
 */
const REQUEST = new RegExp(
  [FREE, TITLE.source, COUNT, PLEASE, WRITE, SOME, FORM, FILM, MANNER, WISHED].join("|") +
    "|改(?=成)|[嗯呃]|(?<=[写拍编改做])成|[把将]|这个|重[新写来]|再|换|每一?集.+|左右|大概|大约|一共|总共|共|一?点儿?|一些|不要|太[长短]|叫|风格|题材|类型|[的新感线风剧片装]",
  "giu",
);

/** Matches "不要太悲伤", "前面好笑一点" and "最后一集让人想回家吃饭". */
const HOW_IT_IS_TOLD = new RegExp(
  "^(?:[^，。]{0,8}(?:不要|别|不能|不用)太[^，。]+|[^，。]{1,8}(?:(?<![早晚])一点儿?|一些|[快慢甜虐爽]点)的?|" +
    "(?:(?:最后|每|第.{1,3})一?集|前面|后面|开头|中间|结尾|结局)[^，。]{0,4}(?:让人|要)[^，。]+|" +
    "[男女]主角?要[^，。]{1,4}|(?:我?想?[拍写]?给|适合)[^，。]+看的?)[\\s\\p{P}]*$",
  "u",
);

/** Matches "不是爱情片啊". */
const OTHER_GENRE = new RegExp(
  `^不(?:是|要|想要)(?:${MANNER})(?:${FILM}|${FORM}|[片剧])?[的啊呀吧，。\\s]*$`,
);

/** Matches "我有个想法" and "是这样的". */
const ANNOUNCEMENT =
  /^(?:我?(?:这[里儿]|突然|刚才|脑子里)?(?:有|想到|想了)了?一?个(?:想法|点子|故事|主意|脑洞|题材)|(?:故事|事情|情节)?(?:大概|大致)?(?:是|就)?这样的?|我?(?:是|还是)?个?(?:新手|小白|第一次写.{0,3})|我?(?:不太?会|没)写过?|有没有那种.{2,5}的)[\s\p{P}]*$/u;
/** Matches "的可以写吗" in "两个女孩谈恋爱的可以写吗". */
const MAY_BE =
  /的?(?:[这那]种的?|(?:可以|能)写吗|(?:可不可以|能不能)写|行不行|好不好|行吗|可以吗)[？?]*$/;
/** Matches "那我" in "那我写一个六集的吧". */
const LEAD_IN = /^(?:那么?|嗯|就|我们?|你)+(?=[就想要把将写编创做来帮给随])/;

/** Matches "帮我写一个关于" in "帮我写一个关于……的故事". */
const ASKING = new RegExp(
  `^(?:写写|写一下|讲讲|说说|(?:${PLEASE}){1,4}(?:${WRITE}|讲(?![台师座究话课价相故笑道]))|(?:${PLEASE}|${WRITE}){1,4}(?=${SOME}|${COUNT}|${COUNTED}))?(?:(?:${SOME})?${COUNT}的?)?` +
    `(?:(?:${SOME}|${COUNT}|的)*(?:关于|有关|about|讲述的?是?|讲(?:的是)?(?![台师座究话课价相故笑道])))?\\s*`,
  "iu",
);
/**
 * Ties the words to the end of a clause and allows a closing particle such as 吧 behind them. The
 * punctuation is only looked at, so it stays in the text and still ends the sentence.
 */
const atEnd = (words: string) =>
  new RegExp(`(?:${words})(?:[吧呗吗嘛么]|[行好]不[行好])?(?=[\\s\\p{P}]*$)`, "iu");
/** Matches "的故事" at the end of "写一个讲理发师的故事". */
const ASKED = atEnd(`(?<!怎么[^，]{1,8})的(?:${FORM}|剧|题材|类型)?`);
/** Matches "的故事" in "写一个女孩开面馆，慢慢认识整条街的故事". */
const ASKED_BEFORE = atEnd("(?<![讲听说写][^，]*)的(?:短剧|故事)");
/** Matches "的民国悬疑剧" or "的轻喜剧" at the end. */
const ASKED_GENRE = atEnd(
  `的[^的]{0,4}(?:(?:${MANNER})(?:${SORT})?(?:[^的]{0,2}(?:${FORM}|剧)|${FILM})|[喜悲爽]剧)`,
);
/** Matches "写5集" or "的三集短剧" at the end, but not "死在第13集" or "只写了三集". */
const ASKED_COUNT = atEnd(
  `(?:${PLEASE}|${WRITE}|[一总]?共|大[概约]|[分成拍]|的(?:故事)?){0,4}(?<![第了到]|${NUMBER})` +
    `${COUNT}(?:左右)?(?:的?(?:${MANNER})?(?:${FORM}|剧))?`,
);

/** Finds "养老院" in "关于养老院的", and "火星" in "跟火星有关". */
const SUBJECT =
  /(?:关于|有关)(\p{Script=Han}{2,4})(?<!的)(?=的|$|[\s\p{P}])|[跟和与](\p{Script=Han}{2,4})(?:有关|相关)/u;
/**
 * "老街的日常" names a kind of life in which nothing happens yet, so readWish treats it as a subject
 * and not as a story.
 */
const LIFE = /^[^，。]{2,8}的[^，。]{0,4}(?:生活|日常|人生|一生|成长|友情|往事)$/;
const NOUN = new RegExp(
  `(?:^|[，。！])(?:${PLEASE}){0,4}(?:写写?|拍|讲讲?|说说)(?![成得好完了到])(?:一?[个位])?(\\p{Script=Han}{2,4}?)(?:的(?:故事|短剧|事))?[吧呗]?(?=[，。！]|$)`,
  "u",
);
const SUBJECT_ALONE = /^[跟和与][^，。]{2,4}(?:有关|相关)的?[^，。]{0,3}$/;

/**
 * Global because one request can introduce several people; matchAll collects them, and ideaIn
 * removes them with replace.
 */
const NAMED =
  /(?:[男女]主|主角|主人公|[男女]孩)角?(?:的名字)?(?:叫做?|名叫|是叫)(\p{Script=Han}{2,4}?)(?=[\s\p{P}和与是在的]|$)/gu;

/**
 * One character of a given name, which must be a word of its own between dividers. The lookahead
 * refuses characters that often follow a name, such as 和 or 在.
 */
const GIVEN =
  "\\|(?![和与跟是在给的了去回来发遇继爱送收要想开从对向到为会把被有边后下不没也都又说找带看做捡进成迷里中])\\p{Script=Han}(?=\\||$)";
/** Finds names in a text whose words are divided by "|": "林|夏" in "林|夏|和", "沈|青" in "沈|青|给". */
const MENTIONED = new RegExp(
  `(?<=^|\\|)(?:${SURE_SURNAME}(?:${GIVEN}){1,2}|${OTHER_SURNAME}(?:${GIVEN}){2}|[小老]\\|?${SURE_SURNAME}(?=\\||$)|阿\\|?(?![姨爸妈公婆爷哥姐叔伯])\\p{Script=Han}(?=\\||$))`,
  "gu",
);
const BEGINS_AS_NAME = new RegExp(`^(?:${SURNAME}|[小老阿])`, "u");
/** Matches the places before the names in "修表匠陆平安" and "女学霸许诺和江川". */
const BEHIND = `(?<=(?:${KIND})(?:\\p{Script=Han}{2,3}[和与跟])?)`;
/** Finds "老张" in "老张开了三十年公交", though "张开" is a word, too. */
const FAMILIAR = new RegExp(
  `(?:(?<=^|[，。])|${BEHIND})[老小]${SURE_SURNAME}(?![子孩人板师头太末])(?=\\p{Script=Han})`,
  "gu",
);
/**
 * Matches the surname alone; nameAt then reads the given name from the text at that position.
 */
const PRESENTED = new RegExp(`${BEHIND}(?!${COMMON_WORD})${SURNAME}(?=\\p{Script=Han})`, "gu");
/**
 * Limits how many characters nameAt hands to the segmenter.
 */
const SHORT = 12;
/**
 * GIVEN.slice(2) drops the escaped divider at its start, because the text begins right behind the
 * surname and has no divider there.
 */
const GIVEN_NAME = new RegExp(`^(\\p{Script=Han}{2}(?=\\||$)|${GIVEN.slice(2)}(?:${GIVEN})?)`, "u");
/** Matches short pieces of a text, since the segmenter is slow with long ones. */
const CLAUSE = /[^，。！？]{1,200}[，。！？]*/g;
const segmenter = new Intl.Segmenter("zh", { granularity: "word" });

export function readWish(request: string): Wish {
  const text = plainRequest(request);
  // Cuts behind each mark without removing it, so the clauses joined together give the whole text
  // again.
  const clauses = text.split(/(?<=[，,；;：:。！？!?\n]|\.\s|[\p{Script=Han}》]\s)/u);
  const told = ideaIn(clauses.filter((clause) => !isRequest(clause)));
  const subject = SUBJECT.exec(text)?.slice(1).find(Boolean) ?? nounIn(text);
  // True if there is no story, or if what is told only repeats the subject.
  const isAlone = !told || told === subject || SUBJECT_ALONE.test(told);
  // People, a place or a kind of life alone are no story either, so they are wrapped like a
  // subject: "养老院" becomes "一个关于养老院的故事". An empty result means that the text is kept as told.
  const bare = isAlone
    ? subject
    : isPeople(told) || premiseOf(told).place === told || LIFE.test(told)
      ? told
      : "";
  // The counter goes first, or the result would read "关于一个".
  const idea = bare ? aboutSubject(bare.replace(/^一[个位名]/, "")) : told;
  // Only clauses that ask can give the title, so a 《》 inside the story remains part of the story.
  const title = clauses.filter(isRequest).flatMap((clause) => TITLE.exec(clause)?.slice(1) ?? []);
  return {
    tale: taleFor(request),
    idea,
    title: title.find(Boolean),
    episodeCount: Math.min(wishedEpisodes(request), MOST_EPISODES),
    names: namesIn(request, idea),
    ending: clauses.flatMap((clause) => endingIn(clause) ?? [])[0],
  };
}

/** Finds "失恋" in "我想写失恋". */
function nounIn(text: string): string | undefined {
  const [, noun = ""] = NOUN.exec(text) ?? [];
  return noun && !isRequest(noun) ? noun : undefined;
}

/**
 * A clause of the story that happens to mention 结局 sets no ending, because it has to pass
 * isRequest first.
 */
const endingIn = (clause: string): Mood | undefined =>
  /结局|结尾|最后一集|收尾/.test(clause) && isRequest(clause)
    ? moodIn(wantedIn(clause))
    : undefined;

/**
 * The last test removes the lead-in and all request words and looks for a letter or digit that is
 * left. Nothing is left of "写一个十二集的", so that clause only asks.
 */
const isRequest = (clause: string) =>
  HOW_IT_IS_TOLD.test(clause) ||
  ANNOUNCEMENT.test(clause) ||
  GO_AHEAD.test(clause) ||
  OTHER_GENRE.test(clause) ||
  !/[\p{L}\p{N}]/u.test(clause.replace(LEAD_IN, "").replace(REQUEST, ""));

function ideaIn(clauses: readonly string[]): string | undefined {
  // Looks at all clauses at once, because the request may open the first one while its 的故事 closes
  // a later one.
  const isAsked = clauses.some((clause) => clause.replace(ASKING, "") !== clause);
  const told = clauses.map((clause) =>
    storyIn(isAsked ? clause.replace(ASKED_BEFORE, "") : clause),
  );
  // A sentence that only introduces people, such as "女主叫林夏", is dropped here, since namesIn reads
  // names from the request itself.
  const idea = sentencesOf(told.join(""))
    .map((sentence) => sentence.replace(/[\s，,、；;：:]+$/, ""))
    .filter((sentence) => /\p{L}/u.test(sentence.replace(NAMED, "")))
    .map(asSentence)
    .join("")
    .replace(/[。.]+$/, "");
  return idea.length < SHORTEST_IDEA ? undefined : idea;
}

/** "帮我写一个女孩开面馆的故事" becomes "一个女孩开面馆". */
function storyIn(clause: string): string {
  // The opening is removed before the endings, and comparing the result with the clause shows
  // whether anything was asked in it.
  const story = clause.replace(MAY_BE, "").replace(ASKING, "");
  const subject = story.replace(ASKED_COUNT, "").replace(ASKED_GENRE, "");
  // Without request words only a count or a genre at the end is cut, and the clause stays whole if
  // fewer than four characters would be left.
  if (story === clause) return subject.length < SHORTEST_IDEA ? clause : subject;
  const asked = subject.replace(ASKED, "");
  // "关于失忆的故事？" tells no story.
  if (asked.length < SHORTEST_IDEA && peopleIn(asked).length === 0) return "";
  // "个女孩开面馆" becomes "一个女孩开面馆", but "个杯子会说话" becomes "杯子会说话".
  const counted = asked
    .replace(/^[个位]/, "一$&")
    .replace(/^一[个位](?=[^，一]+和[^，一]+[，。]?$)/, "")
    .replace(/吗?[？?]$|吗(?=，?$)/, (end) => (/[？?]/.test(end) ? "。" : ""));
  // Animals take another measure word: "一个流浪猫" becomes "一只流浪猫".
  if (/^一个(?:[小大老黑白花]|流浪|[^，]{1,4}的)?[猫狗鸟兔羊马]/.test(counted))
    return counted.replace("个", "只");
  return peopleIn(counted).length > 0 ? counted : counted.replace(/^一[个位]/, "");
}

/** Finds "陆平安" in "陆平安收到". */
function nameAt(text: string, surname: string): string {
  // A surname from OTHER_SURNAME counts only if the segmenter sets it apart as a word; otherwise
  // it is taken for the beginning of a longer word and gives no name.
  const isWord =
    new RegExp(OTHER_SURNAME).test(surname) &&
    !wordsOf(text.slice(0, SHORT)).startsWith(`${surname}|`);
  if (isWord) return "";
  const [, given = ""] = GIVEN_NAME.exec(wordsOf(text.slice(surname.length, SHORT))) ?? [];
  // GIVEN_NAME allows one divider at most, so a single replace is enough: "平|安" becomes "平安".
  return given && surname + given.replace("|", "");
}

const wordsOf = (text: string) =>
  Array.from(segmenter.segment(text), ({ segment }) => segment).join("|");

function namesIn(text: string, idea = ""): string[] {
  const named = [...text.matchAll(NAMED)];
  // The idea is segmented in short pieces and joined with the same divider, so MENTIONED can rely
  // on a divider between any two words.
  const words = (idea.match(CLAUSE) ?? []).map(wordsOf).join("|");
  const mentioned = (words.match(MENTIONED) ?? [])
    .map((name) => name.replaceAll("|", ""))
    // "黄毛小" in "黄毛小妹妹" is no name, though 黄 is a surname.
    .filter((name) => BEGINS_AS_NAME.test(name));
  const familiar = idea.match(FAMILIAR) ?? [];
  const presented = Array.from(idea.matchAll(PRESENTED), ({ 0: surname, index }) =>
    nameAt(idea.slice(index), surname),
  );
  // The order matters, as only the first four different names are kept: people introduced by their
  // part come before those merely found in the idea.
  const known = [...named.map(([, name]) => name!), ...familiar, ...presented, ...mentioned];
  const names = [...new Set(known)].filter(Boolean).slice(0, 4);
  // "男主叫江野，女主是店主" names only the hero, who comes second in the cast.
  const isSecond = names.length === 1 && named[0]?.[0].startsWith("男") && text.includes("女主");
  // For "男主叫江野，女主是店主" this gives an empty name and then 江野, which keeps him in second place.
  return isSecond ? ["", ...names] : names;
}

export function taleFor(text: string): Tale {
  const wanted = wantedIn(text);
  // A word for the genre weighs ten times as much as a word for one of its topics.
  const fit = ({ kinds, topics }: Tale) =>
    10 * (wanted.match(kinds)?.length ?? 0) + (wanted.match(topics)?.length ?? 0);
  const best = Math.max(...TALES.map(fit));
  // The first tale in the list wins a tie, and the last one serves when nothing fits.
  return best > 0 ? TALES.find((tale) => fit(tale) === best)! : TALES.at(-1)!;
}

/** "剧情" alone mostly means the plot. */
export const genreIn = (text: string): Tale | undefined =>
  TALES.find(({ kinds }) => wantedIn(text.replace(/剧情(?![片类])/g, "")).match(kinds));

/**
 * Cuts what is refused up to the next mark or space, so "不要爱情线" does not count in favour of 爱情.
 */
const wantedIn = (text: string) => text.replace(/(?:不[要想是]|别太)[^，。！？\s]+/g, "");

/** May exceed `MOST_EPISODES`. */
export const wishedEpisodes = (text: string): number => countIn(text) || USUAL_EPISODES;

/**
 * Gives 0 if no number is found, which wishedEpisodes turns into the usual 6.
 */
const countIn = (text: string): number => countsIn(text)[0] ?? 0;

/**
 * Skips numbers that point to certain episodes instead of asking for a total, as in "第三集", "每一集"
 * or "前两集".
 */
export const countsIn = (text: string): number[] =>
  [...text.matchAll(new RegExp(`(?<!分钟|秒|每|最后|第\\s*|[前上下这那])${COUNT}`, "gi"))].map(
    ([, count = ""]) => readNumber(count),
  );
