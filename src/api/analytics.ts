import { now } from "../kernel/clock";
import { request } from "./request";

type Parameters = Readonly<Record<string, unknown>>;

/** One thing that a person did. The same record goes along with a follow or a share. */
export interface AnalyticsEventTrackParams {
  readonly eventName: string;
  /** What this event knows better than the app-wide parameters. */
  readonly publicParams?: Parameters;
  readonly privateParams?: Parameters;
}

let appParams: () => Parameters = () => ({});

/** Takes the source of what every event tells about device, app and person. Asked as each event leaves. */
export function setAnalyticsPublicParams(source: typeof appParams): void {
  appParams = source;
}

/** The event as the server wants it. */
export function resolveEventTrackParams(event: AnalyticsEventTrackParams) {
  const { eventName, publicParams, privateParams = {} } = event;
  return {
    event_name: eventName,
    public_params: { event_ts: now(), ...appParams(), ...publicParams },
    private_params: privateParams,
  };
}

/** The request leaves at once: a closing page waits for nothing. */
export async function track(events: readonly AnalyticsEventTrackParams[]): Promise<void> {
  const event_track_list = events.map((event) => ({
    event_track_params: resolveEventTrackParams(event),
  }));
  const options = { body: { event_track_list }, keepalive: true };
  await request("POST", "/api/v2/home/event/track", options);
}

export function trackOne(event: AnalyticsEventTrackParams): Promise<void> {
  return track([event]);
}

/** The times are those of the phone's own clock, written as "2025-01-31 09:05:07". */
export async function startUserActivity(uuid: string, start: string): Promise<void> {
  await request("POST", "/api/v1/user/activity/start", { body: { uuid, start } });
}

export async function endUserActivity(uuid: string, end: string): Promise<void> {
  await request("POST", "/api/v1/user/activity/end", { body: { uuid, end }, keepalive: true });
}
