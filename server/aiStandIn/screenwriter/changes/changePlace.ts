/*
 * Moves scenes or the whole play to another place, and sets the time of day. changePlace goes by
 * how much the request names: a scene or episode changes its own locations, while a request
 * without either moves the play through movePlay. changeSetting is for wordings that may mean a
 * time or a place, and tests for time first. Words that could mean something else, such as a
 * position in the story, yield undefined.
 */
import { SAID_OF_TEXT } from "../saidOfText";
import { NUMBER } from "../../../readNumber";
import { placeIn, premiseOf } from "../story/premise";
import { taleOf } from "../story/tales";
import { ideaOf, teller } from "../story/teller";
import { type AppScript, isSame } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";
import { replaceAll } from "./replaceWords";

export const PLACE_FORMS: readonly Form[] = [
  [
    "把(剧本)?(发生)?的?(地点|地方|背景|城市|场景)(改成|放在|是|在){新}",
    changePlace,
    "把地点改成孤岛",
  ],
  ["把(剧本)?(搬到|放到|放在|发生在){新}去?", changePlace, "故事搬到重庆去"],
  ["把(发生)?(改成|[搬挪移]到)在?{新}(里面?|去)?(，{…})?", changeSetting, "第2集第1场改到医院里"],
  ["把时间(改成|是|在){新}", changeTime, "第1集第2场的时间改成深夜"],
];

/**
 * Kept as a string, because it is built into both TIME and TIME_AND_PLACE.
 */
const HOUR =
  "(?:[早晚]上|清晨|黎明|凌晨|白天|上午|中午|下午|午后|傍晚|黄昏|深夜|半夜|夜[里晚]|雨夜|下?[雨雪]天|大?[阴晴春夏秋冬]天|大太阳天?)";
/** Matches "下雨的晚上" and "凌晨三点". */
const TIME = new RegExp(
  `^(?:(?:下着?[大暴小]?[雨雪]|[打起刮][雷雾风])的|第二天|冬天|夏天)?${HOUR}(?:${NUMBER}点半?)?$`,
);
/** Matches "清晨五点的菜市场", and captures the time and the place. */
const TIME_AND_PLACE = new RegExp(`^(${HOUR}(?:${NUMBER}点半?)?)的(.+)$`);

/** Matches "上拍" in "码头上拍". */
const FILMED = /(?:里面?|上|去)?(?:来?拍|发生|进行|演|办)?的?$/;
/** Asks to move a scene, as in "挪到钟楼". */
const MOVED = /[搬挪移放改换设][到在去](?!最|[前后]面|第|结尾|开头)/;
/** Names a position in the story, and no place: "放到抓人之后". */
const SEQUENCE = /[之以][前后]$|[前后]面$|^最[前后]|第.{1,3}[集场]/;
/** Matches what may follow a place, such as "附近" in "码头附近". */
const AT_PLACE = /^(?:里面?|上|外面?|门口|附近|旁边?)?$/;
/** Matches somebody's home, such as "林夏家". */
const SOMEONES = /^.{1,4}(?<![大回全])家$/;
/** Names an era, and no place: "把背景改成古代". */
const ERA = /[代朝年]$|民国|未来|过去|世纪/;

export function changePlace(instruction: Instruction, to: string): AppScript | undefined {
  const { place, scene } = instruction;
  if (SEQUENCE.test(to)) return undefined;
  // The words may be a time after all, so changeSetting goes first. If it finds neither time nor
  // place, they are still taken as a place, since the user spoke of one.
  if (scene) return changeSetting(instruction, to) ?? changeScenePlace(instruction, to);
  // With no scenes there is no location to change, and the request would seem to succeed without
  // effect.
  if (place && instruction.episodes.every(({ scenes }) => scenes.length === 0))
    throw new Declined("这里还没有写出场景，写好以后就能改", `${place}，大家来到${to}`);
  if (place) return changeScenePlace(instruction, to);

  if (ERA.test(to) || TIME.test(to)) return undefined;

  // Drops a final "里" after at least two characters: "医院里" becomes "医院", but "家里" stays.
  return movePlay(instruction.script, to.replace(/(?<=[^的]{2})里$/, ""));
}

