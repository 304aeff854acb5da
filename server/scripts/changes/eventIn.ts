import { occasionIn } from "../story/tales";
import { asSentence } from "../story/sentencesOf";
import { placeIn } from "../story/premise";
import { SAID_OF_TEXT } from "../saidOfText";
import type { AppScript } from "./AppScript";

const SHORTEST_EVENT = 3;

/** What people say around an event: "要有……的一场". */
const AROUND =
  /^(?:[，：:（]|就?是|要有|会有|有|关于|讲述?的?是?)+|的?(?:这?一?[场幕段]戏?|这?个?(?:情节|剧情|桥段|场景|画面|镜头|故事))$|的戏码?$|）$/g;
/** "江晚要剪短头发" */
const INTENT = "(?:也|就|应该|必须|最好|要(?![求饭命好是债钱回挟么]))+";
const THE_TWO = /^(?:他们|她们|他俩|她俩|两个?人|俩人?|男女主角?)(?:[俩两]个?人?)?/;
/** "在海边散步", "去看电影": said of the two whom the story is about. */
const TOGETHER = /^(?:在|去|到|一起|[雨雪夜]中)/;
/** What is over once it has happened. */
const DONE = /(?<![没不]|没有)(?:在一起|分手|和好|结婚|离婚|复合|逃走|离开)$/;

/** Gives what is to happen as a sentence of the script, or nothing where a wish isn't about that. */
export function eventIn(wish: string, { characters }: AppScript): string | undefined {
  const names = characters.flatMap(({ name }) => name || []);
  const pair = names.slice(0, 2).join("和");
  const event = wish
    .replace(AROUND, "")
    .replace(new RegExp(`(${names.join("|") || "$^"})${INTENT}`, "g"), "$1")
    .replace(THE_TWO, pair)
    .replace(DONE, "$&了");
  if (event.length < SHORTEST_EVENT || SAID_OF_TEXT.test(event) || names.includes(event))
    return undefined;
  const place = placeIn(event);
  if (place && new RegExp(`^在?${place}[里上中]?$`).test(event)) return `${pair}来到${place}。`;
  const isLeftOpen = TOGETHER.test(event) || occasionIn(event.slice(0, 2));
  const isAboutOthers = names.some((name) => event.includes(name));
  return asSentence(isLeftOpen && !isAboutOthers ? pair + event : event);
}

/** Whether a text tells what somebody of the cast does, and not what is to be said of them. */
export const isDeed = (text: string, { characters }: AppScript): boolean =>
  THE_TWO.test(text) ||
  characters.some(({ name }) => name && text.startsWith(name) && !text.startsWith(`${name}的`));
