/*
 * Checks the screenwriter against a real store and its real child processes, including whose
 * episode it is and how a failed job is reported.
 */
import { afterAll, expect, it } from "vitest";
import { Projects } from "../../scripts/Projects";
import { openStore } from "../../store";
import { Screenwriter } from "./Screenwriter";

const store = openStore();
const projects = new Projects(store, Date.now);
const screenwriter = new Screenwriter(store, projects);
// Ends the child processes once the tests are done.
afterAll(() => screenwriter.close());

it("writes an episode for its owner, with the people of the script and the names that they have by now", async () => {
  const project = projects.add("lin", { genre: "悬疑", description: "雨夜里的一封信" });
  projects.addCharacter(project, { name: "林晚" });
  const draft = { title: "来信", description: "林晚收到一封没有署名的信。" };
  const { id } = projects.addEpisode(project, draft);

  // The stored character is still called 林晚; the name passed here has to replace it in the scenes.
  const { scenes } = await screenwriter.writeEpisode("lin", id, { names: ["苏晴"] });
  expect(JSON.stringify(scenes)).toContain("苏晴");
  await expect(screenwriter.writeEpisode("chen", id)).rejects.toMatchObject({ status: 404 });
});

it("says why it doesn't rewrite a script", async () => {
  // The failed job has to arrive as an error with status 502 and a readable message.
  const refusal = { status: 502, message: expect.stringContaining("剧本生成失败") };
  await expect(screenwriter.rewrite({}, "演示失败")).rejects.toMatchObject(refusal);
});
