import { environment } from "../api/environment";
import type { ShownSize } from "./ShownSize";
import { isSignatureKey } from "./signatureKeys";
import { normalizeVideoUrl } from "./videoUrl";

const STORAGE_DOMAIN: string = import.meta.env.VITE_STORAGE_DOMAIN ?? "storage.nimbo.example";
const PRODUCT_BUCKET: string = import.meta.env.VITE_STORAGE_BUCKET ?? "nimbo-media";
const WEB_DOMAIN: string = import.meta.env.VITE_WEB_DOMAIN ?? "nimbo.example";
/** The local server also serves as the storage. */
const LOCAL_PATH = "/media/";
/** Matches the paths under which the local server can shrink pictures. */
const LOCAL_STORAGE = /^\/media\/(storage|uploads)\//;

const VIDEO_TYPES = new Map([
  ["mp4", "video/mp4"],
  ["webm", "video/webm"],
  ["ogg", "video/ogg"],
  ["mov", "video/quicktime"],
  ["avi", "video/x-msvideo"],
  ["flv", "video/x-flv"],
  ["m3u8", "application/x-mpegURL"],
  ["ts", "video/MP2T"],
]);

/** Asks the storage for a video's first frame, as a JPEG 400 pixels wide. */
const FIRST_FRAME = "video/snapshot,t_0,f_jpg,w_400,h_0,m_fast";

/** Sizes are rounded up to a multiple of this, so that views of about the same size share a copy. */
const STEP_PIXELS = 160;

const pixels = (length: number) =>
  Math.ceil((length * devicePixelRatio) / STEP_PIXELS) * STEP_PIXELS;

function parsed(url: string): URL | undefined {
  return URL.canParse(url) ? new URL(url) : undefined;
}

const isUnder = (host: string, domain: string) => host.endsWith(`.${domain}`);

/** Whether a host belongs to the storage service, by its domain or by a label such as "oss-north". */
function isStorageHost(host: string): boolean {
  return (
    isUnder(host, STORAGE_DOMAIN) ||
    host.split(".").some((label) => label === "oss" || label.startsWith("oss-"))
  );
}

const isStoredLocally = (url: string) =>
  storedMedia.isInOwnStorage(url) && LOCAL_STORAGE.test(parsed(url)!.pathname);

const isSigned = ({ searchParams }: URL) => [...searchParams.keys()].some(isSignatureKey);

function withQuery(url: URL, values: Record<string, string>): string {
  const query = new URLSearchParams(Object.fromEntries(url.searchParams));
  for (const [key, value] of Object.entries(values)) query.set(key, value);
  const changed = new URL(url);
  changed.search = query.toString();
  return changed.href;
}

export const storedMedia = {
  isOnStorageService(url: string): boolean {
    const address = parsed(url);
    if (!address) return false;
    const { hostname } = address;
    return (
      isStorageHost(hostname) ||
      url.includes("x-oss-") ||
      (isUnder(hostname, WEB_DOMAIN) && hostname.includes("oss"))
    );
  },

  isInOwnStorage(url: string): boolean {
    const address = parsed(url);
    if (!address) return false;
    const { origin, pathname, hostname } = address;
    const isLocal = origin === environment.apiRootUrl && pathname.startsWith(LOCAL_PATH);
    return isLocal || [STORAGE_DOMAIN, WEB_DOMAIN].some((domain) => isUnder(hostname, domain));
  },

  /** The address of a file that the app's operator offers to everyone. */
  houseFile(path: string): string {
    return `${import.meta.env.VITE_HOUSE_FILES || environment.apiRootUrl + LOCAL_PATH}${path}`;
  },

  smartOptimizeVideoUrl(url: string): string {
    return storedMedia.optimizeVideoUrl(url, storedMedia.getContentTypeFromUrl(url));
  },

  optimizeVideoUrl(url: string, contentType: string): string {
    const address = parsed(url);
    if (!address || isSigned(address)) return url;
    if (!isStorageHost(address.hostname) || address.hostname.includes(PRODUCT_BUCKET)) return url;
    return withQuery(address, {
      "response-content-type": contentType,
      "response-content-disposition": "inline",
      ...Object.fromEntries(address.searchParams),
    });
  },

  getContentTypeFromUrl(url: string): string {
    const ending = url.toLowerCase().split(".").at(-1)?.split("?")[0] ?? "";
    return VIDEO_TYPES.get(ending) ?? "video/mp4";
  },

  /**
   * The address of a video's first frame as a picture. Undefined if the video's address is signed, or outside
   * the storage service.
   */
  ossVideoSnapshotUrl(url: string): string | undefined {
    const text = url.trim();
    const address = parsed(text);
    if (!address || !storedMedia.isOnStorageService(text) || isSigned(address)) return undefined;
    const playable = new URL(storedMedia.smartOptimizeVideoUrl(text));
    return withQuery(playable, { "x-oss-process": FIRST_FRAME });
  },

  thumbnailUrl(url: string, { width, height }: Exclude<ShownSize, "whole">): string {
    const canShrink = storedMedia.isOnStorageService(url) || isStoredLocally(url);
    if (!canShrink || url.includes("?")) return url;
    const [address] = url.split("#");
    const size = height ? `m_mfit,w_${pixels(width)},h_${pixels(height)}` : `w_${pixels(width)}`;
    return `${address}?x-oss-process=image/resize,${size}`;
  },

  normalizePlaybackUrl(url: string): string {
    return normalizeVideoUrl(url) ?? url.trim();
  },
};
