/** What people say without ordering anything. Of several in one message, the first here is answered. */
const TALKS = [
  "question",
  "wait",
  "farewell",
  "complaint",
  "thanks",
  "greeting",
  "praise",
  "aside",
] as const;
export type Talk = (typeof TALKS)[number];

const anyOf = (...forms: readonly string[]) => new RegExp(forms.join("|"), "i");
const wholly = (...forms: readonly string[]) => new RegExp(`^(?:${forms.join("|")})$`, "i");

const VERY = "(?:[很真挺太蛮超好最]|非常|特别|十分|确实|真的|还|也|都)";
const GOOD =
  "(?:不错|好[多看听玩]?|棒|赞|绝|牛|厉害|优秀|聪明|喜欢|爱看?|有意思|精彩|完美|满意|惊艳|期待|上头|给力|懂我)";
/** Without "很", these are wishes: "写得感人", "甜". */
const TOUCHING = "(?:[甜帅美燃逗]|好[笑哭]|感人|感动|温暖|圆满|可爱|可怜|搞笑|有趣|自然)";
const LEAVE = "[你先就还是]*(?:别|不要|不用|不必)[再先]?(?:急着|随便)?";

/** Whole clauses. They mean this before there is a story, too: "等一下", but not "等一个人". */
const SMALL_TALK: readonly (readonly [Talk, RegExp])[] = [
  ["greeting", wholly("[你您]们?好", "哈[喽啰]|嗨+|hi|hello", "早安?|[早晚]上好", "你?在吗")],
  [
    "farewell",
    wholly(
      "(?:好嘞|好的?|行)?(?:收工|下班|撤)|(?:老师|大家)?(?:再见|拜拜|晚安)|(?:明[天儿]|回头|下次)见|回头[^，]{0,4}[请给][你您]看|早点?(?:休息|睡)|(?:明天|改天|下次)(?:再)?(?:继续|接着写?|写)|(?:今天)?[就先]*到(?:这|此)[里儿]?(?:为止)?|我?(?:先|去)*(?:下线|睡觉?)",
    ),
  ],
  [
    "complaint",
    wholly(
      "[你您]?(?:怎么|咋|又|还是|都|根本|完全)*没(?:有)?(?:听?懂|看懂|改|明白|理解|(?:按|照)我?(?:说|要求)的?[写改做来]*)(?:我?的?意思)?",
      "(?:这|你|都|写|的|是|又|到底|在)*(?:什么|啥)(?:玩意|东西|鬼|呀|啊)?",
      "(?:[这你]个?|写得?|改得?|也|真|太|大纲|剧本|故事|都)*(?:烂|垃圾|差劲?|敷衍|离谱|难看|乱)",
      "(?:这个?|大纲|剧本|故事|你写的)+[^，]{0,4}(?:跟|和|与)我[^，]{1,6}(?:没关系|不一样|不符|无关|对不上)",
      "[^，]{0,8}差了?点(?:意思|感觉|味道|什么)",
      "我没(?:提|说)过[^，]{0,6}|(?:有点|太)?过头|收(?:敛)?一?点",
      "(?:这)?(?:不是|根本不是)我(?:想要?|说|要)的(?:故事|剧本)?",
    ),
  ],
  [
    "thanks",
    wholly(".{0,2}(?:谢+|谢谢|感谢|多谢|辛苦|thanks?)[啦了]?(?:[你您]们?|老师|大家| you)?"),
  ],
  [
    "wait",
    wholly(
      `啊?${LEAVE}(?:重?写|生成|改|动|删)?`,
      "(?:算了)?[先还是]*不[写改]|算了?|没事|取消|[别不]急",
      "停(?:一?下)?|暂停|[稍再]?等(?:一?下|等|会儿?|我.{0,2})?|先?[放留空]着",
      "我?(?:晚点|回头|明天|以后|等?会儿)再(?:说|写|改|看|聊)",
      "让?我们?[再先得还要]*(?:没?想|没?看|考虑|琢磨)(?:一?[想看下]|[好完]|一遍|琢磨|怎么[写改])*",
      "我[先得要]*去?(?:吃饭|忙|上班)",
    ),
  ],
  [
    "praise",
    wholly(
      `(?:${VERY}|你|我|这个?(?:名字|标题|片名|主意|想法)?|写得)*(?:${GOOD}|(?<=[太真])${TOUCHING})`,
      "(?:好[的了]?|行了?|没了|差不多|就?这样)+|爱了爱",
      "(?:我|好)?[爱么]你们?|(?:[哈嗯]|这一?[个版次集]|第.{1,3}集|还|也|就)*(?:行|可以|凑合|过得去|能看|马马虎虎)|ok|对|够|没(?:问题|意见|毛病)|知道|明白|收到|了解|(?:那|先)?就?这样(?:就[好行])?|没有?(?:别|其他)的?(?:事|要求)?|发给[^，]{1,6}看看?",
      "(?:这[段集场个]|一定)+要?(?:好好|认真)?写好?|拜托|(?:就|那|合适)*就?这么(?:定|改|办|写)|定稿?|(?:对|嗯)*就?是这个?(?:感觉|味道|意思)|(?:行|好|嗯|那)*就(?:要|用)?(?:它|这个?)|[^，第]{0,4}就这些|这些|(?:做不到|改不了|不行)?也?(?:没关系|不要紧)|完工|搞定|[嗯哦哈嘿嘻哇]+|6{2,}|泪目|绝绝子|(?:(?:哈|我都?|真的)+看?哭|看哭|笑死)我?|差不多|(?:下一?集|后面)?(?:继续|也)*保持(?:原样|现状|下去)?",
    ),
  ],
];

