/** What a kind of story plays with. The plot is the same everywhere; a world makes it its own. */
export interface World {
  readonly genre: string;
  /** Words by which a request asks for this world. */
  readonly words: RegExp;
  readonly isAncient?: boolean;
  readonly titles: readonly string[];
  /** The first sentence, for those who bring no idea of their own. */
  readonly opener: string;
  /** "{A}原本只想…" */
  readonly wish: string;
  /** There are two of it, and words on its back. */
  readonly thing: string;
  /** "为了…" */
  readonly goal: string;
  readonly secret: string;
  /** Someone's home, where people meet, a house that is locked, and a height. */
  readonly places: readonly [string, string, string, string];
  /** How its pictures look. */
  readonly look: string;
}

/** The first that fits a request is taken. */
export const WORLDS: readonly World[] = [
  {
    genre: "科幻",
    words: /科幻|未来|太空|星际|机器人|人工智能|穿越时空|时间旅行|末世|赛博/,
    titles: ["雨城信号", "第七次天亮", "未来寄存处"],
    opener: "雨下了整整三年，没有人记得晴天是什么颜色",
    wish: "修好收音机，听完一首完整的歌",
    thing: "金属吊坠",
    goal: "赶在记忆清零之前找到真相",
    secret: "我们早就到过未来，只是没有人肯记得",
    places: ["地下七层的公寓", "雨城食堂", "封存的实验室", "观测塔顶"],
    look: "霓虹与雨雾，冷蓝色调",
  },
  {
    genre: "奇幻",
    words: /奇幻|玄幻|仙|修真|魔法|妖|精灵|神明|异世界|灵异/,
    isAncient: true,
    titles: ["山神请假了", "铃响第三声", "云边有客"],
    opener: "山里的铃铛一百年没有响过，今天却响了",
    wish: "种好屋后那两垄菜",
    thing: "铜铃",
    goal: "在封山之前把铃声送回去",
    secret: "山里的神明早就走了，守山的一直是普通人",
    places: ["山脚木屋", "云边茶棚", "无人神庙", "悬崖石台"],
    look: "云海与微光，青绿色调",
  },
  {
    genre: "历史",
    words: /历史|古装|古风|古代|宫|将军|王爷|公主|皇|江湖|武侠|民国|战争|[唐宋明清]朝/,
    isAncient: true,
    titles: ["玉佩知道答案", "长街落雪时", "城南旧约"],
    opener: "城里人都说，那场大雪埋掉的不只是一条街",
    wish: "开一间不赊账的小铺",
    thing: "白玉佩",
    goal: "在封城之前替故人讨一个公道",
    secret: "那道要命的密令，从来没有盖过印",
    places: ["城南小院", "长街酒肆", "荒废的别院", "城楼之上"],
    look: "灯笼与落雪，暖金色调",
  },
  {
    genre: "悬疑",
    words: /悬疑|推理|破案|侦探|凶手|失踪|犯罪|警|惊悚|恐怖|密室|谜/,
    titles: ["停在三点一刻", "雾巷来信", "第四个证人"],
    opener: "雾巷的钟停在三点一刻，从那天起，没有人再提起那个名字",
    wish: "平平静静地过完这个冬天",
    thing: "旧怀表",
    goal: "在钟楼拆掉之前找回失踪的人",
    secret: "十年前失踪的那个人，是自己走的",
    places: ["雾巷旧宅", "通宵茶馆", "废弃钟楼", "港口灯塔"],
    look: "浓雾与侧光，低饱和色调",
  },
  {
    genre: "喜剧",
    words: /喜剧|搞笑|幽默|沙雕|爆笑|无厘头|欢乐/,
    titles: ["先别碰那枚纽扣", "全镇最穷的富翁", "三个臭皮匠"],
    opener: "镇上最不靠谱的三个人，同一天都说自己要做大事",
    wish: "睡一个没人敲门的懒觉",
    thing: "铜纽扣",
    goal: "在全镇人知道之前把误会圆回去",
    secret: "全镇找了十年的宝藏，是我们小时候埋的零花钱",
    places: ["合租小院", "巷口烧烤摊", "锁着的仓库", "镇上的水塔"],
    look: "明亮日光，饱满的暖色调",
  },
  {
    genre: "青春",
    words: /青春|校园|高中|大学|同学|学生|毕业|暗恋|社团|学校/,
    titles: ["广播室没有人", "最后一个夏天", "迟到的校徽"],
    opener: "毕业前的最后一个夏天，早已停用的广播忽然响了",
    wish: "不惹麻烦地毕业",
    thing: "旧校徽",
    goal: "赶在毕业典礼之前还一个人清白",
    secret: "那年被取消的成绩，不是因为作弊",
    places: ["旧宿舍", "学校食堂", "停用的广播室", "教学楼天台"],
    look: "夏日逆光，清透的浅色调",
  },
  {
    genre: "家庭",
    words: /家庭|亲情|父亲|母亲|爸|妈|爷爷|奶奶|外婆|婆媳|孩子|团圆|治愈/,
    titles: ["老宅有人等", "多摆一副碗筷", "长命锁"],
    opener: "老宅的饭桌上，这么多年一直多摆着一副碗筷",
    wish: "把老宅打扫干净，吃一顿安稳饭",
    thing: "长命锁",
    goal: "在老宅易主之前等一个人回家",
    secret: "当年离家的那个人，是去给我们找药",
    places: ["老宅堂屋", "巷口早餐铺", "上锁的阁楼", "村口老桥"],
    look: "炊烟与晨光，柔和的暖色调",
  },
  {
    genre: "爱情",
    words: /爱情|恋|甜|言情|浪漫|婚|总裁|追妻|心动|前任|情侣|约会|女主|男主/,
    titles: ["晚风经过花店", "迟到的告白", "第三条规矩"],
    opener: "老街的花店每天只剩一枝玫瑰，从来没有人来取",
    wish: "安安静静过完这个春天",
    thing: "银戒指",
    goal: "在老街拆掉之前找到它的主人",
    secret: "当年那封告别信，不是我写的",
    places: ["老街花店", "街角面馆", "关了门的旧影院", "江边天台"],
    look: "晚霞与街灯，温柔的粉橙色调",
  },
  {
    genre: "剧情",
    words: /./,
    titles: ["从头再来", "第二把钥匙", "灯还亮着"],
    opener: "所有人都以为那场大火烧光了一切，直到有人敲响了门",
    wish: "还清最后一笔账，睡个好觉",
    thing: "铜钥匙",
    goal: "在厂房拍卖之前拿回属于自己的东西",
    secret: "那场让你一无所有的大火，有人提前知道",
    places: ["城中村的出租屋", "夜市大排档", "停工的厂房", "写字楼天台"],
    look: "城市夜色，冷暖对比的光影",
  },
];

export function worldOf(genre: string): World {
  return WORLDS.find((world) => world.genre === genre) ?? WORLDS.at(-1)!;
}
