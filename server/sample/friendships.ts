/*
 * Gives the sample people and neighbours their follow relations. Each follower gets its own dice,
 * made from the follower's name or id. Only follows by neighbours also go to news, dated 3 to 40
 * days back.
 */
import type { Backend } from "../Backend";
import { Dice } from "../media/Dice";
import { NEIGHBOURS } from "./neighbours";
import { residentNamed, SAMPLE_PEOPLE } from "./people";

const DAY_MS = 24 * 60 * 60_000;

/** Lets the neighbours follow each other, and those whom many know. */
export function addSampleFriendships({ clock, news, relations }: Backend): void {
  const names = [...SAMPLE_PEOPLE, ...NEIGHBOURS].map(({ name }) => name);
  for (const { name } of NEIGHBOURS) {
    const dice = new Dice(name);
    // SAMPLE_PEOPLE were spread into names first, so ranks 0 to 5 get the 0.6 chance.
    for (const [rank, other] of names.entries())
      if (other !== name && dice.chance(rank < SAMPLE_PEOPLE.length ? 0.6 : 0.2)) {
        const [fan, followed] = [residentNamed(name), residentNamed(other)];
        relations.follow(fan.id, followed.id);
        news.follow(true, fan, followed.id, clock() - dice.between(3, 40) * DAY_MS);
      }
  }
  for (const { id } of SAMPLE_PEOPLE) {
    const dice = new Dice(id);
    for (const { name } of NEIGHBOURS)
      if (dice.chance(0.3)) relations.follow(id, residentNamed(name).id);
  }
}
