import { isRemark, withoutCourtesy } from "../ordersNothing";
import { NUMBER } from "../story/numbers";
import { REMOVED } from "./Instruction";

const UNQUOTED = "(?![^“《]*[”》])";
/** Many people type a space in place of a comma, and others around each name: "把 林夏 改名为 苏晴". */
const SPACE = new RegExp(
  `(?<=[\\p{Script=Han}\\d]{4})[ \u3000]+(?!的|[改换变][成名为到])(?=[\\p{Script=Han}\\d]{3}|叫《)${UNQUOTED}|(?<=不要了?)[ \u3000]+(?=删)|(?=(?:然后|并且|同时|顺便)[^，]*[改换删加])(?<=.)${UNQUOTED}`,
  "gu",
);
/** "挺好的，把标题改成《海》", "只改第2集，其他不要动": said beside an order. */
const ASIDE =
  /^(?:(?:整体|都|还|挺|很|真|太)*(?:好|棒|不错|可以|喜欢)[的了啊]*|对了|算了|等等|我想了想)$|^(?:其他|其它|别的|其余|剩下)[^，]*(?:不要?|别|保留|保持)/;

/** "第2集太长了砍一半", "第2集第1场不好看删了吧" */
const UNDIVIDED = new RegExp(
  `(太[^，]{1,4}了|不好[看听]?)(?=[删重换改砍加缩给把])${UNQUOTED}`,
  "g",
);

/** "秦墨太坏了，给他加点苦衷", "标题太土了，换一个": what is wrong, and then what is to be done about it. */
const COMPLAINT =
  /^((?!.*(?:[把让给加增删换改]|写(?!得)))[^，]{0,12}?)(?:实在|感觉|写得|真的|会不会|是不是|好像|也|都)*(?:太(?![监子太阳平后空极医公师傅婆])|有点|有些|不够|不太|过于|(?:不要|别)再?[是当做]|不好|不怎么|没什么|没有?新意)/;
/** "第1集标题改一下，叫《怀表》": that there is something to change, and then what. */
const ANNOUNCED = /^[把将]?([^，]{2,12}?)[换改]一下$/;
/** "重写结局，让他们结婚", "结尾换一个，林夏离开了" */
const END_ANEW =
  /^[把将]?(?:重新?写(?:一下)?)?((?:第.{1,3}[集话]的?)?(?:大?结局|结尾|开头))(?:重新?写|换一?个)?(?:一下)?$/;
/** "不写六集了，写七集", "故事别放在城里，放在山区": what is there, and then what is to be instead. */
const REJECTED = /^([^，]{0,12}?)(?:不要|别|不(?=[写想放是]))[^，]*$/;
const INSTEAD = /^(?:改[成为到]|换成|而是|写|放|删)/;
const OF_LENGTH = /太[长短]了?$/;
/** "感觉少个警察，加一个" */
const LACKING = /(?:少了?|缺了?|没有?)一?[个位名]([^，]{1,8})$/;
/** "六集有点长" is about the whole. */
const COUNTED = new RegExp(`^(?:${NUMBER})集$`);
const ONE_MORE = /^[再多]?[加来]上?一?[个位名]$/;
/** "就是第四集有点平" */
const CONNECTIVE = /^(?:不过|但是?(?=第|[结太有把])|可是|只是|就是(?=第|[结太有])|所以|而且)+/;
/** "第四集的结尾太平了", "萧策这名字像现代人" */
const SUBJECT =
  /^[^，]{2,4}?(?:这个?|的)名字|^(?:第.{1,3}[集话])?的?(?:第.{1,3}场|最后一场)?的?(?:大?结局|结尾|开头|标题|片名|剧名|对白|台词)?/;
const ORDER = /^(?:第.{1,3}[集话]|[把将让给加删去来再多砍]|安排|重新?写)/;
/** "把周屿改成女的，名字叫周雨" */
const CHANGED = /^[把将]?([^，第]{2,4}?)(?:改|换|变)[成为]/;
const CALLED = /^(?:名字|改名|改?叫(?![他她它醒做住])(?=\p{Script=Han}{2,3}$))/u;
/** "让沈青离开皇宫，别让她死": whoever says what happens needs nothing else to be prevented. */
const FORBIDDEN = /^(?:别|不要)(?:再)?让[他她它]/;
/** "加个小太监，叫福安", and then what he is like. */
const NAMED = /^(?:名字)?叫[^，]{2,4}$/;
const PRONOUN = /^([把将让给]?)[他她它](?!们)/;

const EPISODE = /^第.{1,3}[集话]/;
const KEPT = /^(第.{1,3}[集话])(?:先|就|都)?(?:不[变动改]|保留|(?:别|不要|不用)[动改])$/;
const PLACE_ALONE = /^(?:第?[^，]{1,3}[集话][和跟与、]?)+(?:第.{1,3}场)?$/;

const PLACE =
  "(第.{1,3}[集话](?:(?:[和跟与、]第.{1,3}[集话])+|第.{1,3}场|最后一场)?|前.{1,2}[集话])";
/** "第1集重写一下，让林夏先遇到秦墨", "重写第1集，结尾温暖一点": all of the same episode. */
const REWRITTEN = new RegExp(
  `^(?:[把将]?${PLACE}.{0,2}(?:重写|重新[写来]|重来|写(?![得的成])).{0,2}|重新?写(?:一下)?${PLACE})$`,
);

/** With these a clause begins another instruction; any other clause goes on with the one before. */
const BEGINNING =
  /^(?:再|然后|还有|另外|同时|并且?|顺便|也|，)*(?:把(?![^，]*[^删改换去砍掉]了$)|将|删|去掉|给|[增添]?加|最后一集|第.{1,3}[集话])|改[成名为叫]|(?<=.)名字叫|[换写]成|[更点些]$/;

