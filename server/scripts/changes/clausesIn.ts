/*
 * Cuts a message into clauses and keeps those that say something about the script. Each clause is
 * first stripped of its trimmings, because the later tests look at how it begins and ends. A
 * message whose last clause takes it all back gives an empty list. The filters run in turn, and
 * the later two compare a clause with those still left.
 */
import { GO_AHEAD, withoutCourtesy } from "../ordersNothing";
import { moodIn } from "../story/tales";
import { isSmallTalk } from "../talk/readTalk";
import { EPISODE, PLACE_ALONE } from "./ordersAmong";

/**
 * Fails where a closing mark comes before any opening one, so the comma in 《海，边》 doesn't split the
 * title.
 */
const UNQUOTED = "(?![^“《]*[”》])";
/** "只改第2集，其他不要动" */
const OTHERS_KEPT = /^(?:其他|其它|别的|其余|剩下)[^，]*(?:不要?|别|保留|保持)/;

/** "第一集完全没悬念" */
const LACKING =
  /(?:完全|根本|一点[儿都也]*|[都也太])*(?:没有?|缺乏?)(?:什么|啥|一?点儿?)?([^，。]{1,4})$/;

/** "就是第四集有点平" */
const CONNECTIVE =
  /^(?:比如说?|不过|(?:但是?|可是|只是|就是|所以|而且)(?=第|[结太有把]|[^，]{1,6}(?:太|有点|不够|还?差)))+/;
const KEPT =
  /^(第.{1,3}[集话])(?:先|就|都)?(?:不[变动改]|保留|(?:先)?跳过|(?:别|不要|不用)[动改])$/;

/** "把唐豆改成男的？还是算了，不改了" */
const TAKEN_BACK = /^(?:还是|那就?|先)*(?:不[改换删动]了|当我没说)$/;

/** What a message says, without what is only said beside it. */
export function clausesIn(text: string): readonly string[] {
  const clauses = text
    .split(new RegExp(`[，,；;。！!\\n]+${UNQUOTED}|(?<=[？?])${UNQUOTED}`))
    .map(plainClause);
  // A final 。 leaves an empty piece at the end, which findLast passes over.
  if (TAKEN_BACK.test(clauses.findLast(Boolean) ?? "")) return [];
  return clauses
    .filter((clause) => ![clause, withoutCourtesy(clause)].some(isAside))
    .filter((clause, _, all) => !isKept(clause, all))
    .filter(
      (clause, index, all) =>
        index === 0 || PLACE_ALONE.test(all[index - 1]!) || !GO_AHEAD.test(clause),
    );
}

const plainClause = (clause: string) =>
  clause
    .trim()
    .replace(/(?<![酒网])[吧呗]$/, "")
    .replace(CONNECTIVE, "")
    .replace(/的那种(?:感觉)?$/, "")
    .replace(LACKING, (said, mood: string) => (moodIn(mood) ? `更${mood}` : said));

const isAside = (clause: string) => !clause || OTHERS_KEPT.test(clause) || isSmallTalk(clause);

/** "第2集不变，第3集更紧张": what is to stay says nothing new to somebody who changes only another episode. */
function isKept(clause: string, all: readonly string[]): boolean {
  const [, kept] = KEPT.exec(clause) ?? [];
  // Another clause without an episode gives undefined here, and then nothing counts as kept.
  const places = all.filter((other) => other !== clause).map((other) => EPISODE.exec(other)?.[0]);
  return (
    kept !== undefined && places.length > 0 && places.every((place) => place && place !== kept)
  );
}
