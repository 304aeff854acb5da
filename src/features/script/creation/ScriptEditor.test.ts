import { when } from "mobx";
import { beforeEach, expect, it } from "vitest";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { getFullProject } from "../../../api/scripts/projects";
import { saveScript } from "../../../api/scripts/saveScript";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { useTestServer } from "../../../api/testServer";
import { changePart } from "../../../scripts/changePart";
import { openScript } from "../../../scripts/openScript";
import { ScriptEditor } from "./ScriptEditor";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

it("takes back what was typed and added since the last save, and nothing else", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const end = editor.followSaves();
  const type = (text: string) => editor.change(work.script, "description", text);
  editor.begin();
  editor.addEpisode();
  type("雾夜。");
  await work.sync();
  type("雨夜。");
  const saving = work.save();
  type("雪夜。");
  editor.addEpisode();
  editor.change(work.script.episodes[1]!, "title", "回信");
  await saving;

  const { description } = work.script;
  work.change((script) => script.copyWith({ description: `${description}灯灭了。` }));
  editor.discard();
  expect(work.script).toMatchObject({
    description: "雨夜。灯灭了。",
    episodes: [{ title: "第1集" }],
  });
  end();
  work.end();
});

it("leaves what another device has written, though it came amid the typing and a save", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const end = editor.followSaves();
  const write = (text: string) =>
    editor.change(work.script, "description", work.script.description + text);
  work.change((script) => script.copyWith({ description: "雨夜。" }));
  await work.save();
  const known = await getFullProject(work.script.id);
  const theirs = known.script.copyWith({ description: "雨夜。灯灭了。" });
  await saveScript(theirs, known, crypto.randomUUID());

  write("有人。");
  const saving = work.save();
  await when(() => work.script.description === "雨夜。灯灭了。有人。");
  write("她笑了。");
  await saving;
  editor.cancel();
  expect(work.script.description).toBe("雨夜。灯灭了。有人。");
  end();
  work.end();
});

it("takes back nothing of a save that reached only the phone", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const end = editor.followSaves();
  editor.addEpisode();
  editor.change(work.script, "title", "旧信");
  await server.fail({ path: `/api/v1/projects/${work.script.id}/script`, status: 503 });
  expect(await work.save()).toBe(false);

  editor.discard();
  expect(work.script).toMatchObject({ title: "旧信", episodes: [{}] });
  end();
  work.end();
});

it.each([
  ["everywhere", "苏晴", "苏晴推开门。"],
  ["nowhere else if somebody has it", "周屿", "林夏推开门。"],
])("has the script know a new name %s, though a reload ends the editing", async (_, name, text) => {
  const work = await openScript();
  const [lin, zhou] = ["林夏", "周屿"].map((each) => new CharacterModel({ id: each, name: each }));
  work.change((script) =>
    script.copyWith({ description: "林夏推开门。", characters: [lin!, zhou!] }),
  );
  new ScriptEditor(work).change(lin!, "name", name);
  expect(work.script.description).toBe("林夏推开门。");
  new ScriptEditor(work).finish();
  expect(work.script.description).toBe(text);
  work.end();
});

it("takes back no added part in which others have written", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  editor.addEpisode();
  editor.addEpisode();
  const [first] = work.script.episodes;
  const scenes = [new SceneModel({ id: "theirs", description: "雨夜。" })];
  work.change((script) => changePart(script, first!.id, { scenes }));
  editor.discard();
  expect(work.script.episodes).toMatchObject([{ scenes: [{ id: "theirs" }] }]);
  work.end();
});
