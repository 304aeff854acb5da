/*
 * Checks which marks of texts by hand survive an assistant's answer. One script has three marked
 * texts, each case applies an answer's changes to it, and the marks are read back after
 * forgetReplaced.
 */
import { expect, it } from "vitest";
import { CharacterModel } from "../api/scripts/CharacterModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { forgetReplaced } from "./forgetReplaced";
import { isByHand, markByHand } from "./handwriting";

const lin = new CharacterModel({ id: "lin", name: "林夏", description: "修钟表的人，怕黑。" });
/**
 * The script has no description, yet that field gets marked as well: it stands for a text somebody
 * has emptied.
 */
const whole = new ScriptModel({ id: "script", title: "林夏的钟", characters: [lin] });
const script = markByHand(
  markByHand(markByHand(whole, "script", "title"), "script", "description"),
  "lin",
  "description",
);

const renamed = lin.copyWith({ name: "苏晴" });

// The expected values are for the title, the script's description and the character's, in this
// order. Names are set aside before comparing, so "苏晴的钟" still counts as the title by hand after
// the renaming. One changed word replaces a title, but not a longer description.
it.each([
  ["nothing", {}, [true, true, true]],
  ["another title", { title: "海上的钟" }, [false, true, true]],
  ["a new name in the title", { title: "苏晴的钟", characters: [renamed] }, [true, true, true]],
  ["words where there were none", { description: "雨夜。" }, [true, false, true]],
  [
    "some other words",
    { characters: [lin.copyWith({ description: "修钟表的人，怕猫。" })] },
    [true, true, true],
  ],
  ["nobody", { characters: [] }, [true, true, false]],
])("knows what is still by hand after an answer with %s", (_, changes, expected) => {
  // The marked script comes first, as it holds the texts to compare with.
  const answered = forgetReplaced(script, script.copyWith(changes));
  const marked = [
    isByHand(answered, "script", "title"),
    isByHand(answered, "script", "description"),
    isByHand(answered, "lin", "description"),
  ];
  expect(marked).toEqual(expected);
});
