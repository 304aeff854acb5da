/**
 * Runs work on the same key one after the other, and work on different keys in parallel. Work must not wait
 * for later work on its own key, or both wait forever.
 */
export class KeyedQueue {
  private readonly ends = new Map<string, Promise<void>>();

  run<T>(key: string, work: () => T | Promise<T>): Promise<T> {
    const result = (this.ends.get(key) ?? Promise.resolve()).then(work);
    const forget = () => {
      if (this.ends.get(key) === end) this.ends.delete(key);
    };
    // `end` never rejects, so that the next work starts even after a failure.
    const end = result.then(forget, forget);
    this.ends.set(key, end);
    return result;
  }
}
