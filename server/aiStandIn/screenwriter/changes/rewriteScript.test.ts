/*
 * Runs user messages through rewriteScript against one generated script, and checks what changes,
 * what stays and how refusals are worded. Large tables pair a message with the episodes it may
 * touch, the scenes it may lose and a pattern for the answer's JSON. Two helpers read those facts
 * off an answer: the episode numbers, and the former scenes that are gone or reworded. Further
 * tests replay conversations, try out the advice that refusals give, and hold each form's examples
 * against the forms that rank before it.
 */
import { expect, it } from "vitest";
import { requestsIn } from "../requests/requestsIn";
import { writeOutline } from "../story/writeOutline";
import { writeScenes } from "../story/writeScenes";
import { CHANGES } from "./changes";
import { readInstruction } from "./Instruction";
import { rewriteScript } from "./rewriteScript";

/**
 * The prompt names only 林夏. 周屿, 唐豆, 秦墨 and the titles that the tables mention come from
 * writeOutline, so a change in what it makes of this prompt breaks many expectations at once.
 */
const outline = writeOutline("悬疑，女法医林夏回到海边小镇寻找失踪的姐姐，五集");
const { title, overview, genre, characters } = outline;
/**
 * Has the shape that rewriteScript takes, with ids such as "2.1" for the first scene of episode 2,
 * by which the tables name lost scenes. Lines keep only speaker and words, so an "emotion" in an
 * answer comes from newly written dialogue.
 */
const script = {
  title,
  description: overview,
  genre,
  characters: characters.map((character, index) => ({ ...character, id: `c${index}` })),
  episodes: outline.episodes.map(({ episode_number: number, title: name, summary }) => ({
    id: `e${number}`,
    episodeNumber: number,
    title: name,
    description: summary,
    scenes: writeScenes({
      genre,
      overview,
      cast: characters,
      title: name,
      description: summary,
    }).map((scene) => ({
      id: `${number}.${scene.scene_number}`,
      location: scene.location,
      timeOfDay: scene.time_of_day,
      description: scene.description,
      stageDirection: scene.stage_direction,
      dialogues: scene.dialogues!.map(({ character_name: characterName, content }) => ({
        characterName,
        content,
      })),
    })),
  })),
};
type Answer = ReturnType<typeof rewriteScript>;

/**
 * Matches the five episodes that the prompt asks for.
 */
const ALL = [1, 2, 3, 4, 5];
const NONE = { gone: [], reworded: [] };

const numbersOf = ({ episodes }: Answer) => episodes.map((episode) => episode.episode_number);

/**
 * Compares the answer with the former scenes of the episodes it contains. Episodes absent from the
 * answer don't count as losses, and neither do added scenes.
 */
function lossesOf({ episodes }: Answer) {
  const scenes = episodes.flatMap((episode) => episode.scenes);
  const formers = script.episodes
    .filter(({ id }) => episodes.some((episode) => episode.id === id))
    .flatMap((episode) => episode.scenes);
  const texts = scenes.map((scene) => JSON.stringify(scene));
  // Compares the JSON text, so any altered field makes a scene count as lost. Its id then decides
  // how: "1.2" with another location is reworded, while a scene whose id no longer occurs is gone.
  const lost = formers.filter((former) => !texts.includes(JSON.stringify(former)));
  const isKept = ({ id }: { id: string }) => scenes.some((scene) => scene.id === id);
  return {
    gone: lost.filter((scene) => !isKept(scene)).map(({ id }) => id),
    reworded: lost.filter(isKept).map(({ id }) => id),
  };
}

