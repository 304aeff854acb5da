import type { ScriptModel } from "../api/scripts/ScriptModel";
import { withoutNames } from "./castNames";
import { forgetByHand, type TextByHand, textsByHand } from "./handwriting";
import { isLeftIn } from "./losses";

/** Removes the marks of texts by hand that an answer has replaced: its own words may go without asking. */
export function forgetReplaced(former: ScriptModel, script: ScriptModel): ScriptModel {
  const texts = new Map(textsByHand(script).map((each) => [keyOf(each), each.text]));
  const isStillByHand = (each: TextByHand) => {
    const text = texts.get(keyOf(each)) ?? "";
    if (text === each.text) return true;
    const [now, before] = [withoutNames(text, script), withoutNames(each.text, former)];
    // A title is replaced once any word differs, other texts once little of them is left. What was emptied by
    // hand is replaced once the assistant fills it.
    return each.field === "title" ? now === before : before !== "" && isLeftIn(now, before);
  };
  return textsByHand(former)
    .filter((each) => !isStillByHand(each))
    .reduce((rest, { id, field }) => forgetByHand(rest, id, field), script);
}

const keyOf = ({ id, field }: TextByHand) => `${id} ${field}`;
