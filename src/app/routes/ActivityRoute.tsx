import { lazy, useEffect } from "react";
import type { Visit } from "../../kernel/RouteTable";
import { H5InviteUserCodeCache } from "../../saved/H5InviteUserCodeCache";
import { PlainPage } from "../../ui/PlainPage";
import { readActivityVisit } from "./activityVisit";

const ActivityWebViewPage = lazy(async () => ({
  default: (await import("../../features/activity/ActivityWebViewPage")).ActivityWebViewPage,
}));

export function ActivityRoute({ visit }: { visit: Visit }) {
  const { inviteCode, ...activity } = readActivityVisit(visit);

  // The invitation counts even when the page itself can't be shown.
  useEffect(() => {
    if (inviteCode) H5InviteUserCodeCache.setFromH5(inviteCode);
  }, [inviteCode]);

  if (!activity.link) return <PlainPage title="活动" text="缺少活动链接" />;
  return <ActivityWebViewPage {...activity} />;
}
