/*
 * Reads ids for attribution from the phone's platform, keeps them in the `setting` box and gives
 * them out as request fields. Each id has its own platform method, storage key and list of
 * distributions that use it. Reading and giving out both depend on the stored consent, and a value
 * once stored is not fetched again.
 */
import { bestEffort } from "../kernel/bestEffort";
import { MethodChannel } from "../platform/MethodChannel";
import { GStorage } from "../storage/GStorage";
import { environment } from "./environment";

interface Source {
  channel: string;
  method: string;
  settingKey: string;
  /**
   * The id is fetched only if `environment.channel` is one of these.
   */
  distributions: readonly string[];
}

/** An id that is neither read nor sent before the person has accepted the privacy policy. */
class AttributionId {
  private readonly channel: MethodChannel;
  /**
   * The fetch under way, shared by callers that come meanwhile; undefined when there is none.
   */
  private fetching: Promise<void> | undefined;

  constructor(private readonly source: Source) {
    this.channel = new MethodChannel(source.channel);
  }

  async fetchIfNeeded(): Promise<void> {
    const wanted = this.source.distributions.includes(environment.channel);
    // Consent is checked before `cached`, whose undefined would otherwise also mean "not allowed".
    if (!wanted || !hasConsent() || this.cached) return;
    // `finally` clears the field after success and failure alike, so a fetch that brought nothing
    // can be tried again by the next call.
    this.fetching ??= this.fetch().finally(() => (this.fetching = undefined));
    await this.fetching;
  }

  get cached(): string | undefined {
    // Checked on each reading, so a stored id is withheld as soon as consent is no longer there.
    if (!hasConsent()) return undefined;
    return textIn(GStorage.setting.get(this.source.settingKey));
  }

  private async fetch(): Promise<void> {
    // A failing platform call counts as no value: nothing is stored, and the caller's request goes
    // on without the id.
    const value = textIn(await this.channel.invoke(this.source.method).catch(() => undefined));
    if (value) await GStorage.setting.put(this.source.settingKey, value);
  }
}

/**
 * Only a stored `true` counts; a setting not yet written means no consent.
 */
const hasConsent = () => GStorage.setting.get("privacyAccepted") === true;

/**
 * Gives trimmed text, or undefined for blank text and other types: " a " becomes "a", "  " becomes
 * undefined.
 */
const textIn = (value: unknown) => (typeof value === "string" && value.trim()) || undefined;

const oaid = new AttributionId({
  channel: "nimbo/oaid",
  method: "getOaid",
  settingKey: "cachedOaid",
  distributions: ["mi", "vivo", "kuaishou", "xhs", "douyin"],
});

const androidId = new AttributionId({
  channel: "nimbo/device_info",
  method: "getAndroidId",
  settingKey: "cachedAndroidId",
  distributions: ["douyin"],
});

export const oppoTrack = new AttributionId({
  channel: "nimbo/oppo_track",
  method: "getTrackInfo",
  settingKey: "oppoTrackInfo",
  distributions: ["oppo"],
});

export async function attributionFields(): Promise<Record<string, string | undefined>> {
  // On "douyin" this fetches the first two ids, on "oppo" only the last, and on an unlisted
  // distribution none.
  for (const id of [oaid, androidId, oppoTrack]) await id.fetchIfNeeded();
  return {
    oaid: oaid.cached,
    android_id: androidId.cached,
    key_track_info: oppoTrack.cached,
  };
}

const UNKNOWN_MODEL = "Unknown";

export async function getDeviceModel(): Promise<string> {
  if (!hasConsent()) return UNKNOWN_MODEL;
  const channel = new MethodChannel("nimbo/device_info");
  const model = await channel.invoke("getDeviceModel").catch(() => undefined);
  return textIn(model) ?? UNKNOWN_MODEL;
}

export function reportRegister(): void {
  const channel = new MethodChannel("nimbo/ocean_convert");
  bestEffort(channel.invoke("reportRegister", { method: "mobile", success: true }));
}
