/*
 * Fills a fixed list of parameter names with what the browser tells about the device. Names
 * without a source in `known` are reported as "unknown".
 */
import { deviceHints } from "./deviceHints";

/** The device's parameters, in the order of the lines in an error report. */
const PARAMETERS = [
  "id",
  "board",
  "bootloader",
  "brand",
  "device",
  "display",
  "fingerprint",
  "hardware",
  "host",
  "isPhysicalDevice",
  "manufacturer",
  "model",
  "product",
  "tags",
  "type",
  "versionBaseOs",
  "versionCodename",
  "versionIncremental",
  "versionPreviewSdk",
  "versionRelease",
  "versionSdk",
  "versionSecurityPatch",
] as const;

type Parameter = (typeof PARAMETERS)[number];

export async function deviceParameters(): Promise<Record<Parameter, string>> {
  const hints = await deviceHints();
  const known: Partial<Record<Parameter, string>> = {
    fingerprint: navigator.userAgent,
    hardware: hints.architecture,
    model: hints.model,
    versionBaseOs: hints.platform,
    versionRelease: hints.platformVersion,
  };
  // Uses `||` because a model may be an empty text, as for "Android 10; K", and should then read
  // "unknown" as well.
  return Object.fromEntries(PARAMETERS.map((name) => [name, known[name] || "unknown"])) as Record<
    Parameter,
    string
  >;
}
