import { Destination } from "../kernel/Destination";

/** A campaign's page on the web, and what the app knows about it. */
export interface ActivityVisit {
  readonly url: string;
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
}

export const activityPage = new Destination<ActivityVisit>(
  ({ url }) => `/activity-webview?url=${encodeURIComponent(url)}`,
);
