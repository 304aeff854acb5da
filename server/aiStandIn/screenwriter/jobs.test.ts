/*
 * Checks how the screenwriter jobs tell small talk and questions from real requests, both for an
 * existing script and for a first wish. One outline is generated when the module loads and becomes
 * the shared script, so the expected names, episode numbers and titles all depend on it. Tables of
 * sentences then go through the rewrite job, the talk answerer or the outline job. Several tables
 * hold near twins of sentences in another table, so widening one rule tends to break a
 * neighbouring test.
 */
import { expect, it } from "vitest";
import { Refusal } from "../../Refusal";
import { readScript } from "./changes/AppScript";
import { JOBS } from "./jobs";
import { answerTalk } from "./talk/answerTalk";

/**
 * The wish asks for five episodes, and later answers count on that: "一共 5 集" is expected, and
 * episodes 7 and 9 must not exist.
 */
const { outline } = JOBS.outline({ wish: "悬疑，女法医林夏回到海边小镇寻找失踪的姐姐，五集" });
/**
 * Renames the outline's fields to those of a stored script and adds ids. Only the first two
 * episodes get scenes, which is why an answer below names 3, 4 and 5 as still without any.
 */
const SCRIPT = {
  title: outline.title,
  description: outline.overview,
  genre: outline.genre,
  characters: outline.characters.map((character, index) => ({ ...character, id: `c${index}` })),
  episodes: outline.episodes.map(({ episode_number: episodeNumber, title, summary }, index) => ({
    id: `e${index}`,
    episodeNumber,
    title,
    description: summary,
    scenes: index < 2 ? scenesFor(title, summary) : [],
  })),
};

/**
 * Called while SCRIPT is being built, so it reads the outline directly, and the outline has to be
 * created before SCRIPT.
 */
function scenesFor(title: string, description: string) {
  const { genre, overview, characters: cast } = outline;
  return JOBS.writeScenes({ genre, overview, cast, title, description });
}

/**
 * The split swallows line breaks around a slash but keeps spaces inside a sentence, as in "好的 谢谢".
 * A sentence can't contain a slash itself.
 */
const sentencesIn = (text: string) => text.trim().split(/\s*\/\s*/);

const rewrite = (instructions: string) => JOBS.rewrite({ script: SCRIPT, instructions });
const answerTo = (text: string) => rewrite(text).message;

// Each row pairs the start of the expected reply with the sentences that must receive it. The row
// with an empty start accepts any reply that isn't empty, since answers to questions differ.
it.each([
  [
    "不客气",
    `
    这样就行，谢谢老师 / 谢谢 / 谢谢你！ / 挺好的，谢谢 / 辛苦啦 / 好的 谢谢 / 收到，辛苦了 / thanks
  `,
  ],
  [
    "好的！",
    `
    不错，就这样 / 写得真好 / 第一集写得很好 / 太棒了！！ / 结局我很喜欢 / 👍 / 好的好的 /
    嗯嗯 / 写得真棒👍 / 没问题 / 林夏这个角色不错 / 哈哈哈笑死我了 / 这几集都挺有意思 /
    太感人了 / 好多了 / 我哭了 / 哈哈哈 / 大半夜看哭了 / 这一版我很满意 / 你太懂我了 /
    周屿太逗了 / 心疼林夏 / 第2集真甜 / 比上一版好多了 / 这个反转我没想到 / 666 / ？？？ /
    这戏绝了 / 周屿有点帅啊这集，喜欢 / 第一集写得真好，特别是码头那里，很有画面感 /
    这部戏我妈妈看了肯定会哭的 / 行吧，凑合 / 你看着办吧 / 哈哈哈哈这个行 / 嗯对就是这个感觉
  `,
  ],
  [
    "好的，我先不动",
    `
    先别写，我想想 / 等一下，我再想想 / 第3集不要动 / 不要重写第2集 / 先不改了 / 停 /
    算了 / 别改台词 / 我再看看 / 等等，先别生成 / 算了还是不改了 / 第2集不写了 /
    先别改，我想想 / 第1集我挺喜欢的，别动它 / 你先别急着写，我们聊聊人物 /
    第2集我还没想好 / 明天再说 / 我再琢磨琢磨 / 别急，我还没看完
  `,
  ],
  [
    "好的，下次见",
    `
    收工，爱你 / 今天就到这，辛苦辛苦 / 好嘞收工 / 就这样吧，谢谢您，早点休息
  `,
  ],
  [
    "没写到您心里",
    `
    这个大纲跟我说的没关系啊 / 你没按我说的改 / 这都是什么啊
  `,
  ],
  [
    "你好",
    `
    你好 / 您好！ / 在吗 / 早上好呀
  `,
  ],
  [
    "",
    `
    写完了吗 / 都写完了吗 / 这个故事一共几集 / 你觉得结局怎么样 / 林夏为什么要离开？ /
    第2集讲了什么 / 谁是凶手 / 还有哪几集没写 / 写到第几集了 / 他们最后在一起了吗 /
    有几个角色？ / 第二集写好了没有 / 第3集咋还没写呢 / 你写一集要多久 / 你更喜欢哪一集 /
    第2集第一场到底在讲啥 / 第二集是不是该写林夏了 / 重写第2集会不会丢掉图片 /
    周屿到底是好人还是坏人？ / 这剧能火吗 / 怎么改台词 / 主角叫什么来着 / 接下来该做什么
  `,
  ],
])("changes nothing, and says “%s…”, where nothing is requested", (opening, texts) => {
  for (const text of sentencesIn(texts)) {
    const { title, description: overview, characters } = SCRIPT;
    // An empty episode list stands for no change, because a rewrite returns just the episodes that
    // differ. The match also compares array lengths, so one returned episode would fail it.
    const unchanged = { title, overview, characters, episodes: [] };
    const message = expect.stringMatching(`^${opening}.`);
    // The sentence is put on both sides so that a failure shows which one in the loop caused it.
    expect([text, rewrite(text)]).toMatchObject([text, { script: unchanged, message }]);
  }
});

