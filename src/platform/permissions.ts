/** What the person has decided. A browser asks again after "denied", but never after "permanentlyDenied". */
export type PermissionStatus = "granted" | "denied" | "permanentlyDenied";

interface Permission {
  /** The browser's own name for it. */
  name: string;
  /** Makes the browser ask, unless it knows the answer. */
  ask: () => Promise<boolean>;
}

/** Missing here: "photos" and "storage". Pickers and downloads ask each time, so nothing is left to grant. */
const ASKED = {
  camera: { name: "camera", ask: () => openDevice({ video: true }) },
  microphone: { name: "microphone", ask: () => openDevice({ audio: true }) },
  location: { name: "geolocation", ask: findPosition },
  notification: {
    name: "notifications",
    ask: async () => (await Notification.requestPermission()) === "granted",
  },
  /** Keeps the site's files when the disk runs full. */
  manageExternalStorage: { name: "persistent-storage", ask: () => navigator.storage.persist() },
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
    try {
      const name = ASKED[permission].name as globalThis.PermissionName;
      return STATUSES[(await navigator.permissions.query({ name })).state];
    } catch {
      // This browser keeps the answer to itself until it is asked.
      return "denied";
    }
  },

  async request(permission: PermissionName): Promise<PermissionStatus> {
    if (!isAsked(permission)) return "granted";
    const granted = await ASKED[permission].ask().catch(() => false);
    return granted ? "granted" : permissions.status(permission);
  },
};

function isAsked(permission: PermissionName): permission is keyof typeof ASKED {
  return permission in ASKED;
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
