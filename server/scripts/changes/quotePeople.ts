/*
 * Splits an order into clauses and gathers those that tell of one person into a single quoted
 * text. Each clause either begins somebody, goes on about the person begun before, or stands as an
 * order of its own, which ends that person. The loop carries two things from clause to clause: the
 * person being told of, and whether the talk is of a place in the story, where fewer clauses may
 * begin somebody. If no clause begins anybody, the text comes back as it was.
 */
import { withoutCourtesy } from "../ordersNothing";
import type { AppScript } from "./AppScript";
import { descriptionIn, natureIn, strangerIn } from "./descriptionIn";
import { introductionIn } from "./introductionIn";
import { isSomebody } from "./readNewcomer";
import { KIND } from "./relations";
import type { Told } from "./Told";
import { isSureTrait } from "./traits";

/**
 * A question mark is only looked behind at, so it stays on its clause and the tests for questions
 * can see it. The last lookahead keeps text inside quotes or title marks in one piece.
 */
const CLAUSE_END =
  /(?:[，,。！!；;\n]+|(?<=[？?])|(?<=\p{Script=Han}{2})[ \u3000]+(?=\p{Script=Han}{2}))(?![^“《]*[”》])/u;

const OF_SCENES = /第[^，]{1,3}[集话场]|最后|结局|结尾|开头|一[场段]/;

/** These begin another order. */
const ORDER =
  /^(?:再|然后|还有|另外|同时|并且?|顺便|也)*(?:把|将|让|给|删|去掉|[增添]?加(?![班油])|换|改(?!邪)|重[写新来]|写|叫[醒住]|来[一几]|第.{1,3}[集场话]|最后|后面|前面|结局|结尾|开头|标题|片名|旁白|整[体个部]|全[部剧]|每一?集|别|不要)|[更再][^，]*[点些]$/;
/** "程野不爱说话，台词少点" */
const OF_SPEECH = /^(?:台词|对白|戏份?)(?=.{2})/;
const QUESTION = /[？?吗呢]$|是[^，]{1,4}还是[^，]{1,4}$/;
/** "他们不是骑车嘛" */
const ASKS = /不是[^，]*嘛$|叫(?:啥|什么)/;
/**
 * Such a clause goes on about the person but adds nothing to the quote: after somebody was begun,
 * "不然太闷" is dropped, and the clause after it can still be about them.
 */
const REMARK =
  /^(?:怎么|为什么|这[个里]?(?:不用|别|不要)|(?:也|还|就)*(?:是|算)一?个?(?:角色|人物)|不叫|[^，]*[写加]进[来去]$|再?[加来]上?一?[个位只]$|不然|因为|要不|这样|(?:感觉|觉得)(?=太|少|缺|这|有点|不够)|总之|反正|省得|免得|故事|剧情|情节|毕竟|主要是?)|[我你您]|[？?]$|(?:热闹|好玩|有意思|有趣)[一点些]*$/;
const PRONOUN = /^(?:[让把]?[他她它](?!们)的?)?/;
/** "不要是反派了，改成师父" */
const INSTEAD = /^(?:改[成为]|换成|而是)/;
/** "第5集更紧张，再加个刺客", but not "第5集去找元宝，路上遇到一只猫" */
const JOINS = /^(?:再|还|也|另外|然后)*(?:[加添来要]|安排)/;
/** "猫叫阿橘，老鼠叫米粒", but not "小名叫米粒" */
const CALLS = new RegExp(`^(?:${KIND})[叫姓]`);

/**
 * Puts between quotes what an order says of somebody: "加个院长，五十多岁，姓钱" is one order, and nobody's
 * age is a remark.
 */
