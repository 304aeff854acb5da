/*
 * Plays two devices that offer the same script, to check that unsent changes outlive their
 * controller and merge with a newer offer. Three controllers follow each other: one leaves changes
 * unsent, one resumes and publishes them, and one reads the result.
 */
import { expect, it } from "vitest";
import { createScript } from "../../api/scriptMarket";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { openScript } from "../../scripts/openScript";
import { OfferController } from "./OfferController";

const server = useTestServer({ samples: "people" });

it("merges the author's unsent changes with a newer offer from another device", async () => {
  await server.signIn(0);
  const work = await openScript();
  work.change((script) => script.copyWith({ title: "灯塔" }));
  await work.save();
  const { id: projectId } = work.script;
  const offerElsewhere = (price: number) => {
    const details = { title: "灯塔", genre: "爱情", description: "旧信", tags: [], price };
    return createScript({ ...details, projectId, scriptData: {}, isPublic: true }, decided());
  };
  await offerElsewhere(9);
  const first = new OfferController({ scriptId: projectId });
  first.onOpen();
  await expect.poll(() => first.form?.price).toBe("9");
  first.edit({ title: "灯塔来信", newTag: "古" });
  // Ends the first visit without publishing, so the second has to take up what was kept.
  first.scope.end();

  await offerElsewhere(20);
  const second = new OfferController({ scriptId: projectId });
  second.onOpen();
  await expect.poll(() => second.form?.price).toBe("20");
  // The title changed only here and the price only elsewhere, so both changes survive.
  expect(second.form).toMatchObject({ title: "灯塔来信", newTag: "古" });
  expect(await second.publish()).toBe(true);
  const third = new OfferController({ scriptId: projectId });
  await third.load();
  // This controller only loads and takes up nothing unsent, so it shows the published offer.
  // Publishing has turned the typed tag into a real one.
  expect(third.form).toMatchObject({ title: "灯塔来信", tags: ["古"], newTag: "", price: "20" });
});