function movePlay(script: AppScript, to: string): AppScript {
  const idea = ideaOf(script.description ?? "");
  const { city } = premiseOf(idea);
  const isCity = premiseOf(to).city === to;
  // A city replaces the former city, and any other place replaces the one that the tale is set in.
  const from = isCity ? city : teller(taleOf(script.genre ?? ""), idea, []).place;
  // Without a known former place there is nothing to replace, so the new one is put before each
  // location.
  const moved = from ? replaceAll(script, from, to) : withCity(script, to);
  const isTold = premiseOf(idea).place !== undefined || isCity;
  // The former place is known but occurs nowhere in the script, so the user has to name what
  // should be replaced.
  if (from && isTold && isSame(moved, script))
    throw new Declined("请说出原来的地点", `把${from}改成${to}`);
  const { description = "" } = moved;
  // The idea must mention the new place, because a later move reads the former place from it.
  return ideaOf(description).includes(to)
    ? moved
    : { ...moved, description: `故事发生在${to}，${description}` };
}

function withCity(script: AppScript, city: string): AppScript {
  // "码头" becomes "重庆·码头". A scene without a location gets the new place alone, with no stray dot.
  const episodes = script.episodes.map((episode) => ({
    ...episode,
    scenes: episode.scenes.map((scene) => ({
      ...scene,
      location: [city, scene.location].filter(Boolean).join("·"),
    })),
  }));
  return { ...script, episodes };
}

/** Changes the place or the time of scenes: "第2集第1场改到医院里", "第1集第2场改成晚上". */
function changeSetting(instruction: Instruction, to: string, more = ""): AppScript | undefined {
  const { scene, place } = instruction;
  // A time may apply to a whole episode, but a place is accepted here only for a single scene.
  if (SEQUENCE.test(to) || !(scene || (place && TIME.test(to)))) return undefined;
  // "晚上拍的" is cut to "晚上", so that TIME can match it to the end.
  const time = to.replace(/(?:发生|拍)?的?$/, "");
  const isTime = TIME.test(time);
  // A verb of moving, as in "改到", is proof enough of a place unless the words concern the text.
  // After a plain "改成" the place must be a known one.
  const isPlace = MOVED.test(instruction.words) ? !SAID_OF_TEXT.test(to) : isKnownPlace(to);
  if (!isTime && !isPlace) return undefined;
  // A second wish after the comma would be lost silently, so the user is asked to say it
  // separately.
  if (more) throw new Declined(`“${more}”请分开说`, `${place}改成${to}`);
  return isTime ? changeTime(instruction, time) : changeScenePlace(instruction, to);
}

function isKnownPlace(text: string): boolean {
  const place = placeIn(text) ?? SOMEONES.exec(text)?.[0];
  if (!place) return false;
  // "码头附近" leaves nothing before the place and "附近" after it, so it counts. A verb of going before
  // it, or other words after it, make it more than a place.
  const [before = "", after = ""] = text.split(place);
  return !/[在去到]/.test(before) && AT_PLACE.test(after);
}

function changeScenePlace(instruction: Instruction, to: string): AppScript {
  // "清晨五点的菜市场" gives both a time and a place. Without a time, the whole text is the place.
  const [, timeOfDay, place = to] = TIME_AND_PLACE.exec(to) ?? [];
  // A text that is a known place as a whole stays intact, even if its ending looks like something
  // FILMED would cut.
  const location = placeIn(place) === place ? place : place.replace(FILMED, "");
  return inScenes(instruction, (scene) => ({
    ...scene,
    location,
    ...(timeOfDay && { timeOfDay }),
  }));
}

function changeTime(instruction: Instruction, timeOfDay: string): AppScript | undefined {
  const { scene, place, words } = instruction;
  // Without a named scene, the words must be a recognized time, and the request must name an
  // episode or say "都" or "全". Otherwise one remark could reset the time of every scene.
  const isForAll = TIME.test(timeOfDay) && (place || /都|全/.test(words));
  if (!scene && !isForAll) return undefined;
  // "冬天" is put before the time of day: "冬天，晚上".
  const isOfDay = /^(?:[春夏秋冬阴晴]|下?[雨雪])天$/.test(timeOfDay);
  // A season or kind of weather joins the existing time of day, while an hour replaces it.
  return inScenes(instruction, (each) => ({
    ...each,
    timeOfDay: isOfDay && each.timeOfDay ? `${timeOfDay}，${each.timeOfDay}` : timeOfDay,
  }));
}
