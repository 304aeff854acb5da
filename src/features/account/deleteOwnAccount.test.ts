import { expect, it, vi } from "vitest";
import { useTestServer } from "../../api/testServer";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { deleteOwnAccount } from "./deleteOwnAccount";

vi.mock("../../ui/confirm", () => ({ confirm: async () => true }));
vi.mock("../../ui/showLoading", () => ({ showLoading: () => () => {} }));
const toast = vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();

const server = useTestServer({ samples: "people" });

it("calls a deletion failed only when it is", async () => {
  await server.signIn();
  const path = "/api/v1/user/delete";
  await server.fail({ path, status: 500 });
  await deleteOwnAccount();
  expect(toast).toHaveBeenLastCalledWith(expect.stringMatching(/^注销失败：/));

  await server.fail({ path, lose_answer: true });
  for (const _ of ["its answer is lost", "its login has ended"]) {
    await deleteOwnAccount();
    expect(toast).toHaveBeenLastCalledWith("未能确认是否已注销，请检查网络后重试");
  }
});
