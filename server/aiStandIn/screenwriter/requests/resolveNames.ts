/*
 * Puts full names in place of given names, pronouns and words for relatives, so that a person can
 * be found by name afterwards. Given names are completed first, then the words for relatives after
 * a name, and last a pronoun at the start, which is looked up in the former message. That message
 * gets its names completed too, or the search would miss them.
 */
import type { AppCharacter, AppScript } from "../changes/AppScript";
import { genderOf } from "../people/genderOf";
import { ANIMAL, RELATION } from "../people/relations";
import { literal } from "../story/patternOf";

/** Matches "她" in "她孙女也写进来", and "给他" in "给他加个弟弟". */
const FIRST =
  /^((?:那|请|再|还有?|对了|不对|算了|应该|[，,\s])*[把将让给]?)([他她它])(?!们|[俩两])(的?)/;
/** Matches "这个人物" in "皇后这个人物再坏一点". */
const THIS_ONE = /(?<=[^，。]{2})这个?(?:人物?|角色|孩子)(?=[^，。]{2})/g;
const KIN = new RegExp(`^(?:${RELATION})`);

export function resolveNames(text: string, { characters }: AppScript, former: string): string {
  // The steps below rely on each person having a name. With none, the pattern in `withKin` would
  // match without a name and add a stray "的".
  const people = characters.filter(({ name }) => name);
  if (people.length === 0) return text;
  const named = withKin(withNames(text.replace(THIS_ONE, ""), people), people);
  return withFirst(named, withNames(former, people), people);
}

/** Turns "林夏她女儿叫小满" into "林夏的女儿叫小满". */
const withKin = (text: string, people: readonly AppCharacter[]) =>
  text.replace(
    new RegExp(
      `(${people.map(({ name }) => literal(name!)).join("|")})[他她]?的?((?:${RELATION})(?=[叫是也]|$))`,
      "g",
    ),
    "$1的$2",
  );

/** After "林夏怕水", "她孙女也写进来" becomes "林夏的孙女也写进来". */
const withFirst = (text: string, talk: string, people: readonly AppCharacter[]): string =>
  text.replace(FIRST, (said, before: string, pronoun: string, of: string) => {
    const name = lastIn(talk, people, pronoun);
    return name ? before + name + (of || KIN.test(text.slice(said.length)) ? "的" : "") : said;
  });

/**
 * The person named latest in the former message wins, if the pronoun fits.
 */
const lastIn = (said: string, people: readonly AppCharacter[], pronoun: string) =>
  people
    .filter((person) => said.includes(person.name!) && fits(person, pronoun))
    .toSorted((one, other) => said.lastIndexOf(other.name!) - said.lastIndexOf(one.name!))[0]?.name;

function fits(person: AppCharacter, pronoun: string): boolean {
  const isAnimal = ANIMAL.test(person.role ?? "");
  if (pronoun === "它" || isAnimal) return isAnimal && pronoun === "它";
  // A person of unknown gender fits both "他" and "她".
  return (genderOf(person) ?? GENDERS[pronoun]) === GENDERS[pronoun];
}

const GENDERS: Readonly<Record<string, string>> = { 他: "男", 她: "女" };

/** "让小冬当医生" becomes "让陈小冬当医生". */
function withNames(text: string, people: readonly AppCharacter[]): string {
  const names = people.flatMap(({ name = "" }) => (name.length === 3 ? name : []));
  return names.reduce((said, name) => {
    const given = name.slice(1);
    // With both "陈小冬" and "王小冬" in the script, "小冬" could be either, so it stays as it is.
    const isClear = people.every((other) => other.name === name || !other.name!.includes(given));
    return isClear
      ? said.replace(
          new RegExp(
            `(?<=^|[，。！？,!?；;\\s]|[把将让给和跟与])${literal(given)}(?![^“《]*[”》])`,
            "g",
          ),
          name,
        )
      : said;
  }, text);
}
