/*
 * Turns written instructions into requests, follows them on the script that was sent, and returns
 * the result. Two checks on the changed script, for no difference and for leaked request words,
 * decide whether it goes back or a refusal is thrown. Only episodes that differ are sent back,
 * with a message drawn from the problems met on the way.
 */
import { Refusal } from "../../../Refusal";
import { completeFollowUp } from "../requests/completeFollowUp";
import { requestsIn } from "../requests/requestsIn";
import { formerTalk, isSame, readScript, refuseTooLong } from "./AppScript";
import { exampleOf } from "./exampleOf";
import { followAll, leftToDo, nothingRequested, refusalOf } from "./followAll";
import { leaksRequest } from "./leaksRequest";

/** Asks for a new story: "我想写一个两个闺蜜合伙开民宿的故事". */
const ANOTHER_STORY =
  /(?:^|[，。！\s]|[想帮给]我?)(?:重新)?(?:写|讲|来)一?[个部篇][^，。]*(?:故事|短剧|剧本)(?![里中的])/;

export function rewriteScript(sent: unknown, instructions: string) {
  const script = readScript(sent);
  refuseTooLong(JSON.stringify(script).length);
  if (ANOTHER_STORY.test(instructions))
    throw new Refusal(422, "这像是另一个故事。要从头写，请说“重写大纲”，再说讲什么");
  const requests = requestsIn(
    completeFollowUp(instructions, sent),
    script,
    formerTalk(sent, instructions),
  );
  if (requests.length === 0) throw nothingRequested();
  const { result: changed, problems } = followAll(script, requests);
  // Problems become an error here only when nothing changed. After a partial success they are
  // reported through the message field instead.
  if (isSame(changed, script))
    throw refusalOf(problems) ?? new Refusal(422, "剧本里已经是这样了，没有需要改的地方");
  if (leaksRequest(instructions, script, changed))
    throw new Refusal(
      422,
      `我没有听懂，所以剧本没有改动。请换个说法，比如：${exampleOf({ script, words: instructions })}`,
    );
  // Episodes are compared by position, so inserting one makes each later episode face its former
  // neighbour and usually count as changed.
  return {
    title: changed.title,
    overview: changed.description,
    genre: changed.genre,
    characters: changed.characters,
    episodes: changed.episodes
      .filter((episode, index) => !isSame(episode, script.episodes[index]))
      .map(({ episodeNumber, id, title, description, scenes }) => ({
        episode_number: episodeNumber,
        id,
        title,
        summary: description,
        scenes,
      })),
    message: leftToDo(problems),
  };
}
