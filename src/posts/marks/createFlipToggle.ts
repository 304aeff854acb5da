import { session } from "../../api/Session";
import { Toggle } from "../../kernel/Toggle";

/** Changes the mark, and gives its new state. */
type Flip<Details extends unknown[]> = (
  id: string,
  on: boolean,
  ...details: Details
) => Promise<boolean>;

/** The signed-in person's marks, for a call that takes no wish but turns the mark over. */
export function createFlipToggle<Details extends unknown[]>(flip: Flip<Details>): Toggle<Details> {
  const toggle = new Toggle<Details>(async (id, on, ...details) => {
    const settled = await flip(String(id), on, ...details);
    // It was set already: on another device, or by a request whose answer was lost.
    return settled === on ? settled : flip(String(id), on, ...details);
  });
  session.onPersonChange(() => toggle.clear());
  return toggle;
}
