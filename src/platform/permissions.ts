/**
 * "denied" if the browser may still ask, "permanentlyDenied" if not. "restricted" if the feature is missing.
 */
export type PermissionStatus =
  | "granted"
  | "denied"
  | "permanentlyDenied"
  | "restricted"
  | "limited"
  | "provisional";

interface Permission {
  name: string;
  isThere: () => boolean | Promise<boolean>;
  ask: () => Promise<boolean>;
}

/** Permissions that a browser gives or refuses. "photos" and "storage" need none. */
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
    // Browsers offer `navigator.storage` only over HTTPS or on localhost.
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
      // Some browsers don't tell whether the person has answered before.
      return "denied";
    }
  },

  /**
   * The browser may ask the person. Rejects if the device can't be opened, as when another app uses the
   * camera.
   */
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

/** Works without a permission. */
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
