/*
 * Runs the deletion of a script against a test server, with the confirmation, the loading cover
 * and the toast replaced. One script is put on the market and then deleted in three attempts: the
 * first fails at the withdrawal, the second at the deletion, and the third succeeds. Each attempt
 * starts from what the one before has left, so their order matters.
 */
import { expect, it, vi } from "vitest";
import { createScript, fetchScripts } from "../../../api/scriptMarket";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { getEveryProject } from "../../../api/scripts/projects";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { decided } from "../../../api/testDecision";
import { useTestServer } from "../../../api/testServer";
import { openScript } from "../../../scripts/openScript";
import { confirm } from "../../../ui/confirm";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { askToDelete } from "./askToDelete";

// Agrees by default; `failOnceAgreed` replaces a single answer.
vi.mock("../../../ui/confirm", () => ({ confirm: vi.fn(async () => true) }));
// Has to return a function, which `askToDelete` calls to take the cover away.
vi.mock("../../../ui/showLoading", () => ({ showLoading: () => () => {} }));
const toast = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();
const server = useTestServer({ samples: "people" });

const TITLE = "旧书店";

/**
 * Saves the script before offering it, since the offer refers to it by `projectId`.
 */
async function offer() {
  const work = await openScript();
  const scene = new SceneModel({ id: crypto.randomUUID(), description: "雨停了" });
  const episode = new EpisodeModel({ id: crypto.randomUUID(), scenes: [scene] });
  work.change((script) => script.copyWith({ title: TITLE, episodes: [episode] }));
  await work.save();
  const details = { genre: "爱情", description: "满是旧信", tags: [], scriptData: {} };
  const script = { ...details, title: TITLE, isPublic: true, price: 9.9 };
  const { id } = await createScript({ ...script, projectId: work.script.id }, decided());
  return { work, offerId: id };
}

const isIt = ({ title }: { readonly title: string }) => title === TITLE;

/**
 * Counts by title, so that other scripts on the server don't matter.
 */
async function standing() {
  const offers = (await fetchScripts(1)).items.filter(isIt).length;
  return { offers, scripts: (await getEveryProject()).filter(isIt).length };
}

const failOnceAgreed = (path: string) =>
  vi.mocked(confirm).mockImplementationOnce(async () => {
    // Set up while the question is open, so that the requests before it still succeed. What fails
    // is the step that follows the person's consent.
    await server.fail({ path, status: 503, times: 2 });
    return true;
  });

it("withdraws a script before deleting it, and says after a failure how far it got", async () => {
  await server.signIn();
  const { work, offerId } = await offer();

  failOnceAgreed(`/api/v1/scripts/${offerId}`);
  expect(await askToDelete(work)).toBe(false);
  expect(vi.mocked(confirm).mock.lastCall?.[0].text).toMatch(/会失去 1 个场景。\n.*下架/);
  expect(toast).toHaveBeenLastCalledWith(expect.stringMatching(/^删除失败：/));
  // The failed withdrawal has stopped everything, so the script is still there too.
  expect(await standing()).toEqual({ offers: 1, scripts: 1 });

  failOnceAgreed(`/api/v1/projects/${work.script.id}`);
  expect(await askToDelete(work)).toBe(false);
  expect(toast).toHaveBeenLastCalledWith(expect.stringMatching(/^剧本已从市场下架，但删除失败：/));
  // The withdrawal has lasted although the deletion failed, which is why the toast says so.
  expect(await standing()).toEqual({ offers: 0, scripts: 1 });

  expect(await askToDelete(work)).toBe(true);
  // No offer is left by now, so the question no longer mentions the market.
  expect(vi.mocked(confirm).mock.lastCall?.[0].text).not.toContain("下架");
  expect(await standing()).toEqual({ offers: 0, scripts: 0 });
  work.end();
});
