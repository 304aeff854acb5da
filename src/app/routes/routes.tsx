/*
 * Maps the app's addresses to the pages they build and settles where each page gets its data. Many
 * builders first ask a destination's `given` for what the visit brings. When that has nothing,
 * they fall back to the address's parameters, to an empty visit or to the deep link page. Other
 * builders read the arguments or parameters themselves through the visit readers. The page
 * constants only wrap an `import()`, so a page's code stays out of this module, and the wrapper's
 * name picks the background shown while it loads.
 */
import type { ComponentType, ReactElement } from "react";
import { uploadFacePage } from "../../features/faces/uploadFacePage";
import { myPage } from "../../features/profile/my/myPage";
import { formPages } from "../../generation/formPages";
import { resultPage } from "../../generation/resultPage";
import type { Destination } from "../../kernel/Destination";
import type { Route, Visit } from "../../kernel/RouteTable";
import { addressOf } from "../../posts/addressOf";
import { players } from "../../player/players";
import { articlePage } from "../../posts/publish/articlePage";
import { editorPage } from "../../posts/publish/editorPage";
import { videoFeedPage, postPage } from "../../posts/openPost";
import { personPage } from "../../posts/people/openPersonPage";
import { assetsPage } from "../../posts/publish/pickAssets";
import { episodePage, offerPage, productionPage, scriptPage } from "../../scripts/scriptPages";
import { activityPage } from "../../services/activityPage";
import { chatPage } from "../../services/chatPage";
import { marketScriptPage } from "../../services/market/marketScriptPage";
import { IncompletePage } from "../../ui/IncompletePage";
import { TabShellPage } from "../shell/TabShellPage";
import { developerPages } from "./developerPages";
import { grey, red, tinted, white } from "./grounds";
import { LoginPage, PostPage, SharePage, VideoFeedPage } from "./nearPages";
import { NotFoundHandler } from "./NotFoundHandler";
import { argumentsOf, firstPresent, firstText, textOf } from "./visitReader";

/**
 * These wrappers are made once, at module level. Calling one inside a `build` would make a new
 * component type at each call, and React would then throw away the page's state and mount it
 * afresh.
 */
const ActivityRoute = white(() => import("./ActivityRoute"));
const AiPhotoPage = white(() => import("../../features/generation/once/AiPhotoPage"));
const AppDownloadGuidePage = tinted(() => import("../../features/share/AppDownloadGuidePage"));
const ArticlePage = grey(() => import("../../features/publish/article/ArticlePage"));
const AssetsPage = white(() => import("../../features/assets/AssetsPage"));
const CheckInRulesPage = white(() => import("../../features/checkin/rules/CheckInRulesPage"));
const DeepLinkBridgePage = white(() => import("../links/DeepLinkBridgePage"));
const DmChatPage = white(() => import("../../features/chat/conversation/DmChatPage"));
const EditorPage = grey(() => import("../../features/publish/editor/EditorPage"));
const EpisodePage = tinted(() => import("../../features/publish/episode/EpisodePage"));
const FollowListPage = white(() => import("../../features/profile/follows/FollowListPage"));
const GenerationFormPage = grey(() => import("../../features/generation/form/GenerationFormPage"));
const GlobalMessagePage = white(() => import("../../features/messages/GlobalMessagePage"));
const LotteryPage = red(() => import("../../features/lottery/LotteryPage"));
const MessageCommentsPage = white(() => import("../../features/messages/MessageCommentsPage"));
const MessageFansPage = white(() => import("../../features/messages/MessageFansPage"));
const MessageLikesPage = white(() => import("../../features/messages/MessageLikesPage"));
/**
 * nearPages.ts wraps the same module under the same name but without a ground. This one serves
 * `/my` and `/my/profile` and shows grey while loading, so the two aren't interchangeable.
 */