/** Before there is a story, this asks for one. */
const LEFT_TO_WRITER = wholly(
  "(?:就|都)?(?:随便|随[你您]|[你您]?看着办|听[你您]的|[你您](?:来)?(?:定|决定|做主)|都(?:行|可以))",
);

/** "老师，……", "我说错了，……": it leads over to what they want to say. */
const ASIDE = wholly(
  "对了?|算了?|等(?:等|一?下)|老师|亲爱?的?|宝(?:子|贝|宝)?|朋友|小?助手|编剧|那个|话说|说真的|说实话|讲真|反正|总之|怎么说呢?|你懂的?",
  "(?:我|咱们?)?先[改说聊看](?:一?下)?(?:人物|角色|剧情|故事|结局)",
  "(?:还有|另外|再说|最后)?就?(?:是|有)?[一两几]?(?:件|个|点)?(?:事情?|问题|小?要求|小?建议)[儿呢]?",
  "我?(?:突然|刚刚?|又|忽然)*(?:想了想|想到|有)(?:一?个|一)?(?:新|好)?(?:点子|主意|想法)?",
  "(?:是|不好意思|抱歉|对不起)*[我你您]?(?:刚才?|刚刚|前面|上面|又|是|可能)*(?:[打说写搞弄记看听删改]|理解)?错(?:了?字|话|意思)?",
  "(?:不好意思|抱歉|对不起)*(?:刚才?|刚刚)*(?:手滑|手抖|没[说打写](?:完|清楚?)|发早了)?",
  "(?:也|都|又)*(?:(?:不[行对])+|不是(?:这个?|那个?)?(?:意思|样子?))",
  "(?:[你您]|帮我?|给我?|都|把它|再|就)*(?:写|加|放)(?:进去|上去?)",
  "我?(?:又|还是)?(?:改(?:了|变)?主意|换个?想法|后悔|反悔)",
  "(?:这个?|这[段场])(?:一定|必须|得)+要?有|(?:太|好|有点)?(?:尴尬|无语|奇怪|别扭|难听|受不了)",
);

/** "第1集别动", "不要重写第2集", but not "别改成悲剧" */
const LEAVES = anyOf(
  `${LEAVE}(?:改|动(?!手)|碰|删|换|重写)(?![成为到得])`,
  "不[改写动]$|没想好$|不用[^，]{1,3}$|跳过$|^先[说看]第.{1,3}集$|(?<!帮)我[再先]*(?:看看|想想)|聊聊",
);
const ADMIRES = anyOf(
  `^(?!.*不(?!错)).*(?:(?:${VERY}|写得)${GOOD}|${VERY}${TOUCHING}|不错|好看|精彩|完美)$`,
  "绝了?$|牛[逼批掰]?$|^哈{2,}|^这个?(?:好[笑玩哭]|感人|好?甜|逗)$|画面感|^特别是|^(?!.*[让要把别]).*(?:会|要)哭$|有点(?:帅|可爱|感动|心动|上头)|绝绝子|鸡皮疙瘩|继续保持",
  "我[^不]{0,3}(?:喜欢|爱看|期待)(?=$|[这那第])|没想到$|^期待|看哭|都哭$|笑死|心疼|比.+好多$",
);

/** Asked of the writer, or of writing itself. Anything else may be what a story is about: "谁偷了月亮". */
const ASKS_WRITER = anyOf(
  "^[你您](?:是(?:谁|什么|真人|机器人)|叫什么|(?:会|能|可以)[写做干]?(?:什么|啥|哪些)|写.*多久)",
  "(?:几|多少)(?:集|字|分钟)(?:比较|最)?(?:合适|好)?[呢?？]*$|一集.{0,4}多长",
  "(?:怎么|如何)(?:写|开始|收费)|写点?(?:什么|啥|哪)|什么(?:题材|类型)|题材.*推荐",
  "(?:剧本|大纲|分集)[^为]{0,3}什么|(?:多少钱|(?:要钱|收费|免费)吗)[?？]*$",
);
const ASKS =
  /[吗么呢?？]$|是[^，]+还是|没有?$|什么|啥|干嘛|谁|哪|(?<![这那前后好])几[集场个句]|多[少久长大]|咋|怎[么样]|如何|为何|(.)不\1|有没有/;
