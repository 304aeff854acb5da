/**
 * Describes the parts of the service worker's global scope and events that the worker uses, and
 * exports that scope under these types. The event types share `waitUntil`, which keeps the worker
 * running until the given work settles.
 */
interface WaitingEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}

interface InstallEvent extends WaitingEvent {
  /** Only some browsers have this function. */
  addRoutes?(route: { condition: { requestMethod: string }; source: "network" }): Promise<void>;
}

export interface FetchEvent extends WaitingEvent {
  readonly request: Request;
  readonly preloadResponse: Promise<Response | undefined>;
  /**
   * Must be called while the event is being dispatched, so the choice of an answer can't wait for
   * a promise.
   */
  respondWith(response: Promise<Response>): void;
}

export interface NotificationEvent extends WaitingEvent {
  readonly notification: Notification;
}

interface WindowClient {
  focus(): Promise<unknown>;
  postMessage(message: object): void;
}

export interface MessageToWorker extends WaitingEvent {
  readonly data: unknown;
}

interface WorkerScope {
  readonly clients: {
    /**
     * Takes over pages that are already open, which would otherwise stay without this worker until
     * they load again.
     */
    claim(): Promise<void>;
    /** The windows that this worker controls, the one last used first. */
    matchAll(wanted: { type: "window" }): Promise<readonly WindowClient[]>;
    openWindow(address: string): Promise<unknown>;
  };
  readonly registration: ServiceWorkerRegistration;
  /**
   * Activates a new worker without waiting until the pages that use the old one are closed.
   */
  skipWaiting(): Promise<void>;
  addEventListener(type: "install", listener: (event: InstallEvent) => void): void;
  addEventListener(type: "activate", listener: (event: WaitingEvent) => void): void;
  addEventListener(type: "notificationclick", listener: (event: NotificationEvent) => void): void;
  addEventListener(type: "message", listener: (event: MessageToWorker) => void): void;
  addEventListener(type: "fetch", listener: (event: FetchEvent) => void): void;
}

/** The worker's global scope, which TypeScript takes for that of a page. */
export const scope = globalThis as unknown as WorkerScope;
