/*
 * Checks which episode the gate names when it asks about losses. The mocked askToReplace agrees at
 * once, so the gate adds the losses to the agreed ones and opens on its next round.
 */
import { expect, it, vi } from "vitest";
import { EpisodeModel } from "../api/scripts/EpisodeModel";
import { SceneModel } from "../api/scripts/SceneModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { askToReplace } from "./askToReplace";
import { ReplaceGate } from "./ReplaceGate";
import { lookAt } from "./testViewer";

vi.mock("./askToReplace", () => ({ askToReplace: vi.fn(async () => true) }));

const scenes = [new SceneModel({ id: "scene", description: "雨夜，阁楼里有一只旧皮箱。" })];
const episode = new EpisodeModel({ id: "episode", description: "林夏收到一封旧信。", scenes });
const script = new ScriptModel({ episodes: [episode] });

// Lost scenes belong to one episode, which is named. A lost outline concerns the whole script, so
// no episode is.
it.each([
  ["scenes", script.copyWith({ episodes: [episode.copyWith({ scenes: [] })] }), episode],
  ["an outline", script.copyWith({ episodes: [] }), undefined],
])(
  "asks about the episode, or about the whole script, if that loses %s",
  async (_, next, named) => {
    const gate = new ReplaceGate(() => script);
    // With no page on show, opensFor would wait for one and not ask.
    lookAt({ gate });
    expect(await gate.opensFor(() => next)).toBe(true);
    expect(vi.mocked(askToReplace).mock.lastCall?.[1]).toBe(named);
  },
);
