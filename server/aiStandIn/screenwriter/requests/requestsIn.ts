/*
 * Turns a message into separate instructions, each readable on its own. Names are filled in before
 * people are quoted, and both come before the cut into clauses. Remarks are then dropped, and
 * clauses that merely continue the one before are joined to it again. If the message opens by
 * rewriting an episode, the rest become wishes for that place.
 */
import type { AppScript } from "../changes/AppScript";
import { moodIn } from "../story/tales";
import { clausesIn } from "./clausesIn";
import { inPlainWords } from "./inPlainWords";
import { resolveNames } from "./resolveNames";
import { quotePeople } from "./quotePeople";
import { PLACE_ALONE, requestsAmong } from "./requestsAmong";

/** Matches 把林夏写得“怕水”, which `quotePeople` makes of "林夏怕水". */
const OF_PERSON = /^把[^，]+写得“[^”]+”$/;
const PLACE =
  "(第.{1,3}[集话](?:(?:[和跟与、]第.{1,3}[集话])+|第.{1,3}场|最后一场)?|前.{1,2}[集话])";
/** Matches "重写第1集" and "第1集第2场重写". */
const REWRITTEN = new RegExp(
  `^(?:[把将]?${PLACE}(?!的?(?:台词|对[白话])).{0,2}(?:重写|重新[写来]|重来|写(?![得的成])).{0,2}|重新?写(?:一下)?${PLACE})$`,
);

const BEGINNING =
  /^(?:然后|还有|另外|同时|顺便)[^，]*(?:别|不要|少|多|改|换)|^(?:再|然后|还有|另外|最后(?=再?(?:[加把给删]|换个?(?:标题|片名)))|同时|并且?|顺便|也|，)*(?:把(?=[^，]*[改换删减砍剪加写弄调缩变放搬移去掉])(?![^，]*[^删改换去砍掉]了$)|将|删|去掉|给(?=[^，]*[加换改起取写来删减多少点])|[增添]?加|最后一集|第(?!一句).{1,3}[集话]|标题|片名|剧名|简介|类型|(?:结尾|结局)[再也还]?[留加])|改[成名为叫]|(?<=.)名字叫(?![错出醒])|(?:时间|地点)[是在]|[换写]成|[更点些]$/;

const OF_SPEECH = /^[^“]*(?:对白|台词|对话|说话|说的话)/;
const IN_WHAT_MANNER = /^(?!加|再?来)[^，第把将]{2,10}[点些]$/;

/** Matches "第五集虐一点", and captures "第五集". */
const MOOD_OF = /^(第.{1,3}[集话]|最后一集)[^，第]{1,8}[点些]$/;

export const requestsIn = (text: string, script: AppScript, former = ""): readonly string[] =>
  divided(quotePeople(resolveNames(inPlainWords(text), script, former), script));

/** "重写第1集，结尾温暖一点" gives "重写第1集" and "第1集结尾温暖一点". */
function divided(text: string): readonly string[] {
  const clauses = requestsAmong(clausesIn(text));
  const [first = "", ...more] = clauses;
  const others = more.filter((clause) => !/^(?:别|不要)(?:那么|这么|太)/.test(clause));
  // The place is captured once before and once after the verb. Just one of the two is filled,
  // hence the `find` below.
  const [anew, ...places] = REWRITTEN.exec(first) ?? [];
  // If the rest names an episode as well, its wishes can't all be put under the first place.
  if (!anew || /第.{1,3}[集话]|[一每几]集/.test(more.join())) return joined(clauses);
  const place = places.find(Boolean);
  const wishes = joined(others).map((wish) => place + wish);
  return [anew, ...wishes];
}

/** "让唐豆去医院" and "遇到林夏" become "让唐豆去医院，遇到林夏". */
const joined = (clauses: readonly string[]) =>
  clauses.reduce<readonly string[]>((found, clause) => {
    const former = found.at(-1);
    if (
      former === undefined ||
      OF_PERSON.test(former) ||
      (BEGINNING.test(clause) && !isOpen(former, clause))
    )
      return [...found, clause];
    // A mood such as "第五集虐一点" stands as an instruction of its own, so the next clause gets the
    // place again: "让唐豆哭" becomes "第五集让唐豆哭".
    const [mood, place] = MOOD_OF.exec(former) ?? [];
    if (mood && moodIn(mood))
      return [...found, place + clause.replace(/^(?:然后|再|顺便|并且?|还有)+/, "")];
    return [...found.slice(0, -1), asSaid(former, clause)];
  }, []);

/**
 * What is said so far needs the next clause to make sense. So "第1集，加一场戏" stays one instruction,
 * although "加" would begin a new one.
 */
const isOpen = (said: string, next: string): boolean =>
  PLACE_ALONE.test(said) ||
  (said.endsWith("一集") && next.startsWith("标题")) ||
  (OF_SPEECH.test(said) && IN_WHAT_MANNER.test(next));

const asSaid = (clause: string, next: string): string =>
  `${clause}${/[？?]$/.test(clause) ? "" : "，"}${next}`;
