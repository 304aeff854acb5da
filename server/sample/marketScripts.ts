/*
 * Fills the `market_scripts` collection with a fixed set of public scripts by sample people. The
 * data stays compact: tuples stand for characters, scenes and lines, and an episode has one scene.
 * addSampleMarketScripts walks the array once, derives ids, times and counts from position and
 * rating, and lets contentOf expand each entry into the nested content. The ids inside the content
 * all start with the script's own id, which keeps them apart from those of other scripts.
 */
import type { Backend } from "../Backend";
import type { MarketScript } from "../market/MarketScript";
import { SAMPLE_PEOPLE } from "./people";
import { pictureUrl } from "./resources";

/**
 * Taken by position, with the hole skipping the fourth person. Reordering SAMPLE_PEOPLE would
 * silently give these scripts to other authors.
 */
const [lin, chen, su, , yuan, xu] = SAMPLE_PEOPLE;
const HOUR_MS = 60 * 60_000;

interface SampleScript {
  author: { id: string };
  title: string;
  cover: string;
  genre: string;
  description: string;
  tags: string[];
  price: number;
  /**
   * The votes also feed downloadCount and viewCount, so changing them changes three figures.
   */
  rating: [score: number, votes: number];
  /**
   * Names must be unique within a script and match the speakers in `lines` exactly, because a line
   * finds its character by name.
   */
  characters: [name: string, role: string, description: string][];
  episodes: SampleEpisode[];
}

interface SampleEpisode {
  title: string;
  description: string;
  /** Where and when it plays, and what one sees. */
  scene: [location: string, timeOfDay: string, description: string];
  /**
   * In spoken order; the position becomes the number in the line's id.
   */
  lines: [character: string, words: string][];
}

/** The newest last. */
const SCRIPTS: SampleScript[] = [
  {
    author: yuan,
    title: "长安茶楼",
    cover: "script-teahouse",
    genre: "历史",
    description: "一间茶楼，三拨客人，各怀心事。说书人的惊堂木落下时，故事才刚刚开始。",
    tags: ["古风", "群像"],
    price: 12,
    rating: [4.8, 126],
    characters: [
      ["柳三娘", "主角", "茶楼掌柜，记得每位客人的口味，也记得他们说漏的话。"],
      ["裴照", "配角", "微服查案的年轻御史，不会喝茶。"],
    ],
    episodes: [
      {
        title: "第一壶：龙井",
        description: "雨天，陌生人点了一壶从不在菜单上的茶。柳三娘的手停了一停。",
        scene: ["长安茶楼大堂", "傍晚", "雨声压着说书声，灯笼一盏盏亮起。"],
        lines: [
          ["裴照", "听说这里有一种茶，只卖给赶路的人。"],
          ["柳三娘", "客官的鞋底是干的，可不像赶过路。"],
          ["裴照", "那便劳烦掌柜，先替我保密。"],
        ],
      },
      {
        title: "第二壶：空杯",
        description: "说书人不见了，桌上只留下一只倒扣的杯子。",
        scene: ["茶楼后院", "深夜", "月光照着井沿，井绳还在轻轻晃。"],
        lines: [
          ["柳三娘", "他从不倒扣杯子，除非有话要留。"],
          ["裴照", "杯底有字。"],
        ],
      },
    ],
  },
  {
    author: su,
    title: "合租守则第七条",
    cover: "script-rules",
    genre: "喜剧",
    description: "三个陌生人，一份写得过于认真的合租守则，和一只谁都不承认是自己养的猫。",
    tags: ["都市", "轻松", "猫"],
    price: 0,
    rating: [4.6, 342],
    characters: [
      ["唐豆", "主角", "守则起草人，违反守则最多的人。"],
      ["老魏", "配角", "夜班保安，白天说梦话破案。"],
    ],
    episodes: [
      {
        title: "猫是谁的",
        description: "凌晨五点，厨房传来一声猫叫，三扇门同时打开，又同时关上。",
        scene: ["合租屋客厅", "清晨", "沙发上多了一只橘猫，和半条不见了的鱼。"],
        lines: [
          ["唐豆", "守则第七条，禁止饲养宠物。"],
          ["老魏", "它没被饲养，它是自己来上班的。"],
          ["唐豆", "那它的工位为什么是我的枕头？"],
        ],
      },
    ],
  },
  {
    author: chen,
    title: "第十三帧",
    cover: "script-frame",
    genre: "悬疑",
    description: "剪辑师在一段婚礼录像里发现多出来的一帧。画面里的人，正看着镜头外的她。",
    tags: ["反转", "女性视角"],
    price: 19.9,
    rating: [4.9, 88],
    characters: [
      ["何青", "主角", "剪辑师，相信画面，不相信巧合。"],
      ["方野", "配角", "婚礼摄影师，坚称那天只开过一台机器。"],
    ],
    episodes: [
      {
        title: "多出来的一帧",
        description: "深夜的剪辑室，时间线上多了一格不该存在的画面。",
        scene: ["剪辑室", "深夜", "屏幕的蓝光映着何青的脸，她把同一秒拖了第九遍。"],
        lines: [
          ["何青", "你那天，到底有几台机器？"],
          ["方野", "一台。怎么了？"],
          ["何青", "那是谁，在拍你？"],
        ],
      },
      {
        title: "镜头背后",
        description: "何青回到婚礼现场，站到了那一帧的机位上。",
        scene: ["旧礼堂", "黄昏", "座椅蒙着白布，只有一把是干净的。"],
        lines: [
          ["何青", "从这里看过去，正好是我的座位。"],
          ["方野", "可你那天没有来。"],
        ],
      },
    ],
  },
  {
    author: xu,
    title: "最后一班星际公交",
    cover: "script-bus",
    genre: "科幻",
    description: "末班车司机每晚绕行三颗卫星，接走那些不想回家的人。",
    tags: ["治愈", "太空"],
    price: 8,
    rating: [4.7, 203],
    characters: [
      ["阿满", "主角", "公交司机，车上永远多备一条毯子。"],
      ["七号", "配角", "总在终点站前一站下车的小机器人。"],
    ],
    episodes: [
      {
        title: "终点前一站",
        description: "七号又按了下车铃。可是那一站，十年前就撤了。",
        scene: ["星际公交车厢", "夜", "窗外是缓慢转动的土星环，车厢里只剩两位。"],
        lines: [
          ["阿满", "这一站没有站台了。"],
          ["七号", "我知道。我只是想听您报一次站名。"],
        ],
      },
    ],
  },
  {
    author: lin,
    title: "灯塔来信",
    cover: "script-lighthouse",
    genre: "爱情",
    description: "守塔人的女儿每年收到一封没有署名的信。第十封信里，只有一张船票。",
    tags: ["海边", "书信"],
    price: 9.9,
    rating: [4.8, 157],
    characters: [
      ["小渔", "主角", "在灯塔长大，会看云识天气，不会道别。"],
      ["江予", "配角", "远洋船上的报务员，字写得比话说得多。"],
    ],
    episodes: [
      {
        title: "第十封信",
        description: "台风过后的清晨，邮差送来一只被海水泡皱的信封。",
        scene: ["灯塔脚下", "清晨", "海面平得像一张刚铺好的纸。"],
        lines: [
          ["小渔", "这次怎么一个字也没写？"],
          ["江予", "因为这一次，我想当面念给你听。"],
        ],
      },
    ],
  },
];

