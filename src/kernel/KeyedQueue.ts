/**
 * Runs work on the same key one after the other, and on different keys side by side.
 * For changes that read, alter and write back. Work must not wait for more work on its own key.
 */
export class KeyedQueue {
  private readonly ends = new Map<string, Promise<void>>();

  run<T>(key: string, work: () => T | Promise<T>): Promise<T> {
    const result = (this.ends.get(key) ?? Promise.resolve()).then(work);
    const forget = () => {
      if (this.ends.get(key) === end) this.ends.delete(key);
    };
    // Never rejects: a failure is its caller's to handle, and the next work starts all the same.
    const end = result.then(forget, forget);
    this.ends.set(key, end);
    return result;
  }
}
