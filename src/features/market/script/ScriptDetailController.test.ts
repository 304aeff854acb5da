/*
 * Runs the ScriptDetailController against a test server, without rendering a page. The tests cover
 * repeated clicks and answers that get lost on their way back: neither may lead to a second cart
 * item or a second script, and a lost answer to a deletion must not look like a failure. Each test
 * signs in anew and opens its own controller.
 */
import { when } from "mobx";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { getAllProjects } from "../../../api/scripts/projects";
import { purchaseScript } from "../../../api/scriptMarket";
import { session } from "../../../api/Session";
import { useTestServer } from "../../../api/testServer";
import { pages } from "../../../kernel/PageStack";
import { cart } from "../../../saved/CartController";
import { openScript } from "../../../scripts/openScript";
import { scriptCopies } from "../../../scripts/scriptCopies";
import { ScriptDetailController } from "./ScriptDetailController";

const server = useTestServer({ samples: "all" });
beforeEach(() => server.signIn(0));
vi.stubGlobal("navigator", { onLine: true });
/** The person agrees to every question. */
vi.spyOn(pages, "openOverlay").mockResolvedValue(true);

const FREE = "market-script-1";
const OWN = "market-script-12";

/**
 * Waits for the preview, which exists only after the details have loaded. That is why `script` can
 * be asserted as present. Ending the scope stops the controller from following later tests.
 */
async function open(scriptId: string) {
  const leave = vi.fn<() => void>();
  const detail = new ScriptDetailController({ scriptId }, leave);
  detail.onOpen();
  onTestFinished(() => detail.scope.end());
  await when(() => detail.preview !== undefined);
  return { detail, script: detail.script!, leave };
}

it("puts a script into the cart only once, and shows when it was bought", async () => {
  const { detail, script } = await open(FREE);
  expect(detail.tie).toBe("new");
  detail.addToCart(script);
  detail.addToCart(script);
  await when(() => detail.tie === "inCart");
  expect(cart.cartItems).toMatchObject([{ id: FREE, price: 0 }]);

  // The purchase goes past the controller, so it can't know of it yet. The removal from the cart
  // is what makes it reload and find the script bought.
  await purchaseScript(FREE, { method: "alipay", checkoutId: "one" }, "free");
  await cart.removeFromCart(FREE, "script");
  await when(() => detail.tie === "bought");
});

it("creates only one script if the answer to an import is lost", async () => {
  const { detail, script } = await open(OWN);
  const before = (await getAllProjects()).length;
  // The id is fixed in advance because the failing path must contain it. It is drawn before the
  // spy is set, so it is a real UUID.
  const id = crypto.randomUUID();
  vi.spyOn(crypto, "randomUUID").mockReturnValueOnce(id);
  await server.fail({ path: `/api/v1/projects/${id}/script`, lose_answer: true, times: 1 });
  detail.import(script);
  detail.import(script);
  await when(() => detail.importedId !== undefined);
  expect(detail.importedId).toBe(id);
  // With the answer lost, the copy still counts as unsaved on the device, although the import
  // itself is finished.
  expect(scriptCopies.unsaved(session.currentUser?.id)).toMatchObject([{ id }]);

  const work = await openScript(id);
  expect(await work.save()).toBe(true);
  work.end();
  // Saving the copy must meet the script that the first request created. A second one would give
  // before + 2.
  expect((await getAllProjects()).length).toBe(before + 1);
});

it("treats a script as deleted if only the answer was lost", async () => {
  const { detail, script, leave } = await open(OWN);
  await server.fail({ path: `/api/v1/scripts/${OWN}`, lose_answer: true, times: 1 });
  detail.delete(script);
  // The page is left only after a pause of 500 ms that follows the deletion, hence the longer
  // limit.
  await vi.waitFor(() => expect(leave).toHaveBeenCalled(), 3000);
  expect(detail.result).toBe(OWN);
});
