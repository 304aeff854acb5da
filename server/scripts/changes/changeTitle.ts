import { type AppScript, withEpisode } from "./AppScript";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

export const TITLE_FORMS: readonly Form[] = [
  [
    "把(剧本)?标题(还是?|就|我?想)?(改成|改?叫[做作]?|用|定|[:：])(?!《){新}",
    changeTitle,
    "片名换成钟楼疑云",
  ],
  ["把剧本(名字(改成|改?叫[做作]?)|改名为)(?!《){新}", changeTitle, "把剧本改名为钟声"],
  [
    "把(名字(改成|改?叫[做作]?)|改名为|改?叫[做作]?)(?!《){新}",
    changeEpisodeTitle,
    "第2集改名为海边",
  ],
  [
    "把(剧本)?(标题|名字)?(还是?|就|我?想)?(改成|改?叫[做作]?|改名为|用|定|[:：])《{…}》",
    changeTitle,
    "把标题改成《雾里有人》",
    "第2集叫《青花碗》",
  ],
  ["把?(剧本)?(另取一个标题，?|标题另取(一个，?|，))叫{新}", changeTitle, "标题换一个，叫钟声"],
  ["把?(剧本)?标题《{…}》", changeTitle, "第1集标题《停摆》"],
  ["把?(标题|名字)?叫[做作]?{[^“《，]+的}", callEpisode, "第2集叫新来的"],
];

/** "把标题改成《雾里有人》" */
export function changeTitle(
  { script, place, scene, episodes }: Instruction,
  title: string,
): AppScript | undefined {
  if (!place) return { ...script, title };
  const [episode, ...others] = episodes;
  return scene || others.length > 0 ? undefined : withEpisode(script, episode!, { title });
}

/** "把第2集改名为《海边》". Without the episode it may be about a person. */
function changeEpisodeTitle(instruction: Instruction, title: string): AppScript | undefined {
  return instruction.place ? changeTitle(instruction, title) : undefined;
}

/** "第2集叫新来的", but not "叫更好听的" */
function callEpisode(instruction: Instruction, title: string): AppScript | undefined {
  return /^(?:更|别的|其他|另|什么|哪|好|有)/.test(title)
    ? undefined
    : changeEpisodeTitle(instruction, title);
}
