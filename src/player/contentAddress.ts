/*
 * Makes an object URL for the content, valid until `source` ends.
 */
import type { Scope } from "../kernel/Scope";

export function contentAddress(content: Blob | MediaSource, source: Scope): string {
  const address = URL.createObjectURL(content);
  source.add(() => URL.revokeObjectURL(address));
  return address;
}
