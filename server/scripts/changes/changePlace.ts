/*
 * Moves the story, or one scene, to another place or time. With a scene named, its location or
 * time is simply set. Without one, changePlace works out the former place from the description and
 * genre, replaces it throughout the script and sees to it that the description names the new one.
 * changeSetting stands before both for wishes that don't say which is meant, and returns undefined
 * if the words rather tell an event.
 */
import { placeIn, premiseOf } from "../story/premise";
import { taleOf } from "../story/tales";
import { ideaOf, teller } from "../story/teller";
import { type AppScript, isSame } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";
import { replaceAll } from "./replaceWords";

export const PLACE_FORMS: readonly Form[] = [
  ["把(剧本)?(发生)?的?(地点|背景|城市|场景)(改成|放在){新}", changePlace, "把地点改成孤岛"],
  ["把(剧本)?(搬到|放到|放在|发生在){新}(去|里)?", changePlace, "故事搬到重庆去"],
  ["把(发生)?(改成|挪到)在?{新}(里面?|去)?", changeSetting, "第2集第1场改到医院里"],
  ["把时间改成{新}", changeTime, "第1集第2场的时间改成深夜"],
];

const TIME =
  /^(?:[早晚]上|清晨|黎明|凌晨|白天|上午|中午|下午|午后|傍晚|黄昏|深夜|半夜|夜[里晚]|雨夜)$/;

/** "码头附近" */
const AT_PLACE = /^(?:里面?|上|外面?|门口|附近|旁边?)?$/;
/** "林夏家" */
const SOMEONES = /^.{1,4}(?<![大回全])家$/;
/** "把背景改成古代" means no place. */
const ERA = /[代朝年]$|民国|未来|过去|世纪/;

/** "把地点改成孤岛", "第2集第1场的地点改成医院" */
export function changePlace(instruction: Instruction, to: string): AppScript | undefined {
  const { script, place, scene } = instruction;
  // Comes before the check of place below, which is meant for an episode named without its scene.
  if (scene) return inScenes(instruction, (each) => ({ ...each, location: to }));
  if (place) throw new Declined("请说出是哪一场", `${place}第1场的地点改成${to}`);

  if (ERA.test(to)) return undefined;

  const idea = ideaOf(script.description ?? "");
  const { city } = premiseOf(idea);
  const isCity = premiseOf(to).city === to;
  // A city takes the place of a city. Anything else takes the place of the one that teller gives
  // for this genre and idea, which the description itself need not mention.
  const from = isCity ? city : teller(taleOf(script.genre ?? ""), idea, []).place;
  const moved = from ? replaceAll(script, from, to) : withCity(script, to);
  const isTold = premiseOf(idea).place !== undefined || isCity;
  // Nothing was replaced although the idea names a place or a city is wanted, so the texts must
  // call it something else, and the person is asked for that word. If the place was merely
  // supplied by teller, the change goes on with the description.
  if (from && isTold && isSame(moved, script))
    throw new Declined("请说出原来的地点", `把${from}改成${to}`);
  const { description = "" } = moved;
  return ideaOf(description).includes(to)
    ? moved
    : { ...moved, description: `故事发生在${to}，${description}` };
}

/**
 * For a script without a known former city: 重庆 and 码头 become "重庆·码头", and a scene without a
 * location gets the city alone.
 */
function withCity(script: AppScript, city: string): AppScript {
  const episodes = script.episodes.map((episode) => ({
    ...episode,
    scenes: episode.scenes.map((scene) => ({
      ...scene,
      location: [city, scene.location].filter(Boolean).join("·"),
    })),
  }));
  return { ...script, episodes };
}

/** "第2集第1场改到医院里", "第1集第2场改成晚上" */
function changeSetting(instruction: Instruction, to: string): AppScript | undefined {
  if (!instruction.scene) return undefined;
  if (TIME.test(to)) return changeTime(instruction, to);
  const place = placeIn(to) ?? SOMEONES.exec(to)?.[0];
  if (!place) return undefined;
  const [before = "", after = ""] = to.split(place);
  // What surrounds the place must add nothing but a position. In "林夏去医院" the part before the place
  // contains 去, so it tells an event and is no setting.
  return /[在去到]/.test(before) || !AT_PLACE.test(after)
    ? undefined
    : changePlace(instruction, to);
}

/** "第2集第1场的时间改成深夜", "时间都改成白天" */
function changeTime(instruction: Instruction, timeOfDay: string): AppScript | undefined {
  const { scene, place, words } = instruction;
  // Beyond a single scene, the time must be one of the known words, and the person must have named
  // an episode or said 都 or 全. A single scene takes any wording.
  const isForAll = TIME.test(timeOfDay) && (place || /都|全/.test(words));
  return scene || isForAll ? inScenes(instruction, (each) => ({ ...each, timeOfDay })) : undefined;
}
