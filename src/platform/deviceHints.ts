/**
 * Finds out the device's model and system. `deviceHints` asks the browser's client hints first,
 * and falls back to parsing the user agent if they are missing or refused.
 */
type Hints = Partial<Record<"model" | "platform" | "platformVersion" | "architecture", string>>;

interface UserAgentData {
  getHighEntropyValues(names: (keyof Hints)[]): Promise<Hints>;
}

/** Fixed words that browsers write in place of the phone's model. */
const NO_MODEL = new Set(["K", "Mobile", "Tablet"]);

export function hintsFromUserAgent(userAgent: string): Hints {
  // The model group is lazy, so it stops before " Build/": "Android 12; M2012K11AC Build/SKQ1;
  // wv)" gives "12" and "M2012K11AC".
  const android = userAgent.match(/Android ([\d.]+)(?:; ([^;)]+?))?(?: Build\/[^;)]*)?[;)]/);
  if (android) {
    const [, platformVersion, model = ""] = android;
    return { platform: "Android", platformVersion, model: NO_MODEL.has(model) ? "" : model };
  }
  const apple = userAgent.match(/\((iPhone|iPad)/)?.[1];
  if (apple) {
    const version = userAgent.match(/OS ([\d_]+)/)?.[1];
    return { platform: "iOS", platformVersion: version?.replaceAll("_", "."), model: apple };
  }
  // Comes last, because Android's user agents may contain "Linux" too.
  return { platform: userAgent.match(/Windows|Macintosh|CrOS|Linux/)?.[0] };
}

export async function deviceHints(): Promise<Hints> {
  const { userAgent, userAgentData } = navigator as Navigator & { userAgentData?: UserAgentData };
  try {
    const hints = await userAgentData?.getHighEntropyValues([
      "model",
      "platform",
      "platformVersion",
      "architecture",
    ]);
    if (hints) return hints;
  } catch {
    // The page may not be allowed to read client hints.
  }
  return hintsFromUserAgent(userAgent);
}
