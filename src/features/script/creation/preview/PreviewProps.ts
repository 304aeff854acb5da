/*
 * Carries the creation controller and the studio to the preview pages.
 */
import type { ScriptCreationController, Studio } from "../ScriptCreationController";

export interface PreviewProps {
  creation: ScriptCreationController;
  studio: Studio;
}
