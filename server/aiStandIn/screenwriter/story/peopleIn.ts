/*
 * Finds the people in a story idea, in the order in which they first appear. Sentences are cut so
 * that a person stands at the start of a clause, where one large pattern looks for them. A clause
 * with nobody new adds its name or traits to the person found last, and somebody already known is
 * completed instead of added twice. Wished names are given out at the end, and then words such as
 * "奶奶" serve as names for those still without one.
 */
import { type Gender, genderOf } from "../people/genderOf";
import { PART, RELATION } from "../people/relations";
import { NUMBER, readNumber } from "../../../readNumber";
import { HEROES } from "./premise";

export interface Person {
  /** A name, or a word that serves as one, such as "奶奶". May be empty. */
  readonly name: string;
  /** What the person is, such as "外卖小哥" or "奶奶". */
  readonly part: string;
  /** Such as "退休的" in "退休的老师". */
  readonly nature: string;
  /** Traits, such as "八十岁". */
  readonly told: readonly string[];
  readonly gender?: Gender | undefined;
  /**
   * Set for a person introduced as "女主", "主角" or the like, so that two leads are not taken for
   * one.
   */
  readonly isLead?: boolean;
  /**
   * Set when the clause with this person tells of a wrong, such as "出轨".
   */
  readonly isAgainst?: boolean;
}

/** Words that serve as a name, such as "奶奶", "小狗" and "孙悟空". */
const TITLES = [
  "老伴|老?(?:爷爷|奶奶)|姥姥|姥爷|外[公婆]|公公|婆婆|爸爸|妈妈|父亲|母亲|儿媳妇?|女婿|儿子|女儿|孙[子女]",
  "(?<=[我她他你])[爸妈哥姐弟妹](?![爸妈哥姐弟妹])|哥哥|弟弟|姐姐|妹妹|[表堂][哥弟姐妹]|叔叔|舅舅|姑姑|后妈|继[父母]|养[父母]|老(?:大[爷妈]|太太|头儿?)|大[爷妈叔婶姐哥]",
  "(?:小|流浪|[胖橘黑白花]){0,2}[猫狗]|[小大]?(?:熊猫|[兔猴鸭]子|老虎|狐狸|松鼠|刺猬|恐龙|乌龟|企鹅)|小[鸟猪熊鸭羊象鸡狼]|(?<=[只条头匹])[猪熊羊鹅鸡牛马狼]|鹦鹉|狮子|老鼠|蜗牛|[导警军][盲]?犬|蚂蚁",
  "(?:孙悟空|猪八戒|唐僧|沙僧|哪吒|林黛玉|贾宝玉|诸葛亮|曹操|刘备|关羽|武松|潘金莲|李白|杜甫|秦始皇|武则天|嫦娥|白素贞|许仙|奥特曼)|(?:扫地|聊天)?机器人(?:保姆|管家|保安)?|仿生人|外星人",
].join("|");
const OTHERS =
  "霸总|寡妇|师尊|小丑|神医|老?先生|[男女]的(?=每|在|被|是|把)|女子|男子|顾客|人类小孩|皇[上帝后子]|小偷|骗子|小?和尚|尼姑|新[郎娘]|[女男]生|姑娘|小伙子?|小姐|闺蜜|戏子|军阀|土匪|学[霸渣]|校[花草]|前[妻夫]|初恋|神仙|妖怪";
const IS_TITLE = new RegExp(`^(?:${TITLES}|[爸妈哥姐弟妹])$`);

/**
 * Words that stand for two people, listed in the order in which they join the cast.
 */
const PAIRS: Readonly<Record<string, readonly string[]>> = {
  母女: ["妈妈", "女儿"],
  母子: ["妈妈", "儿子"],
  父女: ["爸爸", "女儿"],
  父子: ["爸爸", "儿子"],
  婆媳: ["婆婆", "儿媳"],
  爷孙: ["爷爷", "孙子"],
  祖孙: ["奶奶", "孙女"],
  姐弟: ["姐姐", "弟弟"],
  兄妹: ["哥哥", "妹妹"],
  兄弟: ["哥哥", "弟弟"],
  姐妹: ["姐姐", "妹妹"],
  师徒: ["师父", "徒弟"],
  夫妻: ["丈夫", "妻子"],
  夫妇: ["丈夫", "妻子"],
  情侣: ["男友", "女友"],
  爷爷奶奶: ["爷爷", "奶奶"],
  外公外婆: ["外公", "外婆"],
  爸爸妈妈: ["爸爸", "妈妈"],
  父母: ["爸爸", "妈妈"],
  爸妈: ["爸爸", "妈妈"],
};

