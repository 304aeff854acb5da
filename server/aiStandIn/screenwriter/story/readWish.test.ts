/*
 * Tests what readWish takes from a first request: genre, title, number of episodes, names and
 * above all the idea without the words that ask for it. PLAIN holds what is expected when the
 * request is silent, and each case overrides what its text says. Later blocks check that
 * greetings, remarks and genre words stay out of the idea, while things that merely sound like a
 * genre stay in it.
 */
import { expect, it } from "vitest";
import { premiseOf } from "./premise";
import { readWish } from "./readWish";

const PLAIN = { title: undefined, episodeCount: 6, names: [], idea: undefined };

// Requests for 100 and 80 episodes are expected to end at 24, the most that a wish can hold.
it.each([
  ["你好", { ...PLAIN, genre: "剧情" }],
  ["帮我写一个十二集的古风短剧", { ...PLAIN, genre: "历史", episodeCount: 12 }],
  ["写个讲理发师失忆的", { ...PLAIN, genre: "剧情", idea: "理发师失忆" }],
  ["随便写一个吧，你看着办", { ...PLAIN, genre: "剧情" }],
  ["剧名叫《渡轮》，希望结尾感人", { ...PLAIN, genre: "剧情", title: "渡轮" }],
  [
    "写一个理发师剪头发，慢慢发现大家瞒着他的故事，不要反派",
    { ...PLAIN, genre: "剧情", idea: "一个理发师剪头发，慢慢发现大家瞒着他" },
  ],
  ["一个外卖员意外继承了古董店", { ...PLAIN, genre: "剧情", idea: "一个外卖员意外继承了古董店" }],
  ["我想要一个关于时间旅行的故事", { ...PLAIN, genre: "科幻", idea: "一个关于时间旅行的故事" }],
  [
    "写一个护士在医院地下室找到一本日记的悬疑剧",
    { ...PLAIN, genre: "悬疑", idea: "一个护士在医院地下室找到一本日记" },
  ],
  [
    "我想拍一个，一个厨师丢了菜谱，想好了就写吧",
    { ...PLAIN, genre: "剧情", idea: "一个厨师丢了菜谱" },
  ],
  ["厨师丢了一本菜谱的轻喜剧", { ...PLAIN, genre: "喜剧", idea: "厨师丢了一本菜谱" }],
  ["邮递员发现一封信写5集", { ...PLAIN, genre: "剧情", episodeCount: 5, idea: "邮递员发现一封信" }],
  [
    "保安捡到一把钥匙的三集短剧",
    { ...PLAIN, genre: "剧情", episodeCount: 3, idea: "保安捡到一把钥匙" },
  ],
  ["保安捡到一把钥匙的悬疑题材的短剧", { ...PLAIN, genre: "悬疑", idea: "保安捡到一把钥匙" }],
  [
    "讲面馆老板收养了一只猫，不要太悲伤，前面好笑一点，最后一集让人想回家吃饭",
    { ...PLAIN, genre: "喜剧", idea: "面馆老板收养了一只猫" },
  ],
  ["编剧丢了一本尘封的剧本", { ...PLAIN, genre: "剧情", idea: "编剧丢了一本尘封的剧本" }],
  [
    "林夏和周屿在成都开了一家面馆，甜宠，五集",
    {
      ...PLAIN,
      genre: "爱情",
      episodeCount: 5,
      names: ["林夏", "周屿"],
      idea: /^林夏和周屿在成都/,
    },
  ],
  [
    "写《晴天》，讲述两个高中生寻找走失的月亮。女主叫林夏，男主叫陈默，共100集",
    {
      genre: "青春",
      title: "晴天",
      episodeCount: 24,
      names: ["林夏", "陈默"],
      idea: "两个高中生寻找走失的月亮",
    },
  ],
  [
    "写5集，女主是花店老板，收到一封没有署名的信",
    { ...PLAIN, genre: "剧情", episodeCount: 5, idea: "女主是花店老板，收到一封没有署名的信" },
  ],
  [
    "能不能写个都市剧？裁缝沈青给死人做衣服，直到活着的人来找她。不要爱情线，要80集",
    {
      ...PLAIN,
      genre: "剧情",
      episodeCount: 24,
      names: ["沈青"],
      idea: "裁缝沈青给死人做衣服，直到活着的人来找她",
    },
  ],
])("finds the story in “%s”", (request, { idea, genre, ...wish }) => {
  const read = readWish(request);
  expect(read).toMatchObject(wish);
  // Compared by itself because the genre sits inside the tale and not on the wish.
  expect(read.tale.genre).toBe(genre);
  // A pattern is used where only the beginning of the idea matters; the other cases demand the
  // exact text, or undefined for no idea.
  if (idea instanceof RegExp) expect(read.idea).toMatch(idea);
  else expect(read.idea).toBe(idea);
});

