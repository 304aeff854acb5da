import { useEffect } from "react";
import type { Visit } from "../../kernel/RouteTable";
import { H5InviteUserCodeCache } from "../../saved/H5InviteUserCodeCache";
import { PlainPage } from "../../ui/PlainPage";
import { readActivityVisit } from "./activityVisit";

export function ActivityRoute({ visit }: { visit: Visit }) {
  const { link, title, inviteCode } = readActivityVisit(visit);

  // The invitation counts even when the page itself can't be shown.
  useEffect(() => {
    if (inviteCode) H5InviteUserCodeCache.setFromH5(inviteCode);
  }, [inviteCode]);

  return link ? <PlainPage title={title} /> : <PlainPage title="活动" text="缺少活动链接" />;
}