const MyPage = grey(() => import("../../features/profile/my/MyPage"));
const OfferPage = tinted(() => import("../../features/offer/OfferPage"));
const OtherPersonHomePage = grey(() => import("../../features/profile/other/OtherPersonHomePage"));
const PrivacyPolicyPage = white(() => import("../../features/agreements/PrivacyPolicyPage"));
const ProductionPage = tinted(() => import("../../features/production/ProductionPage"));
const ResultPage = grey(() => import("../../features/generation/result/ResultPage"));
const ScenePaintingPage = tinted(() => import("../../features/generation/once/ScenePaintingPage"));
const ScriptCreationPage = tinted(
  () => import("../../features/script/creation/ScriptCreationPage"),
);
const ScriptDetailPage = tinted(() => import("../../features/market/script/ScriptDetailPage"));
const SearchPage = white(() => import("../../features/search/SearchPage"));
const TextToVideoPage = grey(() => import("../../features/generation/once/TextToVideoPage"));
const UploadFacePage = grey(() => import("../../features/faces/upload/UploadFacePage"));

/**
 * For addresses that have no page of their own here. The bridge gets the location as it stands and
 * not the parsed parameters, so it has the whole link to work from.
 */
const link = (name: string): Route => ({
  name,
  build: ({ location }) => <DeepLinkBridgePage rawLink={location} />,
});

/**
 * For pages that can't open without their data. If the destination finds it in the visit, the page
 * is built at once; if not, the bridge gets the location instead. `Args` ties the two together: a
 * `build` that expects something other than what the destination gives doesn't compile.
 */
const linkedRoute = <Args extends object>(
  name: string,
  destination: Destination<Args>,
  build: (given: Args) => ReactElement,
): Route => ({
  name,
  build(visit) {
    const given = destination.given(visit);
    return given ? build(given) : <DeepLinkBridgePage rawLink={visit.location} />;
  },
});

/**
 * Serves both `/` and `/home`. The shell gets the whole visit, so it can tell the two apart
 * itself.
 */
const shell = (visit: Visit) => <TabShellPage visit={visit} />;

/**
 * The builder ignores the visit, so a page that needs an argument or a parameter belongs in
 * `routes` with its own `build`. The capital in `Page` is needed: JSX would take a lowercase name
 * for an HTML element.
 */
const routesTo = (pages: Readonly<Record<string, ComponentType>>): Route[] =>
  Object.entries(pages).map(([name, Page]) => ({ name, build: () => <Page /> }));

/** Pages that are given nothing when they open. */
const plainPages = routesTo({
  "/about": grey(() => import("../../features/about/AboutPage")),
  "/my/points": red(() => import("../../features/profile/points/PointsListPage")),
  "/create": grey(() => import("../../features/create/CreateCenterPage")),
  "/template-center": grey(() => import("../../features/create/TemplateCenterPage")),
  "/create/drama": grey(() => import("../../features/create/CreatePage")),
  "/create/video": grey(() => import("../../features/create/CreatePage")),
  "/setting": grey(() => import("../../features/settings/SettingPage")),
  "/privacySetting": grey(() => import("../../features/chat/DmPrivacySettingsPage")),
  "/privacySetting/blacklist": white(() => import("../../features/chat/DmBlacklistPage")),
  "/setting/language": grey(() => import("../../features/settings/LanguageSelectPage")),
  "/setting/theme": tinted(() => import("../../features/settings/ColorSelectPage")),
  "/setting/formatsize": grey(() => import("../../features/settings/FormatSizePage")),
  "/setting/notification": grey(() => import("../../features/settings/NotificationSettingsPage")),
  "/setting/cache": grey(() => import("../../features/settings/CacheCleanPage")),
  "/setting/delete-account": grey(() => import("../../features/account/DeleteAccountPage")),
  "/setting/permission": tinted(() => import("../../features/settings/PermissionPage")),
  "/oauth2/github": tinted(() => import("../../features/settings/ColorSelectPage")),
  "/feedback": tinted(() => import("../../features/support/FeedbackPage")),
  "/help-center": grey(() => import("../../features/support/HelpCenterPage")),
  "/support": white(() => import("../../features/support/SupportChatPage")),
  "/login": LoginPage,
  "/register": tinted(() => import("../../features/login/registration/RegisterPage")),
  "/profile": grey(() => import("../../features/profile/edit/ProfilePage")),
  "/profile/thirdlink": grey(() => import("../../features/account/ThirdLinkPage")),
  "/account/password": grey(() => import("../../features/login/reset/PasswordResetPage")),
  "/account/security": grey(() => import("../../features/account/AccountSecurityPage")),
  "/account/delete": grey(() => import("../../features/account/DeleteAccountPage")),
  "/account/switch": grey(() => import("../../features/account/SwitchAccountPage")),
  "/member/vip": tinted(() => import("../../features/member/MemberPage")),
  "/welcome": white(() => import("../../features/welcome/WelcomePage")),
  "/member/benefits": tinted(() => import("../../features/member/MemberBenefitsDetailPage")),
  "/messages/strangers": white(() => import("../../features/chat/DmStrangerPage")),
  "/notifications": white(() => import("../../features/messages/NotificationsPage")),
  "/cart": tinted(() => import("../../features/cart/CartPage")),
  "/face/market": grey(() => import("../../features/faces/market/FaceMarketPage")),
  "/market": white(() => import("../../features/market/MarketPage")),
  "/post_upload": grey(() => import("../../features/publish/simple/PostUploadPage")),
  "/script/list": grey(() => import("../../features/script/list/ScriptListPage")),
  "/check-in": red(() => import("../../features/checkin/center/CheckInCenterPage")),
  "/lottery/rules": white(() => import("../../features/lottery/rules/LotteryRulesPage")),
  "/lottery/records": white(() => import("../../features/lottery/records/LotteryRecordsPage")),
  "/recharge/center": white(() => import("../../features/recharge/RechargeCenterPage")),
});

