import { Destination } from "../kernel/Destination";

/** The address of a campaign's web page, with a title and a picture for sharing it. */
export interface ActivityVisit {
  readonly url: string;
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
}

export const activityPage = new Destination<ActivityVisit>(
  ({ url }) => `/activity-webview?url=${encodeURIComponent(url)}`,
);
