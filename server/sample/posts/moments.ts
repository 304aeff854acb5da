import type { SamplePost } from "./SamplePost";

export const MOMENTS: readonly SamplePost[] = [
  {
    by: "南山不远",
    title: "银杏落了四十秒，我站了四十分钟",
    film: "ginkgo",
    tags: ["旅行", "治愈"],
    city: "成都",
    daysAgo: 2.7,
    heat: 4,
    talk: `
豆沙包：腿麻了没
> 南山不远：麻了，坐着又看了二十分钟
许知夏：落在水面那一片，像盖了个章`,
  },
  {
    by: "小鹿慢慢走",
    title: "花瓣掉进水里，是没有声音的",
    film: "cherry",
    tags: ["旅行", "治愈"],
    city: "杭州",
    daysAgo: 4.1,
    heat: 4,
    talk: `
周一鸣：有的，很轻，大概负六十分贝
> 小鹿慢慢走：周老师！浪漫一点！
> 周一鸣：……像有人轻轻关了灯
> 小鹿慢慢走：这才对`,
  },
  {
    by: "橘子汽水",
    title: "台阶上的风，是咸的",
    film: "white-stairs",
    tags: ["旅行"],
    city: "台州",
    daysAgo: 7.6,
    heat: 3,
    talk: `
舟山小鱼：风说你冰淇淋化了`,
  },
  {
    by: "何以秋",
    title: "巷子里的一分钟，什么也没发生",
    film: "laundry",
    tags: ["城市", "治愈"],
    city: "嘉兴",
    daysAgo: 9.9,
    heat: 3,
    talk: `
清晨六点半：什么也没发生的一分钟，最贵。
顾小北：已循环播放，当会议背景`,
  },
  {
    by: "夜航船长",
    title: "下桥的时候，摩天轮刚好亮起来",
    film: "ferris",
    tags: ["城市", "光影"],
    city: "温州",
    daysAgo: 5.8,
    heat: 4,
    talk: `
韩老师讲光影：这叫职业福利。
豆沙包：每天都能看到，羡慕
> 夜航船长：每天都能看到，每天都会减速一点点`,
  },
  {
    by: "川西拾光",
    title: "雪山出来了，别眨眼",
    film: "snow-peak",
    tags: ["旅行", "光影"],
    city: "甘孜",
    daysAgo: 1.6,
    heat: 4,
    talk: `
云朵收集员：眨了一下，没了
> 川西拾光：所以有回放
南山不远：三顾这里，一次没见到。谢谢老川。`,
  },
  {
    by: "赵奶奶的院子",
    title: "柿子晒着，猫看着",
    film: "drying",
    text: "猫在镜头外面，它不喜欢上电视。",
    tags: ["美食", "治愈"],
    city: "绍兴",
    daysAgo: 3.2,
    heat: 4,
    talk: `
一只江湖猫：理解，本行业需要保持神秘。
老方的厨房：师父，柿饼给我留一串
> 赵奶奶的院子：留了两串，一串是你妈的`,
  },
  {
    by: "七分糖",
    title: "冰块碰杯子的声音，一键解暑",
    film: "drink",
    tags: ["美食"],
    city: "成都",
    daysAgo: 14.4,
    heat: 3,
    talk: `
周一鸣：这两声是大三度，难怪开心
橘子汽水：同行！干杯！`,
  },
  {
    by: "七分糖",
    title: "切蛋糕前的三秒，是一天里最安静的三秒",
    film: "cake",
    tags: ["美食"],
    city: "成都",
    daysAgo: 18.5,
    heat: 2,
    talk: `
豆沙包：第四秒就没了`,
  },
  {
    by: "豆沙包",
    title: "看它们在锅里慢慢浮起来",
    film: "hotpot",
    text: "浮起来就是熟了。人大概也是。",
    tags: ["美食", "治愈"],
    city: "成都",
    daysAgo: 3.5,
    heat: 4,
    talk: `
小鹿慢慢走：我还在锅底，别催
> 豆沙包：不催，小火
老方的厨房：浮起来以后再点一次凉水，更糯。`,
  },
  {
    by: "老方的厨房",
    title: "中秋夜的茶和月饼",
    film: "mooncake",
    tags: ["美食"],
    city: "绍兴",
    daysAgo: 27.2,
    heat: 3,
    talk: `
半亩茶田：配我家的白茶刚好
> 老方的厨房：就是你家的`,
  },
  {
    by: "阿川骑行记",
    title: "推着车走进花田，车比我高兴",
    film: "rape-flower",
    tags: ["旅行"],
    city: "眉山",
    daysAgo: 16.9,
    heat: 3,
    talk: `
阿禾：铃铛响了一下，是它在笑吗
> 阿川骑行记：是蜜蜂撞的`,
  },
  {
    by: "迟到书店",
    title: "关门前，书店会自己呼吸",
    film: "bookshop",
    tags: ["读书", "治愈"],
    city: "宁波",
    daysAgo: 12.3,
    heat: 4,
    talk: `
江南的阿远：呼吸的是窗帘还是猫
> 迟到书店：是木头，晚上会响一声，像伸懒腰
林晚晴：想住在第三层架子上`,
  },
  {
    by: "顾小北",
    title: "代码跑起来了，先不要动，录一下",
    film: "desk",
    tags: ["城市"],
    city: "上海",
    daysAgo: 8.1,
    heat: 3,
    talk: `
陈屿：懂，导出到百分之九十九的时候我也不敢呼吸
一只江湖猫：本猫走过键盘，优化了三行。`,
  },
  {
    by: "阿禾",
    title: "给多肉浇水，一人一小勺",
    film: "succulents",
    tags: ["治愈"],
    city: "杭州",
    daysAgo: 22.7,
    heat: 2,
    talk: `
豆沙包：手抖的人先退出`,
  },
  {
    by: "顾小北",
    title: "跟着风走就行，不用导航",
    film: "balloons-near",
    tags: ["旅行", "治愈"],
    daysAgo: 19.4,
    heat: 3,
    talk: `
阿川骑行记：降落在哪
> 顾小北：一片玉米地，主人请我们吃了玉米`,
  },
  {
    by: "橘子汽水",
    title: "书店老板放了一张旧唱片",
    film: "gramophone",
    tags: ["音乐", "读书"],
    city: "宁波",
    daysAgo: 6.9,
    heat: 3,
    talk: `
周一鸣：有一点沙沙声，那是它的呼吸
迟到书店：猫只听 B 面`,
  },
  {
    by: "舟山小鱼",
    title: "在舟山慢慢走三天｜本地人版",
    text: "第一天：码头吃早饭，坐船，什么都别安排。\n第二天：灯塔看日出，回去睡觉，下午游泳。\n第三天：买鱼干，跟海说再见。它不会回答，但会送你。",
    pictures: ["card-island", "sea", "white-stairs"],
    tags: ["旅行"],
    city: "舟山",
    daysAgo: 5.0,
    heat: 5,
    talk: `
橘子汽水：第一天的早饭具体是哪家！
> 舟山小鱼：码头出来左手第二家，说小鱼介绍的，会被多给一勺辣
顾小北：“什么都别安排”，排了半小时没排出来，职业病。
赵奶奶的院子：三天够，再多就不想回家了。`,
  },
  {
    by: "韩老师讲光影",
    title: "手机拍夜景，只要记住四个字",
    text: "靠着点墙。\n\n手稳了，什么夜景模式都比不上一面墙。",
    pictures: ["card-night", "canal-night"],
    tags: ["光影"],
    city: "北京",
    daysAgo: 7.5,
    heat: 5,
    talk: `
夜航船长：我靠着公交车，算吗
> 韩老师讲光影：熄火就算
豆沙包：笑死，但是真的有用！！
阮青禾：老师的课永远没有废话`,
  },
  {
    by: "老方的厨房",
    title: "新手也不会失败的五道汤",
    text: "番茄蛋花、冬瓜丸子、萝卜排骨、紫菜虾皮、昨天的鸡汤。\n第五道最好喝。",
    pictures: ["card-soup", "noodles-near"],
    tags: ["美食"],
    city: "绍兴",
    daysAgo: 10.5,
    heat: 4,
    talk: `
七分糖：番茄蛋花失败了，蛋去哪了
> 老方的厨房：汤滚了再倒，倒完数五下再搅
> 七分糖：原来要等！
清晨六点半：第五道汤的前提是昨天有鸡`,
  },
  {
    by: "迟到书店",
    title: "睡前读十页｜十一月书单",
    text: "没有名著，没有必读，只有店里的人真的读完了的。全文在店里的黑板上。",
    pictures: ["card-books", "books"],
    tags: ["读书"],
    city: "宁波",
    daysAgo: 12.7,
    heat: 3,
    talk: `
小鹿慢慢走：读了两页就睡着了，效果很好`,
  },
  {
    by: "阿禾",
    title: "不会养花的人，先养这三种",
    text: "绿萝：忘了它也没关系。\n虎皮兰：故意忘了它。\n仙人球：请一定忘了它。",
    pictures: ["card-plants", "succulents"],
    tags: ["治愈", "手作"],
    city: "杭州",
    daysAgo: 15.1,
    heat: 4,
    talk: `
豆沙包：我记性太好了，所以都死了
> 阿禾：破案了`,
  },
  {
    by: "布丁不是狗",
    title: "猫咪第一次到家的七天",
    text: "躲、躲、躲、探头、吃饭、踩你、统治你。",
    pictures: ["card-cat", "cat-grey"],
    tags: ["萌宠"],
    city: "长沙",
    daysAgo: 16.4,
    heat: 4,
    talk: `
一只江湖猫：本猫第二天就统治了。
顾小北：我家停在第七天，三年了`,
  },
  {
    by: "周一鸣",
    title: "给短剧配乐：先听，再写，最后删",
    text: "删掉一半的音符，剩下的就是情绪。",
    pictures: ["card-music", "stage-still"],
    tags: ["音乐", "短剧"],
    city: "杭州",
    daysAgo: 11.5,
    heat: 3,
    talk: `
林晚晴：给编剧也适用
顾小北：给代码也适用
老方的厨房：给调料也适用`,
  },
  {
    by: "阿川骑行记",
    title: "第一次长途骑行，行李清单",
    text: "水、补胎片、雨衣、充电宝、一本读不完的书、一点点胆子。",
    pictures: ["card-bike", "maple"],
    tags: ["旅行"],
    city: "乐山",
    daysAgo: 20.9,
    heat: 3,
    talk: `
宋师傅修表：再带一小瓶油。
> 阿川骑行记：您说得对，已经带了`,
  },
  {
    by: "清晨六点半",
    title: "早起不是自律，是有人等我吃早饭",
    pictures: ["card-morning", "coffee"],
    tags: ["治愈"],
    city: "杭州",
    daysAgo: 23.1,
    heat: 3,
    talk: `
赵奶奶的院子：对，早饭要有人一起吃。
夜航船长：我下班，你上班，早饭是同一顿。`,
  },
  {
    by: "川西拾光",
    title: "高原上，别跑，别喊，别急着拍照",
    text: "先坐下来，让山看看你。",
    pictures: ["card-plateau", "mountains-blue"],
    tags: ["旅行"],
    city: "甘孜",
    daysAgo: 21.2,
    heat: 3,
    talk: `
南山不远：还有：别跟当地小朋友赛跑。
> 川西拾光：输过？
> 南山不远：输给五岁的`,
  },
  {
    by: "江南的阿远",
    title: "写古风台词，先把成语都删了",
    text: "“月色皎洁”不如“今晚的路看得清”。",
    pictures: ["card-words", "karst-still"],
    tags: ["短剧", "古风"],
    city: "绍兴",
    daysAgo: 13.0,
    heat: 4,
    talk: `
林晚晴：抄走了，然后把我的第二集改了一晚上
苏小满：“今晚的路看得清”，好像已经走到门口了`,
  },
  {
    by: "何以秋",
    title: "一把伞，撑过了四季",
    pictures: ["moon-gate", "snow-pavilion", "bamboo"],
    text: "春天的园子，冬天的亭子，夏天的竹林。秋天忘带了。",
    tags: ["光影", "旅行"],
    city: "杭州",
    daysAgo: 8.9,
    heat: 4,
    talk: `
小鹿慢慢走：秋天在我这里，伞也在我这里
> 何以秋：原来是你借走的`,
  },
  {
    by: "苏小满",
    title: "散场以后，摩天轮还亮着",
    pictures: ["ferris-still"],
    tags: ["短剧", "光影"],
    city: "上海",
    daysAgo: 4.8,
    heat: 3,
    talk: `
云朵收集员：光没有走，在等下一场`,
  },
  {
    by: "南山不远",
    title: "把气球画进背包，背包就轻了",
    pictures: ["balloons", "balloons-near"],
    tags: ["旅行", "治愈"],
    city: "成都",
    daysAgo: 17.0,
    heat: 3,
    talk: `
豆沙包：那火锅底料画进去会重吗`,
  },
  {
    by: "许知夏",
    title: "给房间换个季节",
    pictures: ["room-blue", "room"],
    text: "夏天用蓝，秋天用木头，冬天用猫。",
    tags: ["光影", "治愈"],
    city: "成都",
    daysAgo: 26.6,
    heat: 3,
    talk: `
布丁不是狗：四季都用猫`,
  },
  {
    by: "云朵收集员",
    title: "旧手机开机了，里面还有那年夏天",
    film: "old-phone",
    text: "灯塔、纸船和一整片紫色，都是用它拍的。",
    tags: ["旅行", "治愈"],
    city: "大连",
    daysAgo: 11.3,
    heat: 3,
    talk: `
宋师傅修表：老物件只要肯等，都会走的
赵奶奶的院子：画质一般，夏天很真`,
  },
];
