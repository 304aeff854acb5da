/** Passes each value on to whoever listens at that moment. */
export class Broadcast<T> {
  private readonly listeners = new Set<(value: T) => void>();

  /** Gives a function that ends the listening. */
  listen(listener: (value: T) => void): () => void {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }

  send(value: T): void {
    for (const listener of this.listeners) listener(value);
  }
}
