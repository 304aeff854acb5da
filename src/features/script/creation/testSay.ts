/*
 * Lets tests talk to the assistant: the text is read against the script of that moment, then asked
 * with the resulting request.
 */
import type { ScriptCreationMode } from "./assistantTexts";
import { readRequest } from "./readRequest";
import type { ScriptAssistant } from "./ScriptAssistant";

export function say(
  assistant: ScriptAssistant,
  text: string,
  mode: ScriptCreationMode,
  agreed?: Set<string>,
): Promise<void> {
  const request = readRequest(text, mode, assistant.work.script);
  return assistant.ask(text, request, agreed);
}
