import { Destination } from "../kernel/Destination";

/** A campaign's web page: its address, the title to show above it, and a picture for sharing it. */
export interface ActivityVisit {
  readonly url: string;
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
}

export const activityPage = new Destination<ActivityVisit>(
  ({ url }) => `/activity-webview?url=${encodeURIComponent(url)}`,
);
