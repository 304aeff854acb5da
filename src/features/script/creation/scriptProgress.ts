/*
 * Tells how far a script has come from its contents alone.
 */
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";

export const hasScenes = ({ scenes }: EpisodeModel): boolean => scenes.length > 0;

/**
 * every() is true for an empty list, hence the check for episodes.
 */
export const isFullyWritten = ({ episodes }: ScriptModel): boolean =>
  episodes.length > 0 && episodes.every(hasScenes);

export const isBegun = ({ title, characters, episodes }: ScriptModel): boolean =>
  title !== "" || characters.length > 0 || episodes.length > 0;
