import type { ScriptCreationController, Studio } from "../ScriptCreationController";

/** The props of each part of the script's preview. */
export interface PreviewProps {
  creation: ScriptCreationController;
  studio: Studio;
}
