/*
 * Chooses the feedback page's wording by the current locale: traditional Chinese for zh_TW,
 * simplified Chinese for any other.
 */
import { currentLocale } from "../../i18n/S";

const SIMPLIFIED = {
  title: "问题反馈",
  scanToReport: "联系客服进行问题反馈",
  holdToSave: "长按保存二维码",
  saveToAlbum: "保存到相册",
  saved: "已保存到相册",
  notSaved: "保存失败",
  contact: "联系客服",
  noSupport: "未获取到客服信息，请稍后重试",
  email: "联系邮箱",
  copy: "复制",
  copied: "已复制邮箱地址",
  notCopied: "复制失败",
};

/**
 * The type makes the compiler reject this table if a text of the simplified one is missing here.
 */
const TRADITIONAL: typeof SIMPLIFIED = {
  title: "問題回報",
  scanToReport: "聯繫客服進行問題回報",
  holdToSave: "長按儲存二維碼",
  saveToAlbum: "儲存至相簿",
  saved: "已儲存至相簿",
  notSaved: "儲存失敗",
  contact: "聯絡客服",
  noSupport: "未獲取到客服資訊，請稍後重試",
  email: "聯絡郵箱",
  copy: "複製",
  copied: "已複製郵箱地址",
  notCopied: "複製失敗",
};

export const feedbackTexts = () => (currentLocale() === "zh_TW" ? TRADITIONAL : SIMPLIFIED);
