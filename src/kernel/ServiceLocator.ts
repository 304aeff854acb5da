type Type<T> = abstract new (...args: never[]) => T;
type Key<T> = Type<T> | string;

class ServiceLocator {
  private readonly services = new Map<Key<unknown>, readonly unknown[]>();

  /**
   * Registers a service until the returned function is called. A former one of the same key is hidden
   * meanwhile.
   */
  put<T extends object>(key: Key<T>, service: T): () => void {
    const others = () => (this.services.get(key) ?? []).filter((other) => other !== service);
    this.services.set(key, [...others(), service]);
    return () => void this.services.set(key, others());
  }

  find<T>(key: Key<T>): T {
    const service = this.maybe(key);
    if (service) return service;
    throw new Error(`${typeof key === "string" ? key : key.name} is not registered`);
  }

  maybe<T>(key: Key<T>): T | undefined {
    return this.services.get(key)?.at(-1) as T | undefined;
  }
}

export const services = new ServiceLocator();
