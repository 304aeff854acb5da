/**
 * Changes a record by copying it, keeping its prototype but skipping its constructor.
 */
export abstract class ImmutableRecord {
  copyWith(changes: Partial<this>): this {
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this, changes);
  }
}
