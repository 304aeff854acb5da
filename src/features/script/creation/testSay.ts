import type { ScriptCreationMode } from "./assistantTexts";
import { readOrder } from "./readOrder";
import type { ScriptAssistant } from "./ScriptAssistant";

/** For tests: somebody says this. */
export function say(
  assistant: ScriptAssistant,
  text: string,
  mode: ScriptCreationMode,
  agreed?: Set<string>,
): Promise<void> {
  const order = readOrder(text, mode, assistant.work.script);
  return assistant.ask(text, order, agreed);
}
