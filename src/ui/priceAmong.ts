import { observe } from "mobx";
import { Loaded } from "../kernel/Loaded";

/** Makes a `Loaded` for a price that the server sends together with other values. */
export function priceAmong<Value>(
  loaded: Loaded<Value>,
  find: (value: Value) => number | undefined,
): Loaded<number | undefined> {
  const read = (value: Value | undefined) => value && find(value);
  const price = new Loaded(async () => {
    await loaded.refresh();
    if (loaded.error !== undefined) throw loaded.error;
    return read(loaded.value);
  });
  observe(loaded, "value", ({ newValue }) => price.set(read(newValue)));
  price.set(read(loaded.value));
  return price;
}
