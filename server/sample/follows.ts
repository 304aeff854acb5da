/*
 * Links the sample people and their neighbours by follows. Among the sample people the follows are
 * fixed, with remarks added; those of the neighbours are rolled with Dice. Follows by neighbours
 * and the fixed ones are also announced through news.
 */
import type { Backend } from "../Backend";
import { Dice } from "../media/Dice";
import { NEIGHBOURS } from "./neighbours";
import { residentNamed, SAMPLE_PEOPLE } from "./people";

const DAY_MS = 24 * 60 * 60_000;

const [lin, chen, su, zhou, yuan, xu] = SAMPLE_PEOPLE;

const FOLLOWS = [
  [xu, yuan],
  [lin, yuan],
  [chen, zhou],
  [su, xu],
  [lin, chen],
  [chen, lin],
  [su, lin],
] as const;

/** The names that people give others. Only whoever gave a name sees it. */
const REMARKS = [
  [lin, yuan, "阿远老师"],
  [lin, chen, "分镜师陈屿"],
  [chen, lin, "晚晚"],
  [su, lin, "隔壁编剧"],
  [su, xu, "画森林的知夏"],
  [chen, zhou, "配乐周"],
] as const;

export function addSampleFollows({ news, relations }: Backend): void {
  for (const [fan, followed] of FOLLOWS) {
    relations.follow(fan.id, followed.id);
    news.follow(true, fan, followed.id);
  }
  for (const [reader, person, name] of REMARKS) relations.setRemark(reader.id, person.id, name);
}

export function addNeighbourFollows({ clock, news, relations }: Backend): void {
  const names = [...SAMPLE_PEOPLE, ...NEIGHBOURS].map(({ name }) => name);
  for (const { name } of NEIGHBOURS) {
    const dice = new Dice(name);
    // The sample people stand first in names, so a rank below their number marks one of them. They
    // are followed with a chance of 0.6, other neighbours with 0.2, and nobody follows themselves.
    for (const [rank, other] of names.entries())
      if (other !== name && dice.chance(rank < SAMPLE_PEOPLE.length ? 0.6 : 0.2)) {
        const [fan, followed] = [residentNamed(name), residentNamed(other)];
        relations.follow(fan.id, followed.id);
        // Dates the news 3 to 40 days back, so it doesn't all arrive at once.
        news.follow(true, fan, followed.id, clock() - dice.between(3, 40) * DAY_MS);
      }
  }
  for (const { id } of SAMPLE_PEOPLE) {
    const dice = new Dice(id);
    // These follows are recorded without any news.
    for (const { name } of NEIGHBOURS)
      if (dice.chance(0.3)) relations.follow(id, residentNamed(name).id);
  }
}
