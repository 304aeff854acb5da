import { Refusal } from "../../../Refusal";
import { asBefore } from "../requests/asBefore";
import { ordersIn } from "../requests/ordersIn";
import { formerTalk, isSame, readScript, refuseTooLong } from "./AppScript";
import { exampleOf } from "./exampleOf";
import { followAll, leftToDo, orderless, refusalOf } from "./followAll";
import { tellsOrder } from "./tellsOrder";

/** "我想写一个两个闺蜜合伙开民宿的故事" */
const ANOTHER_STORY =
  /(?:^|[，。！\s]|[想帮给]我?)(?:重新)?(?:写|讲|来)一?[个部篇][^，。]*(?:故事|短剧|剧本)(?![里中的])/;

/** Changes a script as told. Gives its texts with those episodes that changed, and says what is left to do. */
export function rewriteScript(sent: unknown, instructions: string) {
  const script = readScript(sent);
  refuseTooLong(JSON.stringify(script).length);
  if (ANOTHER_STORY.test(instructions))
    throw new Refusal(422, "这像是另一个故事。要从头写，请说“重写大纲”，再说讲什么");
  const orders = ordersIn(asBefore(instructions, sent), script, formerTalk(sent, instructions));
  if (orders.length === 0) throw orderless();
  const { result: changed, problems } = followAll(script, orders);
  if (isSame(changed, script))
    throw refusalOf(problems) ?? new Refusal(422, "剧本里已经是这样了，没有需要改的地方");
  if (tellsOrder(instructions, script, changed))
    throw new Refusal(
      422,
      `我没有听懂，所以剧本没有改动。请换个说法，比如：${exampleOf({ script, words: instructions })}`,
    );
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
