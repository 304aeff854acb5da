/*
 * Runs deleteOwnAccount against a test server and checks what the user is told: first the question
 * that lists the losses, then the outcome after failed requests and lost answers. The confirm
 * dialog, the loading cover and the snack bar are replaced, so the cases read the question from a
 * mock and the toasts from a spy. Steps within a case build on one another, since the session and
 * the call counts carry over.
 */
import { expect, it, vi } from "vitest";
import { getH5PayUrl, getNimboH5PayUrl } from "../../api/orders";
import { session } from "../../api/Session";
import { useTestServer } from "../../api/testServer";
import { getAvailableQuotaPoints } from "../../api/getAvailableQuotaPoints";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { deleteOwnAccount } from "./deleteOwnAccount";

vi.mock("../../ui/confirm", () => ({ confirm: vi.fn(async () => true) }));
vi.mock("../../ui/showLoading", () => ({ showLoading: () => () => {} }));
const toast = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();

const server = useTestServer({ samples: "people" });

async function ask(): Promise<string | undefined> {
  // Declines this once, so that the question can be read while the account stays.
  vi.mocked(confirm).mockResolvedValueOnce(false);
  await deleteOwnAccount();
  return vi.mocked(confirm).mock.lastCall![0].text;
}

it("names the points and the membership that would be lost, or says that it can't look them up", async () => {
  await server.signIn(1);
  const orders = [getH5PayUrl("pro", "month", "alipay", "vip"), getNimboH5PayUrl(1, "points")];
  for (const { url } of await Promise.all(orders))
    await fetch(`${url}/confirm`, { method: "POST" });
  const points = await getAvailableQuotaPoints();
  expect(points).toBeGreaterThan(0);
  expect(await ask()).toMatch(
    new RegExp(`^你会失去 ${points} 积分和有效期至 \\d+年\\d+月\\d+日 的会员。`),
  );

  // With both lookups failing, the question has to admit that it doesn't know, rather than suggest
  // that nothing would be lost.
  await server.fail({ path: "/api/v1/user/limit/record", status: 500 });
  await server.fail({ path: "/api/v1/user/membership", status: 500 });
  expect(await ask()).toMatch(/^暂时查不到你的积分和会员/);
});

it("calls a deletion failed only if that is certain, and done as soon as the server says so", async () => {
  const path = "/api/v1/user/delete";
  const [signedOut, deleted] = [vi.fn(), vi.fn()];
  await server.signIn(0);
  session.signOuts.listen(signedOut);
  session.deletions.listen(deleted);
  await server.fail({ path, status: 500, times: 2 });
  await deleteOwnAccount();
  expect(toast).toHaveBeenLastCalledWith(expect.stringMatching(/^注销失败：/));

  toast.mockClear();
  // One lost answer still ends as a finished deletion: no toast, and one event each for the
  // sign-out and the deletion.
  await server.fail({ path, lose_answer: true });
  await deleteOwnAccount();
  expect(toast).not.toHaveBeenCalled();
  expect([signedOut, deleted].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);

  await server.signIn(1);
  // After two lost answers the outcome is open, so the user stays signed in and can try again.
  await server.fail({ path, lose_answer: true, times: 2 });
  await deleteOwnAccount();
  expect(toast).toHaveBeenLastCalledWith("未能确认是否已注销，请检查网络后重试");
  expect(session.isAuthenticated).toBe(true);
  // The next try finds the account deleted already, and asks nothing.
  vi.mocked(confirm).mockClear();
  await deleteOwnAccount();
  expect(confirm).not.toHaveBeenCalled();
  // The counts run on from the first account, hence 2 and not 1.
  expect([signedOut, deleted].map(({ mock }) => mock.calls.length)).toEqual([2, 2]);
});