/** What a person asks for, one thing after the other. */
export function instructionsIn(text: string): readonly string[] {
  const clauses = ordersAmong(clausesIn(text)).map((clause, index, all) => {
    const [, person = ""] = CHANGED.exec(all[index - 1] ?? "") ?? [];
    return person && CALLED.test(clause) ? person + clause.replace(/^叫/, "改叫") : clause;
  });
  const [first = "", ...others] = clauses;
  const [anew, ...places] = REWRITTEN.exec(first) ?? [];
  if (!anew || /[集话]/.test(others.join())) return joined(clauses);
  const place = places.find(Boolean);
  return [anew, ...joined(others).map((wish) => place + wish)];
}

/** Each clause that only goes on with another belongs to it. */
const joined = (clauses: readonly string[]) =>
  clauses.reduce<readonly string[]>(
    (found, clause) =>
      found.length === 0 || (BEGINNING.test(clause) && !PLACE_ALONE.test(found.at(-1)!))
        ? [...found, clause]
        : [...found.slice(0, -1), `${found.at(-1)}，${clause}`],
    [],
  );

/** With the slips that are common where words are typed by their sound. */
const clausesIn = (text: string): readonly string[] =>
  text
    .replace(/(?<=^|[\s，,；;。])\d{1,2}[.、)）]\s*/g, "\n")
    .replace(SPACE, "，")
    .replace(UNDIVIDED, "$1，")
    .replace(/^吧(?=.)/, "把")
    .replace(/名[子儿](?=[换改太叫])/g, "名字")
    .replace(/["「『]([^"「」『』]*)["」』]/g, "“$1”")
    .replace(new RegExp(`(?<![a-z])[ \u3000]+${UNQUOTED}`, "gi"), "")
    .split(new RegExp(`(?<=[？?])${UNQUOTED}|[，,；;。！!\\n]+${UNQUOTED}`))
    .map((clause) =>
      clause
        .trim()
        .replace(/(?<![酒网])[吧呗]$/, "")
        .replace(CONNECTIVE, ""),
    )
    .filter((clause) => withoutCourtesy(clause) && !ASIDE.test(clause))
    .filter((clause, _, all) => !isKept(clause, all));

/** "第2集不变，第3集更紧张": what is to stay says nothing new to somebody who changes only another episode. */
function isKept(clause: string, all: readonly string[]): boolean {
  const [, kept] = KEPT.exec(clause) ?? [];
  const places = all.filter((other) => other !== clause).map((other) => EPISODE.exec(other)?.[0]);
  return (
    kept !== undefined && places.length > 0 && places.every((place) => place && place !== kept)
  );
}

/** Leaves out why something is to change, and says of each order what it is about. */
function ordersAmong(all: readonly string[]): readonly string[] {
  const orders: string[] = [];
  let subject = "";
  for (const [index, clause] of all.entries()) {
    const next = all[index + 1];
    const former = all[index - 1] ?? "";
    if (FORBIDDEN.test(clause) && former.includes("让")) continue;
    const isOfNewcomer = NAMED.test(former);
    const remark = isOfNewcomer ? undefined : remarkIn(clause, next);
    if (remark === undefined) {
      orders.push(subject && !EPISODE.test(clause) ? aboutIt(subject, clause) : clause);
      subject = "";
    } else subject = remark || subject;
  }
  return orders.length > 0 ? orders : all;
}

/** What a clause is about that orders nothing; nothing for any other. */
function remarkIn(clause: string, next: string | undefined): string | undefined {
  if (next !== undefined) {
    const [, announced] = ANNOUNCED.exec(clause) ?? [];
    if (announced) return announced;
    const [, end] = END_ANEW.exec(clause) ?? [];
    if (end) return `${end}改成`;
    const [, rejected] = (INSTEAD.test(next) && REJECTED.exec(clause)) || [];
    if (rejected !== undefined) return rejected;
  }
  // "第2集太长了，第3集太短了" is about both.
  const place = EPISODE.exec(clause)?.[0];
  const isAnswered = next !== undefined && (next.startsWith(place!) || !EPISODE.test(next));
  if (PLACE_ALONE.test(clause) || (place && OF_LENGTH.test(clause) && !isAnswered))
    return undefined;
  const [, thing] = LACKING.exec(clause) ?? COMPLAINT.exec(clause) ?? [];
  if (thing !== undefined) return COUNTED.test(withoutCourtesy(thing)) ? "" : thing;
  const [, told = ""] = /^(?:第.{1,3}[集话])?(.*?)[？?]*$/.exec(clause) ?? [];
  return isRemark(told) ? SUBJECT.exec(clause)![0].replace(/的$/, "") : undefined;
}

/** Says of what an order is, after a clause that has named it. */
function aboutIt(thing: string, said: string): string {
  const order = withoutCourtesy(said);
  if (thing && order.includes(thing)) return order;
  if (thing.endsWith("改成")) return thing + order.replace(/^(?:让|安排|[改换]成)/, "");
  if (ONE_MORE.test(order)) return order + thing;
  if (PRONOUN.test(order)) return order.replace(PRONOUN, `$1${thing}`);
  const [place = ""] = /^(?:第.{1,3}[集话])?(?:第.{1,3}场|结局|结尾|开头)?/.exec(thing) ?? [];
  // "第1集最后一场不好，重写" leaves the others alone.
  if (!ORDER.test(order) || (order.startsWith("重") && thing !== place)) return thing + order;
  return (place || (REMOVED.test(order) ? thing : "")) + order;
}
