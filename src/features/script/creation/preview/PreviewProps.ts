import type { ScriptCreationController, Studio } from "../ScriptCreationController";

/** What each part of the script's preview shows and changes. */
export interface PreviewProps {
  creation: ScriptCreationController;
  studio: Studio;
}