/** "你看看还有哪里要改" */
const ASKS_WHAT_ELSE =
  /^[你您]?(?:再|看看|觉得|说)*还有?(?:哪[里儿些]|什么)(?:地方)?(?:要|需要|可以|得)*(?:改|补充?|加|不好)/;
/** "重写第2集会不会丢图片", "怎么改台词" */
const WONDERS = /会不会|^(?:怎么|如何)[改写加删换]/;
/** Whoever says one of these wants something, also where it is put as a question. */
const WISHES = anyOf(
  "[把将让帮请给加删换减砍《“]|要(?=交代|说明|解释|讲|写)|改(?![完好过了]|什么)|重[写新来做]|[多再][写来]|写成",
  "更(?!喜欢|爱)|(?<!重|优|缺|特)点(?!帅|可爱|感动|心动|上头)|(?<![哪这那有])些|要不|不如|应该|希望|想要|关于|新故事|别的",
  "[是了].*(?:怎么样|好吗)[?？]?$|(?:行|可以)吗[?？]?$|有没有可能|能不能|可不可以|(?:可以|能)写(?!什么|哪|啥)",
  `太(?!${GOOD}|${TOUCHING}|.*[吗?？])`,
  "(?<![这那第])[一两三][个位名只段](?!剧本|故事|短剧)|(?<!怎么|如何)写一?[个部篇]",
  // "讲什么都行"
  "(?:什么|啥|谁|哪|怎么).{0,4}[都也]",
);

/** What is done elsewhere in the app, or not at all. */
const OF_APP = anyOf(
  "^(?:现在|那|怎么|如何|能不?能?|可以|我?想要?|要|帮我|把?(?:这个)?(?:剧本|故事)?)*(?:导出|下载|保存|发布|上传|分享|开始?拍(?!照|戏)|(?:生成|做成?|拍成?|变成?|出)(?:视频|成片|片子|画面))",
  "错别字|(?:前后|逻辑).{0,4}(?:矛盾|问题|不通|漏洞)(?=$|的地方|吗)",
);

/** Whoever writes more tells a story, or what is to become of it. */
const LONGEST_TALK = 200;

/** What a message is that orders nothing. Gives nothing for any other. */
export function readTalk(text: string, isBegun: boolean): Talk | undefined {
  if (text.length > LONGEST_TALK) return undefined;
  const talks = clausesOf(text).map(isBegun ? talkOfScript : talkBefore);
  if (talks.length === 0) return "praise";
  return talks.includes(undefined) ? undefined : TALKS.find((talk) => talks.includes(talk));
}

const clausesOf = (text: string): readonly string[] =>
  text
    .split(/[，,。！!；;…~～\n]+|(?<=[？?])|(?<=\p{Script=Han}{2}) +(?=\p{Script=Han}{2})/u)
    .map((clause) => clause.trim())
    .filter((clause) => /[\p{L}\p{N}]/u.test(clause));

const talkBefore = (clause: string): Talk | undefined =>
  ASKS_WRITER.test(clause) && !WISHES.test(clause) ? "question" : smallTalkIn(bare(clause));

function talkOfScript(clause: string): Talk | undefined {
  const words = bare(clause);
  const talk = besideOrders(words) ?? (LEAVES.test(words) ? "wait" : undefined);
  if (talk) return talk;
  if (WONDERS.test(clause) || ASKS_WHAT_ELSE.test(clause) || OF_APP.test(clause)) return "question";
  if (WISHES.test(clause)) return undefined;
  if (ASKS.test(clause)) return "question";
  return ADMIRES.test(words) ? "praise" : undefined;
}

const smallTalkIn = (words: string) => SMALL_TALK.find(([, forms]) => forms.test(words))?.[0];

function besideOrders(words: string): Talk | undefined {
  if (LEFT_TO_WRITER.test(words)) return "praise";
  return smallTalkIn(words) ?? (ASIDE.test(words) ? "aside" : undefined);
}

/** What says nothing of a story, whatever stands beside it. */
export function isSmallTalk(clause: string): boolean {
  const words = bare(clause);
  const talk = besideOrders(words);
  return ASIDE.test(words) || (talk !== undefined && talk !== "wait");
}

/** "唐豆是干嘛的": nobody orders anything in these words. */
export const isPlainQuestion = (text: string): boolean =>
  /^[^，。“]{1,16}(?:是谁|是[干做](?:嘛|什么|啥)的?|是什么人|叫什么|来着)[啊呀呢]*[？?]*$/.test(
    text,
  );

/** "不行不行", "写反了写反了" */
const REPEATED = /^([^，。]{2,5}?)\1+(?=[的了啦吧啊呀哦哈]*$)/;

/** Particles and pictures at the end say nothing more. */
const bare = (clause: string) =>
  clause
    .replace(REPEATED, "$1")
    .replace(/(?<=.)[的了啦吧啊呀哟哦嘛哈滴嘞\s\p{P}\p{Extended_Pictographic}\u{fe0f}]+$/u, "");
