/*
 * Holds a table of the app's routes with a text for each, and checks it in two ways. One test
 * compares its names with those in the source of the route table, so a new route without an entry
 * here fails. Four more tests share the entries out and open each page in the browser.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "@playwright/test";
import { openAsAuthor } from "./person";

/** For each route, a text on its page. Parameters such as ":postId" stay empty. */
const PAGES = {
  "/": "首页",
  "/about": "关于我们",
  "/about/ai_disclaimer": "AI功能使用须知",
  "/about/community_convention": "澜朵社区自律公约",
  "/about/points_rules": "澜朵积分规则",
  "/about/vip_payment_agreement": "会员付费协议",
  "/account/delete": "注销账号",
  "/account/password": "重置密码",
  "/account/security": "账号与安全",
  "/account/switch": "切换账号",
  "/activity-webview": "缺少活动链接",
  "/ai-photo": "圆梦相片",
  "/cart": "购物车",
  "/chat/:userId": "打个招呼吧",
  "/check-in": "签到中心",
  "/check-in/check-rules": "签到规则",
  "/check-in/points-rules": "学识值规则",
  "/circle/post": "缺少 post_id",
  "/circle/search": "历史记录",
  "/create": "拍同款模板",
  "/create/article": "发表长文",
  "/create/drama": "图片模板",
  "/create/image-gen": "图片生成",
  "/create/result": "页面访问错误",
  "/create/video": "视频模板",
  "/create/video-gen": "视频生成",
  "/create_post": "发布至首页",
  "/deep-link-bridge": "页面访问错误",
  "/director/script-creation": "剧本创作",
  "/director/script-post-production": "剧本后期制作",
  "/director/upload-face": "人脸信息",
  "/director/video-publish": "视频发布",
  "/download-guide": "下载应用",
  "/drama": "页面访问错误",
  "/face/market": "人脸市场",
  "/feedback": "问题反馈",
  "/follow-list": "您可能感兴趣的人",
  "/help-center": "帮助中心",
  "/home": "首页",
  "/image/:postId": "缺少图片ID参数",
  "/login": "密码登录",
  "/lottery": "我的中奖记录",
  "/lottery/records": "全部中奖记录",
  "/lottery/rules": "抽奖规则",
  "/market": "剧本市场",
  "/market/:scriptId": "剧本详情",
  "/member/benefits": "本月额度",
  "/member/vip": "详细对比",
  "/messages/activities": "活动消息",
  "/messages/comments": "我收到的",
  "/messages/fans": "新增粉丝",
  "/messages/likes": "收到的赞和收藏",
  "/messages/strangers": "陌生人消息",
  "/messages/system": "系统通知",
  "/my": "编辑主页",
  "/my/assets": "我的资产",
  "/my/points": "我的积分",
  "/my/profile": "编辑主页",
  "/my/publish": "编辑主页",
  "/my/review-fail": "编辑主页",
  "/notfound": "首页",
  "/notifications": "通知",
  "/oauth2/github": "动态取色",
  "/other-person-home": "个人主页",
  "/post/:postId": "页面访问错误",
  "/post_upload": "发布帖子",
  "/privacySetting": "隐私设置",
  "/privacySetting/blacklist": "黑名单",
  "/privacy_policy": "隐私政策",
  "/profile": "编辑资料",
  "/profile/thirdlink": "第三方账号绑定",
  "/recharge/agreement": "充值协议",
  "/recharge/center": "请选择充值额度",
  "/register": "创建账号",
  "/scene-painting": "图片生成",
  "/script/list": "我的剧本",
  "/script/upload-market": "未接收到剧本数据",
  "/search": "历史记录",
  "/setting": "退出登录",
  "/setting/cache": "清除缓存",
  "/setting/delete-account": "注销账号",
  "/setting/formatsize": "字体大小",
  "/setting/language": "日本语",
  "/setting/notification": "新增关注",
  "/setting/permission": "权限管理",
  "/setting/theme": "动态取色",
  "/support": "官方客服",
  "/template-center": "模板中心",
  "/text-to-video": "视频生成",
  "/user/home": "用户不存在",
  "/user/home/:userId": "用户不存在",
  "/user_agreement": "澜朵用户服务协议",
  "/video/:postId": "缺少视频ID参数",
  "/welcome": "欢迎来到",
};

test("knows each route of the table", () => {
  // Only Vite could import the table, with the styles of its pages.
  const table = readFileSync("src/app/routes/routes.tsx", "utf8");
  // Takes each double-quoted string that begins with a slash, without its quotes: "/cart" in
  // quotes gives /cart. Such a string counts as a route wherever it stands in that file.
  const names = [...table.matchAll(/"(\/[^"]*)"/g)].map(([, name]) => name);
  // Sorting makes the order irrelevant. A name quoted twice in the source still fails, as the keys
  // here are unique.
  expect(Object.keys(PAGES).toSorted()).toEqual(names.toSorted());
});

// Deals the entries out by index, so part 0 gets indexes 0, 4, 8 and so on: "/",
// "/about/points_rules", "/account/security". Each part has its own page and its own time limit.
for (const part of [0, 1, 2, 3]) {
  const routes = Object.entries(PAGES).filter((_, index) => index % 4 === part);
  // The first route of the part makes the title unique, which Playwright demands within a file.
  test(`has a page behind every name, such as ${routes[0]![0]}`, async ({ page }) => {
    test.slow();
    await openAsAuthor(page);
    for (const [name, text] of routes) {
      // Cuts the name at the first colon, so "/chat/:userId" opens "/chat/".
      await page.goto(name.replace(/:.*/, ""));
      // The text may also stand in hidden elements or several times, and a locator that matches
      // more than one element would fail the check.
      const seen = page.getByText(text).filter({ visible: true }).first();
      // A soft check lets the loop go on, so one run reports all the broken routes of its part, by
      // name.
      await expect.soft(seen, name).toBeVisible();
    }
  });
}