export const LEAD = "(?:[男女]主|主角|主人公)角?";
/** Matches "火车司机" and "盲人按摩师". */
const JOB = `[^的了是在和与跟有想当给被把找做不养卖开带抱帮等爱里上下到去来说每都家个位名记只最]{0,4}?(?:${HEROES.source}|${OTHERS}|${PART}|师傅?(?![徒尊父兄姐弟妹])|[^人动职个]员工?|[队站厂所局院组班连排]长|[新老士哨]兵|[工领]舞|[阿小]姨|老?(?:奶奶|爷爷)|妈妈|爸爸|大[妈爷]|冠军|钉子户|[送搬清矿电焊瓦木卫修].?工)`;
/**
 * Alternatives are tried from left to right, so pairs must come first: "爷爷奶奶" would otherwise stop
 * at "爷爷".
 */
const SOMEBODY = `${Object.keys(PAIRS).join("|")}|${TITLES}|${OTHERS}|[男女]?(?:${PART})|${RELATION}|${JOB}`;
/**
 * The name is as short as possible, up to "的", "是", "在" or the end, so "叫小满的女孩" gives "小满".
 */
const NAMED = "(?:的?名字)?(?:叫做?|名叫|是叫)([A-Za-z]{2,12}|\\p{Script=Han}{2,4}?)(?=[的是在]|$)";

/**
 * Cuts "一个快递员和住在楼上的老先生" at "和", so that both people begin a clause. It must stay without capturing
 * groups, since `split` would put what they capture among the clauses.
 */
const BEFORE_SOMEBODY =
  /[\s\p{P}]+|被.{1,10}|一?个?关于|剩下?|有(?=[一两三个位])|(?<!温|暖)[和与跟](?![尚好平睦解踪随])|(?:爱上|遇[到见]|认识|照顾|捡到|收养|嫁给|救|发现)了?/u;
/** Matches "有个叫小满的女孩" and "拾荒的老爷爷", but not "妈妈的日记" or "女生宿舍". */
const BEGINNING = new RegExp(
  `^(?:从前|现[在代]|古代|然后|后来|有|[我她他]家?的?|自己的?)*(?:(${NUMBER}|几)(?:[个位名只条对]|(?=兄弟|姐妹|闺蜜))|[个位名只条])?(?:${NAMED}的)?(?:([^的了成是]{1,9}的)|双胞胎|\\p{Script=Han}{1,3}(?=夫[妻妇]|姐妹|兄弟|母女|父[子女]|情侣))??` +
    `(?!客人|路人|男女)(${SOMEBODY})(?!的(?!名字|故事)|[们家店宿]|去世|过世|死后|死了|走后|失踪|牺牲)(?:${NAMED})?`,
  "u",
);
const LEADING = new RegExp(`^${LEAD}(?:${NAMED}|是)?`, "u");
/** Matches "女主角叫林晓", but not "女主被同事出卖". */
const PRESENTING = new RegExp(`${NAMED}$`, "u");
const NAME_ALONE = new RegExp(`^[他她它]?${NAMED}`, "u");
const AGE = new RegExp(`((?:${NUMBER})岁)(?!那年|的?时)`);
/** Matches "是个修鞋的", and captures "修鞋的". */
const TRAIT = /^[他她它]?是一?[个位名]([^的]{1,8}的?)$/;
/** Matches "是矿工" after "我爸", and captures "矿工". */
const IS = /^是(?:一?[个位名只条])?([^的是一个]{2,8}|[猫狗])$/;
/**
 * A longer clause more likely tells what happens than what someone is like.
 */
const LONGEST_TRAIT = 8;
const WRONGS = /出轨|背叛|陷害|害[死了]|出卖|冤枉|骗[走光]|骗了[我她他]|好上了|劈腿|抢[走了功]/;
/** Matches "她" in "她老公出轨了" and "我" in "我老婆出轨了". */
const WHOSE =
  /^(?:然后|后来)?(?:([她他])(?!们|自己)|我(?=的?(?:老婆|老公|妻子|丈夫|[男女]?朋友|闺蜜|上司|老板|兄弟|室友|同桌|同事|邻居)))/;
/** Matches "闺蜜抢了我的男朋友". */
const WRONGED = new RegExp(`^[^我]{1,5}(?:${WRONGS.source}).*我`);
const NOBODY: Person = { name: "", part: "", nature: "", told: [] };

