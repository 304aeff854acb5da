import type { Gender } from "./genderOf";

/** What somebody can be to another. */
export const RELATION =
  "弟弟|妹妹|哥哥|姐姐|爸爸|妈妈|父亲|母亲|爷爷|奶奶|外婆|外公|儿子|女儿|舅舅|姑姑|叔叔|阿姨|表[哥姐弟妹]|堂[哥姐弟妹]|丈夫|妻子|老公|老婆|徒弟|师[父傅兄姐弟妹]|[男女]?朋友|前?[男女]友|未婚[夫妻]|恋人|闺蜜|兄弟|姐妹|同事|同学|同桌|室友|邻居|上司|下属|前任|情敌|对手|仇人|搭档|助理|秘书|保镖|猫|狗|鹅|兔子|鹦鹉";

/** Somebody who is there for the story, and not for another. */
export const PART =
  "角色|人物|配角|[男女]主角?|[男女][一二三四]号?|反派|皇[上帝后]|太后|娘娘|老人|老太太|老头|小?[男女]孩|小孩|孩子|学生|男人|女人|陌生人|神秘人|路人|证人|警察|小偷|杀手|助手|店员|房东|客人";

/** What two people can be, and what he or she is to the other then. */
export const PAIRS: Readonly<Record<string, Readonly<Record<Gender, string>>>> = {
  夫妻: { 男: "丈夫", 女: "妻子" },
  情侣: { 男: "男友", 女: "女友" },
  兄妹: { 男: "哥哥", 女: "妹妹" },
  姐弟: { 男: "弟弟", 女: "姐姐" },
  兄弟: { 男: "弟弟", 女: "妹妹" },
  姐妹: { 男: "弟弟", 女: "妹妹" },
  父女: { 男: "父亲", 女: "女儿" },
  母子: { 男: "儿子", 女: "母亲" },
};
