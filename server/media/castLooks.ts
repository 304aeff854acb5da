/*
 * Finds the look of a person from the address of their picture. The table states what sets each
 * person apart, and `castLook` lays that entry over the usual skin, hair and bottom to get a
 * complete look. An address that doesn't fit the naming pattern gives undefined.
 */
import type { Look } from "../aiStandIn/painter/figures/person";

/**
 * Named by tint, not by use: BROWN is hair for `intern` but the bottom for `escort`, so a change
 * here shows in both.
 */
const [BLACK, BROWN, GREY] = ["#211c20", "#553a2e", "#c9c4c4"];
const [WHITE, NAVY, TANNED] = ["#f6f3ec", "#35435a", "#dba682"];

/**
 * The type of LOOKS makes these three fields optional in an entry. Anything else that `Look`
 * requires must stand in the entry itself.
 */
const USUAL = { skin: "#fbdcc6", hair: BLACK, bottom: NAVY };

/** What the people on `pictures/cast-*` look like. */
const LOOKS: Readonly<Record<string, Omit<Look, keyof typeof USUAL> & Partial<Look>>> = {
  android: { hair: "#3f4568", cut: "bob", dress: "coat", top: WHITE, bottom: WHITE },
  bell: { hair: "#ee8a34", cut: "bob", dress: "skirt", top: WHITE, bottom: "#b8443c" },
  censor: { cut: "bun", dress: "robe", top: "#35507a", bottom: "#d9c48c" },
  courier: { hair: "#55c4c4", cut: "long", dress: "robe", top: "#5b40a0", bottom: "#d9c48c" },
  director: { hair: "#3a2a28", cut: "long", dress: "coat", top: "#f0e9de" },
  editor: { cut: "bun", dress: "shirt", top: NAVY, glasses: true },
  escort: { hair: GREY, cut: "bun", dress: "robe", top: "#65483a", bottom: BROWN, beard: true },
  florist: { hair: "#45332e", cut: "bob", dress: "shirt", top: WHITE, bottom: "#7d8a70" },
  founder: { hair: GREY, cut: "short", dress: "coat", top: "#48604a", glasses: true },
  guard: { cut: "short", dress: "shirt", top: "#5f86b4", hat: "#36558c" },
  harmonica: { cut: "short", dress: "shirt", top: "#2f5dab", bottom: "#2f5dab" },
  herbalist: { cut: "bun", dress: "robe", top: "#96c795", bottom: "#f0e8d2" },
  idol: { hair: "#fb9dbb", cut: "plaits", dress: "skirt", top: WHITE, bottom: "#f0709c" },
  innkeeper: { cut: "bun", dress: "robe", top: "#c0322e", bottom: "#e2b96c" },
  intern: { hair: BROWN, cut: "bob", dress: "coat", top: "#5b8ac8" },
  islander: { cut: "long", dress: "skirt", top: WHITE, bottom: WHITE, hat: "#f2d37c" },
  lawyer: { cut: "short", dress: "coat", top: NAVY, glasses: true },
  monitor: { cut: "plaits", dress: "skirt", top: WHITE, bottom: "#2f5dab", glasses: true },
  nightblade: { hair: "#eeecf0", cut: "curly", dress: "coat", top: "#33323c" },
  princess: { cut: "long", dress: "robe", top: "#e0a52e", bottom: "#b8322e" },
  sailor: { skin: TANNED, cut: "short", dress: "shirt", top: "#f0e6d2" },
  striker: { skin: TANNED, cut: "curly", dress: "shirt", top: "#ea5c34" },
  swordsman: { cut: "long", dress: "robe", top: "#eaeceb", bottom: "#7c95a2" },
  tangdou: { hair: "#8a4a32", cut: "curly", dress: "shirt", top: "#f2c440", bottom: "#3f6aa8" },
  teacher: { hair: BROWN, cut: "short", dress: "shirt", top: "#8f6a4c", glasses: true },
};

export function castLook(picture: string): Look | undefined {
  // Takes the lowercase letters between `cast-` and a hyphen with a digit: `cast-bell-2` gives
  // `bell`.
  const [, name = ""] = /cast-([a-z]+)-\d/.exec(picture) ?? [];
  // The entry is spread last so that its fields win: `bell` keeps her own hair and bottom and
  // takes only the skin from USUAL, while `editor` takes all three.
  return LOOKS[name] && { ...USUAL, ...LOOKS[name] };
}
