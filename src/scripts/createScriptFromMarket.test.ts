/*
 * Imports market content into a test server and reads the stored project back, so the expectations
 * cover saving as well as conversion. The first test uses complete content with some entries as
 * plain text, the second uses content that has no episodes.
 */
import { beforeEach, expect, it } from "vitest";
import { getFullProject } from "../api/scripts/projects";
import { useTestServer } from "../api/testServer";
import { createScriptFromMarket } from "./createScriptFromMarket";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

const OFFER = { id: "m1", title: "雨夜", description: "", genre: "悬疑" };

async function imported(content: Record<string, unknown>) {
  const { id } = await createScriptFromMarket(OFFER, content);
  return (await getFullProject(id)).script;
}

it("copies the whole script, with new ids", async () => {
  // The line refers to "c1", which has to become the new id of the same character.
  const dialogues = [{ id: "d1", characterId: "c1", characterName: "林夏", content: "谁？" }];
  const scenes = [{ id: "s1", location: "旧宅", timeOfDay: "夜", dialogues }];
  // Both lists mix a record with a bare string. The string becomes a name or a title, and its
  // place in the list gives the episode its number 2.
  const content = {
    characters: [{ id: "c1", name: "林夏" }, "陈默"],
    episodes: [{ id: "e1", title: "来信", scenes }, "回信"],
  };
  const first = await imported(content);
  const [hero] = first.characters;
  const line = { characterId: hero!.id, content: "谁？" };
  expect(first).toMatchObject({
    title: "雨夜",
    status: "imported",
    characters: [{ name: "林夏" }, { name: "陈默", role: "角色" }],
    episodes: [
      { title: "来信", scenes: [{ location: "旧宅", timeOfDay: "夜", dialogues: [line] }] },
      { title: "回信", episodeNumber: 2, scenes: [] },
    ],
  });
  // A second import of the same content must not reuse the ids of the first.
  expect((await imported(content)).characters[0]!.id).not.toBe(hero!.id);
});

it("creates a first episode if there is only an outline", async () => {
  // Of 250 signs the first 100 are kept, followed by dots. Without a list of characters there is
  // one lead.
  expect(await imported({ outline: "雨".repeat(250) })).toMatchObject({
    characters: [{ name: "主角" }],
    episodes: [{ title: "第一集", description: `${"雨".repeat(100)}...`, scenes: [{}] }],
  });
  // Each fact ends with a line break and a further one joins them, hence the empty lines between
  // facts and the single break before the dots.
  expect(await imported({ title: "雨夜", genre: "悬疑", summary: "一封信" })).toMatchObject({
    episodes: [{ description: "剧本标题：雨夜\n\n题材：悬疑\n\n剧情简介：一封信\n..." }],
  });
});
