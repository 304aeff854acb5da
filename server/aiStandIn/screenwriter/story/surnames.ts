/** Surnames that are hardly ever another word. */
const SURE =
  "林周李王张刘陈杨赵吴徐孙胡朱郭罗宋郑谢韩唐冯董萧曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏顾陆姜崔谭秦江裴" +
  "梁程汪姚廖邹郝邱邵孟尹黎乔贺龚庞樊殷陶翟颜倪俞鲁葛韦聂邢岳祁耿詹靳甄覃霍翁柯阮冉肖闫骆褚";
/** Surnames that are also common words, such as "马" and "高". */
const WORDS =
  "黄高何马于钟田任范方石熊金孔白康毛史侯龙万段雷钱汤易常武赖文兰施洪安严牛温季章伍尤毕焦柳齐梅莫庄辛左舒关苗凌费纪童项宁桂华";
const DOUBLE =
  "欧阳|上官|司马|司徒|诸葛|慕容|东方|南宫|西门|皇甫|令狐|尉迟|公孙|端木|夏侯|独孤|长孙|宇文|轩辕|百里";

/** Words that begin with a surname, but are no names: "温柔", "高个子", "白领". */
const NO_NAMES = [
  "黄[头毛发]|高[冷大个傲贵兴手人中管瘦挑级]|马[尾上虎路戏夫]|于是|任[性何]|方[言便脸]|熊[孩猫]|金[发色牌融]|白[净发领头皙痴衣富莲胖色月]",
  "毛[茸躁病头手脚]|龙[套王]|万能|段子|雷厉|易[怒容]|常[年常来客迟在去]|武[林功侠术士打警]|赖[皮床]|文[静艺盲弱雅人员秘职]|安[静全保分稳]",
  "严[肃厉格]|牛[仔郎]|温[柔和暖顺厚婉文]|焦[虑急]|莫名|庄[园严重]|辛[苦辣]|左[撇手边右]|关[心键]|苗条|童[星年工颜]|宁静|华[丽侨裔]",
].join("|");

/** Words that begin with one of the sure surnames, such as "周末" and "许多". */
export const COMMON_WORD =
  "周[末围年边]|许[多久可]|江[南上湖边水]|罗列|陈[旧年]|郑重|孙[子女]|唐朝|夏[天夜日]|杨树|林[中间子]|张[嘴开口]|贺[岁卡]|叶子|沈阳|谢[顶谢绝]|余[下生]|顾客|徐徐|曾[经是]|丁香|姜汤|程序|梁上|孟婆|傅";

export const SURNAME = `(?:${DOUBLE}|[${SURE}]|(?!${NO_NAMES})[${WORDS}])`;

/** These surnames nearly always begin a name. */
export const SURE_SURNAME = `(?:${DOUBLE}|[${SURE}])`;
export const OTHER_SURNAME = `[${WORDS}]`;
