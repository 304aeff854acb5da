import type { Backend } from "../Backend";
import type { Face } from "../market/Face";
import { SAMPLE_PEOPLE } from "./people";
import { pictureUrl } from "./resources";

const [lin, chen, su, zhou, yuan, xu] = SAMPLE_PEOPLE;
const HOUR_MS = 60 * 60_000;

type SampleFace = Pick<Face, "name" | "description" | "profession" | "tags" | "price"> & {
  owner: { id: string };
  isPublic?: boolean;
};

/** The newest last. */
const FACES: SampleFace[] = [
  {
    owner: yuan,
    name: "沈云舟",
    description: "眉目清冷的年轻剑客，适合江湖与朝堂。",
    profession: "剑客",
    tags: ["古风", "冷峻"],
    price: 9.9,
  },
  {
    owner: yuan,
    name: "阿蘅",
    description: "药铺里长大的姑娘，笑起来有两个酒窝。",
    profession: "医女",
    tags: ["古风", "温柔"],
    price: 6,
  },
  {
    owner: su,
    name: "周念",
    description: "短发、爱穿白衬衫，下班路上会买一束花。",
    profession: "编辑",
    tags: ["现代", "治愈"],
    price: 0,
  },
  {
    owner: zhou,
    name: "程一诺",
    description: "总坐最后一排的转学生，书包里装着口琴。",
    profession: "高中生",
    tags: ["校园", "少年"],
    price: 0,
  },
  {
    owner: chen,
    name: "顾言",
    description: "西装笔挺，话不多，每句都算数。",
    profession: "律师",
    tags: ["商务", "现代"],
    price: 12.5,
  },
  {
    owner: xu,
    name: "星野",
    description: "来自发光森林的信使，耳朵会跟着心情动。",
    profession: "信使",
    tags: ["二次元", "奇幻"],
    price: 3,
  },
  {
    owner: lin,
    name: "小渔",
    description: "《灯塔来信》的女主角，还没想好要不要公开。",
    tags: ["现代", "海边"],
    price: 0,
    isPublic: false,
  },
];

export function addSampleFaces({ store, clock }: Backend): void {
  const faces = store.collection<Face>("faces");
  for (const [index, { owner, isPublic = true, ...face }] of FACES.entries()) {
    const id = `face-${index + 1}`;
    const createdAt = clock() - (FACES.length - index) * 9 * HOUR_MS;
    faces.put({
      ...face,
      id,
      ownerId: owner.id,
      isPublic,
      imageUrls: [pictureUrl(`cast-${index + 1}`)],
      createdAt,
      updatedAt: createdAt,
    });
  }
}
