/*
 * Pins down which route each form of a link gives, and which texts give none.
 */
import { expect, it } from "vitest";
import { environment } from "../../api/environment";
import { isWeChatTransitLink, routeInLink } from "./routeInLink";

environment.h5BaseUrl = "https://nimbo.test";

/**
 * The whole address, with its own query, must fit into the "url" parameter, and the invite code is
 * repeated outside it.
 */
const ACTIVITY = "https://nimbo.test/h5/activity/spring?next=%2Fa&userCode=K7";

/**
 * Placed in "url" without encoding, this address is split at its "#". The route must hold it in
 * one piece again.
 */
const MOBILE_PAGE = "https://nimbo.test/nimboMobile/#/activity/spring";

it.each([
  ["/post/42", "/post/42"],
  ["ZELK://post/42", "/post/42"],
  ["https://NIMBO.test/post/42 看看", "/post/42"],
  ["https://nimbo.test/nimboMobile/#/post/video/42?user_code=K7", "/post/42?user_code=K7"],
  ["https://nimbo.test/nimboMobile/#/privarycontent", "/privacy_policy"],
  ["https://nimbo.test/nimboMobile/#/user/8", "/user/home?be_user_id=8"],
  [
    "https://nimbo.test/nimboMobile/#/user/8?user_code=K7&share_id=1",
    "/user/home?be_user_id=8&user_code=K7",
  ],
  ["https://nimbo.test/user/home/8?userCode=K7", "/user/home?be_user_id=8&user_code=K7"],
  ["nimbo://user/home?be_user_id=&beUserId=8", "/user/home?be_user_id=8"],
  ["nimbo://messages/likes?id=3", "/messages/likes?id=3"],
  ["https://nimbo.test/circle/post?post_id=9&type=2", "/circle/post?post_id=9&type=2"],
  [ACTIVITY, `/activity-webview?url=${encodeURIComponent(ACTIVITY)}&user_code=K7`],
  [
    `/activity-webview?url=${MOBILE_PAGE}`,
    `/activity-webview?url=${encodeURIComponent(MOBILE_PAGE)}`,
  ],
  ["/my/assets?id=3#top", "/my/assets?id=3"],
  ["https://nimbo.test", "/home"],
  ["nimbo://?from=ad", "/home"],
])("leads from %s to %s", (link, route) => {
  expect(routeInLink(link)).toBe(route);
});

it.each([
  "",
  "javascript:alert(1)//nimbo.test/post/1",
  "data:text/html,/post/1",
  "https://evil.test/post/1",
  "https://nimbo.test@evil.test/post/1",
  "https://nimbo.test.evil.test/post/1",
  "//evil.test/post/1",
  "/\\evil.test/post/1",
  "nimbo://post/../setting",
  "https://nimbo.test/post/%2e%2e/setting",
  "/post/..",
  "/post/%E0%A4%A",
  "/circle/post?post_id=%",
  "file:///etc/passwd",
])("leads nowhere from %j", (link) => {
  expect(routeInLink(link)).toBeUndefined();
});

it.each([
  ["wx12ab34://oauth?code=1", true],
  ["wx://launch?platformId=wechat", true],
  ["wx://launch", false],
  ["https://nimbo.test/?platformid=wechat", false],
])("knows WeChat's own traffic: %s %s", (link, isTransit) => {
  expect(isWeChatTransitLink(link)).toBe(isTransit);
});
