/*
 * Sets a title given in the request, on the whole script if no place is named and otherwise on one
 * episode.
 */
import { type AppScript, withEpisode } from "./AppScript";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

const CALLED = "(改成|改?叫[做作]?|改名为|用|定|[:：])";

export const TITLE_FORMS: readonly Form[] = [
  [
    `把?(剧本)?(另取一个)?(标题|剧本名字)(另取一个，?|还是?|就|我?想)?，?${CALLED}(?!《){新}`,
    changeTitle,
    "片名换成钟楼疑云",
    "第2集标题：花开",
    "标题换一个，叫钟声",
  ],
  [
    "[^“《不别，集]{0,6}(标题)[^“《]{0,8}《{…}》",
    changeTitle,
    "把标题改成《雾里有人》",
    "第1集标题《停摆》",
  ],
  ["把?(改?叫|改名为|改成)《{…}》", changeTitle, "第2集叫《青花碗》"],
];

export function changeTitle(
  { script, place, scene, episodes }: Instruction,
  title: string,
): AppScript | undefined {
  if (!place) return { ...script, title };
  const [episode, ...others] = episodes;
  // Undefined lets the remaining forms try a request that names a scene or several episodes.
  return scene || others.length > 0 ? undefined : withEpisode(script, episode!, { title });
}
