/*
 * Runs the assistant against a test server whose answers are changed on the way, and checks what
 * the user is told and what is stored in the end. Each test sets a rule with answer(), which wraps
 * fetch and catches calls by method and path, while other calls go through. The requests then run
 * through say(), one after the other, because each is read against the script that the one before
 * left behind.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { getAllProjects, getFullProject } from "../../../api/scripts/projects";
import { serverIdOf } from "../../../api/scripts/ScriptLinks";
import { useTestServer } from "../../../api/testServer";
import { openScript } from "../../../scripts/openScript";
import { lookAt } from "../../../scripts/testViewer";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { saveAndTell } from "./saveAndTell";
import { ScriptAssistant } from "./ScriptAssistant";
import { say } from "./testSay";

const server = useTestServer({ samples: "people", hasOwnCalls: false });
beforeEach(() => server.signIn());
// Gives back the real fetch and toast, so that a rule ends with its test.
afterEach(() => vi.restoreAllMocks());

/**
 * Gets the real call as a function, so an answer can let it reach the server first or never send
 * it.
 */
type Answer = (send: () => Promise<Response>) => Response | Promise<Response>;

/** `calls` matches the method and the path, such as "POST /api/v1/scenes/". */
function answer(calls: RegExp, answers: Answer): void {
  // Taken before the spy replaces fetch. Calling fetch by name inside the spy would lead back into
  // it.
  const send = fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    const line = `${options?.method} ${new URL(String(url)).pathname}`;
    return calls.test(line) ? answers(() => send(url, options)) : send(url, options);
  });
}

const refuse = (status: number) => () => Response.json({ detail: "no" }, { status });
const cutOff = () => Promise.reject(new TypeError("Failed to fetch"));
/**
 * The server does carry out the call, but its body is swapped for a bare success flag, so ids and
 * other data in the reply are lost. The status stays, so a real refusal still looks like one.
 */
const tellNothing: Answer = async (send) => {
  const { ok, status } = await send();
  return Response.json({ success: ok }, { status });
};

const CHAT = /dialog-history$/;
/**
 * The last part has no slash after it, so this matches a single project, whereas the two patterns
 * below need the closing slash of a whole collection.
 */
const PROJECT = /(GET|PUT) .*\/projects\/[^/]+$/;
const BEGINNING = /POST .*\/projects\/$/;
const CREATION = /POST .*\/(projects|characters|episodes|scenes)\/$/;

async function begin() {
  const work = await openScript();
  lookAt(work);
  return { work, assistant: new ScriptAssistant(work) };
}

/**
 * Returns the text of the last toast that saving shows, or undefined if there was none. The spy is
 * set just before saving, so earlier toasts don't count.
 */
async function saved(work: ScriptWork): Promise<string | undefined> {
  const toast = vi.spyOn(CustomSnackBar, "showCenterToast");
  await saveAndTell(work, { saved: "完全保存", failed: "" });
  return toast.mock.lastCall?.[0];
}

/**
 * Three of four steps done: the chat is the one that fails, and the script itself has arrived.
 */
const MOSTLY = "剧本已保存到本地，部分内容已同步到后端（3/4）";

