/*
 * Rewrites an order so that pronouns, parts in the story and bynames give way to names from the
 * cast. The former order has its parts and bynames replaced in the same way first, and a pronoun
 * that opens the new text finds its person there. The new text then goes through one chain: shared
 * namings are split, parts and bynames become names, and pronouns come last, because the later
 * steps search for names that the earlier ones put in. What fits nobody stays as written.
 */
import { literal } from "../story/patternOf";
import type { AppCharacter, AppScript } from "./AppScript";
import { genderOf } from "./genderOf";
import { inRole } from "./Instruction";
import { ANIMAL, KIND, RELATION } from "./relations";
import { titled } from "./titled";

/** Somebody by their part in the story, but not where that is what they are to become. */
const ROLE =
  /(?<!成为?|最大的?|真正的|竞争|[当做是“]|一?[个位名]|男)(?:[男女]主角?|主角|主人公|[男女][二三四]号?|反派|配角|(?<!的)(?:搭档|对手|情敌))(?!们|[^“]*”)|[男女]主角?(?=的)/g;

/** "三个人分别叫阿宁、小鹿和方圆" */
const ALL_CALLED =
  /(?<=^|[，。])(?:[两俩二三]个?(?:人|女孩|男孩|女生|男生|主角|姑娘|闺蜜|兄弟|姐妹|朋友)?|主角|[她他]们[俩两]?个?)(?:的名字)?(?:分别|就|都)*叫([^，。、和跟]{1,4})[、和跟]([^，。、和跟]{1,4})(?:[、和跟]([^，。、和跟]{1,4}))?(?=[，。]|$)/;
/** "四个人，老大叫孟飞，老二叫宋词" */
const BY_AGE = /老大叫[^，]+，老二叫/;
/**
 * Sort key: 1 for a "对手" and 0 for the others, so the rival moves to the end and the stable sort
 * keeps the rest in order.
 */
const againstLast = ({ role }: AppCharacter) => Number(role === "对手");
/** "罗承这个名字太怪了，给他换一个": whom an order means who were named just before. */
const ORDERED = /(?<=[，。！？,!?][^，。！？,!?“]{0,8})([把将让给])([他她它])(?!们)/g;
/** "她孙女也写进来", "给他加个弟弟": somebody of whom the talk was before. */
const FIRST =
  /^((?:那|请|再|还有?|对了|不对|算了|应该|[，,\s])*[把将让给]?)([他她它])(?!们|[俩两])(的?)/;
/** "算了，还是女的", "改叫小红吧": said of nobody. */
const OF_NOBODY =
  /^((?:算了|不对|等等|嗯|哦|还是|那|就|[，,\s])*)(?=(?:是|当)?[男女]的|改?叫\p{Script=Han}{2,3}(?:吧|$)|\d+岁)/u;
/** "第二集的保安太怂了，让他硬气一点": people are the same in each episode. */
const SEEN_IN = /第.{1,3}集[的里]的?(?=[^，的]{2,6}?(?:太|不够|有点)[^，]*，[让把][他她])/g;
/** "皇后这个人物再坏一点" */
const THIS_ONE = /(?<=[^，。]{2})这个?(?:人物?|角色|孩子)(?=[^，。]{2})/g;
/** "太子叫什么好呢，叫李珩吧" */
const ASKED = /([叫姓])(?:什么|啥)(?:名字)?(?:好|来着)?[呢啊]?[，,？?\s]+(?:就|要不|那)*\1/g;
const KIN = new RegExp(`^(?:${RELATION})`);
/** "我爸叫建国" */
const SHORT_KIN = /([我他她的])([爸妈哥姐弟妹])(?![爸妈哥姐弟妹夫子们])/g;
/** "院长", "女记者", but not the parts that many stories have. */
const CALLED = new RegExp(
  `^(?!喜欢|暗恋|爱|讨厌|害?怕|恨|想|不|没|有|像|管|教|当|做|主角|配角|反派|搭档|对手|朋友|角色|人物|孩子|人$)(?:${KIND})$`,
);

