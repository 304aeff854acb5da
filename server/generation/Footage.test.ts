/*
 * Checks that a finished clip reaches a shot only if it is still the one that the clip was made
 * for.
 */
import { expect, it } from "vitest";
import { Backend } from "../Backend";
import type { Shot } from "../scripts/Project";
import { openStore } from "../store";

const LIN = "lin";

/**
 * The number is 1 throughout, so only description and pictures can tell shots apart.
 */
const shot = (description: string, images: string[] = []) =>
  ({ shot_number: 1, description, generated_images: images }) as unknown as Shot;

it.each([
  ["the shot that it was made for", shot("雨夜", ["b.jpg"]), "a.mp4"],
  ["no other shot that has come under its number", shot("清晨", ["b.jpg"]), undefined],
  ["no shot planned anew, even in the same words", shot("雨夜"), undefined],
])("gives a clip to %s", async (_, present, clip) => {
  const { projects, footage } = new Backend(openStore(), Date.now);
  const episode = projects.addEpisode(projects.add(LIN, {}), {});
  const scene = projects.addScene(episode, { shots: [shot("雨夜", ["a.jpg"])] });
  // Remembered before the scene changes, as when a job begins and the script is edited meanwhile.
  const place = footage.remember(LIN, { sceneId: scene.id, number: 1 });

  projects.changeScene(scene, { shots: [present] });
  footage.changeShot(LIN, place, { generated_video_url: "a.mp4" });
  expect(projects.findScene(LIN, scene.id).shots[0]!.generated_video_url).toBe(clip);
});
