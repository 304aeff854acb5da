/*
 * Splits a message into the clauses that ask for something. Punctuation inside quotes doesn't
 * split, so spoken lines and titles stay whole, and a question mark stays with its clause.
 * `plainClause` trims each clause before small talk is dropped, and a message whose last words
 * take it back gives no clauses at all.
 */
import { moodIn } from "../story/tales";
import { isSmallTalk } from "../talk/smallTalk";
import { UNQUOTED } from "./inPlainWords";
import { PLACE_ALONE } from "./requestsAmong";
import { GO_AHEAD, withoutCourtesy } from "./requestsNothing";

const CLAUSE_END = new RegExp(`[，,；;。！!\\n]+${UNQUOTED}|(?<=[？?])${UNQUOTED}`);

/** Matches "完全没悬念" in "第一集完全没悬念", and captures what is missing. */
const LACKING =
  /(?:完全|根本|一点[儿都也]*|[都也太])*(?:没有?|缺乏?)(?:什么|啥|一?点儿?)?([^，。]{1,4})$/;

/** Matches "就是" in "就是第四集有点平". */
const CONNECTIVE =
  /^(?:比如说?|不过|(?:但是?|可是|只是|就是|所以|而且)(?=第|[结太有把]|[^，]{1,6}(?:太|有点|不够|还?差)))+/;

/** Takes back the whole message: "把唐豆改成男的？还是算了，不改了". */
const TAKEN_BACK = /^(?:还是|那就?|先)*(?:不[改换删动]了|当我没说)$/;

export function clausesIn(text: string): readonly string[] {
  const clauses = text.split(CLAUSE_END).map(plainClause);
  if (TAKEN_BACK.test(clauses.findLast(Boolean) ?? "")) return [];
  return clauses
    .filter((clause) => ![clause, withoutCourtesy(clause)].some(isAside))
    .filter(
      (clause, index, all) =>
        index === 0 || PLACE_ALONE.test(all[index - 1]!) || !GO_AHEAD.test(clause),
    );
}

/**
 * The order matters: with 吧 still there, "没悬念吧" would yield the mood "悬念吧". If `moodIn` knows
 * "悬念", "第一集完全没悬念" becomes "第一集更悬念".
 */
const plainClause = (clause: string) =>
  clause
    .trim()
    .replace(/(?<![酒网])[吧呗]$/, "")
    .replace(CONNECTIVE, "")
    .replace(/的那种(?:感觉)?$/, "")
    .replace(LACKING, (said, mood: string) => (moodIn(mood) ? `更${mood}` : said));

const isAside = (clause: string) => !clause || isSmallTalk(clause);
