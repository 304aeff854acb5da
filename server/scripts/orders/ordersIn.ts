import type { AppScript } from "../changes/AppScript";
import { inPlainWords } from "./inPlainWords";
import { instructionsIn } from "./instructionsIn";
import { nameThem } from "./nameThem";
import { quotePeople } from "./quotePeople";
import { quoteSpeech } from "./quoteSpeech";

/** What a message orders, one after the other, with what belongs together between quotes. */
export const ordersIn = (text: string, script: AppScript, former = ""): readonly string[] =>
  instructionsIn(
    quotePeople(nameThem(inPlainWords(quoteSpeech(text, script)), script, former), script),
  );
