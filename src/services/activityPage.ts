import { Destination } from "../kernel/Destination";

/** A web page that opens inside the app, such as a campaign's. */
export interface ActivityVisit {
  readonly url: string;
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
}

export const activityPage = new Destination<ActivityVisit>(
  ({ url }) => `/activity-webview?url=${encodeURIComponent(url)}`,
);
