import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { clausesOf } from "./clausesOf";
import { countInText, EPISODES, episodesInText } from "./episodesInText";

/** A clause that has episodes written, such as "把第三集重写得紧张一点". */
export interface EpisodeRequest {
  readonly clause: string;
  /** "第三集", as the person calls it; empty where they mean the next one, or all. */
  readonly name: string;
  /** Whether it is for all that have no scenes. */
  readonly isForAll: boolean;
  /** How many they speak of without naming them: 2 for "先写两集". */
  readonly count: number;
  readonly isAnew: boolean;
  /** What the clause says beyond that: "紧张一点". */
  readonly more: string;
}

const WRITE =
  "(?:重新?|再|改|另)?(?:写|生成|创作|细化)|重新?[来做]|[整搞弄]起来|补[全上齐]?|(?:再来|换)一[遍次版]";
const ANEW = /重新?(?:写|生成|创作|细化|来|做)|改写|(?:再|另)(?:写|来|生成)一[遍次版]|换一版/;
const ALL =
  "批量|多集|所有|全部?|一起|一口气|每一?集|各集|都|完|剩下?|其[余他它]|余下|别的|[没未]写|后面|后(?=[几两三四五六七八九])";

/** What people say around these, and mean nothing more by it. */
const BEFORE =
  "请|麻烦|帮[我忙]|给我|我?想?要|[能可好行]不[能可好行]以?|可以|能|行|你|那|就|先|也|把|将|现在|然后|接下来|往后|开始|继续|接着|往下|再|推倒|整[个集]|除了|从|随便|看着|直接|动笔|开[工写]|赶[紧快]|抓紧|快点?|麻溜儿?";
const AFTER =
  "停|一[下遍次版]|看看|出来|下去|[完成得了吧它喽啦呗]|好(?!一?[点些])|谢谢你?|多谢|辛苦了?|的?时候?";
const SCENES = "详细|完整|剧本|内容|场景|正文";
const COUNTED = "[\\d一二两三四五六七八九十几]+\\s*[集话]";
const { source: NAME } = EPISODES;

const NOTHING_MORE = new RegExp(
  `${NAME}|${COUNTED}|下一?[集话]|分集|剧集|${ALL}|${BEFORE}|${WRITE}|${AFTER}|${SCENES}|来|对[话白]|[的和呢啊呀吗]|[\\p{P}\\s]`,
  "gu",
);

/** With what stands before the request and after it. */
const FORMS = [
  // "用轻松的语气重写第2集", "写第2集吵架的戏"
  `^(.*?)(?:${BEFORE})*(?:${WRITE})(?:${AFTER})*(?:${NAME})(?:的?(?:${SCENES}))*(?:${AFTER})*(.*)$`,
  // "第2集重写得紧张一点"
  `^()(?:${BEFORE})*(?:${NAME})(?:的?(?:${SCENES}))*(?:${BEFORE}|都)*(?:${WRITE})(?:${AFTER})*(.*)$`,
].map((form) => new RegExp(form));

const ONE = /下一?[集话]|(?<!每)一[集话]/;
/** "第二集写得不行" says what it is like, "第二集写得紧张一点" what it is to be. */
const JUDGED = /^(?!.*[把将]).*(?<![重新改])写得(?!.*(?:[点些]|更))/;

export function episodeRequestIn(clause: string): EpisodeRequest | undefined {
  if (JUDGED.test(clause)) return undefined;
  const isAlone = clause.replace(NOTHING_MORE, "") === "";
  const [, before = "", after = ""] = FORMS.map((form) => form.exec(clause)).find(Boolean) ?? [];
  const more = isAlone ? "" : before + after;
  if (!isAlone && !more) return undefined;
  const name = (clause.match(EPISODES) ?? []).join("、");
  return {
    clause,
    name,
    isForAll: !name && !ONE.test(clause) && new RegExp(ALL).test(clause),
    count: name ? 0 : countInText(clause),
    isAnew: ANEW.test(clause),
    more,
  };
}

/** Whether a sentence has some of these episodes written. "再写两集" adds others. */
export const asksForScenes = (text: string, episodes: readonly EpisodeModel[]): boolean =>
  clausesOf(text).some((clause) => {
    const request = episodeRequestIn(clause);
    if (!request || !new RegExp(WRITE).test(clause)) return false;
    const numbers = episodesInText(request.name);
    return request.name
      ? episodes.some(({ episodeNumber }) => numbers.includes(episodeNumber))
      : !new RegExp(COUNTED).test(clause);
  });
