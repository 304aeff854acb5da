/**
 * What the person has decided. A browser asks again after "denied", but never after "permanentlyDenied".
 * What this device or browser doesn't have is "restricted". The last two come from phones only.
 */
export type PermissionStatus =
  | "granted"
  | "denied"
  | "permanentlyDenied"
  | "restricted"
  | "limited"
  | "provisional";

interface Permission {
  /** The browser's own name for it. */
  name: string;
  isThere: () => boolean | Promise<boolean>;
  /** Makes the browser ask, unless it knows the answer. */
  ask: () => Promise<boolean>;
}

/** Missing here: "photos" and "storage". Pickers and downloads ask each time, so nothing is left to grant. */
const ASKED = {
  camera: {
    name: "camera",
    isThere: () => hasDevice("videoinput"),
    ask: () => openDevice({ video: true }),
  },
  microphone: {
    name: "microphone",
    isThere: () => hasDevice("audioinput"),
    ask: () => openDevice({ audio: true }),
  },
  location: { name: "geolocation", isThere: () => "geolocation" in navigator, ask: findPosition },
  notification: {
    name: "notifications",
    isThere: () => "Notification" in globalThis,
    ask: async () => (await Notification.requestPermission()) === "granted",
  },
  /** Keeps the site's files when the disk runs full. */
  manageExternalStorage: {
    name: "persistent-storage",
    // A page that came over a plain address has no storage of this kind.
    isThere: () => "storage" in navigator,
    ask: () => navigator.storage.persist(),
  },
} satisfies Record<string, Permission>;

export type PermissionName = keyof typeof ASKED | "photos" | "storage";

const STATUSES: Record<PermissionState, PermissionStatus> = {
  granted: "granted",
  prompt: "denied",
  denied: "permanentlyDenied",
};

export const permissions = {
  async status(permission: PermissionName): Promise<PermissionStatus> {
    if (!isAsked(permission)) return "granted";
    if (!(await ASKED[permission].isThere())) return "restricted";
    try {
      const name = ASKED[permission].name as globalThis.PermissionName;
      return STATUSES[(await navigator.permissions.query({ name })).state];
    } catch {
      // This browser keeps the answer to itself until it is asked.
      return "denied";
    }
  },

  /** Rejects when the person couldn't be asked, as for a camera that another app holds. */
  async request(permission: PermissionName): Promise<PermissionStatus> {
    if (!isAsked(permission)) return "granted";
    const granted = await ASKED[permission].ask().catch(falseIfRefused);
    return granted ? "granted" : permissions.status(permission);
  },
};

function isAsked(permission: PermissionName): permission is keyof typeof ASKED {
  return permission in ASKED;
}

function falseIfRefused(failure: unknown): false {
  if (failure instanceof DOMException && failure.name === "NotAllowedError") return false;
  throw failure;
}

/** Before the permission, a browser tells of each kind of device only whether there is one. */
async function hasDevice(kind: MediaDeviceKind): Promise<boolean> {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
  return devices.some((device) => device.kind === kind);
}

async function openDevice(constraints: MediaStreamConstraints): Promise<boolean> {
  const stream = await navigator.mediaDevices.getUserMedia(constraints);
  for (const track of stream.getTracks()) track.stop();
  return true;
}

function findPosition(): Promise<boolean> {
  return new Promise((resolve) =>
    navigator.geolocation.getCurrentPosition(
      () => resolve(true),
      () => resolve(false),
    ),
  );
}
