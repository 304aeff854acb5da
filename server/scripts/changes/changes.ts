/*
 * Pairs each form of sentence with the function that carries it out. The words matched by the
 * parts in braces are handed to that function in their order, while plain parentheses only group:
 * 把{}改成{新} gives replaceThing its from and its to. Forms overlap, so a function has to give
 * undefined for what isn't meant for it: 把背景改成古代 fits the form of changePlace, which declines an
 * era, and further down that of changeGenre. The list keeps broad forms such as 把{}改成{新} behind
 * the particular ones.
 */
import { addCharacter } from "./addCharacter";
import { addEpisode } from "./addEpisode";
import { addLine } from "./addLine";
import { addDeed, addEvent, addMood, giveScenes, lengthen } from "./addScenes";
import type { AppScript } from "./AppScript";
import { changeGenre } from "./changeGenre";
import {
  changeGender,
  changePerson,
  changeTrait,
  deepenPerson,
  makePerson,
  reinventName,
  renamePerson,
} from "./changePeople";
import { changeRelation } from "./changeRelation";
import {
  changeEpisodeTitle,
  changePlace,
  changeSummary,
  changeSetting,
  changeTime,
  changeTitle,
  inventTitle,
  replaceThing,
  replaceWords,
} from "./changeWords";
import { PAIRS, RELATION } from "./relations";
import {
  keepScenes,
  removeEvent,
  removeLine,
  removeScene,
  removeSpeech,
  shorten,
} from "./removeParts";
import { replaceScene } from "./replaceScene";
import { rewriteEnd, rewriteEpisodes, rewriteSpeech } from "./rewriteEpisodes";
import { sentenceForm } from "./sentenceForm";
import type { Instruction } from "./Instruction";

/** Gives the changed script, or nothing where something else was asked for. */
type Change = (instruction: Instruction, ...words: string[]) => AppScript | undefined;

/**
 * Stands inside braces in the form with 更, so the trait itself is handed on: 把林夏更勇敢一点 gives
 * changeTrait 林夏 and 勇敢. A trait that isn't listed here doesn't fit that form.
 */
const TRAITS =
  "坚强|勇敢|大胆|温柔|善良|开朗|活泼|冷静|冷酷|高冷|聪明|机灵|成熟|稳重|幽默|霸道|腹黑|可爱|单纯|天真|自信|独立|果断|强势|毒舌|傲娇|内向|外向|话多|话少";

/**
 * The outer parentheses are needed, since this is set into longer forms: without them each | would
 * cut the whole form in two. It takes 重写, 重新生成, 换个 and 换一版 alike.
 */
const ANEW = "(重写|重新(写|生成|来)|重来|再写|换一?[个版])";
/**
 * In braces, unlike ANEW, because rewriteEnd has to be told which end is meant.
 */
const END = "{开头|开场|结尾|结局|大结局}";
/**
 * In parentheses, because the three words ask for the same thing and rewriteSpeech needs none of
 * them.
 */
const SPEECH = "(对白|对话|台词)";

/**
 * Goes into the form of changeRelation as pattern text, without escaping, so a key of PAIRS must
 * not hold characters that mean something in a pattern. A RegExp tries alternatives from left to
 * right, which puts the keys of PAIRS before RELATION.
 */
const BETWEEN = [...Object.keys(PAIRS), RELATION].join("|");

