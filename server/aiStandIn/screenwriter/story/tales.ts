import { readFileSync } from "node:fs";

export interface Line {
  /** A letter that stands for one of the cast, or a name such as "旁白". */
  readonly speaker: string;
  readonly emotion: string;
  readonly action: string;
  readonly words: string;
}

export interface Moment {
  readonly title: string;
  readonly place: string;
  readonly time: string;
  /** What happens, in one sentence. `writeScenes` finds the scene by this sentence. */
  readonly gist: string;
  readonly description: string;
  /** Replaces `gist` and `description`. */
  readonly own?: string;
  readonly lines: readonly Line[];
  /** What the scene's last picture shows. */
  readonly direction: string;
  /** The same scene in other words, for a script that already has it. */
  readonly again?: Moment;
}

export interface Part {
  readonly role: string;
  readonly names: readonly string[];
  readonly description: string;
  readonly tags: readonly string[];
}

export interface Plot {
  readonly titles: readonly string[];
  readonly logline: string;
  /** The people, whom the texts call A, B, C and D. */
  readonly cast: readonly Part[];
  readonly scenes: readonly Moment[];
}

export interface Tale extends Plot {
  readonly genre: string;
  readonly kinds: RegExp;
  readonly topics: RegExp;
  readonly isAncient: boolean;
  /** The style of the genre's pictures. */
  readonly look: string;
  /** The story's idea, if the user has none. */
  readonly opener: string;
  readonly hero: string;
  readonly place: string;
  readonly thing: string;
}

export interface Mood {
  readonly name: string;
  readonly words: RegExp;
  readonly moments: readonly Moment[];
}

/** If a request fits several genres equally, the first one here is taken. */
const GENRES = "历史 奇幻 科幻 悬疑 青春 职场 喜剧 家庭 爱情 剧情".split(" ");

/** Stands for the story's own place. */
export const ANYWHERE = "同一处";

const NEVER = /(?!)/;
const SPOKEN = /^([^（：]+)(?=[（：])(?:（(.+?)）)?(?:：(.*))?$/;
const FEELING =
  /^.{0,5}(声|哽咽|哭|笑|怒|怕|慌|急|紧张|沉默|平静|认真|得意|感动|诚恳|愣住|怔住?|嘴硬|虚弱|发抖|嘶哑|喘息?|崩溃|无奈|温和|一本正经|眼圈红了|脸色惨白|严肃|害怕|深情)$/;

export const TALES: readonly Tale[] = GENRES.map((genre) => readTale(`tales/${genre}.txt`));
export const MOODS: readonly Mood[] = readMoods("moments.txt");
/** Scenes of common events, such as a proposal. */
export const OCCASIONS: readonly Mood[] = readMoods("occasions.txt");

export const taleOf = (genre: string): Tale =>
  TALES.find((tale) => tale.genre === genre) ?? TALES.at(-1)!;

export const moodNamed = (name: string): Mood => MOODS.find((mood) => mood.name === name)!;

export const occasionIn = (text: string): Mood | undefined =>
  OCCASIONS.find(({ words }) => words.test(text));

export const moodIn = (text: string): Mood | undefined =>
  MOODS.find(({ words }) => words.source !== "." && words.test(text));

function read(path: string): string {
  return readFileSync(new URL(`../${path}`, import.meta.url), "utf8");
}

export function readPlot(path: string) {
  const [head = "", ...scenes] = read(path).split(/^## /m);
  const rows = head.trim().split("\n");
  const value = (name: string) =>
    rows.find((row) => row.startsWith(`${name}：`))!.slice(name.length + 1);
  const plot: Plot = {
    titles: value("片名").split("｜"),
    logline: value("梗概"),
    cast: rows.filter((row) => /^[A-D]｜/.test(row)).map(readPart),
    scenes: scenes.map(readMoment),
  };
  return { plot, value, rows };
}

function readTale(path: string): Tale {
  const { plot, value, rows } = readPlot(path);
  return {
    ...plot,
    genre: value("类型"),
    kinds: new RegExp(value("类型词"), "g"),
    topics: new RegExp(value("关键词"), "g"),
    isAncient: rows.includes("年代：古代"),
    look: value("画面"),
    opener: value("开场"),
    hero: value("身份"),
    place: value("地点"),
    thing: value("物件"),
  };
}

function readPart(row: string): Part {
  const [, role = "", names = "", description = "", tags = ""] = row.split("｜");
  return { role, names: names.split("、"), description, tags: tags.split("、") };
}

function readMoods(path: string): Mood[] {
  return read(path).split(/^# /m).slice(1).map(readMood);
}

function readMood(text: string): Mood {
  const [head = "", ...moments] = text.split(/^## /m);
  const [name = "", words] = head.trim().split("：");
  return { name, words: words ? new RegExp(words) : NEVER, moments: moments.map(readMoment) };
}

function readMoment(text: string): Moment {
  const [first = "", again] = text.split("\n---\n");
  const [head = "", gist = "", ...telling] = first.trim().split("\n");
  const [title = "", place = "", time = ""] = head.split("｜");
  const told = (rows: readonly string[]) => ({ title, place, time, gist, ...readTelling(rows) });
  return { ...told(telling), ...(again && { again: told(again.trim().split("\n")) }) };
}

function readTelling([description = "", ...rest]: readonly string[]) {
  const direction = rest.filter((row) => !/[（：]/.test(row) || row === rest.at(-1)).join("");
  return { description, lines: readLines(rest.slice(0, -1)), direction };
}

function readLines(rows: readonly string[]): Line[] {
  return rows.flatMap((row) => {
    const [, speaker, manner = "", words = "……"] = SPOKEN.exec(row) ?? [];
    if (!speaker) return [];
    const isFeeling = FEELING.test(manner);
    return { speaker, words, emotion: isFeeling ? manner : "", action: isFeeling ? "" : manner };
  });
}