export function peopleIn(idea: string, names: readonly string[] = []): Person[] {
  const people: Person[] = [];
  /** The index of the person found last. */
  let last = 0;
  for (const sentence of idea.split(/[。！？!?；\n]/)) {
    let isPresenting = false;
    for (const clause of sentence.split(BEFORE_SOMEBODY)) {
      const [whose, pronoun] = WHOSE.exec(clause) ?? [];
      const gender = genderBy(pronoun, clause);
      // "她老公出轨了" starts with a woman who has no part yet, so she comes first and her husband
      // second.
      if (people.length === 0 && (whose || WRONGED.test(clause)))
        people.push({ ...NOBODY, gender });
      const told = traitsIn(clause, isPresenting);
      // Right after a person is presented, "律师" is a trait of theirs and not one more person.
      const isTrait: boolean = isPresenting && told.length > 0;
      const found: readonly Person[] = isTrait ? [] : somebodyIn(clause, names);
      const current = people[last];
      if (found.length > 0) last = meet(people, found, clause, told);
      else if (current)
        people[last] = withMore(current, { name: calledIn(clause, current), told, gender });
      // Stays true through a row of traits: after "姐姐叫小雨", both "十二岁" and a further short clause
      // belong to her.
      isPresenting = PRESENTING.test(clause) || (found.length === 0 && isTrait);
    }
  }
  for (const [index, name] of names.entries())
    if (name && !people.some((person) => person.name === name))
      people[placeFor(people, index)] = { ...NOBODY, ...people[placeFor(people, index)], name };
  // A wished name may have left a gap before it. `Array.from` visits gaps, which `map` would skip,
  // and fills them with nobody.
  return Array.from(people, (person = NOBODY) => ({ ...person, name: nameOf(person, people) }));
}

function meet(people: Person[], found: readonly Person[], clause: string, told: readonly string[]) {
  // People are compared with those known before this clause. Otherwise the second of "两个高中生" would
  // match the first, and one of them would be lost.
  const before = [...people];
  let last = 0;
  for (const person of found) {
    const index = before.findIndex((other) => isSame(other, person));
    last = index < 0 ? people.length : index;
    people[last] = withMore(people[last] ?? NOBODY, {
      ...person,
      told: [...person.told, ...told],
      isAgainst: WRONGS.test(clause),
    });
  }
  return last;
}

/** Tells the gender of "她", or of "我" in "我老公". */
function genderBy(pronoun: string | undefined, clause: string): Gender | undefined {
  // Whoever says "我老公" is taken for a woman, and whoever says "我老婆" for a man.
  if (pronoun === "她" || /^我的?(?:老公|丈夫|男)/.test(clause)) return "女";
  return pronoun === "他" || /^我的?(?:老婆|妻子|女)/.test(clause) ? "男" : undefined;
}

/** "姓方" after "女厨师" makes "方姐". */
function calledIn(clause: string, { part, gender }: Person): string {
  const [, name] = NAME_ALONE.exec(clause) ?? [];
  const [, surname] = /^[他她]?姓(\p{Script=Han})$/u.exec(clause) ?? [];
  if (name || !surname) return name ?? "";
  // The part decides before the gender: a student named "方" becomes "小方", whether a girl or a boy.
  if (/[孩生]$/.test(part)) return `小${surname}`;
  return gender === "女" ? `${surname}姐` : `老${surname}`;
}

/** Finds traits, such as "律师" and "洁癖" in "男主叫周正，律师，洁癖". */
function traitsIn(clause: string, isPresenting: boolean): string[] {
  // An age or "是个修鞋的" counts wherever it stands. Other words are traits only just after somebody
  // was presented.
  const [, trait = AGE.exec(clause)?.[1]] = TRAIT.exec(clause) ?? [];
  if (trait) return [trait];
  const [somebody = clause] = BEGINNING.exec(clause) ?? [];
  // If a person takes up just a piece of the clause, the rest tells what that person does. If the
  // person is the whole clause, as with "律师", it may be a trait.
  const isOther = somebody !== clause || PRESENTING.test(clause) || /^[两俩他她]/.test(clause);
  const isTrait = isPresenting && clause.length <= LONGEST_TRAIT && !isOther;
  return isTrait && clause ? [clause] : [];
}

/**
 * Each piece between "和" or "与" must be a person from its first letter to its last, so "妈妈的日记" is
 * refused.
 */
export const isPeople = (text: string): boolean =>
  !/人物|角色/.test(text) &&
  text.split(/[和与]/).every((part) => BEGINNING.exec(part)?.[0] === part);

/**
 * The first part, nature and gender stay, while a new name replaces the old one. Traits add up,
 * and both flags stay true once set.
 */
