import type { SceneModel } from "../api/scripts/SceneModel";

/** Matches a missing description: an empty one, or a placeholder such as "场景1". */
const PLACEHOLDER = /^(场景\d+)?$/;

export const describeScene = ({ description, stageDirection }: SceneModel): string =>
  PLACEHOLDER.test(description) ? stageDirection : description;
