import { services } from "../../kernel/ServiceLocator";
import { activityPage } from "../../services/activityPage";
import { AppLinks } from "../../services/AppLinks";

/** Where a campaign page's link leads: into the app, or to a foreign page, which goes by its host's name. */
export async function openWebPage(url: string): Promise<void> {
  if (!URL.canParse(url) || (await services.find(AppLinks).openAppLink(url))) return;
  await activityPage.open({ url, title: new URL(url).host });
}
