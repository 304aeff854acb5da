/** Turns one class of record into plain fields and back, so that a box can hold it. */
export interface RecordAdapter<T extends object = object, Fields = unknown> {
  /** Marks the record in storage: never change or reuse it. */
  readonly typeId: number;
  readonly record: abstract new (...args: never[]) => T;
  write(record: T): Fields;
  read(fields: Fields): T;
}
