import type { Backend } from "../Backend";
import { SCOPE } from "../posts/Post";
import { SAMPLE_PEOPLE } from "./people";
import { filmCoverUrl, filmUrl, pictureUrl } from "./resources";

const HOUR_MS = 60 * 60_000;

const IMAGES = [
  { title: "湖边的樱花", look: "cherry", prompt: "湖边樱花树，木栈道，撑伞的人，倒影，柔和色彩" },
  {
    title: "一面墙的杯子",
    look: "cups",
    prompt: "木架上的手作陶杯，柔和侧光，一只橘猫，三维动画风格",
  },
  { title: "晒衣服的巷子", look: "laundry", prompt: "南方小巷，彩色衣服在绳上飘，蓝天，微缩模型" },
  {
    title: "鲸鱼和云上小屋",
    look: "whale",
    prompt: "蓝鲸游过粉色云海，红屋顶小木屋，穿黄雨衣的人",
  },
  {
    title: "深夜的小面馆",
    look: "shop-noodle",
    prompt: "等距视角，街角小店，条纹雨棚，夜晚暖光，玩具质感",
  },
  { title: "傍晚的梯田", look: "terraces", prompt: "层层梯田映着晚霞，戴斗笠的人，薄雾，绘本质感" },
];

const VIDEOS = [
  {
    title: "晨光里的港口",
    look: "sea-dusk",
    prompt: "海面，灯塔与帆船，波光，镜头缓缓推进",
    ratio: "3:4",
  },
  {
    title: "雪落霓虹",
    look: "neon-walk",
    prompt: "夜晚霓虹小巷，湿地面倒影，撑伞的人，细雪",
    ratio: "9:16",
  },
  {
    title: "放一盏天灯",
    look: "lanterns",
    prompt: "水乡夜晚，石桥，天灯升上星空，倒影",
    ratio: "3:4",
  },
  {
    title: "云海列车",
    look: "train-dawn",
    prompt: "红色小火车行驶在云海上，日出，镜头环绕",
    ratio: "3:4",
  },
  {
    title: "一壶热茶",
    look: "tea-pour",
    prompt: "白瓷茶壶，热气升起，侧光，木桌，微距",
    ratio: "3:4",
  },
  {
    title: "雨落石桥",
    look: "canal-rain",
    prompt: "江南水乡，细雨，石桥，乌篷船，倒影荡开",
    ratio: "4:3",
  },
];

export function addSampleTemplates({ posts, clock }: Backend): void {
  const looks = [
    ...IMAGES.map(({ title, look, prompt }) => ({
      contentType: "IMAGE_SET" as const,
      title,
      mediaUrls: [pictureUrl(look)],
      coverUrl: pictureUrl(look),
      params: { model: "qingcao-image", prompt, width: 1728, height: 2304, num_outputs: 1 },
    })),
    ...VIDEOS.map(({ title, look, prompt, ratio }) => ({
      contentType: "VIDEO" as const,
      title,
      mediaUrls: [filmUrl(look)],
      coverUrl: filmCoverUrl(look),
      params: { model: "liuguang-video-2", prompt, ratio, duration: 5, resolution: "720p" },
    })),
  ];
  posts.addAll(
    looks.map(({ params, ...look }, index) => ({
      ...look,
      id: `template-${index + 1}`,
      authorId: SAMPLE_PEOPLE[index % SAMPLE_PEOPLE.length]!.id,
      aiPromptSummary: params,
      isAi: 0,
      isTemplate: true,
      scope: SCOPE.home,
      counts: { likes: 86 - index * 5, favorites: 40 - index * 2, views: 1900 - index * 97 },
      createdAt: clock() - (index + 1) * 7 * HOUR_MS,
    })),
  );
}
