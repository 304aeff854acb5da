/*
 * Sets up the one cached list of projects, with the functions that fetch and read them.
 */
import { getAllProjects, readProject } from "../api/scripts/projects";
import { CachedList } from "./CachedList";

export const keptScripts = new CachedList({
  key: "cached_scripts",
  fetch: getAllProjects,
  readItem: readProject,
});
