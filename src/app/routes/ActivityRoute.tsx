/*
 * Opens a campaign's web link within the app, or says that the link is missing when it may not be
 * shown. An effect keeps the visit with its page and saves an invite code that the link carries.
 */
import { useEffect } from "react";
import { ActivityWebViewPage } from "../../features/activity/ActivityWebViewPage";
import { bestEffort } from "../../kernel/bestEffort";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { inviteCode } from "../../saved/inviteCode";
import type { ActivityVisit } from "../../services/activityPage";
import { IncompletePage } from "../../ui/IncompletePage";
import { inviteCodeIn } from "../links/routeInLink";

export function ActivityRoute({ given }: { given: ActivityVisit }) {
  const page = usePage();
  const { url, title, shareThumbUrl } = given;
  const isShown = isSafeInFrame(url);

  useEffect(() => {
    pages.keep(page, given);
    // `isShown` has to come first: `new URL` throws on a link that can't be parsed, and a refused
    // link must not leave a code behind.
    const code = isShown && inviteCodeIn(new URL(url).searchParams);
    if (code) bestEffort(inviteCode.keep(code));
  }, [page, given, url, isShown]);

  if (!isShown) return <IncompletePage title="活动" text="缺少活动链接" />;
  return <ActivityWebViewPage link={url} title={title || "活动"} shareThumbUrl={shareThumbUrl} />;
}

/** A page from the app's own origin could run code with the app's rights. */
function isSafeInFrame(link: string): boolean {
  // A relative link such as `/setting` doesn't parse without a base, so it is refused here.
  if (!URL.canParse(link)) return false;
  const { protocol, origin } = new URL(link);
  return /^https?:$/.test(protocol) && origin !== window.location.origin;
}