it.each([
  ["你好，我想写一个关于养老院的故事，可以吗？", "一个关于养老院的故事"],
  ["讲讲消防员的故事吧，要真实一点", "一个关于消防员的故事"],
  ["晚上好，写一个安静一点的家庭短剧，六集就够了。一个老人养猫", "一个老人养猫"],
  ["我奶奶八十岁了想学游泳，写成6集短剧行不行", "我奶奶八十岁了想学游泳"],
  ["姐妹，来个虐恋，男主把女主忘了", "男主把女主忘了"],
  ["我有个想法，就是一个保安丢了钥匙，给小朋友看的", "一个保安丢了钥匙"],
  ["嗯就是那个保安他失忆了然后他慢慢想起来", "保安他失忆了，然后他慢慢想起来"],
  ["女主：林小满，社恐。男主 江野 话痨", "女主叫林小满，社恐。男主叫江野，话痨"],
])("leaves out of the story in “%s” what only leads to it", (request, idea) => {
  expect(readWish(request).idea).toBe(idea);
});

it.each(["那我写一个六集的吧", "我想把这个故事写成六集的年代剧", "六集，每一集结尾都要留悬念"])(
  "takes “%s” for no part of the story, before or after it",
  (said) => {
    const idea = "邮递员收到一封寄给自己的信";
    // Each remark is tried before the story with a colon and behind it as a sentence of its own,
    // since the clauses are cut differently in the two.
    for (const request of [`${said}：${idea}`, `${idea}。${said}`])
      expect(readWish(request)).toMatchObject({ idea, episodeCount: 6 });
  },
);

const MENU = "悬疑 爱情 科幻 动作 喜剧 剧情 恐怖 犯罪 历史 战争 奇幻 青春 家庭 传记 音乐 体育 其他";

it.each(MENU.split(" "))("takes the genre %s for no part of the story", (genre) => {
  const idea = "一个警察找到一把手枪";
  const forms = ["片", "剧", "短剧", "故事", "电影", "大片", "题材", "类型的剧本", "题材的电影"];
  // Nine forms in two positions make 18 requests per genre. The first position tests the removal
  // at the end of a clause, the second a clause that holds nothing but the request.
  for (const form of forms) {
    expect(readWish(`写${idea}的${genre}${form}`).idea).toBe(idea);
    expect(readWish(`写一部${genre}${form}，${idea}`).idea).toBe(idea);
  }
});

// 战争, 传记 and 电影 also name genres or forms, but here they belong to the thing that the story is
// about, and premiseOf still has to find it.
it.each([
  ["写一个女孩找到一张泛黄的战争照片", "战争照片"],
  ["写一个女孩丢了一本母亲的传记", "传记"],
  ["写一个导演丢了一卷没拍完的电影", "电影"],
])("keeps the thing in “%s”", (request, thing) => {
  expect(premiseOf(readWish(request).idea!).thing).toBe(thing);
});
