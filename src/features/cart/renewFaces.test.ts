/*
 * Checks against a test server that renewFaces follows a seller's deletions. One face with two
 * photos waits in the buyer's cart and loses them one after the other.
 */
import { expect, it } from "vitest";
import { deleteFaceImages, updateFace, uploadFaceImage } from "../../api/faces";
import { decided } from "../../api/testDecision";
import { makeFace } from "../../api/testFace";
import { useTestServer } from "../../api/testServer";
import { cart, createFaceCartItem } from "../../saved/CartController";
import { renewFaces } from "./renewFaces";

const server = useTestServer({ samples: "people" });

it("shows no photo that a seller has removed, and no face that is off the market", async () => {
  await server.signIn(0);
  const details = { name: "晚晴", description: "", tags: [], isPublic: true, price: 9 };
  const face = await makeFace(details);
  const second = await uploadFaceImage(face.id, new File(["GIF89a"], "b.gif"), "second");
  await updateFace(
    face,
    { ...details, description: "", imageUrls: [...face.imageUrls, second] },
    decided(),
  );
  const removeAsSeller = async (url: string) => {
    // Deleting takes the seller's session and renewing the buyer's, so the account changes twice
    // for each removal.
    await server.signIn(0);
    await deleteFaceImages(face.id, [url], decided());
    await server.signIn(1);
    await renewFaces();
  };
  await server.signIn(1);
  await cart.addToCart(createFaceCartItem(face));

  await removeAsSeller(face.imageUrls[0]!);
  // The line survives at its price of 9 and now shows the photo that is left.
  expect(cart.cartItems).toMatchObject([{ id: face.id, price: 9, imageUrl: second }]);
  await removeAsSeller(second);
  // With its last photo gone, the face leaves the cart.
  expect(cart.cartItems).toEqual([]);
});