// Only trouble with storing the chat openly shows in the toast. In the other cases the work has to
// find its way round the fault and report a full save.
it.each<[string, RegExp, Answer, string]>([
  ["refuses the chat", CHAT, refuse(403), `${MOSTLY}\n对话更新失败: 未知错误`],
  ["always fails to store the chat", CHAT, refuse(500), `${MOSTLY}\n对话更新失败: 未知错误`],
  ["hangs up on the chat", CHAT, cutOff, `${MOSTLY}\n对话更新异常: 无法连接服务器，请检查网络`],
  ["says that it has the chat, but loses it", CHAT, () => Response.json({}), "完全保存"],
  ["tells nothing about a project", PROJECT, tellNothing, "完全保存"],
  ["doesn't tell the ids of what it creates", CREATION, tellNothing, "完全保存"],
  ["begins a project only for an outline", BEGINNING, refuse(403), "完全保存"],
  ["always fails to begin a project", BEGINNING, refuse(500), "完全保存"],
])("writes with a server that %s", async (_, calls, answers, toast) => {
  // Counted before the rule is set and the script is opened, for the check at the end that exactly
  // one project was added, however often creating it had to be tried.
  const before = (await getAllProjects()).length;
  answer(calls, answers);
  const { work, assistant } = await begin();
  await say(assistant, "写一部3集的悬疑短剧《旧信》", "overview");
  await say(assistant, "第1集", "detail");
  await say(assistant, "再写一集", "edit");
  work.change((script) => script.copyWith({ description: "雪夜。" }));
  expect(await saved(work)).toBe(toast);

  // What was said must survive a refresh unchanged, with nothing lost or doubled.
  const { messages } = work;
  await work.refresh();
  expect(work.messages).toEqual(messages);
  expect(messages.filter(({ messageType }) => messageType === "error")).toEqual([]);
  const there = (await getFullProject(serverIdOf(work.script.id))).script;
  // The same checks run on the script at hand and on the one fetched from the server, so a save
  // that is only claimed would fail here.
  for (const { description, episodes } of [work.script, there]) {
    expect(description).toBe("雪夜。");
    // Three episodes come from the outline and one from "再写一集". Only the first was written out,
    // with 5 scenes.
    expect(episodes.map(({ scenes }) => scenes.length)).toEqual([5, 0, 0, 0]);
  }
  expect(await getAllProjects()).toHaveLength(before + 1);
});

it("writes all episodes but the one that the server refuses", async () => {
  const { work, assistant } = await begin();
  await say(assistant, "写一部2集的悬疑短剧《旧信》", "overview");
  // The title of 1001 characters is what gets this episode refused. It is added by hand, as number
  // 3 after the two of the outline.
  const refused = new EpisodeModel({
    id: crypto.randomUUID(),
    episodeNumber: 3,
    title: "长".repeat(1001),
  });
  work.change((script) => script.copyWith({ episodes: [...script.episodes, refused] }));
  // Asked for alone, the refused episode brings its problem into the chat. The next request takes
  // all three and must still write the other two.
  await say(assistant, "第3集", "detail");
  const problem = "分集更新失败: 内容过长，请精简后重试（第3集）";
  expect(work.messages.at(-1)?.content).toContain(problem);
  await say(assistant, "全部生成", "detail");
  expect(work.script.episodes.map(({ scenes }) => scenes.length > 0)).toEqual([true, true, false]);
  expect(work.problem).toBe(problem);
});

// The second case leaves everything but the project collection reachable, and the message must be
// the same.
it.each([
  ["all calls", /./],
  ["the calls for projects", /\/projects\/$/],
])("blames only the network when it cuts off %s", async (_, calls) => {
  // The script is opened before the rule is set, so only the calls made for the outline are cut
  // off.
  const { work, assistant } = await begin();
  answer(calls, cutOff);
  await say(assistant, "写一部3集的悬疑短剧《旧信》", "overview");
  expect(work.messages.at(-1)?.content).toBe("网络连接失败，请检查网络设置");
});

// The Chinese reason reaches the user behind a prefix, while the bare "Forbidden" gives way to a
// general text.
it.each([
  [{ detail: "会员才能写剧本" }, "生成失败：会员才能写剧本"],
  [{ detail: "Forbidden" }, "权限不足，请联系管理员"],
])("passes on why the server refuses an outline: %o", async (reply, text) => {
  const { work, assistant } = await begin();
  answer(/generate-outline$/, () => Response.json(reply, { status: 403 }));
  await say(assistant, "写一部3集的悬疑短剧《旧信》", "overview");
  expect(work.messages.at(-1)?.content).toBe(text);
});