/** Puts names in place of "他", of what somebody is in the story, and of the short forms of names. */
export function nameThem(text: string, { characters }: AppScript, former: string): string {
  const people = characters.filter(({ name }) => name);
  if (people.length === 0) return text;
  // Whoever is named last in the words wins. Names that don't occur have index -1 and sort to the
  // end, so the final check fails only if nobody who fits is named.
  const lastIn = (said: string, pronoun = "") =>
    people
      .filter((person) => fits(person, pronoun))
      .toSorted((one, other) => said.lastIndexOf(other.name!) - said.lastIndexOf(one.name!))
      .find(({ name }) => said.includes(name!))?.name;
  // Brings a name and a relative into one form: with 林夏 in the cast, "林夏她妹妹叫" becomes "林夏的妹妹叫".
  const own = new RegExp(
    `(${people.map(({ name }) => literal(name!)).join("|")})(?:[他她]?(的?(?:${RELATION})(?=[叫是也]|$)))`,
    "g",
  );
  const byRole = (said: string) =>
    said.replace(ROLE, (role) => inRole({ characters }, role) ?? role);
  const talk = withNames(byRole(former), people);
  // Shared namings are split first, since their pattern may begin with "主角", which the replacing
  // of parts could take away. "爸" is doubled to "爸爸" because RELATION lists that form, and the
  // pattern for relatives needs it later.
  const named = byRole(separately(text, characters))
    .replace(SHORT_KIN, "$1$2$2")
    .replace(ASKED, "$1")
    .replace(THIS_ONE, "")
    .replace(SEEN_IN, "");
  return withNames(named, people)
    .replace(
      own,
      (_, name: string, relative?: string) =>
        name + (relative ? `的${relative.replace("的", "")}` : ""),
    )
    .replace(OF_NOBODY, (before: string) => lastIn(talk) ?? before)
    .replace(
      FIRST,
      (said, before: string, pronoun: string, _: string, _index: number, all: string) => {
        // Somebody whom the pronoun fits comes first; failing that, whoever was named last is
        // taken.
        const last = lastIn(talk, pronoun) ?? lastIn(talk);
        // The pattern swallows a "的" after the pronoun, so it is put back here, and added before a
        // relative: "她妹妹" becomes "林夏的妹妹" if 林夏 was the last.
        const isOfKin = KIN.test(all.slice(said.length));
        return last ? before + last + (isOfKin || said.endsWith("的") ? "的" : "") : said;
      },
    )
    .replace(ORDERED, (said, order: string, pronoun: string, index: number, all: string) => {
      // Only the words since the last punctuation mark count as the clause. A name in it keeps the
      // pronoun as it is; otherwise everything before the order is searched.
      const [clause = ""] = /[^，。！？,!?]*$/.exec(all.slice(0, index)) ?? [];
      // "许诺让他先交钱" is about somebody else.
      const last = lastIn(clause) ? undefined : lastIn(all.slice(0, index), pronoun);
      return last ? order + last : said;
    });
}

/**
 * An animal answers only to "它" or to no pronoun, and "它" fits nothing but animals. Somebody of
 * unknown gender fits both "他" and "她".
 */
function fits(person: AppCharacter, pronoun: string): boolean {
  const isAnimal = ANIMAL.test(person.role ?? "");
  if (pronoun === "它" || isAnimal) return isAnimal && /^它?$/.test(pronoun);
  const gender = genderOf(person);
  return !gender || !pronoun || gender === (pronoun === "他" ? "男" : "女");
}

/** "三个人分别叫阿宁、小鹿和方圆" */
function separately(text: string, characters: readonly AppCharacter[]): string {
  const leads = characters.toSorted((one, other) => againstLast(one) - againstLast(other));
  if (BY_AGE.test(text))
    return text
      .replace(/^[^，]*个人?，/, "")
      .replace(
        /老([大二三四])/g,
        (said, age: string) => leads["大二三四".indexOf(age)]?.name ?? said,
      );
  // The slice keeps the three captured names and cuts off the offset and the whole text, which
  // replace passes after them. With leads 林夏 and 陆鸣, "两个人叫阿宁和小鹿" becomes "林夏叫阿宁，陆鸣叫小鹿".
  return text.replace(ALL_CALLED, (_, ...names: string[]) =>
    names
      .slice(0, 3)
      .flatMap((name, index) => (name && leads[index]?.name ? `${leads[index].name}叫${name}` : []))
      .join("，"),
  );
}

