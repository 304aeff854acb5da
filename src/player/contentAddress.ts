import type { Scope } from "../kernel/Scope";

/** Creates an address for data in memory, which is valid until `source` ends. */
export function contentAddress(content: Blob | MediaSource, source: Scope): string {
  const address = URL.createObjectURL(content);
  source.add(() => URL.revokeObjectURL(address));
  return address;
}
