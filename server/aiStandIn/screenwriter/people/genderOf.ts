/*
 * Guesses somebody's gender from four signs, tried from strongest to weakest: the start of the
 * description, a noun that ends its opening, the role, and the last character of the name. A sign
 * that matches neither gender is passed over.
 */
import type { AppCharacter } from "../changes/AppScript";

export type Gender = "男" | "女";

const SAID = {
  女: /^女|女主|太太|丫[头鬟]|[妈妹姐姑婆]|母亲|女儿|奶奶|妻子|女友|儿媳|前妻|寡妇|新娘|闺蜜|孙女/,
  男: /^男|男主|[爸弟哥爷叔舅]|父亲|儿子|丈夫|男友|老头|[老公外]公|新郎|女婿|孙子|皇[帝上子]|军阀|和尚|霸总|太监/,
};
/** Matches "外卖小哥。" at the beginning of a description. */
const CALLED = {
  女: /^[^，。]{0,6}(?:姑娘|阿姨|大[妈姐婶]|小姐|少女|女[孩人生]|公主|王妃|宫女|丫鬟|[绣厨]娘|空姐|歌女|千金|老板娘)。/,
  男: /^[^，。]{0,6}(?:小哥|先生|大[叔爷哥]|小伙子?|师傅|少年|男[孩人生]|太监|侍卫|王爷|太子|将军|书生|赘婿|和尚)。/,
};
const NAMED = {
  女: /[夏晚雨晴雪婷娜丽芳秀英兰桂花琳琪瑶欣怡萱蕾薇静敏莉艳娟珍梅荷茉莲蓉媛嫣婉燕玲凤妍雯倩禾蔓淑慧颖洁珊菲柔姐妹婶姨妈奶婆娘嫂妃]$/,
  男: /[屿河墨承强伟军刚勇杰涛超磊鹏浩宇轩辰峰昊野沉川砚力斌默远军彪坤珩骁哥弟叔伯爷爸公]$/,
};

const fitting = (words: Record<Gender, RegExp>, text: string) =>
  (["女", "男"] as const).filter((gender) => words[gender].test(text));

export function genderOf({
  name = "",
  role = "",
  description = "",
}: AppCharacter): Gender | undefined {
  // "老婆是个狠角色" describes the wife, and not the person.
  const [self = ""] = description.split(/[。，]/);
  const signs = [
    fitting(SAID, /[是了有]/.test(self) ? "" : self.slice(0, 2)),
    fitting(CALLED, description),
    fitting(SAID, role.replace(/^.*的/, "")),
    fitting(NAMED, name),
  ];
  // The first sign that matches decides alone. If it fits both genders, as the role "姑爷" does with
  // 姑 and 爷, the result is undefined and weaker signs aren't asked.
  const [gender, ...others] = signs.find(({ length }) => length > 0) ?? [];
  return others.length > 0 ? undefined : gender;
}
