/*
 * Notes a purchase on the phone and takes the ware out of the cart. Only scripts are listed, so
 * `wasBoughtHere` is false for every other type.
 */
import { cart, type Ware } from "../../saved/CartController";
import { OwnedList } from "../../saved/OwnedList";

/** For servers that don't tell which scripts a person has bought. */
const boughtScripts = new OwnedList("bought_scripts", (record) => ({ id: record.text("id") }));

export async function noteBought({ id, type }: Ware): Promise<void> {
  await Promise.all([type === "script" && noteScript(id), cart.removeFromCart(id, type)]);
}

export function wasBoughtHere({ id, type }: Ware): boolean {
  return type === "script" && boughtScripts.read().some((script) => script.id === id);
}

function noteScript(id: string): Promise<void> {
  // Removes an earlier entry with this id first, so a script noted twice is listed once, at the
  // end.
  return boughtScripts.change((scripts) => [...scripts.filter((each) => each.id !== id), { id }]);
}