// Many of these begin with thanks, praise or a wait, or are phrased as questions, yet still ask
// for something. An undefined answer means the talk step passes them on; whether the request can
// be followed isn't tested here.
it.each(
  sentencesIn(`
    林夏删了吧没什么用 / 不要林夏了 / 林夏好可爱，多给她几场戏 / 第2集别让林夏发烧了 /
    旁白全部不要了 / 不要太狗血 / 别写死林夏 / 不要写旁白 / 太短了，写成十集 /
    台词太书面了 / 秦墨太坏了，给他加点苦衷 / 能把第2集改短吗 /
    林夏和周屿能不能有点感情戏 / 可以写第2集了吗 / 第2集加一场在医院的戏怎么样 /
    结局能不能悲伤一点？ / 感人的故事 / 好的结局 / 好的，继续 / 谢谢，接着写第2集 /
    第一集写得很好，接着写第二集 / 林夏喜欢周屿 / 林夏在雨里等人 / 唐豆的台词删掉几句 /
    讲一个什么都不怕的女孩 / 再写几集吧 / 写完 / 都写了吧 / 第2集 / 结局不好 / 不好看 /
    不喜欢这个结局 / 帮我想想结局 / 等周屿回来，两个人和好 / 挺好的，把标题改成《海》 /
    等等，林夏改成医生 / 写得感人 / 甜 / 哈哈哈，再搞笑一点 / 喜欢，就是周屿太木讷了 /
    谢谢，不过第2集的对白有点尴尬 / 先不写第3集，把第2集改短 / 我想了想，还是让秦墨活着吧 /
    不错，第3集也这样改 / 为什么不让林夏报警？ / 周屿其实是卧底怎么样 /
    结局是林夏走了行吗 / 有没有可能林夏是凶手 / 别改成悲剧 / 不要动手打人 /
    林夏对周屿说谢谢你 / 林夏没想到周屿会回来 / 我喜欢悲剧结局 / 好，就让秦墨自首 /
    结局我不太满意 / 第1集是不是可以少写点旁白 / 要不周屿别走了 /
    你能帮我把周屿写得帅一点吗 / 没问题，开始写吧 / 好，改吧 / 最后林夏嫁给周屿好不好 /
    加油站那场戏好看，多来几场 / 第1集和第2集合并行吗 / 秦墨取消婚礼 / 唐豆别那么可爱 /
    有没有别的版本 / 还有别的故事吗
  `),
)("takes “%s” for a request, not for small talk", (text) =>
  expect(answerTalk(text, readScript(SCRIPT))).toBeUndefined(),
);

