import { SURNAME } from "../story/surnames";

const TITLE =
  /(?:总(?![裁监])|[院校局队班社馆站船机村镇乡]长|老师|医生|律师|警官|将军|教授|阿姨|大[爷妈叔婶姐哥]|奶奶|爷爷|师傅|老板娘?|经理|主任|总管|管家|掌柜|教练|先生|女士|小姐|大人|公子|姑娘|师爷|护士|大夫|公公|嬷嬷|贵妃|娘娘|道长)(?=，|$)/;

/** Whether a name is a surname with a title, such as "王奶奶". */
export const isTitled = (name: string): boolean =>
  new RegExp(`^${SURNAME}(?:${TITLE.source})`).test(name);

/** Gives "钱警官" for "钱" and "警察". */
export function titled(surname: string, kind: string): string | undefined {
  if (/老[头人](?:子|儿)?(?=，|$)/.test(kind)) return `老${surname}`;
  if (/老(?:太太|奶奶)/.test(kind)) return `${surname}奶奶`;
  if (/班主任|教师/.test(kind)) return `${surname}老师`;
  if (/警察|[刑民]警/.test(kind)) return `${surname}警官`;
  const [title] = TITLE.exec(kind) ?? [];
  return title && surname + title;
}
