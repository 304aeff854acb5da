import type { AppCharacter, AppScript } from "../changes/AppScript";
import { inRole } from "../changes/Instruction";
import { genderOf } from "../people/genderOf";
import { ANIMAL, KIND, RELATION } from "../people/relations";
import { titled } from "../people/titled";
import { literal } from "../story/patternOf";

/** Somebody by their part in the story, but not where that is what they are to become. */
const ROLE =
  /(?<!成为?|最大的?|真正的|竞争|[当做是“]|一?[个位名]|男)(?:[男女]主角?|主角|主人公|[男女][二三四]号?|反派|配角|(?<!的)(?:搭档|对手|情敌))(?!们|[^“]*”)|[男女]主角?(?=的)/g;

/** "三个人分别叫阿宁、小鹿和方圆" */
const ALL_CALLED =
  /(?<=^|[，。])(?:[两俩二三]个?(?:人|女孩|男孩|女生|男生|主角|姑娘|闺蜜|兄弟|姐妹|朋友)?|主角|[她他]们[俩两]?个?)(?:的名字)?(?:分别|就|都)*叫([^，。、和跟]{1,4})[、和跟]([^，。、和跟]{1,4})(?:[、和跟]([^，。、和跟]{1,4}))?(?=[，。]|$)/;
/** "四个人，老大叫孟飞，老二叫宋词" */
const BY_AGE = /老大叫[^，]+，老二叫/;
const againstLast = ({ role }: AppCharacter) => Number(role === "对手");
/** "罗承这个名字太怪了，给他换一个", "林夏怎么帮他？她是反派": whom an order means who were named just before. */
const ORDERED =
  /(?<=[，。！？,!?][^，。！？,!?“]{0,8})([把将让给]|(?<=[，。！？,!?])(?=.是(?:反派|[男女]?主角|配角|[好坏]人|渣[男女])))([他她它])(?!们)/g;
/** "她孙女也写进来", "给他加个弟弟": somebody of whom the talk was before. */
const FIRST =
  /^((?:那|请|再|还有?|对了|不对|算了|应该|[，,\s])*[把将让给]?)([他她它])(?!们|[俩两])(的?)/;
/** "算了，还是女的", "改叫小红吧": said of nobody. */
const OF_NOBODY =
  /^((?:算了|不对|等等|嗯|哦|还是|那|就|[，,\s])*)(?=(?:是|当)?[男女]的|改?叫(?!醒)\p{Script=Han}{2,3}(?:吧|$)|\d+岁)/u;
/** "第二集的保安太怂了，让他硬气一点": people are the same in each episode. */
const SEEN_IN = /第.{1,3}集[的里]的?(?=[^，的]{2,6}?(?:太|不够|有点)[^，]*，[让把][他她])/g;
/** "皇后这个人物再坏一点" */
const THIS_ONE = /(?<=[^，。]{2})这个?(?:人物?|角色|孩子)(?=[^，。]{2})/g;
/** "太子叫什么好呢，叫李珩吧" */
const ASKED = /([叫姓])(?:什么|啥)(?:名字)?(?:好|来着)?[呢啊]?[，,？?\s]+(?:就|要不|那)*\1(?=.)/g;
const KIN = new RegExp(`^(?:${RELATION})`);
/** "我爸叫建国" */
const SHORT_KIN = /([我他她的])([爸妈哥姐弟妹])(?![爸妈哥姐弟妹夫子们])/g;
/** "院长", "女记者", but not the parts that many stories have. */
const CALLED = new RegExp(
  `^(?!喜欢|暗恋|爱|讨厌|害?怕|恨|想|不|没|有|像|管|教|当|做|主角|配角|反派|搭档|对手|朋友|角色|人物|孩子|人$)(?:${KIND})$`,
);

/** Puts names in place of "他", of what somebody is in the story, and of the short forms of names. */
export function nameThem(text: string, script: AppScript, former: string): string {
  const people = script.characters.filter(({ name }) => name);
  if (people.length === 0) return text;
  const byRole = (said: string) => said.replace(ROLE, (role) => inRole(script, role) ?? role);
  const talk = withNames(byRole(former), people);
  const plain = byRole(separately(text, script.characters))
    .replace(SHORT_KIN, "$1$2$2")
    .replace(ASKED, "$1")
    .replace(THIS_ONE, "")
    .replace(SEEN_IN, "");
  return withOrdered(withFirst(withKin(withNames(plain, people), people), talk, people), people);
}

/** "林夏她女儿叫小满" */
const withKin = (text: string, people: readonly AppCharacter[]) =>
  text.replace(
    new RegExp(
      `(${people.map(({ name }) => literal(name!)).join("|")})[他她]?的?((?:${RELATION})(?=[叫是也]|$))`,
      "g",
    ),
    "$1的$2",
  );

