import type { Backend } from "../Backend";
import { clipFor } from "../media/clips";
import { SCOPE } from "../posts/Post";
import { Posts } from "../posts/Posts";
import { SAMPLE_PEOPLE } from "./people";

const HOUR_MS = 60 * 60_000;

const IMAGES = [
  { title: "圆窗外的江南", prompt: "水墨江南，圆窗，细雨，一叶乌篷船，留白" },
  { title: "会发光的森林", prompt: "夜晚的森林，发光的蘑菇和萤火虫，童话插画" },
  { title: "一九九八年的夏天", prompt: "胶片质感，老街，冰棍车，傍晚的金色阳光" },
  { title: "云上的书店", prompt: "漂浮在云海上的木质书店，暖色灯光，童话般的天空" },
  { title: "星空下的露营", prompt: "雪山脚下的帐篷，银河，篝火，广角摄影" },
  { title: "纸雕小镇", prompt: "多层纸雕，冬天的小镇，窗里亮着灯，微距" },
];

const VIDEOS = [
  { title: "晨光里的港口", prompt: "清晨的港口，帆船缓缓驶过，海鸥，镜头平移", ratio: "16:9" },
  { title: "深夜末班车", prompt: "夜晚的城市，楼宇灯火，月亮很近，镜头缓缓右移", ratio: "9:16" },
  { title: "放一盏天灯", prompt: "两个人站在山坡上，无数天灯升上夜空", ratio: "9:16" },
  { title: "月下独白", prompt: "满月下的高楼剪影，灯光明灭，安静的旁白", ratio: "9:16" },
  { title: "出海第一天", prompt: "日出，海面波光，小船驶向远方", ratio: "16:9" },
  { title: "元宵夜", prompt: "元宵节的夜空，灯火渐次升起，温暖", ratio: "9:16" },
];

/** Posts whose makers let others make the same. */
export function addSampleTemplates({ store, clock }: Backend): void {
  const looks = [
    ...IMAGES.map(({ title, prompt }) => ({
      contentType: "IMAGE_SET" as const,
      title,
      mediaUrls: [],
      coverUrl: `/media/art/${encodeURIComponent(title)}.svg?w=1728&h=2304`,
      params: { model: "qingcao-image", prompt, width: 1728, height: 2304, num_outputs: 1 },
    })),
    ...VIDEOS.map(({ title, prompt, ratio }) => {
      const clip = clipFor(title, ratio === "9:16");
      const params = { model: "liuguang-video-2", prompt, ratio, duration: 5, resolution: "720p" };
      const { url, coverUrl } = clip;
      return { contentType: "VIDEO" as const, title, mediaUrls: [url], coverUrl, params };
    }),
  ];
  new Posts(store, clock).addAll(
    looks.map(({ params, ...look }, index) => ({
      ...look,
      id: `template-${index + 1}`,
      authorId: SAMPLE_PEOPLE[index % SAMPLE_PEOPLE.length]!.id,
      aiPromptSummary: params,
      isAi: 0,
      isTemplate: true,
      scope: SCOPE.home,
      createdAt: clock() - (index + 1) * 7 * HOUR_MS,
    })),
  );
}
