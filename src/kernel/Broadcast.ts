/**
 * Passes each value on to all present listeners. A listener that throws stops neither the others nor the
 * sender.
 */
export class Broadcast<T> {
  readonly #listeners = new Set<(value: T) => void>();

  /** Calls `listener` with each value, until the returned function is called. */
  listen(listener: (value: T) => void): () => void {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  send(value: T): void {
    for (const listener of this.#listeners) {
      try {
        listener(value);
      } catch (error) {
        queueMicrotask(() => {
          throw error;
        });
      }
    }
  }
}
