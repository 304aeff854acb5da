import { now } from "../kernel/clock";
import { probeNetworkReachable } from "../platform/probeNetworkReachable";

const CHECK_MS = 2000;
const PROBE_TIMEOUT_MS = 2000;

/** Ends an upload soon after the network is gone, rather than letting it wait for its time-out. */
export class NetworkUploadGuard {
  readonly controller = new AbortController();
  private timer: ReturnType<typeof setInterval> | undefined;
  private lastProgress = -Infinity;

  constructor(
    private readonly hosts: readonly string[],
    private readonly probe = probeNetworkReachable,
  ) {}

  start(): void {
    this.dispose();
    this.timer = setInterval(() => void this.check(), CHECK_MS);
  }

  /** While an upload makes progress, the network isn't probed. */
  noteProgress(): void {
    this.lastProgress = now();
  }

  dispose(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private async check(): Promise<void> {
    if (this.isMoving || (await this.probe(this.hosts, PROBE_TIMEOUT_MS))) return;
    if (this.isMoving || !this.timer) return;
    this.controller.abort(new DOMException("网络不可用", "AbortError"));
  }

  private get isMoving(): boolean {
    return now() - this.lastProgress < CHECK_MS;
  }
}
