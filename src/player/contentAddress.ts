import type { Scope } from "../kernel/Scope";

/** An address in this page, for as long as the source lasts. */
export function contentAddress(content: Blob | MediaSource, source: Scope): string {
  const address = URL.createObjectURL(content);
  source.add(() => URL.revokeObjectURL(address));
  return address;
}