/** Whoever says "她" first means the one of whom the talk was before. */
function withFirst(text: string, talk: string, people: readonly AppCharacter[]): string {
  const last = lastIn(talk, people);
  return text
    .replace(OF_NOBODY, (before: string) => last ?? before)
    .replace(FIRST, (said, order: string, pronoun: string, of: string, _: number, all: string) => {
      const name = lastIn(talk, people, pronoun) ?? last;
      return name ? order + name + (of || KIN.test(all.slice(said.length)) ? "的" : "") : said;
    });
}

const withOrdered = (text: string, people: readonly AppCharacter[]) =>
  text.replace(ORDERED, (said, order: string, pronoun: string, index: number, all: string) => {
    const before = all.slice(0, index);
    // "许诺让他先交钱" is about somebody else.
    const isOther = lastIn(/[^，。！？,!?]*$/.exec(before)![0], people);
    const name = isOther ? undefined : lastIn(before, people, pronoun);
    return name ? order + name : said;
  });

/** Who was named last of those whom a pronoun can mean. */
const lastIn = (said: string, people: readonly AppCharacter[], pronoun = "") =>
  people
    .filter((person) => said.includes(person.name!) && fits(person, pronoun))
    .toSorted((one, other) => said.lastIndexOf(other.name!) - said.lastIndexOf(one.name!))[0]?.name;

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
        /老([大二三四])(?=叫)/g,
        (said, age: string) => leads["大二三四".indexOf(age)]?.name ?? said,
      );
  return text.replace(ALL_CALLED, (_, ...names: string[]) =>
    names
      .slice(0, 3)
      .flatMap((name, index) => (name && leads[index]?.name ? `${leads[index].name}叫${name}` : []))
      .join("，"),
  );
}

function withNames(text: string, people: readonly AppCharacter[]): string {
  const clauses = text.split(/[，。！？]/);
  // "女儿还是叫苏静吧，苏敏太多了", but not "陈小冬的女儿叫小冬"
  const known = new Map(
    clearNamesOf(people).filter(
      ([called, name]) =>
        text.includes(called) &&
        !clauses.some((clause) => clause.includes(called) && clause.includes(name)),
    ),
  );
  if (known.size === 0) return text;
  const longestFirst = [...known.keys()].toSorted((one, other) => other.length - one.length);
  return text.replace(
    new RegExp(
      `(?<=^|[，。！？,!?；;\\s]|[把将让给和跟与]|[算对]了)(?:[他她它我]的?)?(${longestFirst.map(literal).join("|")})(?![们长，,好你您帮请可能麻])(?![^“《]*[”》])`,
      "g",
    ),
    (_, called: string) => known.get(called)!,
  );
}

/** What somebody can be called besides their name, and nobody else. */
function clearNamesOf(people: readonly AppCharacter[]) {
  const [lead] = people;
  const others = people.flatMap((person) =>
    [...otherNamesOf(person), `${lead?.name}的${person.role}`].map(
      (called) => [called, person.name!] as const,
    ),
  );
  const count = new Map<string, number>();
  for (const called of [...others.map(([other]) => other), ...people.map(({ name }) => name!)])
    count.set(called, (count.get(called) ?? 0) + 1);
  return others.filter(([called]) => count.get(called) === 1);
}

/** "男老师" of "退休的男老师", but nobody of whom it only speaks: "喜欢隔壁的男老师". */
function kindIn(sentence: string): string {
  const [clause = ""] = sentence.split("，");
  return /[是爱恨怕跟和在有]|喜欢|讨厌/.test(clause) ? "" : clause.replace(/^.*的/, "");
}

/** "小冬" of "陈小冬", "儿媳" of "儿媳妇", and "院长" of one whose part that is. */
function otherNamesOf({ name = "", role = "", description = "" }: AppCharacter): readonly string[] {
  const surname = name.replace(/^老/, "").slice(0, 1);
  const told = description.split("。");
  const parts = [role, role.replace(/^.*的/, ""), ...told.map(kindIn), name];
  const kinds = parts
    .filter((part) => CALLED.test(part))
    .flatMap((part) => [
      part,
      part.slice(0, -1),
      part.slice(0, 2),
      ...[4, 3, 2].map((count) => part.slice(-count)),
      ANIMAL.exec(part)?.[0] ?? "",
    ])
    .filter((part) => CALLED.test(part));
  const others = [
    ...kinds,
    // "打鼓的奶奶"
    ...told.filter((said) => /^[^，是]{1,8}的[^，的]{2,4}$/.test(said)),
    // "裴十三的哥哥" of "裴十三的双胞胎哥哥"
    role.includes("的") ? role.replace(/(?<=的).+(?=..$)/, "") : "",
    name.length === 3 ? name.slice(1) : "",
    titled(surname, parts.join("，")) ?? "",
    ...["老师", "师傅", "老板", "大爷", "律师", "医生", "经理", "警官", ...kinds].map(
      (title) => surname + title,
    ),
    /老板|总裁|经理/.test(role + description) ? `${name[0]}总` : "",
  ];
  return [...new Set(others)].filter(
    (called) => (called.length > 1 || ANIMAL.test(called)) && called !== name,
  );
}
