import { GO_AHEAD, withoutCourtesy } from "../ordersNothing";
import { EPISODE, ordersAmong, PLACE_ALONE } from "./ordersAmong";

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

/** "就是第四集有点平" */
const CONNECTIVE = /^(?:不过|但是?(?=第|[结太有把])|可是|只是|就是(?=第|[结太有])|所以|而且)+/;
/** "把周屿改成女的，名字叫周雨" */
const CHANGED = /^[把将]?([^，第]{2,4}?)(?:改|换|变)[成为]/;
const CALLED = /^(?:名字|改名|改?叫(?![他她它醒做住])(?=\p{Script=Han}{2,3}$))/u;
const KEPT = /^(第.{1,3}[集话])(?:先|就|都)?(?:不[变动改]|保留|(?:别|不要|不用)[动改])$/;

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
  const [first = "", ...more] = clauses;
  // "重写第4集，别那么苦": that it is told in another way is all that can be done about it.
  const others = more.filter((clause) => !/^(?:别|不要)(?:那么|这么|太)/.test(clause));
  const [anew, ...places] = REWRITTEN.exec(first) ?? [];
  if (!anew || /[集话]/.test(more.join())) return joined(clauses);
  const place = places.find(Boolean);
  return [anew, ...joined(others).map((wish) => place + wish)];
}

/** Each clause that only goes on with another belongs to it. */
const joined = (clauses: readonly string[]) =>
  clauses.reduce<readonly string[]>(
    (found, clause) =>
      found.length === 0 || (BEGINNING.test(clause) && !PLACE_ALONE.test(found.at(-1)!))
        ? [...found, clause]
        : [...found.slice(0, -1), asSaid(found.at(-1)!, clause)],
    [],
  );

const asSaid = (clause: string, next: string): string =>
  `${clause}${/[？?]$/.test(clause) ? "" : "，"}${next}`;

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
    .split(new RegExp(`[，,；;。！!\\n]+${UNQUOTED}|(?<=[？?])${UNQUOTED}`))
    .map((clause) =>
      clause
        .trim()
        .replace(/(?<![酒网])[吧呗]$/, "")
        .replace(CONNECTIVE, ""),
    )
    .filter((clause) => withoutCourtesy(clause) && !ASIDE.test(clause))
    .filter((clause, _, all) => !isKept(clause, all))
    .filter(
      (clause, index, all) =>
        index === 0 || PLACE_ALONE.test(all[index - 1]!) || !GO_AHEAD.test(clause),
    );

/** "第2集不变，第3集更紧张": what is to stay says nothing new to somebody who changes only another episode. */
function isKept(clause: string, all: readonly string[]): boolean {
  const [, kept] = KEPT.exec(clause) ?? [];
  const places = all.filter((other) => other !== clause).map((other) => EPISODE.exec(other)?.[0]);
  return (
    kept !== undefined && places.length > 0 && places.every((place) => place && place !== kept)
  );
}