// Praise in front must not hide the request, and an undefined message means nothing was left
// undone. The second case names somebody outside the cast, so the reason has to surface as an
// error.
it("follows a request beside praise, or says why it can't", () => {
  const { script, message } = rewrite("挺好的，把标题改成《海》");
  expect([script.title, message]).toEqual(["海", undefined]);
  expect(() => rewrite("谢谢，把江晚改名为苏晴")).toThrow("人物里没有“江晚”");
});

// Patterns with both anchors fix the whole reply, while the others fix just the part that the
// script determines.
it.each([
  ["一共几集了", /一共 5 集，第 3、4、5 集还没有场景。$/],
  ["第二集讲了什么？", new RegExp(`^第 2 集《${SCRIPT.episodes[1]!.title}》有 \\d 个场景：`)],
  ["第四集啥内容来着", /^第 4 集《/],
  ["第七集写了没", /^剧本里没有第 7 集。$/],
  ["第9集讲了什么", /^剧本里没有第 9 集。$/],
  ["唐豆是干嘛的", /^(?:这个我说不准。)?唐豆是朋友：/],
  ["唐豆是谁", /^唐豆是朋友：/],
  ["有哪些角色", /^一共 4 个角色：林夏、周屿、秦墨、唐豆。$/],
  ["林夏为什么要离开？", /^这个我说不准。林夏是主角：.*想改哪里/],
  ["这剧能火吗", /^这个我说不准。想改哪里/],
  ["现在这个故事讲的是什么来着", /讲的是：女法医林夏/],
  ["导出怎么弄", /^点右上角的“更多”，再点“导出剧本”/],
  ["开始拍吧", /“后期制作”/],
  ["秦墨在哪几集出现了？", /^秦墨在第 1、2.* 集。$/],
  ["人物太多了记不住 都有谁", /^一共 4 个角色/],
  ["好嘞谢谢，我先去接孩子了，回头再弄", /^好的，剧本没有动/],
  ["帮我检查一下有没有前后矛盾的地方", /您看到了就告诉我/],
])("answers “%s” as the script tells it", (text, answer) => expect(answerTo(text)).toMatch(answer));

it.each([
  ["短剧一般写几集合适？", "不说的话我写 6 集，一次最多 24 集"],
  ["你会写什么", "我是剧本助手"],
  ["大纲怎么写", "用一句话告诉我"],
  ["什么题材最火？", "这个我说不准"],
  ["你好", "你好！想写什么故事"],
  ["好的，谢谢老师", "不客气"],
  ["先别写，我想想", "我先不动"],
  ["太感人了", "好的"],
])("makes no drama of “%s”, nor another outline", (text, answer) => {
  // Without a script the wording of the refusal is checked. With one, below, any Refusal will do.
  expect(() => JOBS.outline({ wish: text })).toThrow(answer);
  const { title, genre, characters } = SCRIPT;
  const script = { ...readScript(SCRIPT), title, genre, characters };
  expect(() => JOBS.outline({ wish: text, script })).toThrow(Refusal);
});

// Titles and wishes that resemble the talk refused above: "你好，旧时光" is a story while "你好" is a
// greeting, and "短剧演员为什么消失了" is a plot rather than a question about short dramas.
it.each(
  sentencesIn(`
    谁偷了月亮 / 你好，旧时光 / 再见，爱人 / 等你回来 / 等一个人 / 我老公出轨了 /
    你会爱上机器人吗 / 谢谢你来过我的世界 / 我的老板很可爱 / 短剧演员为什么消失了 /
    多少钱能买回一天 / 别碰我老婆 / 神医下山 / 算了吧，我们离婚 / 你能写个悬疑剧吗 /
    写什么都行 / 甜 / 你好，我想写个悬疑剧 / 写几集都行，讲妈妈学电脑 /
    不知道写什么，你定 / 明天再爱你 / 大家都忘了我是谁
  `),
)("begins a script with “%s”", (text) => {
  // Having at least one episode is enough; what the story says isn't compared.
  expect(JOBS.outline({ wish: text }).outline.episodes).not.toEqual([]);
});
