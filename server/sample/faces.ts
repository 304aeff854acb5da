/*
 * Puts a fixed list of faces into the store, each owned by a sample resident. A face's place in
 * the list decides both its id and its age, and its pictures are registered with facePictures,
 * whose results become the image URLs. The records are written straight into the faces collection,
 * with dates that lie in the past.
 */
import type { Backend } from "../Backend";
import type { Face } from "../market/Face";
import { residentNamed } from "./people";

/**
 * 41 hours rather than whole days, so that neighbouring faces also differ in their time of day, by
 * 17 hours.
 */
const APART_MS = 41 * 60 * 60_000;

/**
 * The part of a face that is written by hand; addSampleFaces supplies the id, the owner's id, the
 * image URLs and the dates.
 */
type SampleFace = Pick<Face, "name" | "description" | "profession" | "tags" | "price"> & {
  /**
   * The name of a resident, not an id. It is looked up with residentNamed while the faces are
   * added, so it must be spelt as it is there.
   */
  owner: string;
  /** `name` and `count` stand for the portraits `cast-name-1`, `cast-name-2` and so on in `media/pictures/`. */
  pictures: [name: string, count: number];
  /**
   * Left out, it means true. One face in the list, the seventeenth, sets it to false and so is
   * kept private.
   */
  isPublic?: boolean;
};

/** The newest last. */
const FACES: SampleFace[] = [
  {
    owner: "江南的阿远",
    name: "裴照",
    description: "微服查案的年轻御史。眉眼端正，一看就不会说谎，所以总被人看穿。",
    profession: "御史",
    tags: ["古风", "正气"],
    price: 6,
    pictures: ["censor", 1],
  },
  {
    owner: "韩老师讲光影",
    name: "许文远",
    description: "教语文的班主任，方框眼镜，针织背心，粉笔总放在左边口袋。",
    profession: "教师",
    tags: ["校园", "温和"],
    price: 0,
    pictures: ["teacher", 1],
  },
  {
    owner: "苏小满",
    name: "老魏",
    description: "夜班保安，小胡子，帽子从不戴歪。能演喜剧，也能演最后说出真相的人。",
    profession: "保安",
    tags: ["现代", "喜剧"],
    price: 0,
    pictures: ["guard", 2],
  },
  {
    owner: "周一鸣",
    name: "程一诺",
    description: "总坐最后一排的转学生，书包里装着口琴，笑的时候先低头。",
    profession: "高中生",
    tags: ["校园", "少年"],
    price: 0,
    pictures: ["harmonica", 2],
  },
  {
    owner: "许知夏",
    name: "小铃",
    description: "守着神社铃铛的猫耳少女，尾巴藏得住，耳朵藏不住。",
    profession: "守铃人",
    tags: ["二次元", "元气"],
    price: 4.5,
    pictures: ["bell", 2],
  },
  {
    owner: "清晨六点半",
    name: "罗启明",
    description: "白发、金丝眼镜、细布西装，做了四十年企业，说话仍然很慢。",
    profession: "创始人",
    tags: ["商务", "长者"],
    price: 8,
    pictures: ["founder", 1],
  },
  {
    owner: "一只江湖猫",
    name: "贺长风",
    description: "走了一辈子镖的老镖头，左脸一道旧疤，胡子比刀还有名。",
    profession: "镖头",
    tags: ["古风", "江湖"],
    price: 9.9,
    pictures: ["escort", 2],
  },
  {
    owner: "陈屿",
    name: "何青",
    description: "金边眼镜、高马尾，看画面比看人仔细。适合悬疑和职场。",
    profession: "剪辑师",
    tags: ["现代", "冷静"],
    price: 7,
    pictures: ["editor", 2],
  },
  {
    owner: "小鹿慢慢走",
    name: "林小鹿",
    description: "两条辫子、红发带的班长，记得全班的生日，也记得谁没交作业。",
    profession: "高中生",
    tags: ["校园", "认真"],
    price: 3,
    pictures: ["monitor", 2],
  },
  {
    owner: "林晚晴",
    name: "江予",
    description: "海风吹黑的报务员，穿白色高领毛衣，话少，字好看。",
    profession: "报务员",
    tags: ["现代", "海边"],
    price: 5,
    pictures: ["sailor", 2],
  },
  {
    owner: "何以秋",
    name: "姜小米",
    description: "第一天上班的实习生，黄色发夹，眼睛比谁都圆。逆袭剧从这里开始。",
    profession: "实习生",
    tags: ["商务", "新人"],
    price: 0,
    pictures: ["intern", 2],
  },
  {
    owner: "江南的阿远",
    name: "柳三娘",
    description: "茶楼掌柜，红衣金簪，笑意只到嘴角，唇边一颗小痣。",
    profession: "掌柜",
    tags: ["古风", "明艳"],
    price: 12,
    pictures: ["innkeeper", 2],
  },
  {
    owner: "夜航船长",
    name: "夜刃",
    description: "银发红瞳的守夜人，铠甲上有一道修不好的裂痕。",
    profession: "守夜人",
    tags: ["二次元", "冷峻"],
    price: 15,
    pictures: ["nightblade", 2],
  },
  {
    owner: "苏小满",
    name: "唐豆",
    description: "一头卷发，满脸雀斑，表情比台词多。三张脸三种心情。",
    profession: "自由职业",
    tags: ["现代", "喜剧"],
    price: 3,
    pictures: ["tangdou", 3],
  },
  {
    owner: "阿川骑行记",
    name: "宋野",
    description: "校队前锋，发带是白的，膝盖是破的，输球也笑。",
    profession: "高中生",
    tags: ["校园", "热血"],
    price: 2.5,
    pictures: ["striker", 2],
  },
  {
    owner: "周一鸣",
    name: "弥音",
    description: "粉色双马尾的虚拟歌手，只会唱别人忘掉的歌。",
    profession: "歌手",
    tags: ["二次元", "偶像"],
    price: 9.9,
    pictures: ["idol", 3],
  },
  {
    owner: "林晚晴",
    name: "小渔",
    description: "《灯塔来信》的女主角，还没想好要不要公开。",
    tags: ["现代", "海边"],
    price: 0,
    pictures: ["islander", 1],
    isPublic: false,
  },
  {
    owner: "许知夏",
    name: "零七",
    description: "会做梦的仿生人，耳机里播放着出厂前录下的雨声。",
    profession: "仿生人",
    tags: ["二次元", "科幻"],
    price: 6.6,
    pictures: ["android", 2],
  },
  {
    owner: "阿禾",
    name: "周念",
    description: "短发、爱穿白衬衫，下班路上会买一束花。",
    profession: "花店主",
    tags: ["现代", "治愈"],
    price: 0,
    pictures: ["florist", 2],
  },
  {
    owner: "陈屿",
    name: "顾言",
    description: "西装笔挺，话不多，每句都算数。",
    profession: "律师",
    tags: ["商务", "冷静"],
    price: 12.5,
    pictures: ["lawyer", 2],
  },
  {
    owner: "半亩茶田",
    name: "阿蘅",
    description: "药铺里长大的姑娘，鬓边别着三朵白花，笑起来眼睛弯弯。",
    profession: "医女",
    tags: ["古风", "温柔"],
    price: 0,
    pictures: ["herbalist", 2],
  },
  {
    owner: "林晚晴",
    name: "沈知微",
    description: "米白西装，长卷发，开会时从不看手表，别人看。",
    profession: "总裁",
    tags: ["商务", "大女主"],
    price: 18,
    pictures: ["director", 2],
  },
  {
    owner: "许知夏",
    name: "星野",
    description: "来自发光森林的信使，尖耳朵会跟着心情动。",
    profession: "信使",
    tags: ["二次元", "奇幻"],
    price: 3,
    pictures: ["courier", 2],
  },
  {
    owner: "一只江湖猫",
    name: "沈云舟",
    description: "眉目清冷的年轻剑客，玉簪束发，适合江湖与朝堂。",
    profession: "剑客",
    tags: ["古风", "冷峻"],
    price: 9.9,
    pictures: ["swordsman", 2],
  },
  {
    owner: "江南的阿远",
    name: "昭宁公主",
    description: "凤冠很重，她戴得很稳。端庄、落泪、下旨，各有一张。",
    profession: "公主",
    tags: ["古风", "华贵"],
    price: 22,
    pictures: ["princess", 3],
  },
];

