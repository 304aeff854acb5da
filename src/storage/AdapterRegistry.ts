import type { RecordAdapter } from "./RecordAdapter";

function isPlain(value: object): boolean {
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

function mapFields(fields: object, copy: (value: unknown) => unknown): object {
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, copy(value)]));
}

/**
 * Copies values into their stored form and back. A record is stored as a Map from its type id to
 * its fields: plain values hold no Maps, so the two can't be mistaken.
 */
export class AdapterRegistry {
  private readonly byTypeId = new Map<unknown, RecordAdapter>();
  private readonly byRecord = new Map<unknown, RecordAdapter>();

  register(adapter: RecordAdapter): void {
    if (this.byTypeId.has(adapter.typeId))
      throw new Error(`Type id ${adapter.typeId} is already registered`);
    this.byTypeId.set(adapter.typeId, adapter);
    this.byRecord.set(adapter.record, adapter);
  }

  readonly pack = (value: unknown): unknown => {
    if (typeof value === "function") throw new TypeError("A box can't hold a function");
    if (typeof value !== "object" || value === null) return value;
    if (Array.isArray(value)) return value.map(this.pack);
    if (isPlain(value)) return mapFields(value, this.pack);

    const adapter = this.byRecord.get(value.constructor);
    if (!adapter) throw new TypeError(`A box can't hold a ${value.constructor.name}`);
    return new Map([[adapter.typeId, this.pack(adapter.write(value))]]);
  };

  readonly unpack = (stored: unknown): unknown => {
    if (typeof stored !== "object" || stored === null) return stored;
    if (Array.isArray(stored)) return stored.map(this.unpack);
    if (!(stored instanceof Map)) return mapFields(stored, this.unpack);

    const [[typeId, fields]] = stored as unknown as [[unknown, unknown]];
    const adapter = this.byTypeId.get(typeId);
    if (!adapter) throw new Error(`No adapter for records of type ${String(typeId)}`);
    return adapter.read(this.unpack(fields));
  };
}

/** The adapters that all boxes use. */
export const adapters = new AdapterRegistry();
