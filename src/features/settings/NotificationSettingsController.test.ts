/*
 * Checks that saving one switch leaves the others as the server has them, even when the
 * controller's loaded config is out of date.
 */
import { expect, it } from "vitest";
import { getMessageConfig, updateMessageConfig } from "../../api/messageConfig";
import { useTestServer } from "../../api/testServer";
import { NotificationSettingsController } from "./NotificationSettingsController";

const server = useTestServer({ samples: "people" });

it("changes only the tapped switch, and keeps what another device has set", async () => {
  await server.signIn(0);
  const settings = new NotificationSettingsController();
  await settings.load();
  // Writes past the controller, so the config it loaded knows nothing of this change.
  await updateMessageConfig({ ...settings.config!, comment: false });

  await settings.set("followed", false);
  const wanted = { comment: false, followed: false, review: true };
  // The server and the controller must both end up with the merged settings.
  expect(await getMessageConfig()).toMatchObject(wanted);
  expect(settings.config).toMatchObject(wanted);
});
