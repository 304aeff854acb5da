import { createOwnToggle } from "../../api/createOwnToggle";
import type { Toggle } from "../../kernel/Toggle";

/** Switches the mark to its other state, and gives the new state. `on` is the state that the person wants. */
type Flip<Details extends unknown[]> = (
  id: string,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/** For marks such as likes, whose request can only switch a mark to its other state. */
export function createFlipToggle<Details extends unknown[]>(
  name: string,
  flip: Flip<Details>,
): Toggle<Details> {
  return createOwnToggle<Details>(name, async (id, on, ...details) => {
    const settled = await flip(id, on, ...details);
    // If another device had already made the change, this request has undone it. A second one makes it again.
    return settled === on ? settled : flip(id, on, ...details);
  });
}
