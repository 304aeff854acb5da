import { GO_AHEAD, withoutCourtesy } from "../ordersNothing";
import { moodIn } from "../story/tales";
import { isSmallTalk } from "../talk/readTalk";
import { inPlainWords } from "./inPlainWords";
import { EPISODE, PLACE_ALONE } from "./ordersAmong";

const UNQUOTED = "(?![^“《]*[”》])";
/** Said beside an order: "挺好的，把标题改成《海》", "老师，我说错了，……", "只改第2集，其他不要动". */
const ASIDE = new RegExp(
  [
    "^$|^(?:(?:整体|都|还|挺|很|真|太)*(?:好|棒|不错|可以|喜欢)[的了啊]*|对了|算了|等等|我想了想)$",
    "^(?:其他|其它|别的|其余|剩下)[^，]*(?:不要?|别|保留|保持)",
    "^(?:老师|亲爱?的?|宝(?:子|贝|宝)?|朋友|小?助手|编剧|那个|话说|说真的|说实话|讲真|反正|总之|怎么说呢?|你懂的?|(?:太|好|有点)?(?:尴尬|无语|奇怪|别扭|难听|受不了))$",
    "^(?:还有|另外|再说|最后)?就?(?:是|有)?[一两几]?(?:件|个|点)?(?:事情?|问题|小?要求|小?建议|想法)[儿呢]?$",
    "^(?:是|不好意思|抱歉|对不起)?[我你您]?(?:刚才?|刚刚|前面|上面|又|是|可能)*(?:打|说|写|搞|弄|记|看|听|理解|删|改)?错(?:了?字|话|意思)?了?$",
    "^这(?:是|都|写的?)*(?:什么|啥)(?:玩意|东西|鬼)?[儿啊呀嘛]*$|^(?:[你您]?(?:帮我?|给我?|都|把它|再|就)*)(?:写|加|放)(?:进去|上去?)$",
    "^(?:也|都|又)?(?:(?:不[行对])+|不是(?:这个?|那个?)?(?:意思|样子?))[的啊了]*$|^[你您](?:怎么|咋)?(?:又|还是|都|根本)*没(?:懂|改|听懂|看懂|明白|理解)[^，]{0,4}$",
    "^我?(?:又|还是)?(?:改(?:了|变)?主意|换个?想法|后悔|反悔)了?$",
  ].join("|"),
);

/** "第一集完全没悬念" */
const LACKING =
  /(?:完全|根本|一点[儿都也]*|[都也太])*(?:没有?|缺乏?|不够)(?:什么|啥|一?点儿?)?([^，。]{1,4})$/;

/** "就是第四集有点平" */
const CONNECTIVE = /^(?:不过|但是?(?=第|[结太有把])|可是|只是|就是(?=第|[结太有])|所以|而且)+/;
const KEPT = /^(第.{1,3}[集话])(?:先|就|都)?(?:不[变动改]|保留|(?:别|不要|不用)[动改])$/;

/** What a message says, without what is only said beside it. */
export const clausesIn = (text: string): readonly string[] =>
  inPlainWords(text)
    .split(new RegExp(`[，,；;。！!\\n]+${UNQUOTED}|(?<=[？?])${UNQUOTED}`))
    .map((clause) =>
      clause
        .trim()
        .replace(/(?<![酒网])[吧呗]$/, "")
        .replace(CONNECTIVE, "")
        .replace(/的那种(?:感觉)?$/, "")
        .replace(LACKING, (said, mood: string) => (moodIn(mood) ? `更${mood}` : said)),
    )
    .filter((clause) => ![clause, withoutCourtesy(clause)].some(isAside))
    .filter((clause, _, all) => !isKept(clause, all))
    .filter(
      (clause, index, all) =>
        index === 0 || PLACE_ALONE.test(all[index - 1]!) || !GO_AHEAD.test(clause),
    );

const isAside = (clause: string) => ASIDE.test(clause) || isSmallTalk(clause);

/** "第2集不变，第3集更紧张": what is to stay says nothing new to somebody who changes only another episode. */
function isKept(clause: string, all: readonly string[]): boolean {
  const [, kept] = KEPT.exec(clause) ?? [];
  const places = all.filter((other) => other !== clause).map((other) => EPISODE.exec(other)?.[0]);
  return (
    kept !== undefined && places.length > 0 && places.every((place) => place && place !== kept)
  );
}
