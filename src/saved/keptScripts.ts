import { getAllProjects, readProject } from "../api/scripts/projects";
import { CachedList } from "./CachedList";

/** The signed-in person's scripts as lists show them. */
export const keptScripts = new CachedList({
  key: "cached_scripts",
  fetch: getAllProjects,
  readItem: readProject,
});
