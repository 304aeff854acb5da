/*
 * Runs `awaitTask` on a fake clock against a stubbed `fetch`, and checks when it requests a task's
 * status, how long it goes on and how it ends. `follow` plays a list of answers and returns the
 * outcome with the second of each request. The tests of sleep and logout stub `fetch` themselves,
 * because they need the clock or the session to change between or during requests.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { environment } from "../../../api/environment";
import { session } from "../../../api/Session";
import { awaitTask } from "./awaitTask";

const OVERDUE = "等待超时，请稍后重试";

beforeEach(() => {
  environment.apiRootUrl = "http://127.0.0.1";
  vi.useFakeTimers({ now: 0 });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Answers the status requests in turn, and repeats the last answer. */
async function follow(kind: "picture" | "clip", ...answers: (object | number)[]) {
  const seconds: number[] = [];
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url) => {
    expect(url).toBe("http://127.0.0.1/api/v1/ai/task/t1/status");
    // `push` returns the new length, so this both records the time and picks the answer: the first
    // request reads index 0.
    const data = answers[seconds.push(Date.now() / 1000) - 1] ?? answers.at(-1);
    return typeof data === "number" ? new Response("", { status: data }) : Response.json({ data });
  });
  const task = { id: "t1", kind, begunAt: 0, isNew: true };
  // The rejection becomes a value here, since it would otherwise count as unhandled while the
  // timers advance below.
  const outcome = awaitTask(task, new AbortController().signal).catch((error: unknown) => error);
  await vi.advanceTimersByTimeAsync(700_000);
  return { outcome: await outcome, seconds };
}

// A new task is first asked about after 30 s, then every 2 s for a picture or 3 s for a clip. The
// request at exactly 300 or 600 s is the last, as reaching the limit is enough to end the wait.
it.each([
  ["picture", [30, 32, 300]],
  ["clip", [30, 33, 600]],
] as const)(
  "requests the status of a %s at its own interval, until its time limit",
  async (kind, expected) => {
    const { outcome, seconds } = await follow(kind, { status: "processing" });
    expect([seconds[0], seconds[1], seconds.at(-1)]).toEqual(expected);
    expect(outcome).toMatchObject({ message: OVERDUE });
  },
);

it("continues after failed status requests", async () => {
  const done = { status: "completed", oss_video_url: "null", video_url: "/a.mp4" };
  expect((await follow("clip", 500, 404, done)).outcome).toBe("/a.mp4");
});

it("counts the time of earlier visits if the server says that the task is still running", async () => {
  // The task began an hour ago. After the 500 only the 30 s of this wait count, so a second
  // request follows. Its "processing" brings in the task's real age, which is far beyond 300 s.
  vi.setSystemTime(3_600_000);
  const { outcome, seconds } = await follow("picture", 500, { status: "processing" });
  expect(seconds).toHaveLength(2);
  expect(outcome).toMatchObject({ message: OVERDUE });
});

it.each([
  [{ status: "failed", error: "太暗" }, "图片生成失败：太暗"],
  [{ status: "completed" }, "未获得有效的图片URL"],
  [404, OVERDUE],
])("ends with an error after %j", async (answer, message) => {
  const { outcome } = await follow("picture", answer);
  expect(outcome).toMatchObject({ message });
});

it("requests the status once more if the phone was asleep until after the time limit", async () => {
  const asked = vi.spyOn(globalThis, "fetch").mockImplementation(async () => {
    if (asked.mock.calls.length === 1) {
      // The hour passes while the first request is pending. For a clip with an unknown status at
      // most 23 s of it count as waited, so the limit of 600 s isn't reached.
      vi.setSystemTime(3_600_000);
      throw new TypeError("Failed to fetch");
    }
    return Response.json({ data: { status: "completed", video_url: "/a.mp4" } });
  });
  const task = { id: "t1", kind: "clip", begunAt: 0, isNew: true } as const;
  const outcome = awaitTask(task, new AbortController().signal);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(await outcome).toBe("/a.mp4");
});

const login = (id: string) => session["become"]({ token: id, user: { id } });

it("pauses while the person is logged out, and never asks for somebody else", async () => {
  vi.spyOn(session, "handleUnauthorized").mockImplementation(() => session["become"](undefined));
  const asked = vi.spyOn(globalThis, "fetch").mockImplementation(async () => {
    if (asked.mock.calls.length === 1) return new Response("", { status: 401 });
    return Response.json({ data: { status: "completed", video_url: "/a.mp4" } });
  });
  login("lin");
  const task = { id: "t1", kind: "clip", begunAt: 0, isNew: true } as const;
  const outcome = awaitTask(task, new AbortController().signal);
  await vi.advanceTimersByTimeAsync(3_600_000);
  login("chen");
  await vi.advanceTimersByTimeAsync(100_000);
  // Neither the hour without a login nor the login of "chen" leads to a second request, as the
  // wait continues only for the person who began it.
  expect(asked).toHaveBeenCalledTimes(1);
  login("lin");
  expect(await outcome).toBe("/a.mp4");
});
