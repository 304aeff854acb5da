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

/** What some call others, for themselves only. */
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