function withNames(text: string, characters: readonly AppCharacter[]): string {
  const [lead] = characters;
  const others = characters.flatMap((person) =>
    [...otherNamesOf(person), `${lead?.name}的${person.role}`].map(
      (called) => [called, person.name!] as const,
    ),
  );
  // A byname counts only if exactly one pair has it and it is nobody's real name: a "师傅" that two
  // people share stays as it is.
  const isClear = (called: string) =>
    others.filter(([other]) => other === called).length === 1 &&
    !characters.some(({ name }) => name === called);
  const titles = others.map(([called, name]) => literal(name) + literal(called)).join("|");
  // Somebody whom the text already calls by name gets no entry, so their bynames stay.
  const known = new Map(others.filter(([called, name]) => isClear(called) && !text.includes(name)));
  if (known.size === 0) return text;
  // "昭阳公主"
  const plain = text.replace(
    new RegExp(titles, "g"),
    (both) => characters.find(({ name }) => both.startsWith(name!))!.name!,
  );
  // An alternation takes the first branch that matches, so "儿媳" before "儿媳妇" would leave a stray
  // "妇" behind the name.
  const longestFirst = [...known.keys()].toSorted((one, other) => other.length - one.length);
  return plain.replace(
    new RegExp(
      `(?<=^|[，。！？,!?；;\\s]|[把将让给和跟与]|[算对]了)(?:[他她它我]的?)?(${longestFirst.map(literal).join("|")})(?![^“《]*[”》])`,
      "g",
    ),
    (_, called: string) => known.get(called)!,
  );
}

/** "男老师" of "退休的男老师", but nobody of whom it only speaks: "喜欢隔壁的男老师". */
function kindIn(sentence: string): string {
  const [clause = ""] = sentence.split("，");
  return /[是爱恨怕跟和在有]|喜欢|讨厌/.test(clause) ? "" : clause.replace(/^.*的/, "");
}

/** "小冬" of "陈小冬", "儿媳" of "儿媳妇", and "院长" of one whose part that is. */
function otherNamesOf({ name = "", role = "", description = "" }: AppCharacter): readonly string[] {
  // "老赵" has the surname "赵", which gives "赵师傅" and not "老师傅" below.
  const surname = name.replace(/^老/, "").slice(0, 1);
  const parts = [role, role.replace(/^.*的/, ""), ...description.split("。").map(kindIn), name];
  // Tested twice: whole parts first, then the pieces cut from them. "女记者" yields "女记" and "记者"
  // among others, and pieces that aren't kinds themselves fall out.
  const kinds = parts
    .filter((part) => CALLED.test(part))
    .flatMap((part) => [
      part,
      part.slice(0, -1),
      part.slice(0, 2),
      part.slice(-4),
      part.slice(-3),
      part.slice(-2),
      ANIMAL.exec(part)?.[0] ?? "",
    ])
    .filter((part) => CALLED.test(part));
  const others = [
    ...kinds,
    // "打鼓的奶奶"
    ...description.split("。").filter((said) => /^[^，是]{1,8}的[^，的]{2,4}$/.test(said)),
    // "裴十三的哥哥" of "裴十三的双胞胎哥哥"
    /的.{2}/.test(role) ? role.replace(/(?<=的).*(?=..$)/, "") : "",
    ...(name.length === 3 ? [name.slice(1)] : []),
    titled(name[0] ?? "", parts.join("，")) ?? "",
    ...["老师", "师傅", "老板", "大爷", "律师", "医生", "经理", "警官", ...kinds].map(
      (title) => surname + title,
    ),
    /老板|总裁|经理/.test(role + description) ? `${name[0]}总` : "",
  ];
  // The set matters beyond tidiness: a byname listed twice for one person would look shared and
  // never be replaced. Single characters are too common to replace, except for animals.
  return [...new Set(others)].filter(
    (called) => (called.length > 1 || ANIMAL.test(called)) && called !== name,
  );
}
