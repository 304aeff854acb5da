/** A record that never changes: an edit is a copy, which views notice because it is another object. */
export abstract class ImmutableRecord {
  copyWith(changes: Partial<this>): this {
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this, changes);
  }
}
