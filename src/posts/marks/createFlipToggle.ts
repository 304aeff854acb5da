import { createOwnToggle } from "../../api/createOwnToggle";
import type { Toggle } from "../../kernel/Toggle";

/** Changes the mark, and gives its new state. */
type Flip<Details extends unknown[]> = (
  id: string,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/** The signed-in person's marks, for a call that takes no wish but turns the mark over. */
export function createFlipToggle<Details extends unknown[]>(
  name: string,
  flip: Flip<Details>,
): Toggle<Details> {
  return createOwnToggle<Details>(name, async (id, on, ...details) => {
    const settled = await flip(id, on, ...details);
    // It was set already: on another device, or by a request whose answer was lost.
    return settled === on ? settled : flip(id, on, ...details);
  });
}
