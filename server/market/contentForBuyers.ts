/*
 * Cuts a script's content down to the fields listed here, so a field that no list names is
 * dropped. The kinds form a tree from the script down to its lines and shots. `pick` keeps the
 * plain fields of one level and hands nested lists to `pickEach`, which calls `pick` again for the
 * objects in them.
 */
import type { MarketScript } from "./MarketScript";

type Content = MarketScript["content"];

interface Kind {
  /** Fields that hold a text, a number or a list of texts. */
  readonly own: readonly string[];
  readonly parts?: Readonly<Record<string, Kind>>;
}

const names = (text: string) => text.split(" ");

const LINE: Kind = {
  own: names(
    "id characterId character_id characterName character_name character content line text emotion action",
  ),
};

/** Only the plan of a shot. Its pictures may show faces that their owner never offered. */
const SHOT: Kind = {
  own: names("shot_number shot_type duration description image_prompt video_prompt"),
};

const SCENE: Kind = {
  own: names(
    "id sceneNumber scene_number location timeOfDay time_of_day time description action stageDirection stage_direction",
  ),
  parts: { dialogues: LINE, dialogue: LINE, shots: SHOT },
};

const EPISODE: Kind = {
  own: names(
    "id episodeNumber episode_number title description summary durationMinutes duration_minutes",
  ),
  parts: { scenes: SCENE },
};

const CHARACTER: Kind = {
  own: names("id name role description tags personality background appearance"),
};

const SCRIPT: Kind = {
  own: names("title description overview genre outline story summary"),
  parts: { characters: CHARACTER, episodes: EPISODE },
};

export const contentForBuyers = (script: Content): Content => pick(script, SCRIPT);

function pick(source: Content, { own, parts = {} }: Kind): Content {
  const kept = Object.entries(source).flatMap(([name, value]): [string, unknown][] => {
    // Field names come from the data, so a plain lookup of `constructor` would find an inherited
    // member instead of a kind.
    const kind = Object.hasOwn(parts, name) ? parts[name] : undefined;
    // A nested field that isn't a list is dropped whole.
    if (kind) return Array.isArray(value) ? [[name, pickEach(value, kind)]] : [];
    return own.includes(name) && isPlain(value) ? [[name, value]] : [];
  });
  return Object.fromEntries(kept);
}

/**
 * Strings pass unchanged: as dialogues, `["Hi", 3, null, { text: "Yo", x: 1 }]` becomes `["Hi", {
 * text: "Yo" }]`.
 */
const pickEach = (values: readonly unknown[], kind: Kind): unknown[] =>
  values
    .filter((value) => typeof value === "string" || (typeof value === "object" && value))
    .map((value) => (typeof value === "string" ? value : pick(value as Content, kind)));

/**
 * An empty list passes; null, booleans, objects and mixed lists don't.
 */
const isPlain = (value: unknown) =>
  ["string", "number"].includes(typeof value) ||
  (Array.isArray(value) && value.every((text) => typeof text === "string"));
