/**
 * Ties timers and other cleanup to one lifetime. `add` collects disposers, the timers build on it,
 * and `end` aborts the signal and runs those still held.
 */
type Disposer = () => void;

export class Scope {
  private readonly disposers = new Set<Disposer>();
  private readonly controller = new AbortController();

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  get ended(): boolean {
    return this.signal.aborted;
  }

  add(dispose: Disposer): Disposer {
    if (this.ended) {
      dispose();
      return () => {};
    }
    this.disposers.add(dispose);
    return () => {
      if (this.disposers.delete(dispose)) dispose();
    };
  }

  after(milliseconds: number, action: () => void): Disposer {
    const timer = setTimeout(() => {
      // Takes the disposer of a fired timer out of the set, which would otherwise keep growing.
      cancel();
      action();
    }, milliseconds);
    const cancel = this.add(() => clearTimeout(timer));
    return cancel;
  }

  every(milliseconds: number, action: () => void): Disposer {
    const timer = setInterval(action, milliseconds);
    return this.add(() => clearInterval(timer));
  }

  end(): void {
    if (this.ended) return;
    // Comes first, so that a disposer added while the others run is called at once.
    this.controller.abort();
    for (const dispose of this.disposers) dispose();
    this.disposers.clear();
  }
}