/**
 * Ids count from 1 and follow the place in the list: the first face is `face-1`, the last of the
 * 25 `face-25`. Putting a new one in the middle would give every later face another id, so new
 * faces belong at the end.
 */
const idAt = (index: number) => `face-${index + 1}`;
/**
 * Numbers the portraits from 1: `["tangdou", 3]` gives `cast-tangdou-1`, `cast-tangdou-2` and
 * `cast-tangdou-3`. The count has to agree with the portraits there are, since nothing here looks
 * for them.
 */
const namesOf = ([picture, count]: readonly [string, number]) =>
  Array.from({ length: count }, (_, at) => `cast-${picture}-${at + 1}`);

export function addSampleFaces({ store, clock, facePictures }: Backend): void {
  const faces = store.collection<Face>("faces");
  for (const [index, sample] of FACES.entries()) {
    // Takes out what isn't stored in this form: the owner's name becomes an id and the pictures
    // become URLs. The rest goes into the record unchanged, so a field added to SampleFace ends up
    // there too.
    const { owner, pictures, isPublic = true, ...face } = sample;
    const ownerId = residentNamed(owner).id;
    // The newest face, at index 24 of 25, is 25 - 24 - 0.7 = 0.3 steps old, about 12 hours; the
    // first is 24.3 steps old, about 41 days. Subtracting less than 1 keeps even the newest in the
    // past, and a face added at the end makes all the others one step older.
    const createdAt = clock() - (FACES.length - index - 0.7) * APART_MS;
    // The spread comes first, so the fields worked out here win over any of the same name in the
    // sample. Both dates are equal, as for a face that has not been edited since.
    faces.put({
      ...face,
      id: idAt(index),
      ownerId,
      isPublic,
      imageUrls: namesOf(pictures).map((name) => facePictures.addSample(ownerId, name)),
      createdAt,
      updatedAt: createdAt,
    });
  }
}
