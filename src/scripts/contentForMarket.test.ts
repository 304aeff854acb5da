/*
 * Sends a script through the market from seller to buyer and checks what arrives. Values that
 * buyers must not see contain the word "private", so one search of the serialized result covers
 * them at any depth. The texts in WRITTEN are spread into CONTENT and compared again after the
 * import, which shows that nothing written was lost on the way.
 */
import { beforeEach, expect, it } from "vitest";
import { createScript, downloadScript, purchaseScript } from "../api/scriptMarket";
import { getFullProject } from "../api/scripts/projects";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { decided } from "../api/testDecision";
import { useTestServer } from "../api/testServer";
import { RecordReader } from "../kernel/RecordReader";
import { contentForMarket } from "./contentForMarket";
import { createScriptFromMarket } from "./createScriptFromMarket";

const server = useTestServer({ samples: "people" });
// The first person is the seller; the market test changes to another one before it buys.
beforeEach(() => server.signIn(0));

/**
 * Kept apart from ids and private values, so that the same objects serve as input and as
 * expectation.
 */
const WRITTEN = {
  character: { name: "林夏", role: "主角", description: "记者", tags: ["冷静", "孤儿", "短发"] },
  line: { characterName: "林夏", content: "谁？", emotion: "紧张", action: "回头" },
  shot: {
    shot_number: 1,
    shot_type: "近景",
    duration: 5,
    description: "她回头",
    image_prompt: "旧宅，回头的女人",
    video_prompt: "镜头推近",
  },
  scene: { sceneNumber: 1, location: "旧宅", timeOfDay: "夜", description: "雨声" },
  episode: { episodeNumber: 1, title: "来信", description: "门外有人", durationMinutes: 3 },
};

/**
 * A new private field belongs here with "private" in its value, or the searches below cannot
 * notice it. None of the written texts may contain that word.
 */
const CONTENT = {
  userId: "private-user",
  settings: { note: "private-setting" },
  dialogHistory: [{ id: "m", content: "private-chat" }],
  characters: [{ ...WRITTEN.character, id: "c1", faceId: "private-face", avatarUrl: "/private" }],
  episodes: [
    {
      ...WRITTEN.episode,
      id: "e1",
      finalVideoUrl: "/private-film",
      projectId: "private-project",
      scenes: [
        {
          ...WRITTEN.scene,
          id: "s1",
          stageDirection: "灯灭",
          dialogues: [{ ...WRITTEN.line, id: "d1", characterId: "c1" }],
          shots: [{ ...WRITTEN.shot, generated_images: ["/private-picture"] }],
        },
      ],
    },
  ],
};

const script = ScriptModel.fromMap(new RecordReader(CONTENT));

// The first offer has been through contentForMarket already. The second is the raw content, so
// here the private values have to disappear somewhere between createScript and downloadScript.
it.each([
  ["of this app", contentForMarket(script)],
  ["of any other", CONTENT],
])("gives buyers the whole script and nothing private, from an offer %s", async (_, scriptData) => {
  const offer = { title: "雨夜", genre: "悬疑", description: "旧宅来信", tags: [], price: 0 };
  const { id } = await createScript({ ...offer, scriptData, isPublic: true }, decided());
  // From here on the requests are the buyer's: purchase, download and import.
  await server.signIn(1);
  await purchaseScript(id, { method: "alipay", checkoutId: "one" }, "key");
  const bought = await downloadScript(id);
  // Checked on the download itself, before the import could drop anything.
  expect(JSON.stringify(bought)).not.toContain("private");

  const { id: importedId } = await createScriptFromMarket({ ...offer, id }, bought);
  const imported = (await getFullProject(importedId)).script;
  const [hero] = imported.characters;
  const [episode] = imported.episodes;
  const [scene] = episode!.scenes;
  expect(hero).toMatchObject(WRITTEN.character);
  expect(episode).toMatchObject(WRITTEN.episode);
  expect(scene).toMatchObject({ ...WRITTEN.scene, stageDirection: "灯灭" });
  // The import gives characters new ids, so the line must point to the hero's new id and no longer
  // to "c1".
  expect(scene!.dialogues).toMatchObject([{ ...WRITTEN.line, characterId: hero!.id }]);
  // WRITTEN.shot has the keys of the map form, so the shot is compared as a map.
  expect(scene!.shots[0]!.toMap()).toMatchObject(WRITTEN.shot);
});

// The test above looks at what buyers receive; this one looks at the content before any server has
// handled it.
it("leaves out everything private before it is sent", () => {
  expect(JSON.stringify(contentForMarket(script))).not.toContain("private");
});
