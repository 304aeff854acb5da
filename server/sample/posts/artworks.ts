import type { SamplePost } from "./SamplePost";

/** The address of a picture that the server draws from its title. */
const drawn = (title: string, width: number, height: number) =>
  `/media/art/${encodeURIComponent(title)}.svg?w=${width}&h=${height}`;

/** Pictures and videos made with AI. Their prompts let others make similar ones. */
export const ARTWORKS: readonly SamplePost[] = [
  {
    by: "许知夏",
    title: "会发光的森林｜第七夜",
    text: "这次让蘑菇先亮，萤火虫后到。",
    pictures: [drawn("会发光的森林第七夜", 900, 1200), drawn("会发光的森林第八夜", 900, 1200)],
    tags: ["AI创作"],
    daysAgo: 1.0,
    heat: 4,
    prompt: "夜晚的森林，发光的蘑菇和萤火虫，深蓝与青绿，童话插画，层层薄雾",
    talk: `
云朵收集员：第八夜也好看！第九夜有云吗
> 许知夏：给你留了位置
阮青禾：学生想知道蘑菇怕不怕黑`,
  },
  {
    by: "许知夏",
    title: "一片海，三种心情",
    pictures: [
      drawn("海的心情一", 900, 1125),
      drawn("海的心情二", 900, 1125),
      drawn("海的心情三", 900, 1125),
    ],
    tags: ["AI创作", "治愈"],
    daysAgo: 5.4,
    heat: 3,
    prompt: "极简海面，落日，大片留白，版画质感，三张一组",
    talk: `
舟山小鱼：第二张是周一的海`,
  },
  {
    by: "陈屿",
    title: "蓝色收集计划 No.31",
    pictures: [drawn("蓝色收集计划三十一", 1000, 1000)],
    text: "这个蓝叫“说到一半”。",
    tags: ["AI创作", "光影"],
    daysAgo: 3.7,
    heat: 3,
    prompt: "几何构成，深浅不同的蓝，一点暖橙，纸张纹理，现代海报",
    talk: `
许知夏：上次那个叫什么来着
> 陈屿：“还没开口”
> 许知夏：那下次该“说完了”`,
  },
  {
    by: "江南的阿远",
    title: "远山如黛，写到第三遍才肯淡",
    pictures: [drawn("水墨远山如黛", 900, 1350)],
    tags: ["AI创作", "古风"],
    daysAgo: 8.0,
    heat: 3,
    prompt: "水墨远山，孤舟，朱印，大量留白，宣纸",
    talk: `
韩老师讲光影：留白留得住气。
何以秋：那个红印盖得正好`,
  },
  {
    by: "顾小北",
    title: "如果月球上有一家便利店",
    pictures: [drawn("月球便利店的星球", 900, 1200)],
    tags: ["AI创作"],
    daysAgo: 10.1,
    heat: 3,
    prompt: "星球与星环，远处一扇亮着的门，深紫夜空，复古科幻海报",
    talk: `
豆沙包：配送费多少
> 顾小北：三天，不含氧气`,
  },
  {
    by: "许知夏",
    title: "花瓶里的下午",
    pictures: [drawn("花瓶里的下午", 900, 1125)],
    tags: ["AI创作", "治愈"],
    daysAgo: 12.0,
    heat: 2,
    prompt: "花瓶静物，剪纸拼贴，柔和的赭石与鼠尾草绿",
    talk: `
阿禾：想把它插进真的花瓶`,
  },
  {
    by: "云朵收集员",
    title: "第 65 朵，是自己画的",
    pictures: [drawn("云朵与热气球的天空", 1000, 1000)],
    tags: ["AI创作"],
    daysAgo: 2.0,
    heat: 3,
    prompt: "大朵积云，小小的热气球，柔和晨光，绘本",
    talk: `
川西拾光：这朵不怕风`,
  },
  {
    by: "周一鸣",
    title: "把一首慢歌画成颜色",
    pictures: [drawn("慢歌的颜色几何", 1000, 1000)],
    tags: ["AI创作", "音乐"],
    daysAgo: 14.0,
    heat: 2,
    prompt: "抽象几何，节奏感的弧线，暖色，丝网印刷",
    talk: `
苏小满：中间那个圆是副歌吧`,
  },
  {
    by: "阮青禾",
    title: "山的十一种画法（这是第四个同学的）",
    pictures: [drawn("十一种山的画法", 1200, 900)],
    tags: ["AI创作", "手作"],
    city: "丽水",
    daysAgo: 16.1,
    heat: 3,
    prompt: "儿童视角的群山，大色块，太阳很大，纸雕层次",
    talk: `
赵奶奶的院子：太阳画得大，心里亮堂。`,
  },
  {
    by: "一只江湖猫",
    title: "本猫自画像，人类代笔",
    pictures: [drawn("猫的自画像", 900, 1125)],
    tags: ["AI创作", "萌宠"],
    city: "杭州",
    daysAgo: 7.0,
    heat: 4,
    prompt: "一只端坐的猫，圆月，几何剪影，复古海报配色",
    talk: `
布丁不是狗：月亮没有你圆
> 一只江湖猫：谢谢。等等。`,
  },
  {
    by: "七分糖",
    title: "水果摊的配色，偷偷记下来",
    pictures: [drawn("水果静物的配色", 900, 1125)],
    tags: ["AI创作", "美食"],
    daysAgo: 18.0,
    heat: 2,
    prompt: "水果静物，高饱和拼贴，粗颗粒印刷",
    talk: `
橘子汽水：我的橘子出镜了`,
  },
  {
    by: "何以秋",
    title: "路过一扇窗，里面是夏天",
    pictures: [drawn("窗里的夏天", 900, 1200)],
    tags: ["AI创作", "光影"],
    daysAgo: 20.0,
    heat: 3,
    prompt: "拱形窗，窗外海与柏树，墙上斜光，极简插画",
    talk: `
小鹿慢慢走：我住进去了，别叫我`,
  },
  {
    by: "陈屿",
    title: "城市睡着以后，窗户还在聊天",
    pictures: [drawn("城市夜里的窗", 900, 1350)],
    tags: ["AI创作", "城市"],
    daysAgo: 22.0,
    heat: 2,
    prompt: "夜晚城市剪影，亮着的窗，蓝紫渐变，版画",
    talk: `
夜航船长：它们聊什么
> 陈屿：“他怎么还不睡”`,
  },
  {
    by: "许知夏",
    title: "海报练习：风从左边来",
    pictures: [drawn("海报风从左边来", 900, 1350)],
    tags: ["AI创作"],
    daysAgo: 24.0,
    heat: 2,
    prompt: "极简海报，大字标题，弧形色带，米色底",
    talk: `
陈屿：右边的留白是风走过的地方`,
  },
  {
    by: "半亩茶田",
    title: "给今年的新茶画了一张包装",
    pictures: [drawn("茶山的包装画", 900, 900)],
    tags: ["AI创作", "手作"],
    city: "湖州",
    daysAgo: 11.0,
    heat: 3,
    prompt: "茶山层叠，淡绿与米白，一轮朝日，扁平插画",
    talk: `
木木手作：我来做罐子！
> 半亩茶田：就等你这句`,
  },
  {
    by: "许知夏",
    title: "鲸鱼路过我家屋顶，一次生成",
    film: "whale",
    tags: ["AI创作", "旅行"],
    daysAgo: 6.0,
    heat: 4,
    prompt: "一头蓝鲸游过粉色云海，云上的小木屋，穿黄雨衣的人抬头看，镜头缓慢上摇",
    talk: `
云朵收集员：它把我的云挤歪了
> 许知夏：它道过歉了，声音比较低`,
  },
  {
    by: "顾小北",
    title: "让 AI 想象一场不会湿的雨",
    film: "garden-petals",
    text: "它想了想，下了一场花瓣。",
    tags: ["AI创作", "古风"],
    daysAgo: 9.0,
    heat: 4,
    prompt: "园林月洞门，花瓣像雨一样落下，撑伞的人停住脚步",
    talk: `
林晚晴：“它想了想”，比很多编剧会写
豆沙包：环卫工人：？
> 顾小北：第二版里它自己扫干净了`,
  },
  {
    by: "陈屿",
    title: "一句话生成：沙漠里升起一千盏灯",
    film: "desert-lanterns",
    tags: ["AI创作"],
    daysAgo: 15.0,
    heat: 4,
    prompt: "沙漠夜晚，帐篷与篝火，一千盏天灯升上星空，广角",
    talk: `
周一鸣：升起来的时候应该没有声音，只有一个很低的和弦
> 陈屿：你写我就改
宋师傅修表：一千盏，数过吗
> 陈屿：AI 说数过`,
  },
  {
    by: "许知夏",
    title: "把下雪的声音画出来",
    film: "cabin-night",
    tags: ["AI创作", "治愈"],
    daysAgo: 19.0,
    heat: 3,
    prompt: "雪夜木屋，暖窗，松林，雪花缓缓落下，绘本质感",
    talk: `
清晨六点半：真的安静了`,
  },
];