// Each row holds a message, the numbers of the episodes in the answer, and a pattern. An empty
// list means that only the title, the summary, the genre or the cast changes; numbers above 5 are
// added episodes. Patterns that begin with a negative lookahead check that something does not
// occur, such as the former title or the same four-character title twice.
it.each([
  ["把第三集的结尾改得更悲伤", [3], /最后一个平常的早晨|没写完的字条|终于说出“对不起”/],
  ["最后一集的结尾再温暖一点", [5], /守着一碗粥|都到齐|每一盏灯|门板/],
  ["第2集让周屿更可疑", [2], /周屿说自己整夜没有出门/],
  ["前两集再搞笑一点", [1, 2], /三步计划.*呼噜声/],
  ["第一集和第3集都加点甜蜜", [1, 3], /晚霞.*两把伞/],
  ["写成轻松幽默的感觉", ALL, /"genre":"悬疑"/],
  ["第2集让林夏在码头丢了钥匙", [2], /"location":"码头".*"description":"林夏在码头丢了钥匙。"/],
  ["给林夏加一个弟弟，叫林小北", [], /"role":"林夏的弟弟"/],
  ["第1集加一个女记者，叫苏晴", [1], /"name":"苏晴","role":"女记者".*苏晴/],
  ["唐豆改成林夏的妹妹", [], /"role":"林夏的妹妹"/],
  ["把林夏和周屿改成情侣", [], /"role":"林夏的男友"/],
  ["秦墨太坏了，给他加点苦衷", [], /苦衷.*"name":"秦墨"/],
  ["第三集，最后秦墨逃走了", [3], /"秦墨逃走了。"/],
  ["第2集最后让他们在天桥上和好", [2], /"林夏和周屿在天桥上和好了。"/],
  ["前两集太平淡了，加点甜蜜", [1, 2], /晚霞/],
  ["第2集有人在菜里下毒，她被冤枉了", [2], /"有人在菜里下毒，林夏被冤枉了。"/],
  ["让周屿在第1集结尾表白", [1], /"description":"周屿表白。"/],
  ["加一集番外，讲林夏第一次见到大海", [6], /"summary":"林夏第一次见到大海。"/],
  ["第2集能再温暖一点吗", [2], /守着一碗粥|都到齐|每一盏灯|门板/],
  ["结尾留个反转", [5], /"episode_number":5/],
  ["让林夏和周屿最后在一起", [5], /"林夏和周屿在一起了。"/],
  ["第2集让秦墨和唐豆吵一架", [2], /"秦墨","content":"(你从来不问我|你瞒着我)/],
  ["再写一集，讲林夏第一次见到大海", [6], /林夏第一次见到大海/],
  ["第4集标题改一下", [4], /"title":"(?!断掉的地方)[^"]+","summary"/],
  ["简介改成一句话：船上多了一个人。", [], /"overview":"船上多了一个人。"/],
  ["第3集太煽情了，收一点", [3], /守着一碗粥|都到齐|每一盏灯|门板/],
  ["不行，第3集太惨了，还是圆满一点", [3], /守着一碗粥|都到齐|每一盏灯|门板/],
  ["第2集标题《停摆》", [2], /"title":"停摆"/],
  ["第5集感觉少了点紧张", [5], /数错了|动起手|别回头|呼吸|求救/],
  ["第2集标题还是叫 夜雨", [2], /"title":"夜雨"/],
  ["简介再吸引人一点", [], /"overview":"女法医.*而这，才只是开始。"/],
  ["第3集太不好笑了", [3], /三步计划/],
  ["第3集别这么虐", [3], /守着一碗粥|都到齐|每一盏灯|门板/],
  ["第2集写得细一点", [2], /"episode_number":2/],
  ["标题改短一点", [], /^\{"title":"[^"]{1,6}"/],
  ["标题要三个字的", [], /^\{"title":"[^"]{3}"/],
  ["每集的标题都改成四个字", ALL, /^(?!.*"title":"([^"]{4})".*"title":"\1")/],
  ["简介改成：一对姐妹，一座小镇。", [], /"overview":"一对姐妹，一座小镇。"/],
  ["简介别写那么长，两句话就行", [], /"overview":"女法医[^。]+。\\n[^。]+。"/],
  ["第2集标题：花开", [2], /"title":"花开"/],
  ["标题太土了，换一个更好听的", [], /^(?!.*"title":"等女法医回来").*"title":/],
  ["片名换成更吸引人一些的吧？", [], /^(?!.*"title":"等女法医回来").*"title":"(?!更)/],
  ["片名不够吸引人，叫《青花碗》吧？", [], /"title":"青花碗"/],
  ["给第二集换个标题，叫《青花碗》", [2], /"title":"青花碗"/],
  ["把标题改成《雾里有人》", [], /"title":"雾里有人"/],
  ["第二话的标题改成《第9集》", [2], /"title":"第9集"/],
  ["把周屿改成女的", [], /"description":"女性。嘴上.*"name":"周屿"/],
  ["周屿再温柔一点", [], /"description":"温柔。嘴上/],
  ["把标题改成《海》，第2集加一场吵架的戏", [2], /"title":"海".*大吵一架/],
  ["两集的标题改一下，第1集叫《海》，第2集叫《岸》", [1, 2], /"title":"海".*"title":"岸"/],
  ["第二集开头能不能先来一段唐豆卖包子？", [2], /"scenes":\[\{[^}]*"唐豆卖包子。"/],
  ["秦墨不要是反派了，改成林夏的师父", [], /"role":"林夏的师父"/],
  ["给林夏添个弟弟，叫林小北，天天逃课", [], /"description":"天天逃课。/],
  ["麻烦把第2集的标题改成旧账可以吗", [2], /"title":"旧账"/],
  ["把标题改成钟声然后把第2集改得更温暖", [2], /"title":"钟声"/],
  ["可以把第2集的标题改成旧账吗", [2], /"title":"旧账"/],
  ["第二集有点闷 加点好笑的", [2], /三步计划/],
  ["再写一集吧，讲秦墨的过去", [6], /"summary":"秦墨的过去。"/],
  ["写第6集，讲林夏第一次见到大海", [6], /"summary":"林夏第一次见到大海。"/],
  ["第二集的梗概改成林夏去了海边", [2], /"summary":"林夏去了海边。"/],
  ["第1集要有打斗场面", [1], /动起手来/],
  ["加个反转", [5], /"episode_number":5/],
  ["加一个人物，老李，卖报纸的", [], /"name":"老李","role":"人物","description":"卖报纸的。/],
  ["第2集、第3集、第4集，甜一点", [2, 3, 4], /晚霞/],
  ["我想让唐豆在第三集说出真相", [3], /"唐豆说出真相。"/],
  ["第2集，唐豆要唱歌", [2], /"唐豆唱歌。"/],
  ["再写两集", [6, 7], /"episode_number":7/],
  ["增加一个神秘人物", [], /"role":"人物"/],
  ["唐豆是林夏的表妹", [], /"role":"林夏的表妹"/],
  ["唐豆二十岁，不是十九", [], /"description":"二十岁。(?!.*十九)/],
  ["唐豆是林夏的邻居，卖早点的", [], /"role":"林夏的邻居","description":"卖早点的。/],
  ["第3集让唐豆说出真相好吗，谢谢", [3], /"唐豆说出真相。"/],
  ["加一个角色，林夏的妹妹林秋", [], /"name":"林秋","role":"林夏的妹妹","description":"(?!林)/],
  [
    "加一个角色，林夏的妈妈温岚，以前是邮递员",
    [],
    /"温岚","role":"林夏的妈妈","description":"以前/,
  ],
  ["加一个角色，欧阳雪是秦墨的对手", [], /"欧阳雪","role":"秦墨的对手"/],
  ["加一个女老师，温柔", [], /"name":"(?!温柔)[^"]+","role":"女老师","description":"温柔。/],
  ["给林夏加个妹妹，名字叫林秋", [], /"name":"林秋","role":"林夏的妹妹"/],
  ["加两个保安，一个胖一个瘦", [], /"description":"胖。".*"description":"瘦。"/],
  ["给林夏加一个闺蜜阿雅", [], /"name":"阿雅","role":"林夏的闺蜜"/],
  ["加一个新角色：医生陈河", [], /"name":"陈河","role":"医生"/],
  ["加个人物，开出租的老赵", [], /"name":"老赵","role":"人物","description":"开出租/],
  ["加一个角色叫老钱，是戏班班主", [], /"name":"老钱","role":"戏班班主"/],
  ["第2集让林夏在后台丢了戏票", [2], /"location":"后台".*"林夏在后台丢了戏票。"/],
  ["第2集加一场戏楼里的争吵", [2], /"location":"戏楼".*"戏楼里的争吵。"/],
  [
    "加一个角色，秦墨失踪的女儿秦念",
    [],
    /"秦念","role":"秦墨的女儿","description":"秦墨失踪的女儿。/,
  ],
  ["加一个角色，镇长失踪的女儿秦念", [], /"秦念","role":"女儿","description":"镇长失踪的女儿。/],
  ["加个小太监，叫福安，胆子特别小", [], /"福安","role":"小太监","description":"胆子特别小。"/],
  ["感觉少个警察，加一个呗", [], /"role":"警察"/],
  ["把唐豆的性格改得勇敢一点", [], /"勇敢。最先.*\["勇敢","唠叨","仗义"\]/],
  ["让周屿冷淡一点", [], /"description":"冷淡。嘴上/],
  ["把周屿的介绍改成邮递员，特别爱唱歌", [], /"description":"邮递员，特别爱唱歌。"/],
  ["把倔强改成爱笑", [], /\["爱笑","心软","爱逞强"\]/],
  ["给第2集起个名", [2], /"title":"(?!别回头)[^"]+","summary"/],
  ["前面甜一点，最后一集让人想回家吃饭", [1, 2, 3, 5], /晚霞.*(守着一碗粥|都到齐|每一盏灯|门板)/],
  ["不要太悲伤", [5], /守着一碗粥|都到齐|每一盏灯|门板/],
  ["第四集的结尾太平了，帮我改得有悬念一点", [4], /数错了|动起手|别回头|呼吸/],
  ["太短了，每集都加一场", ALL, /"episode_number":5/],
  ["第二集加一个回忆，奶奶年轻的时候在码头等人", [2], /"奶奶年轻的时候在码头等人。"/],
  ["片名会不会太普通了？帮我换一个", [], /^(?!.*"title":"等女法医回来")/],
  ["周屿呢？我老板看了也喜欢他，第3集加一场吵架的戏", [3], /大吵|吵/],
  ["挺喜欢的，就是第4集有点平，加点搞笑的", [4], /三步计划/],
  ["第3集让他们吵一架吧，一直这么和气没意思", [3], /^(?!.*没意思)/],
  ["第3集让林夏找到照片，想好了就写吧", [3], /"林夏找到照片。"/],
  ["第3集让林夏认出秦墨，她选择保密", [3], /"林夏认出秦墨，她选择保密。"/],
  ["第3集加一场吵架的戏，她会喜欢的", [3], /^(?!.*喜欢的)/],
  ["皇后在第三集给林夏下毒，被太监换掉了", [3], /"皇后给林夏下毒，被太监换掉了。"/],
  ["第3集结尾猫开口说话，老周吓得摔下来", [3], /"猫开口说话，老周吓得摔下来。"/],
  ["第2集加一场审讯室对质，要特别紧张", [2], /"审讯室对质。".*"emotion":"压低声音"/],
  ["结局还是悲一点吧，猫永远睡着了", [5], /"猫永远睡着了。"/],
  ["猫走丢了，加在第3集结尾", [3], /"猫走丢了。"/],
  ["倒数第二集，十年后他们回到小镇", [4], /"十年后林夏和周屿回到小镇。"/],
  ["加一个角色，老人", [], /"name":"(?!老人).{2,3}","role":"老人"/],
  ["唐豆给秦墨打过一次电话，这个放在第四集吧", [4], /"唐豆给秦墨打过一次电话。"/],
  ["标题我觉得叫海雾比较好然后第2集更温暖一点", [2], /"title":"海雾"/],
  ["第3集甜一点，然后让唐豆唱首歌", [3], /晚霞.*唐豆唱首歌/],
  ["第3集让唐豆喝了汤，秦墨觉得不对劲", [3], /"唐豆喝了汤，秦墨觉得不对劲。"/],
  ["第1集不错，就是结尾缺点什么，让林夏在楼下站了一夜", [1], /"林夏在楼下站了一夜。"/],
  ["类型改成喜剧", [], /"genre":"喜剧"/],
  ["第3集让唐豆躲在树后面偷看", [3], /"唐豆躲在树后面偷看。"/],
  ["整部剧再温柔一点", [1, 2, 3, 5], /守着一碗粥|都到齐|每一盏灯|门板/],
])("follows “%s”, and leaves all scenes as they are", (instructions, changed, words) => {
  // The exact list matters in both directions: an episode too many would be an unwanted change,
  // one too few an ignored part of the request.
  const answer = rewriteScript(script, instructions);
  expect(numbersOf(answer)).toEqual(changed);
  // Additions may bring new scenes, but each former scene of a returned episode must still be
  // there, word for word.
  expect(lossesOf(answer)).toEqual(NONE);
  // JSON puts the answer on a single line, with line breaks escaped, so ".*" in a pattern can
  // reach from one field to any later one.
  expect(JSON.stringify(answer)).toMatch(words);
});

// Asides must not end up in a description: after "五十多岁，姓钱，不然太冷清了" it holds the age alone, while
// the surname goes into the name.
it.each([
  ["林夏七十二岁了，腿脚不好", /"女法医。七十二岁，腿脚不好。/],
  [
    "加个院长，五十多岁，姓钱，不然太冷清了",
    /"name":"钱院长","role":"院长","description":"五十多岁。"/,
  ],
  ["再来一只猫，叫元宝，嘴特别毒", /"name":"元宝","role":"林夏的猫","description":"嘴特别毒。"/],
  ["林夏的妈妈也该出场，叫温岚", /"name":"温岚","role":"林夏的妈妈"/],
  ["周屿不爱说话，加个他的徒弟，叫小五", /"name":"小五","role":"周屿的徒弟"/],
  ["周屿有个徒弟，叫小五", /"name":"周屿".*"name":"小五","role":"周屿的徒弟"/],
  ["唐豆喜欢的人是个侍卫，叫陆铮", /"name":"唐豆".*"name":"陆铮","role":"侍卫"/],
  ["唐豆的师父是个木匠，叫老秦", /"name":"唐豆".*"name":"老秦","role":"唐豆的师父"/],
  ["来了两个服务员，一个叫小辣，一个叫小麻", /"name":"林夏".*"name":"小辣".*"name":"小麻"/],
])("takes all of “%s” into the cast, and nothing else", (said, words) => {
  const answer = rewriteScript(script, said);
  expect(numbersOf(answer)).toEqual([]);
  // Looks at the cast alone, so words that landed in another part of the answer can't satisfy the
  // pattern.
  expect(JSON.stringify(answer.characters)).toMatch(words);
});

it("knows from the talk before whom “他” means", () => {
  // 秦墨 is the only person named in the talk, and the new message has nothing but a pronoun.
  const dialogHistory = [{ isUser: true, content: "秦墨以前当过兵" }];
  const answer = rewriteScript({ ...script, dialogHistory }, "他怕水");
  expect(answer.characters.find(({ name }) => name === "秦墨")?.description).toMatch(/^怕水。/);
});

// The kind of loss shows how a change was made. A rewritten or replaced scene gets another id, so
// the former one is gone; a scene with edited lines, time or place keeps its id and is reworded.
// "重写第1集第2场" therefore loses "1.2", whereas rewriting only its dialogue rewords it.
it.each([
  ["删除第二集最后一场", { gone: ["2.2"] }, /"id":"2.1"/],
  ["删掉第1集第1场的旁白", { reworded: ["1.1"] }, /^(?!.*旁白)/],
  ["删掉“你怎么一点都不怕？”这句话", { reworded: ["1.1"] }, /^(?!.*一点都不怕)/],
  ["第二集太长了，砍一半", { gone: ["2.1"] }, /"id":"2.2"/],
  ["第1集第1场给林夏加一句台词：“走。”", { reworded: ["1.1"] }, /"林夏","content":"走。"/],
  [
    "结尾加一句旁白：多年以后，再也没有人把灯关上。",
    { reworded: ["5.3"] },
    /"旁白","content":"多年以后，再也没有人把灯关上。"\}\]/,
  ],
  ["第4集台词重新写，自然一些", { reworded: ["4.1", "4.2"] }, /"id":"4.1"/],
  [
    "第1集开场白改成“回来了。”",
    { reworded: ["1.1"] },
    /"唐豆","content":"回来了。"\},\{"characterName":"林夏","content":"怕/,
  ],
  ["最后一句台词改成“咱们回家”", { reworded: ["5.3"] }, /"content":"咱们回家"\}\]/],
  ["重写第2集的对白，口语化一点", { reworded: ["2.1", "2.2"] }, /"id":"2.1"/],
  ["对白接地气一点", { reworded: ["5.1", "5.2", "5.3"] }, /"id":"5.1"/],
  ["第2集第1场的对白感人一点", { reworded: ["2.1"] }, /"emotion":"温和"/],
  ["第1集第1场台词再短一些，有力一些", { reworded: ["1.1"] }, /"content":"怕。"/],
  ["让林夏说“走。”", { reworded: ["5.3"] }, /"林夏","content":"走。"\}\]/],
  ["第1集唐豆的话太多了", { reworded: ["1.1", "1.2"] }, /"id":"1.3"/],
  ["重写第1集第2场", { gone: ["1.2"] }, /"id":"1.1"/],
  ["重写第2集，结尾温暖一点", { gone: ["2.1", "2.2"] }, /守着一碗粥|都到齐|每一盏灯|门板/],
  ["第2集和第3集都短一点", { gone: ["2.1", "3.2"] }, /"id":"2.2"/],
  ["第二集太长了，第3集太短了", { gone: ["2.1"] }, /"episode_number":3/],
  ["第3集第1场更悲伤", { reworded: ["3.1"] }, /"emotion":"哽咽"/],
  ["第1集第2场的地点改成医院", { reworded: ["1.2"] }, /"location":"医院"/],
  ["把林夏的职业改成记者", { reworded: ["1.1"] }, /"记者林夏回到海边小镇.*"记者。答应/],
  ["第1集第2场改到医院 时间改成深夜", { reworded: ["1.2"] }, /"医院","timeOfDay":"深夜"/],
  ["重写第1集第2场的对白", { reworded: ["1.2"] }, /"id":"1.1"/],
  [
    "第3集最后一场换成两人在江边散步",
    { gone: ["3.3"] },
    /"location":"江边".*"林夏和周屿在江边散步。"/,
  ],
  ["第2集第1场换成林夏家里", { reworded: ["2.1"] }, /"location":"林夏家"/],
  ["第2集第1场改成在酒吧", { reworded: ["2.1"] }, /"location":"酒吧"/],
  ["第2集第1场我不要 删掉", { gone: ["2.1"] }, /"id":"2.2"/],
  ["第2集第1场不好看删了吧", { gone: ["2.1"] }, /"id":"2.2"/],
  ["大结局改成圆满结局", { gone: ["5.3"] }, /守着一碗粥|都到齐|每一盏灯|门板/],
  ["结局改成林夏离开了小镇", { gone: ["5.3"] }, /"description":"林夏离开了小镇。"/],
  ["结局改成店关门了", { gone: ["5.3"] }, /"description":"店关门了。"/],
  ["第2集不变，第3集结尾改成秦墨自首", { gone: ["3.3"] }, /"秦墨自首。"/],
  ["第5集写得不对，重来", { gone: ["5.1", "5.2", "5.3"] }, /"episode_number":5/],
  ["第2集很好，重写第5集", { gone: ["5.1", "5.2", "5.3"] }, /"episode_number":5/],
  ["太水了，重写", { gone: ["5.1", "5.2", "5.3"] }, /"episode_number":5/],
  ["第2集第1场对白少一点", { reworded: ["2.1"] }, /"id":"2.2"/],
  ["结局重新写", { gone: ["5.3"] }, /"id":"5.1"/],
  ["给第一集换个开头", { gone: ["1.1"] }, /"id":"1.2"/],
  ["第三集少一场戏", { gone: ["3.2"] }, /"id":"3.1"/],
  [
    "第3集就写他们被困在雪山上",
    { gone: ["3.1", "3.2", "3.3"] },
    /"summary":"林夏和周屿被困在雪山上。"/,
  ],
  ["重写第2集，讲林夏接到一个电话", { gone: ["2.1", "2.2"] }, /"summary":"林夏接到一个电话。"/],
  ["第2集改成林夏和唐豆去看海", { gone: ["2.1", "2.2"] }, /"summary":"林夏和唐豆去看海。"/],
  ["开头改成猫飞走了", { gone: ["1.1"] }, /"summary":"猫飞走了。/],
  ["第2集第1场挪到御膳房", { reworded: ["2.1"] }, /"location":"御膳房"/],
  ["第2集第1场改成下雪天", { reworded: ["2.1"] }, /"timeOfDay":"下雪天，/],
  ["第1集最后一场不好，重写", { gone: ["1.4"] }, /"id":"1.2"/],
])("follows “%s”, and touches no other scene", (instructions, losses, words) => {
  const answer = rewriteScript(script, instructions);
  // A row lists only the kind of loss it expects, and the other stays empty. Naming the exact
  // scenes also proves that their neighbours were left alone.
  expect(lossesOf(answer)).toEqual({ ...NONE, ...losses });
  expect(JSON.stringify(answer)).toMatch(words);
});

// Names and places run through the whole story, so all episodes come back. The lookahead at the
// start of a pattern makes sure that the former word is left nowhere in the answer.
it.each([
  ["把林夏改名为苏晴", /^(?!.*林夏).*苏晴/],
  ["把周屿改成女的，名字叫周雨", /^(?!.*周屿).*"description":"女性.*"name":"周雨"/],
  ["把秦墨改回金满堂", /^(?!.*秦墨).*金满堂/],
  ["秦墨这个名字不好听 换一个", /^(?!.*秦墨)/],
  ["周屿不要叫这个了，叫沈默", /^(?!.*周屿).*沈默/],
  ["把周屿改成女的，叫周雨", /^(?!.*周屿).*"description":"女性.*"name":"周雨"/],
  ["秦墨还是叫黄海吧，秦墨太文雅了", /^(?!.*秦墨).*"name":"黄海"/],
  ["秦墨这个名字太老气了，请改名叫黄海", /^(?!.*秦墨).*"name":"黄海"/],
  ["把地点改成孤岛", /^(?!.*海边小镇).*回到孤岛寻找/],
])("follows “%s” in all episodes, and keeps their scenes", (instructions, words) => {
  const answer = rewriteScript(script, instructions);
  expect(numbersOf(answer)).toEqual(ALL);
  // Which scenes are reworded depends on where the word occurs, so only their survival is checked.
  expect(lossesOf(answer).gone).toEqual([]);
  expect(JSON.stringify(answer)).toMatch(words);
});

/**
 * Collects the examples from the forms themselves, so a new form is tested as soon as it is listed
 * in CHANGES. The rank is the position of its group.
 */
const examples = CHANGES.flatMap((forms, rank) =>
  forms.flatMap((form) => form.examples.map((example) => ({ example, form, rank }))),
);

it.each(examples)("knows “$example” by one form alone", ({ example, form, rank }) => {
  const [said = "", ...others] = requestsIn(example, script);
  // An example must be a single request; if it were split, only its first part would be tested
  // below.
  expect(others).toEqual([]);
  const instruction = readInstruction(script, said);
  // A refusal counts as taking the request, because a form that throws has recognised the words.
  // Only undefined means that it passes them on.
  const takes = ({ follow }: typeof form) => {
    try {
      return follow(instruction) !== undefined;
    } catch {
      return true;
    }
  };
  // Forms of later groups may match as well, but no form of an earlier group or of the same one
  // may. Moving a group forward in CHANGES can therefore make examples fail that belong to others.
  const rivals = CHANGES.slice(0, rank + 1).flat();
  expect(rivals.filter(takes).map(({ sentence }) => sentence)).toEqual([form.sentence]);
  // Being recognised isn't enough: the example must also work on this script from end to end.
  expect(() => rewriteScript(script, example)).not.toThrow();
});

it("adds a scene where it is wanted, and tells of it in the same place", () => {
  const [episode] = rewriteScript(script, "第2集第1场后面加一场，林夏收到回信").episodes;
  expect(episode?.scenes.map(({ description }) => description)[1]).toBe("林夏收到回信。");
  // With the new scene taken out at index 1, the two former ones must remain in their order.
  expect(episode?.scenes.map(({ id }) => id).toSpliced(1, 1)).toEqual(["2.1", "2.2"]);
  // Three sentences, with the new one in the middle, just as its scene stands between the two
  // others.
  expect(episode?.summary).toMatch(/^[^。]+。林夏收到回信。[^。]+。$/);
});

/**
 * Joins the words of each scene into one text, so that two versions of a scene can be compared by
 * index.
 */
const talkOf = ({ scenes }: { scenes: readonly { dialogues: readonly object[] }[] }) =>
  scenes.map(({ dialogues }) =>
    dialogues.map((line) => ("content" in line ? line.content : "")).join("\n"),
  );

it.each(["重写第4集，写实一点", "第四集重写，台词接地气一点", "重写第4集"])(
  "tells each scene in other words for “%s”, also those that the author thought up",
  (instructions) => {
    // Gives twelve sentences that differ in one character, as "$&" stands for the matched one:
    // "林夏弄丢了伞。", "林夏弄丢了表。" and so on. Such events fit no particular ready-made scene by design of
    // their wording, and their likeness makes repeated dialogue easy to provoke.
    const description = "伞表信鞋画笔钱花刀琴包票".replace(/./g, "林夏弄丢了$&。");
    const cast = script.characters;
    const draft = { genre, overview, cast, title: "", description };
    // Place and time are borrowed from an existing scene, and 林夏 speaks all the lines, since only
    // the words are compared.
    const scenes = writeScenes(draft).map((scene, index) => ({
      ...script.episodes[3]!.scenes[0]!,
      id: `own${index}`,
      description: scene.description,
      dialogues: scene.dialogues!.map(({ content }) => ({ characterName: "林夏", content })),
    }));
    const own = { ...script.episodes[3]!, description, scenes };
    for (const former of [script.episodes[3]!, own]) {
      const episodes = script.episodes.with(3, former);
      const [written] = rewriteScript({ ...script, episodes }, instructions).episodes;
      const talk = talkOf(written!);
      // The number of scenes must hold, or the comparison by index below would pair unrelated
      // scenes.
      expect(talk).toHaveLength(former.scenes.length);
      // Lists the scenes whose talk came back unchanged; a single repetition makes the test fail.
      expect(talkOf(former).filter((words, index) => words === talk[index])).toEqual([]);
    }
  },
);

it("makes a comedy funnier that has used its funny scenes already", () => {
  const comedy = writeOutline("喜剧，鬼屋保洁阿姨捡到会说话的猫，六集");
  // These episodes are given without scenes, so the request has only their descriptions to work
  // on.
  const told = comedy.episodes.map(({ episode_number: episodeNumber, title: name, summary }) => ({
    id: `e${episodeNumber}`,
    episodeNumber,
    title: name,
    description: summary,
  }));
  const answer = rewriteScript({ ...comedy, episodes: told }, "第3集重写 要更好笑");
  expect(numbersOf(answer as Answer)).toEqual([3]);
});

it("finds another title each time, and has an episode's own people be tender", () => {
  const first = rewriteScript(script, "换个标题").title!;
  // The first answer is sent as the current title, without any history, so the search must move on
  // from it and not return to the title before.
  const second = rewriteScript({ ...script, title: first }, "换个标题").title;
  expect(new Set([script.title, first, second]).size).toBe(3);

  // All episodes tell of 秦墨 and 唐豆 here, so a tender moment between the usual leads would be out
  // of place. The expected sentence has 秦墨 speak and 唐豆 appear.
  const others = script.episodes.map((each) => ({ ...each, description: "秦墨带唐豆去看海。" }));
  const [answer] = rewriteScript({ ...script, episodes: others }, "第3集甜一点").episodes;
  expect(answer?.summary).toMatch(/^秦墨带唐豆去看海。秦墨说.*唐豆/);
});

/** The script's title and its episodes' descriptions after these messages. */
function storyAfter(...said: readonly string[]): readonly (string | undefined)[] {
  // Each message is added to the history before it is sent, and the script that it leads to is the
  // starting point for the next one.
  const first = { ...script, dialogHistory: [] as object[] };
  const { title: name, episodes: told } = said.reduce((before, content) => {
    const message = { content, isUser: true, metadata: { mode: "edit" } };
    const sent = { ...before, dialogHistory: [...before.dialogHistory, message] };
    const answer = rewriteScript(sent, content);
    // Only episodes in the answer are replaced, by id. Added episodes and changes to the cast are
    // not carried over, so messages that rely on them don't suit this helper.
    const changed = sent.episodes.map((episode) => {
      const { summary, scenes } = answer.episodes.find(({ id }) => id === episode.id) ?? {};
      return scenes
        ? { ...episode, description: summary!, scenes: scenes as typeof episode.scenes }
        : episode;
    });
    return { ...sent, title: answer.title!, episodes: changed };
  }, first);
  return [name, ...told.map(({ description }) => description)];
}

it("understands what only makes sense after what was said before", () => {
  // Without messages, the helper returns the script's own title and descriptions for comparison.
  const [former, ...told] = storyAfter();
  const titles = ["换个标题", "再换一个", "还是不喜欢，再来一个"];
  // Replays the messages up to each index, that is one, two and then three of them, and takes the
  // title after the last. Together with the former title, that must make four different ones.
  const names = titles.map((_, index) => storyAfter(...titles.slice(0, index + 1))[0]);
  expect(new Set([former, ...names]).size).toBe(4);

  const [, first, second] = storyAfter("第2集让唐豆唱歌", "这一集再温暖一点");
  // "这一集" has to mean episode 2, which was named before. The first episode stays as it was, and
  // the second has something added behind the song.
  expect([first, second]).toEqual([told[0], expect.stringMatching(/唐豆唱歌。.+/)]);
});

it("changes the episode that is named now, and not the one named before", () => {
  const dialogHistory = [{ isUser: true, content: "把第1集的标题改成《海》" }];
  const { episodes } = rewriteScript({ ...script, dialogHistory }, "第二集叫《天台》");
  // The array must match in length too, so episode 1 from the earlier message may not come back as
  // well.
  expect(episodes).toMatchObject([{ episode_number: 2, title: "天台" }]);
});

it("changes the latest episode if none is named, and keeps the user's own lines in it", () => {
  // Episode 1 is named first and episode 2 after it, also in the answer that reports it as
  // written, so 2 is the latest when the next message names none.
  const dialogHistory = [
    { isUser: true, content: "第1集标题改短一点" },
    { isUser: true, content: "第二集也写了吧" },
    { isUser: false, content: "第 2 集生成完成" },
  ];
  const sent = { ...script, dialogHistory };
  const spoken = rewriteScript(sent, "加一句林夏的台词：灯塔不会说谎。");
  expect(numbersOf(spoken)).toEqual([2]);
  const [second] = spoken.episodes;
  // Puts the scenes with the added line back into the script, so that the rewriting below meets a
  // line that the writer didn't write.
  const episodes = script.episodes.with(1, {
    ...script.episodes[1]!,
    scenes: second!.scenes as (typeof script.episodes)[0]["scenes"],
  });
  for (const wish of ["对白有点太文绉绉了，通俗点", "这集里面的对白自然一点"]) {
    const anew = rewriteScript({ ...sent, episodes }, wish);
    expect(numbersOf(anew)).toEqual([2]);
    // The dialogue around it is written anew, but the user's own line must survive word for word.
    expect(JSON.stringify(anew)).toContain("灯塔不会说谎");
  }
});

// The second message is only a fragment. It makes sense as the rest of the first one, whether the
// answer in between was empty or a question.
it.each([
  ["第2集的标题不好，换一个", "", "叫《凌晨三点》吧", /"title":"凌晨三点","summary"/],
  ["让林夏离开小镇", "这要放在哪一集", "第五集", /"episode_number":5.*林夏离开小镇。/],
])(
  "finishes what “%s” has begun, after the answer “%s”, with “%s”",
  (before, answer, said, words) => {
    const dialogHistory = [{ isUser: true, content: before }, { content: answer }];
    expect(JSON.stringify(rewriteScript({ ...script, dialogHistory }, said))).toMatch(words);
  },
);

// The first half alone would be a valid change, so the withdrawal behind it must cancel it.
it("changes nothing where somebody takes their request back", () =>
  expect(() => rewriteScript(script, "把唐豆改成男的？还是算了，不改了")).toThrow("没有改动"));

it("keeps a line that is only a pause when lines get shorter", () => {
  const [first, ...others] = script.episodes;
  const [scene] = first!.scenes;
  // A line of dots has no sentence that could be dropped, and must not end up empty. The other
  // line shows that shortening took place: "走吧。天快亮了。" keeps its first sentence.
  const dialogues = ["……", "走吧。天快亮了。"].map((content) => ({
    characterName: "林夏",
    content,
  }));
  const paused = { ...first!, scenes: [{ ...scene!, dialogues }] };
  const answer = rewriteScript({ ...script, episodes: [paused, ...others] }, "第1集台词再短一点");
  expect(answer.episodes[0]!.scenes[0]!.dialogues).toMatchObject([
    { content: "……" },
    { content: "走吧。" },
  ]);
});

it("has the texts follow a name that was changed by hand", () => {
  // Renames the person in the cast only. The texts still say 周屿, and the request names somebody
  // whom the cast no longer has.
  const renamed = script.characters.map((each) =>
    each.name === "周屿" ? { ...each, name: "程野" } : each,
  );
  const answer = rewriteScript({ ...script, characters: renamed }, "把周屿改名为程野");
  expect(JSON.stringify(answer)).not.toContain("周屿");
});

// Each row pairs a message with a part of the refusal. Many messages resemble requests that work:
// questions, complaints without a wish, negations and stories without a place. They must be
// refused rather than half understood, since guessed changes would end up in the user's script.
it.each([
  ["第九集更搞笑", "剧本里没有第九集"],
  ["改回鬼屋保洁", "比如：把标题改成《鬼屋保洁》"],
  ["第2集第9场删掉", "第2集里没有第9场"],
  ["把江晚改名为苏晴", "人物里没有“江晚”"],
  ["把林夏改名为周屿", "剧本里已经有“周屿”了"],
  ["加一个角色，江晚的妹妹", "人物里没有“江晚”"],
  ["把手机换成怀表", "剧本里没有“手机”"],
  ["旁白改成林夏自己说", "旁白可以都不要，也可以写出原话，比如：第1集开头加一段旁白：“"],
  ["把标题改成《等女法医回来》", "已经是这样了"],
  ["男二改名为小雨", "人物里没有“男二”"],
  ["第1集只有最后一场不好，重写", "可以重写一集、其中一场，或者对白"],
  ["把周屿的介绍改成两句话", "请说得具体一点"],
  ["第7集写林夏回家", "剧本里没有第7集"],
  ["我不喜欢", "想改哪里、怎么改，请说得具体一点，比如："],
  ["把林夏的台词写成古风", "台词可以一句一句改，比如：把“怕。"],
  ["片名改回原来的吧", "说“撤销”可以撤回我刚做的修改，更早的请说把什么改成什么"],
  ["标题字体大一点", "标题可以让我换一个，也可以直接说出新的"],
  ["简介里的“三天”改成“七天”", "那里没有“三天”"],
  ["标题都加个猫字", "标题可以让我换一个，也可以直接说出新的"],
  ["第3集的对白加点方言", "这种写法我还不会"],
  ["第2集加一句台词：别走。", "由谁来说，比如：第2集让林夏说“别走。”"],
  ["剧情太平了", "比如：第5集加个反转"],
  ["整体节奏再慢一点", "可以给一集多写一场戏，比如：第1集再加一场戏"],
  ["男二呢？得有个坏的", "请说得具体一点"],
  ["删掉第一集第一场里林夏说的废话", "一句写明的台词，比如：删掉“怕。"],
  ["删除第三集", "整集还删不了"],
  ["第1集里林夏再坚强一点", "要改整部剧，请说：林夏再坚强一点"],
  ["第2集林夏哭了吗", "没有说要改什么"],
  ["第2集讲了什么", "请说得具体一点"],
  ["第2集林夏不应该哭", "请说得具体一点"],
  ["第3集林夏问了唐豆什么", "请说得具体一点"],
  ["第3集林夏说对不起了吗", "没有说要改什么"],
  ["第2集写得太乱了", "请说得具体一点"],
  ["第2集有些地方不对", "请说得具体一点"],
  ["第1集要控制在三分钟", "长短要看有几场戏"],
  ["第3集让人看不懂", "请说得具体一点"],
  ["第1集林夏没有存在感", "请说得具体一点"],
  ["第1集林夏和周屿的关系不清楚", "请说得具体一点"],
  ["第2集更搞笑了吗？", "没有说要改什么"],
  ["第5集我不要 删掉", "整集还删不了，可以删掉一场戏，比如：删掉第5集第1场"],
  ["把唐豆这个角色删了吧", "人物还删不了，可以换成别人，比如：把唐豆改名为"],
  ["不要删第2集第1场", "没有说要改什么"],
  ["下一集让他们和好", "请说出在哪一集"],
  ["再写二十集", "一集一集地说"],
  ["第三集和第四集的顺序能换一下吗？", "还不能换顺序"],
  ["改成三集", "请说：重写大纲，改成三集"],
  ["再写两集，讲林夏第一次见到大海", "一集一集地说"],
  ["每一集都更温暖", "只剩 4 场"],
  ["城里的桥一夜之间断了", "放在哪一集，比如：第5集，城里的桥一夜之间断了"],
  ["第4集写错了", "请说得具体一点"],
  ["第1集火灾那场删掉", "“火灾”是哪一场，我没有找到"],
  ["第1集第1场放到求救以后", "还不能换顺序"],
  ["把林夏改名为周夏，把周夏改名为林夏，".repeat(6), "一次最多改 10 处"],
  // A careless regular expression would hang on this text.
  ["第一集".repeat(60), "请说得具体一点"],
  ["多了一个唐豆，唐豆和秦墨是同一个人，合并一下", "没有听懂"],
  ["再加两集吧，5集不够，开庭那天要单独写一集", "新的一集加在最后，请说出讲什么"],
  ["第2集加一场男主求婚的戏", "没有听懂"],
  ["把整个故事改成古装剧", "得重写大纲"],
  ["女主改名叫林小满", "看不出“女主”是哪一位"],
  ["第1集第3场换成晚上，下着雨", "“下着雨”请分开说，比如：第1集第3场改成晚上"],
  ["第1集第3场换成安静的夜晚", "请说得具体一点"],
  ["再加一集，标题叫《退潮》", "新的一集加在最后，请说出讲什么"],
  ["第一集和第二集换一下", "请说得具体一点"],
  ["第2集加两场戏，第一场林夏去医院，第二场她哭了", "请说出在哪一集，谁做了什么"],
  ["唐豆嫌面太咸，这个加到第二集", "请说出在哪一集，谁做了什么"],
  ["故事发生在冬天", "请说得具体一点"],
  ["第1集第1场让林夏说“我不走。”周屿说“我等你。”", "请一句一句地说"],
  ["第2集，场景要在码头", "没有听懂"],
  ["第一集的名字不好听，叫停了的表吧", "请说出谁改叫什么"],
])("refuses “%s”, and says why", (instructions, problem) => {
  // A string given to toThrow only has to occur in the message, so a row can leave out the parts
  // that depend on the script.
  expect(() => rewriteScript(script, instructions)).toThrow(problem);
});

/**
 * The same story with episodes numbered 3 to 7 and no scenes. Advice that takes episode 1 or an
 * existing scene for granted fails here.
 */
const unwritten = {
  ...script,
  episodes: script.episodes.map((episode) => ({
    ...episode,
    episodeNumber: episode.episodeNumber + 2,
    scenes: [],
  })),
};

function adviceFor(sent: typeof script, said: string): string | undefined {
  try {
    rewriteScript(sent, said);
  } catch (refusal) {
    // Cuts the suggested message out of a refusal: "…，比如：删掉第5集第1场" yields "删掉第5集第1场". It ends
    // before a second suggestion, and is undefined if the refusal has none.
    return /(?:比如|请说)：(.+?)(?:。一起|，或者|$)/.exec((refusal as Error).message)?.[1];
  }
  // Reached only if nothing was thrown; a message that works is no use for testing advice.
  throw new Error(`“${said}” was followed`);
}

it.each([
  "再写两集，讲林夏第一次见到大海",
  "每一集都更温暖",
  "每一集都多给唐豆一点戏",
  "把林夏改成咕噜咕噜",
  "第3集林夏再坚强一点",
  "删除第3集",
  "删掉唐豆",
  "第3集删掉看电影的戏",
  "太长了",
  "重写结构",
  "整体节奏再慢一点",
  "删掉林夏说的废话",
  "把林夏的台词写成古风",
  "下一集让他们和好",
  "林夏的名字不好",
  "我不喜欢",
  "撤销",
  "把标题改成《海》，下一集让他们和好",
])("advises for “%s” what works", (said) => {
  const advice = adviceFor(script, said);
  // Users will repeat the advice literally, so it must be accepted by the same script that caused
  // the refusal.
  expect(() => rewriteScript(script, advice!)).not.toThrow();
});

it.each(["我不喜欢", "删除第3集", "整体节奏再慢一点", "把林夏的台词写成古风", "下一集让他们和好"])(
  "advises for “%s” nothing that needs scenes where there are none",
  (said) => {
    const advice = adviceFor(unwritten, said);
    // A refusal without advice is fine here; wrong advice is not.
    if (advice) expect(() => rewriteScript(unwritten, advice)).not.toThrow();
  },
);

it("treats special characters in a name as plain text", () => {
  const [hero, ...others] = script.characters;
  // Put into a regular expression unescaped, the star and the open bracket would be syntax, and
  // the bracket would make the expression invalid.
  const signed = { ...script, characters: [{ ...hero, name: "*林夏(" }, ...others] };
  expect(numbersOf(rewriteScript(signed, "第2集让*林夏(在码头丢了钥匙"))).toEqual([2]);
  // This message doesn't mention the name, but the cast still contains it, and that must do no
  // harm either.
  expect(numbersOf(rewriteScript(signed, "第2集的结尾更温暖"))).toEqual([2]);
});

// The first two rows do one part and quote the other with "还没改的". In the last row the remainder is
// mere annoyance, so the answer may have no message at all.
it.each([
  ["把标题改成《海》，第9集更搞笑", /"title":"海".*还没改的：“第9集更搞笑”：剧本里没有第9集/, []],
  ["周屿改成医生，叫醒林夏", /医生。.*还没改的：“叫醒林夏”/, []],
  ["旁白全删，烦死了", /^(?!.*message)/, [1]],
])("does of “%s” what can be done, and says what is left", (said, words, numbers) => {
  const answer = rewriteScript(script, said);
  expect(numbersOf(answer)).toEqual(numbers);
  expect(JSON.stringify(answer)).toMatch(words);
});

it("refuses to multiply a word until the script gets too long", () => {
  // The growth multiplies. The first request makes 400 characters, which are 200 times "哈哈";
  // replacing each of them by 400 gives 80,000, and the next round would give 16,000,000.
  const [first, ...next] = ["你怎么一点都不怕？", ..."哈哈 哈哈 哈哈 哈哈".split(" ")].map(
    (word) => `把“${word}”改成“${"哈哈".repeat(200)}”`,
  );
  expect(() => rewriteScript(script, first!)).not.toThrow();
  // The first replacement succeeds, so the refusal of a later one arrives in the answer's message
  // and isn't thrown.
  expect(rewriteScript(script, [first, ...next].join("，")).message).toMatch("剧本就太长了");
});
