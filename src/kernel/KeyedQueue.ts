/**
 * Runs the work of one key one after the other, and that of different keys in parallel. For changes that
 * read, alter and write back. Work must not wait for further work on its own key, or both wait forever.
 */
export class KeyedQueue {
  private readonly ends = new Map<string, Promise<void>>();

  run<T>(key: string, work: () => T | Promise<T>): Promise<T> {
    const result = (this.ends.get(key) ?? Promise.resolve()).then(work);
    const forget = () => {
      if (this.ends.get(key) === end) this.ends.delete(key);
    };
    // Never rejects: the caller handles a failure, and the next work starts all the same.
    const end = result.then(forget, forget);
    this.ends.set(key, end);
    return result;
  }
}
