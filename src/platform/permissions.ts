/**
 * What the person has decided. A browser asks again after "denied", but never after "permanentlyDenied".
 * "restricted" means that the feature is missing. Browsers never give "limited" or "provisional".
 */
export type PermissionStatus =
  | "granted"
  | "denied"
  | "permanentlyDenied"
  | "restricted"
  | "limited"
  | "provisional";

interface Permission {
  /** The browser's name for the permission. */
  name: string;
  isThere: () => boolean | Promise<boolean>;
  /** Makes the browser ask, unless it knows the answer. */
  ask: () => Promise<boolean>;
}

/**
 * Permissions for which browsers ask. "photos" and "storage" need none: pickers and downloads ask each time.
 */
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
  /** Keeps the browser from deleting the app's files when the disk is full. */
  manageExternalStorage: {
    name: "persistent-storage",
    // A page loaded over plain HTTP has no `navigator.storage`.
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
      // Some browsers don't tell the answer before they have asked the person.
      return "denied";
    }
  },

  /** Asks the person. Rejects if that isn't possible, as when another app is using the camera. */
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

/** Works without a permission: browsers always tell whether there is a device of this kind. */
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
