import { when } from "mobx";
import { beforeEach, expect, it } from "vitest";
import { useTestServer } from "../../../api/testServer";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { CHAT, SCRIPT, ScriptCreationController } from "./ScriptCreationController";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

it("offers the way to the chat until all is written, or its person is there", async () => {
  const creation = new ScriptCreationController({}, () => {});
  await creation.load();
  const { assistant, work } = creation.studio!;
  await assistant.ask("3集悬疑", { mode: "overview" });
  const [first, ...others] = work.script.episodes;

  creation.showTab(SCRIPT);
  const writing = creation.generateScenes(first!);
  expect(CustomSnackBar.actionBar?.label).toBe("查看对话");
  await writing;
  expect(work.script.episodes[0]!.scenes).not.toEqual([]);
  expect(CustomSnackBar.actionBar).toBeUndefined();

  const writingOthers = creation.generateAllScenes(others);
  expect(CustomSnackBar.actionBar?.label).toBe("查看对话");
  creation.showTab(CHAT);
  await writingOthers;
  expect(assistant.isWriting).toBe(true);
  expect(CustomSnackBar.actionBar).toBeUndefined();
  await when(() => !assistant.isWriting);
  creation.scope.end();
});