const withMore = (
  known: Person,
  {
    name = "",
    part = "",
    nature = "",
    gender,
    told = [],
    isLead = false,
    isAgainst = false,
  }: Partial<Person>,
): Person => ({
  name: name || known.name,
  part: known.part || part,
  nature: known.nature || nature,
  gender: known.gender ?? gender,
  told: [...known.told, ...told],
  isLead: known.isLead || isLead,
  isAgainst: known.isAgainst || isAgainst,
});

/** "女主叫林夏" is one of the "两个高中生". */
function isSame(known: Person, { name, part, gender, isLead }: Person): boolean {
  // Two names settle the question, whatever the parts are.
  if (known.name && name) return known.name === name;
  if (isLead && /^[男女][二三配]/.test(known.part)) return false;
  // A lead takes the first person without a name who is no lead yet and whose gender is the same
  // or unknown.
  if (isLead) return !known.name && !known.isLead && (known.gender ?? gender) === gender;
  // "骑手" means the "外卖骑手" named before.
  return part !== "" && known.part.endsWith(part);
}

function placeFor(people: readonly Person[], wanted: number): number {
  // The wished position is used if nobody there has a name, then the first person without one, and
  // else a new place at the end.
  if (!people[wanted]?.name) return wanted;
  const free = people.findIndex(({ name }) => !name);
  return free < 0 ? people.length : free;
}

function nameOf({ name, part }: Person, people: readonly Person[]): string {
  // If two people share the word, it can't tell them apart, so neither is called by it.
  const isAlone = people.filter((other) => other?.part === part).length === 1;
  if (name || !isAlone || !IS_TITLE.test(part)) return name;
  // "妈" becomes "妈妈".
  return part.length === 1 ? part.repeat(2) : part;
}

/** Reads "女主角叫林晓" and "男主是转学生". */
function leadIn(clause: string, names: readonly string[]): Person {
  const [lead = "", name = ""] = LEADING.exec(clause) ?? [];
  const rest = clause.slice(lead.length);
  // Finds "赌徒" in "男主是个赌徒".
  const [, part = ""] = lead.endsWith("是")
    ? (/^(?:一?[个位名])?([^的是]{2,6})$/.exec(rest) ?? [])
    : [];
  // The part read from "是个赌徒" is a fallback for when the usual search finds nobody in the rest.
  const [person = { ...NOBODY, part }] = somebodyIn(rest, names);
  // "女主" and "男主" settle the gender, while "主角" leaves it to the person found.
  const gender = lead.startsWith("女") ? "女" : lead.startsWith("男") ? "男" : person.gender;
  return { ...person, name: name || person.name, gender, isLead: true };
}

function somebodyIn(clause: string, names: readonly string[]): Person[] {
  // Leads are read first, because `leadIn` calls back here with the words after "女主" or "主角".
  if (LEADING.test(clause)) return [leadIn(clause, names)];
  if (/^[两二]个?人/.test(clause)) return [NOBODY, NOBODY];
  if (/^(?:我|一个人(?=$|[他她]).*)$/.test(clause)) return [NOBODY];
  const known = names.find((name) => name && clause.startsWith(name));
  // A wished name at the start is surely a person, and what follows "是" tells the part.
  if (known) {
    const [, job = ""] = clause.slice(known.length).match(/^是(?:一?[个位名])?(.+)$/) ?? [];
    return [{ ...NOBODY, ...somebodyIn(job, [])[0], name: known }];
  }
  return beginningIn(clause, names);
}

function beginningIn(clause: string, names: readonly string[]): Person[] {
  // The groups are read by position, so one more capturing group inside the pattern would shift
  // them. A name after the person wins over one before, as in "叫小满的女孩".
  const [all = "", count = "", called, nature = "", word, name = called] =
    BEGINNING.exec(clause) ?? [];
  if (!word) return [];
  const told = IS.exec(clause.slice(all.length))?.slice(1) ?? [];
  // Finds a wished name right after the part, as in "保安老王".
  const next = names.find((each) => each && clause.startsWith(each, all.length));
  // "我的兄弟" is one person, while "兄弟" alone makes two.
  const isOne = !count && /^(?:兄弟|姐妹)$/.test(word) && /[我的].*(?:兄弟|姐妹)/.test(all);
  const number = clause.startsWith("俩", all.length) ? 2 : readNumber(count) || 1;
  // "三姐妹" makes three people with the same part, as a pair would give just two.
  const pair = isOne || number > 2 ? undefined : PAIRS[word];
  const parts = pair ?? Array.from({ length: number }, () => word);
  return parts.map((part, index) => ({
    name: (index === 0 && (name ?? next)) || "",
    part,
    nature,
    told,
    gender: genderOf({ role: part, description: `${part}。` }),
  }));
}
