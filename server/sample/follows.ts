import type { Backend } from "../Backend";
import { SAMPLE_PEOPLE } from "./people";

const [lin, chen, su, zhou, yuan, xu] = SAMPLE_PEOPLE;

/** Who follows whom, the oldest first. */
const FOLLOWS = [
  [xu, yuan],
  [lin, yuan],
  [chen, zhou],
  [su, xu],
  [lin, chen],
  [chen, lin],
  [su, lin],
] as const;

export function addSampleFollows({ news, relations }: Backend): void {
  for (const [fan, followed] of FOLLOWS) {
    relations.follow(fan.id, followed.id);
    news.follow(true, fan, followed.id);
  }
}