/** What can be asked for. Whoever says more is refused: half of what they want would be a wrong change. */
export const CHANGES = (
  [
    [
      "(最后)?(再|多|继续|接着|新)*(写|加|来|续写?){数}集(，?(番外|特别)篇?)?(，?让?{…})?",
      addEpisode,
    ],
    ["加一个{…}", (instruction, wish = "") => addCharacter(instruction, "", wish)],
    ["(给?{})?(加|有了?)一个{…}", addCharacter],

    ["把(剧本)?标题(改成|改?叫){新}", changeTitle],
    ["把剧本(名字(改成|改?叫)|改名为){新}", changeTitle],
    ["把(名字(改成|改?叫)|改名为|改?叫){新}", changeEpisodeTitle],
    ["把(剧本)?(标题|名字)?(改成|改?叫|改名为|[:：])《{…}》", changeTitle],
    ["把(剧本)?标题另取成?(一个|得)?([^“《，长短字文]{1,8}[的些点])?", inventTitle],
    ["另取一个([^“《，长短字文]{1,8}的|新)?标题", inventTitle],
    ["把?(剧本)?(另取一个标题|标题另取(一个)?)，?叫{新}", changeTitle],

    ["把{}(这?个?的?名字(改成|改?叫)|改名为){新}", renamePerson],
    ["把{}(不要|别|不)再?叫[^，]*，改?叫{新}", renamePerson],
    ["把{}(这个)?的?(名字另取(一个)?|另取(一个)?(新的?|别的)?名字)", reinventName],
    ["把{}(的性别)?(改成|应该是|变?成|是)一?个?{男|女}(的|人|性|生|孩|子)*", changeGender],
    ["把{}的?(职业|工作|身份|性格|年龄)改成{新}", changeTrait],
    [`把{}(的性格)?更{${TRAITS}}一点?`, changeTrait],
    ["把{}(再|多)*(加|有)上?(一个|一点)?{苦衷|秘密|弱点|优点|缺点|过去}", deepenPerson],
    [`把{}[和跟与]{}(的?关系)?(改成|变?成为?|是)一?[对个]?{${BETWEEN}}(关系)?`, changeRelation],
    [`把{}是{[^，]+的(${RELATION})}`, makePerson],
    ["把{}从[^，]+改成(一[个位名]|个)?{新}", makePerson],
    ["把{}改成(一[个位名]|个)?{新}", changePerson],
    ["把{}(变?成为?|[当做]|其实是|改?叫)(一[个位名]|个)?{新}", makePerson],

    ["把(剧本)?(发生)?的?(地点|背景|城市|场景)(改成|放在){新}", changePlace],
    ["把(剧本)?(搬到|放到|放在|发生在){新}(去|里)?", changePlace],
    ["把(发生)?(改成|放在|搬到|挪到)在?{新}(里面?|去)?", changeSetting],
    ["把(戏|内容)?改成{…}", replaceScene],
    ["把时间改成{新}", changeTime],
    ["把(剧本)?(简介|梗概|概要|介绍)改成[:：]?{新}", changeSummary],
    ["把(剧本)?(类型|题材|风格|背景|时代|年代)?改成{}", changeGenre],
    ["{…}", addMood],

    [`把${ANEW}(一下|一遍|一版)?`, rewriteEpisodes],
    [`把(剧本)?${END}(${ANEW}|另取)(一个|一遍)?了?`, rewriteEnd],
    [`${ANEW}(一个|一下)?(剧本)?${END}`, rewriteEnd],
    [`把${SPEECH}(都|全部)?${ANEW}(一遍|一版)?`, rewriteSpeech],
    [`${ANEW}(一下|所有|全部)*的?${SPEECH}`, rewriteSpeech],
    ["删掉(整场|这场)?戏?", removeScene],
    ["删掉[^“]*“{…}”(这?一?句)?(话|台词)?", removeLine],
    ["删掉(所有|全部)?的?{旁白}", removeSpeech],
    ["删掉{}说?的(所有|全部)?(台词|对白|话)", removeSpeech],
    ["(内容|篇幅)?(太(长|啰嗦|拖沓?)了?|(缩短|精简|压缩|更短)(到|成|掉)?{一半|一点|})", shorten],
    ["删掉{一半|一点}", shorten],
    ["少一场戏?", (instruction) => shorten(instruction, "")],
    ["(内容|篇幅)?(太短了?|更(长|丰富|充实)一点?)", lengthen],
    ["加一场戏?", lengthen],
    ["把{}的?(戏份?|出场)更多一点?", giveScenes],
    ["(多给|给){}(更多|加)?(一点|[几两]场)戏份?", giveScenes],
    ["(只|就)?(留下?|保留|写成?|改成|缩短?到|压缩到|砍到){数}场戏?(就够了?)?", keepScenes],
    ["{数}场戏?就?够了?", keepScenes],
    ["删掉让?{…}(的一场戏?|的戏|的情节|的剧情)?", removeEvent],

    ["当时(加一?句?(台词|话)?，?)?让?{}(说|喊|问)(道|一句)?，?[:：]?“{…}”", addLine],
    ["(给|让)?{}加一?句(台词|话)，?[:：]?“{…}”", addLine],
    ["当时加一?[句段]?{旁白}，?[:：]?“{…}”", addLine],
    ["当时加一场戏?，?{…}", addEvent],
    ["当时让{…}", addEvent],
    ["当时(把改成|，)?{…}", addDeed],

    ["把[^“]*“{…}”改成“{…}”", replaceWords],
    ["把(剧本)?(时间|年代)?从{}改成{新}", replaceThing],
    ["把(剧本)?(所有的?)?{}改成{新}", replaceThing],
  ] satisfies [string, Change][]
).map(([sentence, change]): [RegExp, Change] => [sentenceForm(sentence), change]);
