/*
 * Tests how a follow-up request changes an outline that already exists. A suspense outline of
 * three episodes is written once, and next sends each request through readNextWish and outlineOf,
 * so all cases start from the same story. They check that the story survives a new genre, length
 * or ending, that a new story replaces it, that additions join it, and that unclear requests are
 * refused.
 */
import { expect, it } from "vitest";
import { readNextWish } from "./readNextWish";
import { outlineOf, writeOutline } from "./writeOutline";

const { title, genre, overview, characters, episodes } = writeOutline("写一部三集的悬疑短剧《夜》");
const names = characters.map(({ name }) => name);
const events = episodes.map(({ summary }) => summary);
const next = (request: string) =>
  outlineOf(readNextWish(request, { title, genre, overview, characters, events }), request);
/**
 * The first line of the overview tells the idea, which a mere retelling has to repeat word for
 * word.
 */
const [idea] = overview.split("\n");

// The counts start from three episodes: "加两集" gives 3 + 2 = 5 and "少一集" gives 3 - 1 = 2. In
// "三集太多了，压缩成两集" the 3 is the present number, so the 2 is taken.
it.each([
  ["重新写一个大纲，要喜剧", { genre: "喜剧", count: 3 }],
  ["太短了，写成十集", { genre, count: 10 }],
  ["主角这个角色很好，写成8集吧", { genre, count: 8 }],
  ["三集太多了，压缩成两集", { genre, count: 2 }],
  ["加两集", { genre, count: 5 }],
  ["少一集", { genre, count: 2 }],
  ["不要太狗血", { genre, count: 3 }],
  ["再来一版", { genre, count: 3 }],
  ["再给我一个大纲，故事不变", { genre, count: 3 }],
  ["保留人物，故事重新编一个", { genre, count: 3 }],
])("keeps the story for “%s”, and tells it otherwise", (request, wished) => {
  const outline = next(request);
  expect(outline).toMatchObject({ title, genre: wished.genre });
  expect(outline.overview.split("\n")[0]).toBe(idea);
  expect(outline.characters.map(({ name }) => name)).toEqual(names);
  expect(outline.episodes).toHaveLength(wished.count);
  // Equal summaries would mean that nothing was retold, although title, idea and names are right.
  expect(outline.episodes.map(({ summary }) => summary)).not.toEqual(events);
});

// The expected texts have lost the words that only ask for a story. In the subway case, names from
// the cast also take the place of 男女主.
it.each([
  ["换个故事，讲一个外卖员捡到会说话的猫", "一个外卖员捡到会说话的猫。"],
  ["换一个，讲一对夫妻中了彩票谁也不敢说", "一对夫妻中了彩票谁也不敢说。"],
  ["两个女孩开了一家书店", "两个女孩开了一家书店。"],
  ["重写大纲吧：外婆以前是评弹演员，想再唱一次", "外婆以前是评弹演员，想再唱一次。"],
  ["我想讲一对姐妹回乡种茶的故事，三集，温馨一点", "一对姐妹回乡种茶。"],
  ["不对啊，你没听我的。换一个故事，讲一对姐妹回乡种茶", "一对姐妹回乡种茶。"],
  ["写一个理发师给全镇人剪头发的故事，不要反派", "一个理发师给全镇人剪头发。"],
  ["我想要一个新的故事，关于一个老奶奶学开车", "一个老奶奶学开车。"],
  ["开始写一个新剧本，讲妈妈学电脑", "妈妈学电脑。"],
  ["写一个发生在地铁上的爱情故事，男女主都是上班族", "发生在地铁上，林夏和周屿都是上班族。"],
  ["来个霸道总裁爱上保洁阿姨的故事", "一个霸道总裁爱上保洁阿姨。"],
])("tells the new story of “%s”", (request, told) => {
  expect(next(request).overview.split("\n")[0]).toBe(told);
});

it.each([
  ["重写大纲，结局要悲剧", /离开|听不见|最后一个/],
  ["能不能换个结局圆满的大纲", /凉|碗粥|一道菜|每一盏灯/],
])("ends it as wished in “%s”", (request, ending) => {
  expect(next(request).episodes.at(-1)!.summary).toMatch(ending);
});

it("tells the same story with what somebody adds to it", () => {
  const [name] = names;
  const outline = next(`重写大纲，${name}其实一直知道真相`);
  expect(outline.overview.split("\n")[0]).toBe(`${idea}${name}其实一直知道真相。`);
  expect(outline.characters.map((character) => character.name)).toEqual(names);
});

it.each([
  ["重写大纲，加上他老伴，老伴是领舞", "老伴", "老伴是领舞"],
  ["重写大纲，要把县太爷放进去", "县太爷", ""],
  ["重写大纲，加一个奶奶，支持他们", "奶奶", "奶奶支持他们"],
])("adds somebody to the same story for “%s”", (request, name, fact) => {
  const outline = next(request);
  expect(outline.characters.map((character) => character.name)).toEqual([...names, name]);
  expect(outline.overview).toContain(fact);
});

it("keeps what its author wants to happen, where it happens", () => {
  const own = `${names[0]}把盐当成糖。`;
  const story = { title, genre, overview, characters, events: events.map((event) => event + own) };
  const { episodes: told } = outlineOf(readNextWish("重写大纲，写成两集", story), "");
  // Splitting at the sentence counts how often it occurs. The copies from three episodes end up as
  // 1 and 2 in two episodes, so none is lost.
  expect(told.map(({ summary }) => summary.split(own).length - 1)).toEqual([1, 2]);
});

it("tells another story of somebody new", () => {
  const outline = next("写一个校园故事，主角叫陈小北");
  expect(outline).toMatchObject({ genre: "青春", characters: [{ name: "陈小北" }, {}, {}, {}] });
});

// The fragment of the message tells which refusal is meant: no wish found, an edit that belongs to
// the script, a new story without content, or a number of episodes already reached.
it.each([
  ["挺好的，谢谢", "没看出大纲要怎么写"],
  ["等一下，我再想想", "没看出大纲要怎么写"],
  ["现在是三集吗", "没看出大纲要怎么写"],
  ["主角改成男的", "修改剧本"],
  ["算了，还是用原来的故事吧", "没看出大纲要怎么写"],
  ["换个故事", "新故事讲什么"],
  ["给我三个点子", "没看出大纲要怎么写"],
  ["讲清楚一点", "没看出大纲要怎么写"],
  ["大纲里加一条暗线", "没看出大纲要怎么写"],
  ["只有两个演员", "没看出大纲要怎么写"],
  ["不要警察", "没看出大纲要怎么写"],
  ["控制在一分钟一集", "没看出大纲要怎么写"],
  ["同样的人物换个故事", "新故事讲什么"],
  ["三集就够", "已经是 3 集"],
])("leaves everything as it is for “%s”", (request, problem) => {
  expect(() => next(request)).toThrow(problem);
});
