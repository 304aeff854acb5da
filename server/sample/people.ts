/*
 * Defines who lives in the sample data and creates their accounts. The written-out sample people
 * and the neighbours, who get generated ids and phone numbers, go into one map by name, through
 * which residentNamed serves other modules. settle turns either group into accounts. The map is
 * complete once the module has loaded, whether or not the accounts have been added.
 */
import type { Backend } from "../Backend";
import { hashPassword } from "../people/passwords";
import { NEIGHBOURS } from "./neighbours";
import { pictureUrl, placeNamed } from "./resources";

export const SAMPLE_PASSWORD = "nimbo2025";
/**
 * Hashed once while the module loads and shared by all sample accounts; importing modules wait for
 * it.
 */
const passwordHash = await hashPassword(SAMPLE_PASSWORD);

export interface Resident {
  readonly id: string;
  readonly phone: string;
  readonly name: string;
  readonly bio: string;
  readonly city: string;
  readonly face: string;
  readonly background: string;
}

/**
 * The length matters: the neighbours' numbers start after it, so a seventh person here would shift
 * all their ids and phones.
 */
export const SAMPLE_PEOPLE = [
  {
    id: "10000000-0000-4000-8000-000000000001",
    phone: "13800000001",
    name: "林晚晴",
    city: "杭州",
    face: "face-01",
    background: "canal-night",
    bio: "写故事的人，住在有海的城市。",
  },
  {
    id: "10000000-0000-4000-8000-000000000002",
    phone: "13800000002",
    name: "陈屿",
    city: "上海",
    face: "face-02",
    background: "sea-dusk",
    bio: "分镜师，收集每一种蓝色。",
  },
  {
    id: "10000000-0000-4000-8000-000000000003",
    phone: "13800000003",
    name: "苏小满",
    city: "杭州",
    face: "face-03",
    background: "stage-still",
    bio: "短剧爱好者，周末剪片。",
  },
  {
    id: "10000000-0000-4000-8000-000000000004",
    phone: "13800000004",
    name: "周一鸣",
    city: "杭州",
    face: "face-04",
    background: "room-blue",
    bio: "配乐人。先有声音，后有画面。",
  },
  {
    id: "10000000-0000-4000-8000-000000000005",
    phone: "13800000005",
    name: "江南的阿远",
    city: "绍兴",
    face: "face-16",
    background: "moon-gate-autumn",
    bio: "古风短剧编剧，茶比酒好。",
  },
  {
    id: "10000000-0000-4000-8000-000000000006",
    phone: "13800000006",
    name: "许知夏",
    city: "成都",
    face: "face-06",
    background: "bamboo",
    bio: "用 AI 画会发光的森林。",
  },
] as const satisfies readonly Resident[];

const neighbours = NEIGHBOURS.map((neighbour, index): Resident => {
  // With six sample people the first neighbour gets 07. Two digits keep the id's last group at 12
  // characters, which holds up to number 99.
  const number = String(index + SAMPLE_PEOPLE.length + 1).padStart(2, "0");
  const id = `10000000-0000-4000-8000-0000000000${number}`;
  return { ...neighbour, id, phone: `138000000${number}` };
});

/**
 * Uses `residents` before its declaration, which works because the body runs only when called,
 * after the module has loaded.
 */
export const isSampleAccount = ({ id }: { id: string }): boolean =>
  [...residents.values()].some((resident) => resident.id === id);

const YEAR_MS = 365 * 24 * 60 * 60_000;

/**
 * If two people shared a name, the later one would replace the earlier.
 */
const residents = new Map<string, Resident>(
  [...SAMPLE_PEOPLE, ...neighbours].map((person) => [person.name, person]),
);

export function residentNamed(name: string): Resident {
  const resident = residents.get(name);
  if (!resident) throw new Error(`Nobody here is called ${name}`);
  return resident;
}

export const addSamplePeople = (backend: Backend) => settle(SAMPLE_PEOPLE, backend);
export const addSampleNeighbours = (backend: Backend) => settle(neighbours, backend);

function settle(people: readonly Resident[], { accounts, clock }: Backend): void {
  for (const { city, face, background, ...person } of people) {
    const region = placeNamed(city).province;
    accounts.add(
      accounts.draft(person.phone, {
        ...person,
        region,
        createdAt: clock() - YEAR_MS,
        avatarUrl: pictureUrl(face),
        backgroundUrl: pictureUrl(background),
        passwordHash,
      }),
    );
  }
}