export function quotePeople(text: string, script: AppScript): string {
  // Holds the same object as the variable below, so clauses pushed to the person later also show
  // up here, in the place where the person began.
  const said: (string | Told)[] = [];
  let told: Told | undefined;
  let isPlaced = false;
  const clauses = text
    .split(CLAUSE_END)
    .map((clause) => clause.trim())
    .filter(Boolean);
  for (const [index, clause] of clauses.entries()) {
    const words = bare(clause);
    const next = bare(clauses[index + 1] ?? "");
    const isKnown = script.characters.some(
      ({ name = "" }) => words.startsWith(name) && /^[叫是]/.test(words.slice(name.length)),
    );
    // Tried in order: an introduction, a description, a stranger. Titles, quoted words and
    // questions begin nobody. After a place was named, only an introduction that adds somebody,
    // like "再加个刺客", gets through.
    const begun: Told | undefined =
      /[“《]|^(?:标题|[片剧]名|题目|简介)/.test(clause) || ASKS.test(clause) || QUESTION.test(words)
        ? undefined
        : ((isKnown || (isPlaced && !JOINS.test(words))
            ? undefined
            : introductionIn(words, clauses.slice(index + 1), script, told)) ??
          (isPlaced ||
          (told?.before.endsWith("个") &&
            ((isSomebody(words) && !isKnown) || /的$|^另?外?一[个位只]/.test(words)))
            ? undefined
            : descriptionIn(words, next, script)) ??
          (isPlaced || (told && !CALLS.test(words) && !goesOnAbout(words, clauses[index - 1]))
            ? undefined
            : strangerIn(words, clauses.slice(index + 1), clauses.slice(0, index).join())));
    // Two clauses that begin with the same "把…" become one quote instead of two orders.
    if (told && begun?.before === told.before && told.before.startsWith("把"))
      told.clauses.push(...begun.clauses);
    else if (begun) said.push((told = ofFormer(begun, told)));
    else if (told && goesOn(words)) told.clauses.push(...tellingIn(words));
    else {
      // "台词少点" is an order of its own, but needs the name of the person before it: after "把程野写得"
      // it becomes "程野台词少点".
      said.push(OF_SPEECH.test(clause) ? whoIn(told) + clause : clause);
      told = undefined;
    }
    // Stays set through plain orders until a clause begins somebody.
    isPlaced = !told && (isPlaced || OF_SCENES.test(clause));
  }
  // Returning the text itself keeps its punctuation, which the joining below would turn into "，".
  if (said.every((each) => typeof each === "string")) return text;
  return said
    .map((each) => (typeof each === "string" ? each : `${each.before}“${each.clauses.join("，")}”`))
    .join("，");
}

/** "暗恋陆鸣，陆鸣是个海归" */
const goesOnAbout = (words: string, former = "") => former.endsWith(words.slice(0, 2));

/** "想" is a courtesy for an order, and a wish of those in the story. */
function bare(clause: string): string {
  const words = withoutCourtesy(clause);
  return clause.includes(`想${words}`) && /^[^加让把给看]/.test(words) ? `想${words}` : words;
}

/**
 * Gives "陆鸣" for "把陆鸣写得", and an empty string for any other beginning.
 */
const whoIn = (told: Told | undefined): string =>
  /^把(.+)写得$/.exec(told?.before ?? "")?.[1] ?? "";

/** "陈爷爷以前是工程师，阿飞就是他造的" */
const ofFormer = ({ before, clauses }: Told, former: Told | undefined): Told => {
  const who = whoIn(former);
  return {
    before,
    clauses: clauses.map((clause) => (who ? clause.replace(/[他她](?!们)/, who) : clause)),
  };
};

/** Whether a clause after others about somebody is about them, too, or at least orders nothing else. */
const goesOn = (words: string) =>
  isSureTrait(words) ||
  REMARK.test(words) ||
  natureIn(words) !== undefined ||
  (!OF_SPEECH.test(words) && !ORDER.test(words.replace(INSTEAD, "").replace(PRONOUN, "")));

/**
 * What is told gets wrapped in quotes, so quotes inside it are removed. "改成师父" turns into "是师父",
 * and words without a clear nature are tried once more with "更" in front.
 */
function tellingIn(words: string): readonly string[] {
  if (!words || REMARK.test(words)) return [];
  const told = words.replace(INSTEAD, "是").replace(PRONOUN, "").replaceAll(/[“”]/g, "");
  return [natureIn(words) ?? natureIn(`更${told}`) ?? told];
}
