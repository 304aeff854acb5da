import { when } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { useTestServer } from "../../../api/testServer";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { askWhichWay } from "./askWhichWay";
import { CHAT, SCRIPT, ScriptCreationController } from "./ScriptCreationController";

vi.mock("./askWhichWay", () => ({ askWhichWay: vi.fn() }));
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

it("leaves a sentence that may mean several things in the field until its person has chosen", async () => {
  const creation = new ScriptCreationController({}, () => {});
  await creation.load();
  const { assistant, work } = creation.studio!;
  await assistant.ask("3集悬疑", { mode: "overview" });
  const said = () => work.messages.filter(({ isUser }) => isUser).length;

  creation.setText("结局要更感人");
  await creation.send();
  expect([creation.text, creation.currentMode, said()]).toEqual(["结局要更感人", "overview", 1]);

  vi.mocked(askWhichWay).mockResolvedValueOnce({ order: { mode: "edit" } });
  await creation.send();
  expect([creation.text, creation.currentMode, said()]).toEqual(["", "edit", 2]);

  creation.setText("第1集的结尾要更感人");
  await creation.send();
  expect(askWhichWay).toHaveBeenCalledTimes(2);
  await when(() => !assistant.isWriting);
  creation.scope.end();
});
