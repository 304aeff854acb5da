/*
 * Flattens a script into the list of paragraphs that the text and PDF exports write. The order is
 * that of reading: title, genre and description, the cast, then each episode with its scenes and
 * their lines. Everything passes through write, which drops empty texts, so the other functions
 * need not check whether a field is filled.
 */
import type { CharacterModel } from "../../api/scripts/CharacterModel";
import type { DialogueModel } from "../../api/scripts/DialogueModel";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import type { SceneModel } from "../../api/scripts/SceneModel";
import type { ScriptModel } from "../../api/scripts/ScriptModel";

/**
 * Tells a writer how to set a paragraph apart. The cast's heading and those of episodes are both
 * chapters.
 */
type Kind = "title" | "chapter" | "scene" | "text" | "line";

export interface Paragraph {
  readonly kind: Kind;
  readonly text: string;
}

export function paragraphsOf(script: ScriptModel): Paragraph[] {
  const { title, genre, description, characters, episodes } = script;
  return [
    ...write("title", title || "未命名剧本"),
    ...write("text", genre && `类型：${genre}`, description),
    ...write("chapter", characters.length > 0 && "人物"),
    ...write("text", ...characters.map(introduce)),
    ...episodes.flatMap(readEpisode),
  ];
}

/**
 * Takes false as well, so that callers can write a condition in place of a text. Blank texts give
 * no paragraph, others are trimmed.
 */
function write(kind: Kind, ...texts: (string | false)[]): Paragraph[] {
  return texts.flatMap((text) => (text && text.trim() ? { kind, text: text.trim() } : []));
}

/**
 * Leaves out empty notes, and the brackets too if none is left: "警惕" and "回头" give "（警惕，回头）", two
 * empty notes give nothing.
 */
const inBrackets = (...notes: string[]) => {
  const filled = notes.filter(Boolean);
  return filled.length > 0 ? `（${filled.join("，")}）` : "";
};

const introduce = ({ name, role, description, tags }: CharacterModel) =>
  [`${name}${inBrackets(role)}`, description, tags.join("、")].filter(Boolean).join("　");

function readEpisode({ episodeNumber, title, description, scenes }: EpisodeModel): Paragraph[] {
  const number = `第${episodeNumber}集`;
  return [
    ...write("chapter", title.startsWith(number) ? title : `${number}　${title}`),
    ...write("text", description),
    ...scenes.flatMap(readScene),
  ];
}

function readScene(scene: SceneModel): Paragraph[] {
  // A stage direction equal to the description is written once. Place and time are left out of the
  // heading if they are empty.
  const { sceneNumber, location, timeOfDay, description, stageDirection, dialogues } = scene;
  return [
    ...write("scene", [`场景${sceneNumber}`, location, timeOfDay].filter(Boolean).join("　")),
    ...write("text", description, stageDirection !== description && stageDirection),
    ...write("line", ...dialogues.map(speak)),
  ];
}

/**
 * A line without a speaker is written as its content alone, without emotion or action.
 */
const speak = ({ characterName, emotion, action, content }: DialogueModel) =>
  characterName ? `${characterName}${inBrackets(emotion, action)}：${content}` : content;
