import type { Loaded } from "../kernel/Loaded";
import type { Price } from "./decide";

/** A price that the server tells together with other things. */
export const priceAmong = <Value>(
  loaded: Loaded<Value>,
  find: (value: Value) => number | undefined,
): Price => ({
  get value() {
    return loaded.value && find(loaded.value);
  },
  get error() {
    return loaded.error;
  },
  refresh: () => loaded.refresh(),
});
