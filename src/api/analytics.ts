import { now } from "../kernel/clock";
import { perform } from "./request";

type Parameters = Readonly<Record<string, unknown>>;

export interface AnalyticsEventTrackParams {
  readonly eventName: string;
  readonly publicParams?: Parameters;
  readonly privateParams?: Parameters;
}

let appParams: () => Parameters = () => ({});

export function setAnalyticsPublicParams(source: typeof appParams): void {
  appParams = source;
}

export function resolveEventTrackParams(event: AnalyticsEventTrackParams) {
  const { eventName, publicParams, privateParams = {} } = event;
  return {
    event_name: eventName,
    public_params: { event_ts: now(), ...appParams(), ...publicParams },
    private_params: privateParams,
  };
}

export async function track(events: readonly AnalyticsEventTrackParams[]): Promise<void> {
  const event_track_list = events.map((event) => ({
    event_track_params: resolveEventTrackParams(event),
  }));
  const options = { body: { event_track_list }, keepalive: true };
  await perform("POST", "/api/v2/home/event/track", options);
}

export function trackOne(event: AnalyticsEventTrackParams): Promise<void> {
  return track([event]);
}

/** Times are in the phone's time zone, written as "2025-01-31 09:05:07". */
export async function startUserActivity(uuid: string, start: string): Promise<void> {
  await perform("POST", "/api/v1/user/activity/start", { body: { uuid, start } });
}

export async function endUserActivity(uuid: string, end: string): Promise<void> {
  await perform("POST", "/api/v1/user/activity/end", { body: { uuid, end }, keepalive: true });
}
