import type { ScriptModel } from "../api/scripts/ScriptModel";
import { withoutNames } from "./castNames";
import { forgetByHand, type TextByHand, textsByHand } from "./handwriting";
import { isLeftIn } from "./losses";

/** Where an answer has put its own words in the place of a text by hand, nobody would miss these as theirs. */
export function forgetReplaced(former: ScriptModel, script: ScriptModel): ScriptModel {
  const texts = new Map(textsByHand(script).map((each) => [keyOf(each), each.text]));
  const isStillByHand = (each: TextByHand) => {
    const text = texts.get(keyOf(each)) ?? "";
    if (text === each.text) return true;
    const [now, before] = [withoutNames(text, script), withoutNames(each.text, former)];
    // With any other word a title is another one. What was emptied by hand is the assistant's once it is filled.
    return each.field === "title" ? now === before : before !== "" && isLeftIn(now, before);
  };
  return textsByHand(former)
    .filter((each) => !isStillByHand(each))
    .reduce((rest, { id, field }) => forgetByHand(rest, id, field), script);
}

const keyOf = ({ id, field }: TextByHand) => `${id} ${field}`;
