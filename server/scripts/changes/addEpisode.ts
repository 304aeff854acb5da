import { randomUUID } from "node:crypto";
import { SAID_OF_TEXT } from "../saidOfText";
import { readNumber } from "../story/numbers";
import { asSentence } from "../story/sentencesOf";
import { moodNamed } from "../story/tales";
import { heroOf, moodAlone, momentsFor, tellerFor } from "./addScenes";
import { type AppScript, nextNumber } from "./AppScript";
import { Declined } from "./Declined";
import { eventIn } from "./eventIn";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

export const EPISODE_FORMS: readonly Form[] = [
  [
    "(最后)?(再|多|继续|接着|新)*(写|加|来|续写?){数}集(，?(番外|特别)篇?)?(，?让?{…})?",
    addEpisode,
    "再写两集",
    "加一集番外，讲林夏第一次见到大海",
  ],
];

/** "再写一集，讲林夏第一次见到大海", "再来一集搞笑的", or whatever the writer thinks of. */
export function addEpisode(
  { script, place }: Instruction,
  count: string,
  wish: string,
): AppScript | undefined {
  const mood = wish ? moodAlone(wish) : moodNamed("反转");
  const event = mood ? undefined : (eventIn(wish, script) ?? subjectIn(wish, script));
  if (place || (!mood && !event)) return undefined;
  const wished = readNumber(count);
  const moments = mood ? momentsFor(script, mood).slice(0, wished) : [];
  if (wished !== (mood ? moments.length : 1))
    throw new Declined("请一集一集地说要讲什么", `再写一集，讲${heroOf(script)}第一次见到大海`);

  const next = nextNumber(script);
  const { tell } = tellerFor(script);
  const told = event
    ? [{ title: `第${next}集`, description: event }]
    : moments.map(({ title, gist }) => ({ title, description: tell(gist) }));
  const added = told.map((texts, index) => ({
    id: `new_${randomUUID().slice(0, 8)}`,
    episodeNumber: next + index,
    ...texts,
    scenes: [],
  }));
  return { ...script, episodes: [...script.episodes, ...added] };
}

/** "秦墨的过去" */
function subjectIn(wish: string, { characters }: AppScript): string | undefined {
  const who = characters.find(({ name }) => name && wish.startsWith(`${name}的`))?.name;
  return who && !SAID_OF_TEXT.test(wish.replace(who, "")) ? asSentence(wish) : undefined;
}
