import { getAllProjects, readProject } from "../api/scripts/projects";
import { KeptList } from "./KeptList";

/**
 * The signed-in person's scripts as a list shows them, the last changed first. The script itself is
 * fetched when it is opened, by `getFullProject`.
 */
export const keptScripts = new KeptList({
  key: "cached_scripts",
  fetch: getAllProjects,
  readItem: readProject,
});
