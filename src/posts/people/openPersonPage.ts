import type { KnownPerson } from "../../api/Person";
import { segment } from "../../api/request";
import { session } from "../../api/Session";
import { Destination } from "../../kernel/Destination";
import { pages } from "../../kernel/PageStack";

/** Somebody else's page. Name and picture show until the server tells them. */
export const personPage = new Destination<KnownPerson>(
  ({ id }) => `/other-person-home?userId=${segment(id)}`,
);

/** Opens somebody's page, or one's own. */
export function openPersonPage(person: KnownPerson): void {
  if (!person.id) return;
  if (person.id === session.currentUser?.id) void pages.open("/my/profile");
  else void personPage.open(person);
}
