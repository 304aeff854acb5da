import { NUMBER } from "../../../readNumber";
import { KIND, RELATION } from "./relations";

const ADVERBS =
  "(?:也|还|都|就|才|又|倒是|确实|应该|必须|得|要|可以|最好|其实|原来|本来|现在|已经|早就|平时|今年|从来|一直|总是|老是|总|老|经常|天天|每天|整天|打小|从小|后来|真的|突然|终于|偷偷|不小心)*";
const ATTRIBUTE =
  "嘴|话|说话|脾气|性格|性子|个子|头发|眼睛|眼神|腿脚?|身体|身高|嗓门|声音|胆子|力气|记性|口头禅|外号|绰号|小名|爱好|梦想|家里|身世|酒量|学历|长相|成绩|职业|工作|身份|老家|[真本大原网]名|游戏名|法号";

/** Begins a clause that surely describes a person: "会唱歌", "害怕打雷". */
const SURE = startingWith([
  `(?:当|做|变成|成为|其实是|应该是)(?:一?[个位名])?(?:.{2,4}的)?(?:${KIND})$|倒?不?是(?!不是|[这那怎谁什我你])|叫(?!醒|住|上|来|车|救|人|大家|[他她它好])(?=\\p{Script=Han}{1,7}$)|姓.$|(?:别|不要|不能|不该)(?:老是?|总是?|天天|动不动|什么都)|(?:[和跟与][^，]{2,4})?后来(?=.{2})|住(?![手口嘴院])|看起来|看上去|表面|以前|从前|曾经?|当年|年轻的?时候?|小时候|比[^，]{3,9}$|(?:别|不要)[^，改删动写加换]{2,6}的$|变成`,
  "(?:不|很|最|特别|非常|超级?|有点)*(?:爱(?!上)|喜欢(?!上)|讨厌|害?怕|恨|暗恋)",
  "不?会(?=[说做弹唱画修拉跳飞读讲写用游武功法点些]|打[架拳])|想(?![起到了通明出])",
  `的?(?:${ATTRIBUTE})`,
  "(?:别|不要|不能|不该)(?:那么|这么|太).{1,3}$|(?:别|不要|不再|不用|不)(?:再|总|老|天天|动不动|那么|这么|太)*(?:是|当|做|会|爱|喜欢|暗恋|怕|就?哭|戴|穿|坏|凶|狠|冷|作|笨|傻|闷|惨|胖|瘦)",
]);

/** Begins a clause about a single event, such as "发现了秘密", which is no trait. */
const DEED = startingWith([
  "发现|看[见到]|[遇碰]|收到|丢[了掉]|找|离开|走(?!路)|来|回|去(?!世)|到|拿|打(?!工|鼓|拳)|杀|救|死|逃|跑|哭|笑|说(?!话)|问|喊|告诉|答应|拒绝|求婚|表白|结婚|离婚(?!了)|分手|和好|重逢|相认|[大吵]*吵|追|抓|认|自首|承认|决定|开始|醒|晕(?![血车船机])|赢|输|爱上|喜欢上|看上|一起|出[场现]|登场|进|打开|掉|坐|站|拉|抱|亲|吻|牵|送|剪|煮",
  "在(?!国外|外地|老家|[^，]{0,6}(?:工作|上[班学]|读|当|住院|坐牢|开|打工|卖|教|做))|把(?![^，]+当)|[给让向]|被(?!.*过$)|对(?!.*(?:过敏|很|特别|好$|有|心软|忠心))|[和跟与](?!.*(?:是|谈恋爱|相爱|有仇|不和|不对付|合不来|青梅竹马|认识|相依为命|一起长大|像|关系|相爱相杀|一见钟情|过$|正在|闹|冷战|分居|别人))",
]);

/** A viewer's opinion of a character: "很可爱" is praise, and "有点闷" a complaint. */
const JUDGED =
  /^(?:很|真|好|太|最|特别|非常|比较|挺|超级?|不太|有点|有些|演得|写得|不?够)+(?:可爱|帅|美|漂亮|好|棒|赞|搞笑|有趣|有意思|讨厌|烦|无聊|闷|平|假|普通|奇怪|怪|多余|突兀|惨|可怜|厉害|像|单薄|模糊)/;
/** Words about the script's text or about changing it, which describe nobody. */
const OF_TEXT = new RegExp(
  [
    "改(?![邪好过])|换|更|再(?![婚也])|删|重写|多给|少给|多一?[点些]|(?<![晚早])[点些]$|太(?![监子太后平阳医]|$)|(?<!死|大|小)吗$|呢$|什么(?!都)|啥|谁|哪|怎么|多少|几(?![年岁个])|[我你您]|不要了?$|不行$",
    "^(?:这个?|的)?名字|台词|戏份|对[白话]|存在感|人设|镜头|剧情|情节|故事|出场|感情线|逻辑|合理|突出|(?<!狠)角色|人物|标题|片名|结局|结尾|开头|第.{1,3}[集场]|这[场段集]|[“《]",
  ].join("|"),
);
/** Matches a past event, such as "离开小镇了", but no lasting state, such as "不当医生了" or "早就失业了". */
const DONE =
  /^(?!.*(?:早|已经|[前去]年|多年|一直)|不|别).*(?<!岁|大|老|世|年|死|踪|翻|离婚|失业|退休|别人跑|怀孕)了$/;

const AGE = `(?:${NUMBER})[多几来]?岁|[一二三四五六七八九]?十[一二三四五六七八九]?(?:出头|左右|多|了)?$`;
const AGED = new RegExp(
  `^改姓.$|^(?:的?(?:年龄|岁数|年纪))?(?:改[成为到]|换成|设定?[成为]|才|大概|差不多|快|已经|今年)*(?:${AGE})`,
);
/** Ends a clause about a relative's fate: "的妈妈病了". */
const FATE = /(?:病|走|死|去世|过世|失踪|破产|坐牢|离婚|不在|改嫁|再婚)了$/;
const OF_RELATIVE = new RegExp(`^的(?:${RELATION})(?=.{2})`);

function startingWith(words: readonly string[]): RegExp {
  return new RegExp(`^${ADVERBS}(?:${words.join("|")})`, "u");
}

export const isOfText = (told: string): boolean =>
  OF_TEXT.test(told.replace(/^(?:不要|别|不能|不该)太/, "别那么"));

/** Whether words about somebody, without their name, can only be a trait. */
export const isSureTrait = (told: string): boolean =>
  AGED.test(told) || (!isOfText(told) && SURE.test(told));

/** Whether words about somebody, without their name, are a trait. */
export const isTrait = (told: string): boolean =>
  isSureTrait(told) ||
  (OF_RELATIVE.test(told) && FATE.test(told)) ||
  (told.length > 1 &&
    (!told.startsWith("的") || OF_RELATIVE.test(told)) &&
    ![OF_TEXT, JUDGED, DEED, DONE].some((words) => words.test(told)));
