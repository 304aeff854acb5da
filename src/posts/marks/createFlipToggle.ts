import { createOwnToggle } from "../../api/createOwnToggle";
import type { Toggle } from "../../kernel/Toggle";

/** Changes the mark, and gives its new state. */
type Flip<Details extends unknown[]> = (
  id: string,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/** The signed-in person's marks, for a call that can't set or remove a mark, but only turns it over. */
export function createFlipToggle<Details extends unknown[]>(
  name: string,
  flip: Flip<Details>,
): Toggle<Details> {
  return createOwnToggle<Details>(name, async (id, on, ...details) => {
    const settled = await flip(id, on, ...details);
    // If that went the wrong way, the mark was set already, by another device or a request whose answer was
    // lost. Turns it back.
    return settled === on ? settled : flip(id, on, ...details);
  });
}