/**
 * The `map` at the end marks each of these routes with `needsNoConsent`, so a text added here gets
 * the mark by itself. The privacy policy has its own entry in `routes`, because it carries
 * `hasFrame` as well.
 */
const terms = routesTo({
  "/user_agreement": grey(() => import("../../features/agreements/UserAgreementPage")),
  "/about/vip_payment_agreement": tinted(
    () => import("../../features/agreements/VipPaymentAgreementPage"),
  ),
  "/about/points_rules": tinted(() => import("../../features/agreements/PointsRulesPage")),
  "/about/community_convention": grey(
    () => import("../../features/agreements/CommunityConventionPage"),
  ),
  "/about/ai_disclaimer": tinted(() => import("../../features/agreements/AiDisclaimerPage")),
  "/recharge/agreement": white(() => import("../../features/agreements/RechargeAgreementPage")),
}).map((route) => ({ ...route, needsNoConsent: true }));

/**
 * The lists at the end are copied in when this module runs. developerPages.tsx fills its list
 * while it loads, which is before that; a route pushed later would not show up here.
 */
export const routes: readonly Route[] = [
  { name: "/", build: shell },
  { name: "/my", build: (visit) => <MyPage visit={myPage.given(visit)} /> },
  { name: "/my/profile", build: (visit) => <MyPage visit={myPage.given(visit)} /> },
  { name: "/follow-list", build: (visit) => <FollowListPage initialTab={followTabIn(visit)} /> },
  {
    ...linkedRoute("/drama", videoFeedPage, (visit) => <VideoFeedPage {...visit} />),
    // Gives the players the post's address and the position where it was left, apart from building
    // the page. A visit without data falls back to `{}`, since destructuring undefined would
    // throw, and then there is no post to prepare. A post without `left` passes an undefined
    // position.
    prepare(visit) {
      const { post, left } = videoFeedPage.given(visit) ?? {};
      if (post) players.prepare(addressOf(post), left?.position);
    },
  },
  linkedRoute("/post/:postId", postPage, (visit) => <PostPage {...visit} />),
  {
    ...linkedRoute("/activity-webview", activityPage, (given) => <ActivityRoute given={given} />),
    hasFrame: true,
  },
  { name: "/home", build: shell },
  {
    name: "/deep-link-bridge",
    // Here the link to open is a parameter, while the routes made by `link` pass on their own
    // location. A missing one becomes an empty text.
    build: ({ parameters }) => <DeepLinkBridgePage rawLink={firstText(parameters.rawLink)} />,
  },
  link("/user/home"),
  link("/user/home/:userId"),
  link("/my/publish"),
  link("/my/review-fail"),
  {
    name: "/my/assets",
    // Takes one source or the other and never mixes them. When the destination finds nothing,
    // `/my/assets?id=7` highlights the entry `7`; when it finds something, `id` is not looked at.
    build(visit) {
      const { id } = visit.parameters;
      return <AssetsPage {...(assetsPage.given(visit) ?? { highlightId: id })} />;
    },
  },
  {
    name: "/create/video-gen",
    // The page gets an object even when nothing was given, so it can read fields without testing
    // the visit first. The image form and some later routes do the same.
    build: (visit) => (
      <GenerationFormPage kind="video" visit={formPages.video.given(visit) ?? {}} />
    ),
  },
  {
    name: "/create/image-gen",
    build: (visit) => (
      <GenerationFormPage kind="image" visit={formPages.image.given(visit) ?? {}} />
    ),
  },
  linkedRoute("/create/result", resultPage, (visit) => <ResultPage visit={visit} />),
  {
    name: "/create/article",
    // The draft in the address counts only if the destination finds nothing, so a given visit has
    // to name its own draft.
    build(visit) {
      const { draftId } = visit.parameters;
      return <ArticlePage visit={articlePage.given(visit) ?? { draftId }} />;
    },
  },
  {
    name: "/director/upload-face",
    build: (visit) => <UploadFacePage visit={uploadFacePage.given(visit) ?? {}} />,
  },
  {
    name: "/director/script-creation",
    // Unlike the article page, this one merges field by field, and the given fields win. With
    // `?scriptId=1&projectId=2` and a given `scriptId` of `5` alone, the page gets `5` and `2`.
    // Spreading undefined adds nothing, so the address is enough by itself. A given field that is
    // there but undefined would still hide the one from the address.
    build(visit) {
      const { scriptId, projectId } = { ...visit.parameters, ...scriptPage.given(visit) };
      return <ScriptCreationPage scriptId={scriptId} projectId={projectId} />;
    },
  },
  {
    name: "/director/script-post-production",
    // Merges in the same order, but hands on all the parameters and not just two chosen ones.
    build: (visit) => (
      <ProductionPage visit={{ ...visit.parameters, ...productionPage.given(visit) }} />
    ),
  },
  {
    name: "/director/video-publish",
    build: (visit) => <EpisodePage visit={episodePage.given(visit) ?? {}} />,
  },
  {
    name: "/other-person-home",
    // The id is read from the address alone, so whoever opens this page has to put it there.
    // `known` is extra and may be undefined, as when only an address was opened.
    build: (visit) => (
      <OtherPersonHomePage userId={personIn(visit)} known={personPage.given(visit)} />
    ),
  },
  { name: "/search", build: (visit) => <SearchPage where="home" former={argumentsOf(visit)} /> },
  {
    name: "/circle/search",
    build: (visit) => <SearchPage where="circle" former={argumentsOf(visit)} />,
  },
  linkedRoute("/circle/post", postPage, (visit) => <PostPage {...visit} />),
  {
    name: "/chat/:userId",
    // `/chat/7` opened without data gives the peer `7`. The empty default is there for the type,
    // which allows a parameter to be undefined.
    build(visit) {
      const { userId = "" } = visit.parameters;
      return <DmChatPage visit={chatPage.given(visit) ?? { peerId: userId }} />;
    },
  },
  {
    name: "/messages/fans",
    build: (visit) => <MessageFansPage highlightId={highlightIn(visit)} />,
  },
  {
    name: "/messages/comments",
    build: (visit) => <MessageCommentsPage highlightId={highlightIn(visit)} />,
  },
  {
    name: "/messages/likes",
    build: (visit) => <MessageLikesPage highlightId={highlightIn(visit)} />,
  },
  { name: "/messages/system", build: () => <GlobalMessagePage title="系统通知" name="system" /> },
  {
    name: "/messages/activities",
    build: () => <GlobalMessagePage title="活动消息" name="activities" />,
  },
  {
    name: "/market/:scriptId",
    // The id in the path is enough to open the page; a given visit replaces it as a whole.
    build(visit) {
      const { scriptId = "" } = visit.parameters;
      return <ScriptDetailPage visit={marketScriptPage.given(visit) ?? { scriptId }} />;
    },
  },
  { name: "/text-to-video", build: (visit) => <TextToVideoPage {...argumentsOf(visit)} /> },
  { name: "/scene-painting", build: (visit) => <ScenePaintingPage {...argumentsOf(visit)} /> },
  {
    name: "/ai-photo",
    // `initialPrompt` has to follow the spread: the later prop wins, so the trimmed text replaces
    // the raw argument. A missing prompt becomes an empty text.
    build(visit) {
      const given = argumentsOf(visit);
      return <AiPhotoPage {...given} initialPrompt={textOf(given.initialPrompt)} />;
    },
  },
  {
    name: "/create_post",
    build(visit) {
      const { draftId } = visit.parameters;
      return <EditorPage visit={editorPage.given(visit) ?? { draftId }} />;
    },
  },
  {
    name: "/script/upload-market",
    // A given visit without a `scriptId` is treated like no visit at all, so OfferPage is built
    // only when there is a script to offer.
    build(visit) {
      const given = offerPage.given(visit);
      return given?.scriptId ? (
        <OfferPage visit={given} />
      ) : (
        <IncompletePage
          title="错误"
          text={"错误：未接收到剧本数据\n请从剧本创作页面重新尝试上传"}
        />
      );
    },
  },
  {
    name: "/video/:postId",
    standsAlone: true,
    // The check also narrows `postId` to a string for the page. The two URLs come from the
    // arguments alone, so an opening by address passes them as empty texts.
    build(visit) {
      const { postId } = visit.parameters;
      if (!postId) return <IncompletePage title="错误" text="缺少视频ID参数" />;
      const { coverUrl, videoUrl } = argumentsOf(visit);
      return (
        <SharePage.video postId={postId} coverUrl={textOf(coverUrl)} videoUrl={textOf(videoUrl)} />
      );
    },
  },
  {
    name: "/image/:postId",
    standsAlone: true,
    build({ parameters: { postId } }) {
      if (!postId) return <IncompletePage title="错误" text="缺少图片ID参数" />;
      return <SharePage.image postId={postId} />;
    },
  },
  {
    name: "/download-guide",
    // An id in the arguments goes before one in the address, and with neither the page gets an
    // empty text.
    build: (visit) => (
      <AppDownloadGuidePage
        postId={firstText(argumentsOf(visit).postId, visit.parameters.postId)}
      />
    ),
    standsAlone: true,
  },
  { name: "/check-in/check-rules", build: () => <CheckInRulesPage about="checkIn" /> },
  { name: "/check-in/points-rules", build: () => <CheckInRulesPage about="knowledge" /> },
  { name: "/lottery", build: (visit) => <LotteryPage source={sourceIn(visit)} /> },
  ...plainPages,
  ...terms,
  {
    name: "/privacy_policy",
    build: () => <PrivacyPolicyPage />,
    hasFrame: true,
    needsNoConsent: true,
  },
  ...developerPages,
];

