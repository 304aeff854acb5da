import { expect, it } from "vitest";
import { getMessageConfig, updateMessageConfig } from "../../api/messages";
import { useTestServer } from "../../api/testServer";
import { NotificationSettingsController } from "./NotificationSettingsController";

const server = useTestServer({ samples: "people" });

it("leaves the switches as another device has set them, but for the one that was tapped", async () => {
  await server.signIn(0);
  const settings = new NotificationSettingsController();
  await settings.load();
  await updateMessageConfig({ ...settings.config!, comment: false });

  await settings.set("followed", false);
  const wanted = { comment: false, followed: false, review: true };
  expect(await getMessageConfig()).toMatchObject(wanted);
  expect(settings.config).toMatchObject(wanted);
});
