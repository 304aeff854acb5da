type Type<T> = abstract new (...args: never[]) => T;
type Key<T> = Type<T> | string;

/** The objects that far-apart places share, found by their class or by a tag. */
class ServiceLocator {
  private readonly services = new Map<Key<unknown>, readonly unknown[]>();

  /**
   * Registers a service, in the place of a former one for as long as it is there. Gives a function that takes
   * it away again.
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
