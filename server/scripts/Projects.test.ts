import { beforeEach, expect, it } from "vitest";
import { openStore, type Store } from "../store";
import type { Edition, Episode, Project, Scene } from "./Project";
import { Projects } from "./Projects";

const WRITER = "lin";
const LONGEST = 10_000;
const MUCH = "长".repeat(2000);
const NOTHING = {
  project: {},
  characters: [],
  episodes: [],
  scenes: [],
  messages: [],
  removed: [],
};

let store: Store;
let projects: Projects;
let episode: Episode;
let scene: Scene;

const project = () => projects.find(WRITER, episode.project_id);
const save = (changes: Partial<Edition>) =>
  projects.save(WRITER, project().id, {
    ...NOTHING,
    revision: project().revision,
    ...changes,
  });
const whole = () => [project(), projects.charactersOf(project()), projects.scenesOf(episode)];

beforeEach(() => {
  store = openStore();
  projects = new Projects(store, Date.now, LONGEST);
  episode = projects.addEpisode(projects.add(WRITER, {}), {});
  scene = projects.addScene(episode, { description: "x".repeat(LONGEST / 2) });
});

it.each<[string, () => unknown]>([
  [
    "a save",
    () =>
      save({
        characters: [{ id: "a" }],
        scenes: [{ id: "b", episode_id: episode.id, description: MUCH }],
      }),
  ],
  ["its chat", () => save({ messages: [{ id: "a", content: MUCH }] })],
  ["its texts", () => projects.change(project(), { description: MUCH })],
  ["a character", () => projects.addCharacter(project(), { description: MUCH })],
  ["an episode", () => projects.addEpisode(project(), { description: MUCH })],
  ["a changed episode", () => projects.changeEpisode(episode, { description: MUCH })],
  ["a scene", () => projects.addScene(episode, { description: MUCH })],
  ["new scenes for an episode", () => projects.replaceScenes(episode, [scene, { location: MUCH }])],
  ["pictures", () => projects.changeScene(scene, { time_of_day: MUCH })],
])("is never made too long by %s, and stays as it was", (_, grow) => {
  const before = whole();
  expect(grow).toThrow("剧本太长了");
  expect(whole()).toEqual(before);
});

it("can get shorter, though it is too long already", () => {
  const collection = store.collection<Project>("projects");
  collection.put({ ...project(), description: MUCH + MUCH });
  expect(() => projects.addScene(episode, {})).toThrow("剧本太长了");
  save({ project: { title: "短" }, removed: [scene.id] });
  expect(projects.scenesOf(episode)).toEqual([]);
  save({ project: { description: "" } });
  projects.addScene(episode, { description: MUCH });
});

it("counts its parts anew after each change", () => {
  expect(projects.summaryOf(project())).toMatchObject({ scene_count: 1, status: "completed" });
  projects.addEpisode(project(), {});
  expect(projects.summaryOf(project())).toMatchObject({ episode_count: 2, status: "in_progress" });
});
