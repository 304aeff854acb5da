import type { Backend } from "../Backend";
import type { Notice } from "../Notice";
import { SAMPLE_PEOPLE } from "./people";

const [lin, chen, su] = SAMPLE_PEOPLE;
const HOUR_MS = 60 * 60_000;

type SampleNotice = Omit<Notice, "id" | "createdAt" | "isRead"> & { hoursAgo: number };

const NOTICES: SampleNotice[] = [
  {
    accountId: lin.id,
    kind: "system",
    title: "欢迎来到澜朵",
    content: "写下第一个故事，让它动起来。",
    hoursAgo: 72,
  },
  {
    accountId: lin.id,
    kind: "user_follow",
    fromAccountId: chen.id,
    title: chen.name,
    content: "关注了你",
    hoursAgo: 26,
  },
  {
    accountId: lin.id,
    kind: "user_follow",
    fromAccountId: su.id,
    title: su.name,
    content: "关注了你",
    hoursAgo: 3,
  },
  {
    accountId: chen.id,
    kind: "system",
    title: "欢迎来到澜朵",
    content: "写下第一个故事，让它动起来。",
    hoursAgo: 48,
  },
];

export function addSampleNotices({ store, clock }: Backend): void {
  const notices = store.collection<Notice>("notices");
  for (const [index, { hoursAgo, ...notice }] of NOTICES.entries())
    notices.put({
      ...notice,
      id: `sample-${index + 1}`,
      createdAt: clock() - hoursAgo * HOUR_MS,
      isRead: false,
    });
}
