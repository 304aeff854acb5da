/*
 * Runs the controller on a test server through three flows: offering the chat while scenes are
 * written, storing the script's id, and asking before an outline is replaced. `askToReplace` is
 * mocked, so the test itself gives the person's answer. The asynchronous steps are awaited through
 * promises or observable state, not through fixed delays.
 */
import { when } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { useTestServer } from "../../../api/testServer";
import { askToReplace } from "../../../scripts/askToReplace";
import { lookAt } from "../../../scripts/testViewer";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { CHAT, SCRIPT, ScriptCreationController } from "./ScriptCreationController";

vi.mock("../../../scripts/askToReplace", () => ({ askToReplace: vi.fn() }));
const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

it("offers a button to the chat until the scenes are written or the chat is open", async () => {
  const creation = new ScriptCreationController({}, () => {});
  await creation.load();
  const { assistant, work } = creation.studio!;
  await assistant.ask("3集悬疑", { mode: "overview" });
  const [first, ...others] = work.script.episodes;

  creation.showTab(SCRIPT);
  // Not awaited yet, because the snack bar has to be seen while the request is still running.
  const writing = creation.generateScenes(first!);
  expect(CustomSnackBar.actionBar?.label).toBe("查看对话");
  await writing;
  expect(work.script.episodes[0]!.scenes).not.toEqual([]);
  expect(CustomSnackBar.actionBar).toBeUndefined();

  const writingOthers = creation.generateAllScenes(others);
  expect(CustomSnackBar.actionBar?.label).toBe("查看对话");
  creation.showTab(CHAT);
  // The offer ends as soon as the chat is shown, so this resolves although the assistant is still
  // writing.
  await writingOthers;
  expect(assistant.isWriting).toBe(true);
  expect(CustomSnackBar.actionBar).toBeUndefined();
  await when(() => !assistant.isWriting);
  creation.scope.end();
});

it("keeps the script for a reload, though it can't be opened", async () => {
  const keep = vi.fn();
  // With a given id the script doesn't count as untouched, so `keep` is called before loading can
  // fail.
  const creation = new ScriptCreationController({ scriptId: "unknown" }, keep);
  creation.onOpen();
  await when(() => creation.error !== undefined);
  expect(keep).toHaveBeenCalledExactlyOnceWith({ scriptId: "unknown" });
  creation.scope.end();
});

it("asks for changes once there is an outline, and keeps the typed text until a new outline is accepted", async () => {
  const creation = new ScriptCreationController({}, () => {});
  await creation.load();
  const { assistant, work } = creation.studio!;
  lookAt(work);
  expect(creation.currentMode).toBe("overview");
  await assistant.ask("3集悬疑", { mode: "overview" });
  expect(creation.currentMode).toBe("edit");
  const said = () => work.messages.filter(({ isUser }) => isUser).length;

  // There is an outline by now, so without this choice the mode would be "edit" and nobody would
  // be asked.
  creation.switchScriptMode("overview");
  creation.setText("讲一只猫");
  vi.mocked(askToReplace).mockResolvedValueOnce(false);
  await creation.send();
  expect([creation.text, creation.currentMode, said()]).toEqual(["讲一只猫", "overview", 1]);

  vi.mocked(askToReplace).mockResolvedValueOnce(true);
  await creation.send();
  // Sending drops the chosen mode. It falls back to "edit", since the script has episodes.
  expect([creation.text, creation.currentMode, said()]).toEqual(["", "edit", 2]);
  await when(() => !assistant.isWriting);
  // Two calls for two `send`s: the first outline, requested directly from the assistant, opened no
  // dialog.
  expect(askToReplace).toHaveBeenCalledTimes(2);
  creation.scope.end();
});
