/*
 * Runs the market's controller against a test server, with no page around it: each test calls
 * onOpen itself and ends the scope when done. Since onOpen does not wait for its loading, the
 * tests poll for what should appear.
 */
import { expect, it, vi } from "vitest";
import { getPublicFaces } from "../../../api/faces";
import { session } from "../../../api/Session";
import { makeFace } from "../../../api/testFace";
import { useTestServer } from "../../../api/testServer";
import { cart, createFaceCartItem } from "../../../saved/CartController";
import { buyWares } from "../../../services/market/buyWares";
import { FaceMarketController } from "./FaceMarketController";
import { tieTo } from "../../../services/market/tieTo";

const details = { description: "", tags: [], price: 0 };
const server = useTestServer({ samples: "people" });

it("shows at once when a face is bought or in the cart, and whose it is", async () => {
  await server.signIn(0);
  const { id } = await makeFace({ ...details, name: "小渔", isPublic: true });
  const market = new FaceMarketController();
  market.onOpen();
  // Finds the face anew at each call, since a reload may bring other objects. While the list lacks
  // the face this gives undefined, and the polls go on.
  const tie = () => {
    const offered = market.faces.items.find((each) => each.id === id);
    return offered && tieTo(offered, "face");
  };
  await expect.poll(tie).toBe("own");

  await session.logout();
  await server.signIn(1);
  // Nothing here reloads the market by hand, so the new tie has to come from the controller
  // following the change of person.
  await expect.poll(tie).toBe("new");
  const item = createFaceCartItem((await getPublicFaces()).find((each) => each.id === id)!);
  await cart.addToCart(item);
  // Not polled: the tie must be right as soon as addToCart has resolved.
  expect(tie()).toBe("inCart");
  await buyWares([item], "alipay");
  await expect.poll(tie).toBe("bought");
  market.scope.end();
});

it("shows a private face only to its author", async () => {
  await server.signIn(0);
  const { id } = await makeFace({ ...details, name: "阿月", isPublic: false });
  const market = new FaceMarketController();
  market.onOpen();
  // One's own private faces stand before the public ones, hence the first place.
  await expect.poll(() => market.faces.items[0]?.id).toBe(id);

  await session.logout();
  // A missing id proves something only in a loaded list, so the loading is awaited first.
  await expect.poll(() => market.faces.state).toBe("ready");
  expect(market.faces.items.map((face) => face.id)).not.toContain(id);
  market.scope.end();
});

it("invites a guest to log in, whatever the status of the refusal", async () => {
  await session.logout();
  // With 403 the check for 401 cannot match, so the text alone must lead to the login. It is set
  // up after the logout, so that no request of the logout can use up this single answer.
  const refusal = Response.json({ detail: "Authentication required" }, { status: 403 });
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(refusal);
  const market = new FaceMarketController();
  market.onOpen();
  await expect.poll(() => market.needsLogin).toBe(true);
  market.scope.end();
});
