import { action, makeObservable, observable } from "mobx";
import type { ReactElement } from "react";
import type { Visit } from "./RouteTable";
import { Scope } from "./Scope";

export interface PageContent {
  readonly kind: "page" | "overlay";
  readonly build: (visit: Visit) => ReactElement;
  readonly route?: string;
  readonly standsAlone?: boolean;
  readonly needsNoConsent?: boolean;
  readonly visit: Visit;
}

export type LeaveGuard = () => boolean | Promise<boolean>;

export interface PageController {
  readonly scope?: Scope;
  /** What the opener gets if the page closes without another result. */
  readonly result?: unknown;
  /** Whether the user has begun something on the page. */
  readonly isBegun?: boolean;
  /** Whether the page may close without a question. */
  readonly isKept?: boolean;
  /**
   * Starts the controller's work. The constructor must start none, since React may create a view and drop it
   * again.
   */
  onOpen?(): void;
}

export class PageEntry {
  readonly scope = new Scope();
  readonly closed: Promise<unknown>;
  /** True once the opening animation is over. Until then, the page below still shows. */
  settled = false;
  /** Whether the page has its view yet. A page that is restored below another one gets it later. */
  isBuilt = false;
  /** The arguments that the page gets when it is restored, as after a reload. */
  kept: unknown = undefined;
  /** What the opener gets when the page closes without a result, as by a back button. */
  result: unknown = undefined;
  #guard: LeaveGuard | undefined;
  #backStep: (() => void) | undefined;
  readonly #signs = new Set<() => boolean>();
  readonly #controllers = new Set<PageController>();
  #isTyped = () => false;
  #resolve!: (result: unknown) => void;

  constructor(
    readonly content: PageContent,
    readonly key: string = crypto.randomUUID(),
  ) {
    this.closed = new Promise((resolve) => (this.#resolve = resolve));
    makeObservable(this, {
      settled: observable,
      settle: action,
      isBuilt: observable,
      build: action,
    });
  }

  get isPage(): boolean {
    return this.content.kind === "page";
  }

  /** Overlays, and pages from `openPage`, have none. */
  get location(): string | undefined {
    return this.content.route && this.content.visit.location;
  }

  guardWith(guard: LeaveGuard): () => void {
    this.#guard = guard;
    return () => {
      if (this.#guard === guard) this.#guard = undefined;
    };
  }

  /** The page counts as begun while `isBegun` gives true, until the returned function is called. */
  stayWhile(isBegun: () => boolean): () => void {
    this.#signs.add(isBegun);
    return () => void this.#signs.delete(isBegun);
  }

  isBegun(): boolean {
    if (this.#guard || this.hasBackStep || this.wouldLose()) return true;
    return [...this.#signs].some((sign) => sign()) || this.#hasController("isBegun");
  }

  follow(controller: PageController): () => void {
    this.#controllers.add(controller);
    return () => void this.#controllers.delete(controller);
  }

  followFields(isTyped: () => boolean): void {
    this.#isTyped = isTyped;
  }

  wouldLose(): boolean {
    if (this.#hasController("isKept")) return false;
    return this.#isTyped() || this.#hasController("isBegun");
  }

  #hasController(sign: "isBegun" | "isKept"): boolean {
    return [...this.#controllers].some((controller) => controller[sign]);
  }

  stepBackWith(step: () => void): () => void {
    this.#backStep = step;
    return () => {
      if (this.#backStep === step) this.#backStep = undefined;
    };
  }

  get hasBackStep(): boolean {
    return this.#backStep !== undefined;
  }

  stepBack(): boolean {
    const step = this.#backStep;
    step?.();
    return step !== undefined;
  }

  async mayBeLeft(ask: LeaveGuard): Promise<boolean> {
    if (this.#guard) return this.#guard();
    return !this.wouldLose() || ask();
  }

  settle(): void {
    this.settled = true;
  }

  build(): void {
    this.isBuilt = true;
  }

  finish(result: unknown): void {
    this.scope.end();
    this.#resolve(result ?? this.result);
  }
}
