import type { ScriptCreationMode } from "./assistantTexts";
import { readOrder } from "./readOrder";
import type { ScriptAssistant } from "./ScriptAssistant";

/** For tests: somebody says this, and means what they have chosen if the app has to ask. */
export function say(
  assistant: ScriptAssistant,
  text: string,
  mode: ScriptCreationMode,
  agreed?: Set<string>,
): Promise<void> {
  const order = readOrder(text, mode, assistant.work.script) ?? { mode: "overview" };
  return assistant.ask(text, order, agreed);
}
