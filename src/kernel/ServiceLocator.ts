type Type<T> = abstract new (...args: never[]) => T;
type Key<T> = Type<T> | string;

/** The objects that far-apart places share, found by their class or by a tag. */
class ServiceLocator {
  private readonly services = new Map<Key<unknown>, unknown>();

  /** Registers a service, in place of a former one. Gives a function that takes it away again. */
  put<T extends object>(key: Key<T>, service: T): () => void {
    this.services.set(key, service);
    return () => {
      if (this.services.get(key) === service) this.services.delete(key);
    };
  }

  find<T>(key: Key<T>): T {
    const service = this.maybe(key);
    if (service) return service;
    throw new Error(`${typeof key === "string" ? key : key.name} is not registered`);
  }

  maybe<T>(key: Key<T>): T | undefined {
    return this.services.get(key) as T | undefined;
  }
}

export const services = new ServiceLocator();
