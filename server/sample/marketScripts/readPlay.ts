interface Line {
  readonly speaker: string;
  /** How the line is said, or what the speaker does. */
  readonly action: string;
  readonly words: string;
}

interface Scene {
  readonly location: string;
  readonly timeOfDay: string;
  readonly description: string;
  readonly lines: readonly Line[];
}

interface Episode {
  readonly title: string;
  readonly description: string;
  readonly scenes: readonly Scene[];
}

const LINE = /^([^：（]+)(?:（(.+?)）)?：(.+)$/;

/**
 * Reads a play as it is written down:
 *
 *     # title of an episode
 *     what happens in it
 *
 *     ## place · time
 *     what one sees
 *     speaker（action）：words
 */
export function readPlay(play: string): Episode[] {
  return partsOf(play, "# ").map((episode) => {
    const [beginning = "", ...scenes] = episode.split("\n## ");
    const [title, description] = headedText(beginning);
    return { title, description, scenes: scenes.map(readScene) };
  });
}

function readScene(scene: string): Scene {
  const [heading, text] = headedText(scene);
  const [location = "", timeOfDay = ""] = heading.split(" · ");
  const [description = "", ...lines] = text.split("\n");
  return { location, timeOfDay, description, lines: lines.map(readLine) };
}

function readLine(line: string): Line {
  const [, speaker, action = "", words] = LINE.exec(line) ?? [];
  if (!speaker || !words) throw new Error(`Nobody says: ${line}`);
  return { speaker, action, words };
}

const partsOf = (text: string, mark: string) => `\n${text.trim()}`.split(`\n${mark}`).slice(1);

function headedText(text: string): [heading: string, text: string] {
  const [heading = "", ...rest] = text.trim().split("\n");
  return [heading, rest.join("\n")];
}
