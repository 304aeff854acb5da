/*
 * Gives a tale its characters: people from the idea take parts first, and the parts left over get
 * ready-made names. People told of later join through `newcomersIn`, and `recast` moves present
 * characters into the parts of another tale. What the idea says of a person goes in front of the
 * ready-made description, where `recast` leaves it alone.
 */
import type { Dice } from "../../../media/Dice";
import { type Gender, genderOf } from "../people/genderOf";
import { patternOf } from "./patternOf";
import { peopleIn, type Person } from "./peopleIn";
import { IDEA_PLOTS } from "./plotFor";
import { type Part, type Tale, TALES } from "./tales";

export interface Character {
  readonly name: string;
  readonly role: string;
  readonly description: string;
  readonly tags: readonly string[];
}

/**
 * The order in which people fill the cast. Index 2 comes last, as it is kept for an opponent.
 */
const PLACES = [0, 1, 3, 2];
const AGAINST = 2;
const OPPONENT = /反派|情敌|凶手|对手|仇|坏|渣/;

const NAMES: Readonly<Record<"now" | "before", Readonly<Record<Gender, readonly string[]>>>> = {
  now: {
    女: ["林夏", "江晚", "苏禾", "叶知秋"],
    男: ["周屿", "程野", "陆沉", "许一鸣"],
  },
  before: {
    女: ["沈青禾", "苏挽晴", "云织", "楚瑶"],
    男: ["陆昭", "裴砚", "谢云归", "顾长安"],
  },
};
const OTHER_NAMES: readonly (readonly [RegExp, readonly string[]])[] = [
  [/[猫狗鸟猪熊鸭羊象兔鹅鸡牛马狼]/, ["年糕", "芝麻", "元宝", "包子"]],
  [/老(?:头|大爷|人)|大爷/, ["老赵", "老孙", "老李", "老吴"]],
  [/老太太|大妈|奶奶/, ["王奶奶", "孙奶奶", "李奶奶", "吴奶奶"]],
  [/小[男女]?孩|孩子|儿童/, ["石头", "豆豆", "小满", "冬冬"]],
];

/**
 * The descriptions as patterns, so that a part is recognised whatever names were filled in.
 */
const PARTS = [...TALES, ...Object.values(IDEA_PLOTS)].flatMap(({ cast }) =>
  cast.map(({ role, description }) => ({ role, text: patternOf(description) })),
);

export function castFor(
  { cast, genre, isAncient }: Tale,
  dice: Dice,
  idea: string,
  wishedNames: readonly string[],
): Character[] {
  const people = inPlaces(peopleIn(idea, wishedNames));
  const genders = people.map((person) => person?.gender);
  // Picks one index for the whole cast, since names at the same index suit each other.
  const set = dice.pick(cast[0]!.names.map((_, index) => index));
  // Holds the names of all placed people from the start, or an earlier part could take the name of
  // a later person.
  const taken = new Set(people.map((person) => person?.name));
  return cast.map(({ names, ...part }, index) => {
    const person = people[index];
    // In a love story the first two parts look at each other: if the idea tells of a woman alone,
    // the second part becomes a man.
    const loved = genre === "爱情" && index < 2 ? genders[1 - index] : undefined;
    const gender = person?.gender ?? (loved && (loved === "女" ? "男" : "女"));
    // A brother shares the surname of the first person: with "林夏" there, "周屿" becomes "林屿".
    const surname = part.role === "哥哥" ? people[0]?.name[0] : undefined;
    const usual = surname ? surname + names[set]!.slice(1) : names[set]!;
    const name =
      person?.name ||
      (namesFor([person?.part, ...(person?.told ?? [])].join(), gender, isAncient, usual).find(
        (each) => !taken.has(each),
      ) ??
        usual);
    taken.add(name);
    return { ...part, name, description: saidOf(person) + part.description };
  });
}

function namesFor(part = "", gender?: Gender, isAncient = false, usual = ""): readonly string[] {
  const [, others] = OTHER_NAMES.find(([parts]) => parts.test(part)) ?? [];
  // Without a known gender, the women's list is used, and the usual name comes first in any case.
  const names = [usual, ...NAMES[isAncient ? "before" : "now"][gender ?? "女"]];
  return others ?? names.filter((name) => name && (!gender || genderOf({ name }) === gender));
}

export function newcomersIn(told: string, { isAncient }: Tale, present: readonly Character[]) {
  const taken = new Set(present.map(({ name }) => name));
  return peopleIn(told.replace(/^[我他她它]的?/, "")).flatMap((person): Character[] => {
    const { part, gender } = person;
    const name = person.name || namesFor(part, gender, isAncient).find((each) => !taken.has(each));
    if (!name || !part || taken.has(name)) return [];
    taken.add(name);
    // With the name as its part, `saidOf` leaves out the part, which the role already tells.
    return [{ name, role: part, description: saidOf({ ...person, name, part: name }), tags: [] }];
  });
}

function inPlaces(people: readonly Person[]): (Person | undefined)[] {
  const places: (Person | undefined)[] = [];
  for (const [index, person] of people.entries()) {
    // The first person is never taken for an opponent. Of three people with a wrongdoer second,
    // the places are 0, 2 and 1.
    const isAgainst = index > 0 && (person.isAgainst || OPPONENT.test(person.part));
    const free = PLACES.find((place) => !places[place]);
    const place = isAgainst && !places[AGAINST] ? AGAINST : free;
    // A fifth person finds no place and is left out.
    if (place !== undefined) places[place] = person;
  }
  return places;
}

function saidOf(person: Person | undefined): string {
  if (!person) return "";
  const { name, part, nature, told } = person;
  // The description of "妈妈" needn't say that she is "妈".
  const isSaid = !nature && (part === name || part.repeat(2) === name);
  return [isSaid ? "" : nature + part, ...told].map((words) => words && `${words}。`).join("");
}

export function recast(
  { cast }: Tale,
  present: readonly Character[],
  tell: (text: string) => string,
): Character[] {
  return present.map((character, index) => {
    const part: Part | undefined = cast[index];
    const former = PARTS.find(({ text }) => text.test(character.description));
    if (!part || !former) return character;
    // The role changes only if it is still the former part's own. The replacement is a function,
    // so that a "$" in the text is taken literally.
    return {
      ...character,
      role: character.role === former.role ? part.role : character.role,
      description: character.description.replace(former.text, () => tell(part.description)),
    };
  });
}
