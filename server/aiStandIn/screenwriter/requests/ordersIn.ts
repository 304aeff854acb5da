import type { AppScript } from "../changes/AppScript";
import { inPlainWords } from "./inPlainWords";
import { instructionsIn } from "./instructionsIn";
import { nameThem } from "./nameThem";
import { quotePeople } from "./quotePeople";

/** What a message orders, one after the other, with what belongs together between quotes. */
export const ordersIn = (text: string, script: AppScript, former = ""): readonly string[] =>
  instructionsIn(quotePeople(nameThem(inPlainWords(text), script, former), script));
