import type { CharacterModel } from "../api/scripts/CharacterModel";

/** Signs that no text contains, one for each character. */
const FIRST_SIGN = 0xe000;
const SIGN_COUNT = 6400;

const signOf = (id: string): string =>
  String.fromCharCode(
    FIRST_SIGN + [...id].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % SIGN_COUNT, 0),
  );

/** The text with signs for its people: it stays the same when one of them gets another name. */
export function withoutNames(text: string, cast: readonly CharacterModel[]): string {
  return cast
    .filter(({ name }) => name)
    .toSorted((one, other) => other.name.length - one.name.length)
    .reduce((rest, { id, name }) => rest.replaceAll(name, signOf(id)), text);
}
