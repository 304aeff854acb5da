import type { Account } from "../Accounts";
import type { Backend } from "../Backend";
import { hashPassword } from "../passwords";

export const SAMPLE_PASSWORD = "nimbo2025";

export const SAMPLE_PEOPLE = [
  {
    id: "10000000-0000-4000-8000-000000000001",
    phone: "13800000001",
    name: "林晚晴",
    bio: "写故事的人，住在有海的城市。",
  },
  {
    id: "10000000-0000-4000-8000-000000000002",
    phone: "13800000002",
    name: "陈屿",
    bio: "分镜师，收集每一种蓝色。",
  },
  {
    id: "10000000-0000-4000-8000-000000000003",
    phone: "13800000003",
    name: "苏小满",
    bio: "短剧爱好者，周末剪片。",
  },
  {
    id: "10000000-0000-4000-8000-000000000004",
    phone: "13800000004",
    name: "周一鸣",
    bio: "配乐人。先有声音，后有画面。",
  },
  {
    id: "10000000-0000-4000-8000-000000000005",
    phone: "13800000005",
    name: "江南的阿远",
    bio: "古风短剧编剧，茶比酒好。",
  },
  {
    id: "10000000-0000-4000-8000-000000000006",
    phone: "13800000006",
    name: "许知夏",
    bio: "用 AI 画会发光的森林。",
  },
] as const satisfies Partial<Account>[];

export function addSamplePeople({ accounts }: Backend): void {
  const passwordHash = hashPassword(SAMPLE_PASSWORD);
  for (const person of SAMPLE_PEOPLE) {
    const avatarUrl = `/media/art/person-${person.id.at(-1)}.svg?w=240&h=240`;
    accounts.add(accounts.draft(person.phone, { ...person, avatarUrl, passwordHash }));
  }
}
