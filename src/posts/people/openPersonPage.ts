import { isMe } from "../../api/isMe";
import type { KnownPerson } from "../../api/Person";
import { segment } from "../../api/request";
import { Destination } from "../../kernel/Destination";
import { pages } from "../../kernel/PageStack";

/** Shows the given name and picture until the profile is loaded. */
export const personPage = new Destination<KnownPerson>(
  ({ id }) => `/other-person-home?userId=${segment(id)}`,
);

export function openPersonPage(person: KnownPerson): void {
  if (!person.id) return;
  if (isMe(person.id)) void pages.open("/my/profile");
  else void personPage.open(person);
}
