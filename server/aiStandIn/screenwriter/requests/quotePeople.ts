/*
 * Cuts a message into clauses and gathers those that tell of one person into a single quoted text,
 * so that the commas between traits no longer divide it. Each clause goes to the readers first; if
 * none of them makes a portrait of it, it either goes on with the portrait just before it or stays
 * as it was. Its neighbours are passed along, as a reader may need them.
 */
import type { AppScript } from "../changes/AppScript";
import { isSureTrait } from "../people/traits";
import { descriptionIn, natureIn } from "./descriptionIn";
import { introductionIn } from "./introductionIn";
import { withoutCourtesy } from "./requestsNothing";
import { type Clause, describedIn, type Portrait } from "./Portrait";

/**
 * The "？" is matched by a lookbehind, so it stays at the end of its clause. The last lookahead
 * refuses a cut where a closing quote comes before any opening one, which is to say inside quotes.
 */
const CLAUSE_END =
  /(?:[，,。！!；;\n]+|(?<=[？?])|(?<=\p{Script=Han}{2})[ \u3000]+(?=\p{Script=Han}{2}))(?![^“《]*[”》])/u;

const OF_SCENES = /第[^，]{1,3}[集话场]|最后|结局|结尾|开头|一[场段集]/;

const REQUEST =
  /^(?:再|然后|还有|另外|同时|并且?|顺便|也)*(?:把|将|让|给|删|去掉|[增添]?加(?![班油])|换|改(?!邪)|重[写新来]|写|叫[醒住]|来[一几]|第.{1,3}[集场话]|最后|后面|前面|结局|结尾|开头|标题|片名|旁白|整[体个部]|全[部剧]|每一?集|别|不要)|[更再][^，]*[点些]$/;
const OF_SPEECH = /^(?:台词|对白|戏份?)(?=.{2})/;
/** Matches "简介里加上林夏怕水", "他妈叫啥" and "把唐豆改成男的？" */
const SAID_OF_NOBODY =
  /[“《]|^(?:标题|[片剧]名|题目|简介)|叫(?:啥|什么)|[？?吗呢]$|是[^，]{1,4}还是[^，]{1,4}$/;
const REMARK =
  /太[^，]+了$|^(?:怎么|为什么|这[个里]?(?:不用|别|不要)|(?:也|还|就)*(?:是|算)一?个?(?:角色|人物)|不叫|[^，]*[写加]进[来去]$|再?[加来]上?一?[个位只]$|不然|因为|要不|这样|(?:感觉|觉得)(?=太|少|缺|这|有点|不够)|总之|反正|省得|免得|故事|剧情|情节|毕竟|主要是?)|[我你您]|[？?]$|(?:热闹|好玩|有意思|有趣)[一点些]*$/;
const PRONOUN = /^(?:[让把]?[他她它](?!们)的?)?/;
/** Matches "改成" in "改成师父", after "不要是反派了". */
const INSTEAD = /^(?:改[成为]|换成|而是)/;

/**
 * The first reader that returns a portrait wins, so their order matters.
 */
const READERS: readonly ((clause: Clause) => Portrait | undefined)[] = [
  introductionIn,
  descriptionIn,
];

/** "加个院长，五十多岁，姓钱" becomes 加一个“院长，五十多岁，姓钱”. */
export function quotePeople(text: string, script: AppScript): string {
  const clauses = text
    .split(CLAUSE_END)
    .map((clause) => clause.trim())
    .filter(Boolean);
  // Stays as long as `clauses`, with an empty string for a clause of mere courtesy, so that one
  // index serves both lists.
  const plain = clauses.map(bare);
  const said: (string | Portrait)[] = [];
  let isOfScene = false;
  for (const [index, clause] of clauses.entries()) {
    const words = plain[index]!;
    const former = said.at(-1);
    const told = typeof former === "string" ? undefined : former;
    const begun = readPerson(plain, index, { told, isOfScene, script });
    if (begun && told && describedIn(told) && begun.before === told.before)
      told.clauses.push(...begun.clauses);
    else if (begun) said.push(ofFormer(begun, told));
    else if (told && goesOn(words)) told.clauses.push(...tellingIn(words));
    else said.push(OF_SPEECH.test(clause) ? describedIn(told) + clause : clause);
    // Once a scene is named, the plain clauses after it still belong to it, until a portrait comes
    // last.
    isOfScene = typeof said.at(-1) === "string" && (isOfScene || OF_SCENES.test(clause));
  }
  if (said.every((each) => typeof each === "string")) return text;
  return said
    .map((each) => (typeof each === "string" ? each : `${each.before}“${each.clauses.join("，")}”`))
    .join("，");
}

/** Removes "想" from "想加个人物", but not from "想当医生". */
function bare(clause: string): string {
  const words = withoutCourtesy(clause);
  return clause.includes(`想${words}`) && /^[^加让把给看]/.test(words) ? `想${words}` : words;
}

function readPerson(
  clauses: readonly string[],
  index: number,
  context: Pick<Clause, "told" | "isOfScene" | "script">,
): Portrait | undefined {
  const words = clauses[index]!;
  if (SAID_OF_NOBODY.test(words)) return undefined;
  const [former, next] = [clauses.slice(0, index), clauses.slice(index + 1, index + 4)];
  for (const read of READERS) {
    const portrait = read({ words, former, next, ...context });
    if (portrait) return portrait;
  }
  return undefined;
}

function ofFormer({ before, clauses }: Portrait, former: Portrait | undefined): Portrait {
  const who = describedIn(former);
  return {
    before,
    clauses: who ? clauses.map((clause) => clause.replace(/[他她](?!们)/, who)) : clauses,
  };
}

/**
 * A sure trait or a remark counts even if it looks like a request. Anything else goes on unless it
 * begins like a request or a line of speech.
 */
const goesOn = (words: string) =>
  isSureTrait(words) ||
  REMARK.test(words) ||
  natureIn(words) !== undefined ||
  (!OF_SPEECH.test(words) && !REQUEST.test(words.replace(INSTEAD, "").replace(PRONOUN, "")));

function tellingIn(words: string): readonly string[] {
  // A remark such as "太少了" is swallowed here: it neither becomes a trait nor ends the portrait.
  if (!words || REMARK.test(words)) return [];
  // "改成师父" becomes "是师父". Quotes go, because the whole portrait is put between quotes later.
  const told = words.replace(INSTEAD, "是").replace(PRONOUN, "").replaceAll(/[“”]/g, "");
  return [natureIn(words) ?? natureIn(`更${told}`) ?? told];
}