export function addSampleMarketScripts({ store, clock }: Backend): void {
  const scripts = store.collection<MarketScript>("market_scripts");
  // The position gives both the id and the age, so inserting a script anywhere but at the end
  // renumbers those after it.
  for (const [index, script] of SCRIPTS.entries()) {
    const { author, title, genre, description, tags, price } = script;
    const id = `market-script-${index + 1}`;
    // With five scripts, the first is dated 5 * 20 = 100 hours back and the last 20 hours back, so
    // even the newest lies in the past.
    const createdAt = clock() - (SCRIPTS.length - index) * 20 * HOUR_MS;
    // A rating of [4.8, 126] becomes a score of 4.8 with 126 votes, and from those votes 126 * 3 =
    // 378 downloads and 126 * 20 = 2520 views.
    const [rating, ratingCount] = script.rating;
    scripts.put({
      id,
      ownerId: author.id,
      isPublic: true,
      title,
      genre,
      description,
      tags,
      price,
      coverUrl: pictureUrl(script.cover),
      content: contentOf(id, script, createdAt),
      rating,
      ratingCount,
      downloadCount: ratingCount * 3,
      viewCount: ratingCount * 20,
      createdAt,
      updatedAt: createdAt,
    });
  }
}

/** In the form in which the app writes a script. */
function contentOf(id: string, script: SampleScript, createdAt: number): MarketScript["content"] {
  // These three are stored in the content as well as on the market entry, both times from the same
  // source.
  const { title, description, genre } = script;
  // One pair of times serves the script, its characters and its episodes, and equals the market
  // entry's createdAt.
  const times = { createdAt, updatedAt: createdAt };
  const characters = script.characters.map(([name, role, text], index) => ({
    id: `${id}-character-${index + 1}`,
    name,
    role,
    description: text,
    tags: [],
    ...times,
  }));
  // Takes the first character with exactly this name and gives undefined if there is none. It
  // reads the finished `characters`, so that array has to be built before the episodes.
  const characterId = (name: string) => characters.find((one) => one.name === name)?.id;

  const episodes = script.episodes.map((episode, index) => {
    const episodeId = `${id}-episode-${index + 1}`;
    // Called `stage` here because `description` already holds the script's own text; it becomes
    // the scene's description in the returned episode.
    const [location, timeOfDay, stage] = episode.scene;
    const dialogues = episode.lines.map(([characterName, content], line) => ({
      id: `${episodeId}-line-${line + 1}`,
      characterId: characterId(characterName),
      characterName,
      content,
    }));
    // The number is fixed at 1 since a SampleEpisode holds a single scene. Line ids hang on the
    // episode, not on the scene: the very first line is `market-script-1-episode-1-line-1`.
    const scene = { id: `${episodeId}-scene-1`, sceneNumber: 1, location, timeOfDay, dialogues };
    return {
      id: episodeId,
      episodeNumber: index + 1,
      title: episode.title,
      description: episode.description,
      scenes: [{ ...scene, description: stage }],
      ...times,
    };
  });
  return { id, title, description, genre, characters, episodes, ...times };
}