/**
 * This route is not in `routes`, but routes.test.ts reads the file as text, so its quoted name
 * needs a browser test too. A double-quoted path in a comment would count in the same way.
 */
export const notFound: Route = { name: "/notfound", build: () => <NotFoundHandler /> };

/** The tab of the follow list: 0 for followed users, 1 for fans, 2 for recommendations. */
function followTabIn(visit: Visit): number {
  // A missing tab is an empty text, which `Number` turns into 0, and a word becomes NaN. Both end
  // at 0, and so does a number out of range such as 3.
  const tab = Number(firstText(argumentsOf(visit).initialTab, visit.parameters.initialTab));
  return tab === 1 || tab === 2 ? tab : 0;
}

/** The server's number for the place where the user opened the lottery. */
function sourceIn({ parameters }: Visit): number | undefined {
  // `parseInt` reads leading digits, so `3x` gives 3. A missing or wordy source gives NaN, which
  // becomes undefined, while a real 0 is kept.
  const source = Number.parseInt(firstText(parameters.source), 10);
  return Number.isNaN(source) ? undefined : source;
}

/**
 * Reads the arguments alone, which is where the finders in targets.ts put `highlightId`. Their
 * null for a missing id becomes an empty text here.
 */
function highlightIn(visit: Visit): string {
  return firstText(argumentsOf(visit).highlightId);
}

function personIn({ parameters }: Visit): string {
  // The names are tried in this order, and the first one present is taken even if its text is
  // empty.
  return textOf(firstPresent(parameters, "userId", "userid", "be_user_id", "beUserId"));
}
