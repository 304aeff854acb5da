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
import { lazyPage, type PageFile } from "../../ui/lazyPage";
import { developerPages } from "./developerPages";
import { LoginPage, MyPage, PostPage, SharePage, VideoFeedPage } from "./nearPages";
import { groundOf } from "./groundOf";
import { NotFoundHandler } from "./NotFoundHandler";
import { argumentsOf, firstPresent, firstText, textOf } from "./visitReader";

const ActivityRoute = lazyPage(() => import("./ActivityRoute"), "white");
const CheckInRulesPage = lazyPage(
  () => import("../../features/checkin/rules/CheckInRulesPage"),
  "white",
);
const ColorSelectPage = lazyPage(() => import("../../features/settings/ColorSelectPage"), "tinted");
const CreatePage = lazyPage(() => import("../../features/create/CreatePage"), "grey");
const DeepLinkBridgePage = lazyPage(() => import("../links/DeepLinkBridgePage"), "white");
const DeleteAccountPage = lazyPage(
  () => import("../../features/account/DeleteAccountPage"),
  "grey",
);
const GenerationFormPage = lazyPage(
  () => import("../../features/generation/form/GenerationFormPage"),
  "grey",
);
const GlobalMessagePage = lazyPage(
  () => import("../../features/messages/GlobalMessagePage"),
  "white",
);
const ResultPage = lazyPage(() => import("../../features/generation/result/ResultPage"), "white");
const SearchPage = lazyPage(() => import("../../features/search/SearchPage"), "white");

function page(name: string, load: () => Promise<PageFile<object>>): Route;
function page<Props extends object>(
  name: string,
  load: () => Promise<PageFile<Props>>,
  show: (Page: ComponentType<Props>, visit: Visit) => ReactElement,
): Route;
function page(
  name: string,
  load: () => Promise<PageFile<object>>,
  show: (Page: ComponentType, visit: Visit) => ReactElement = (Page) => <Page />,
): Route {
  const Page = lazyPage(load, groundOf(name));
  return { name, build: (visit) => show(Page, visit) };
}

const terms = (name: string, load: () => Promise<PageFile<object>>): Route => ({
  ...page(name, load),
  needsNoConsent: true,
});

const link = (name: string): Route => ({
  name,
  build: ({ location }) => <DeepLinkBridgePage rawLink={location} />,
});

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

const noticeList = (name: string, load: () => Promise<PageFile<{ highlightId: string }>>) =>
  page(name, load, (Page, visit) => (
    <Page highlightId={firstText(argumentsOf(visit).highlightId)} />
  ));

const shell = (visit: Visit) => <TabShellPage visit={visit} />;

export const routes: readonly Route[] = [
  { name: "/", build: shell },
  page("/about", () => import("../../features/about/AboutPage")),
  { name: "/my", build: (visit) => <MyPage visit={myPage.given(visit)} /> },
  { name: "/my/profile", build: (visit) => <MyPage visit={myPage.given(visit)} /> },
  page(
    "/follow-list",
    () => import("../../features/profile/follows/FollowListPage"),
    (Page, visit) => <Page initialTab={followTabIn(visit)} />,
  ),
  page("/my/points", () => import("../../features/profile/points/PointsListPage")),
  {
    ...linkedRoute("/drama", videoFeedPage, (visit) => <VideoFeedPage {...visit} />),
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
  page("/create", () => import("../../features/create/CreateCenterPage")),
  page("/template-center", () => import("../../features/create/TemplateCenterPage")),
  { name: "/home", build: shell },
  {
    name: "/deep-link-bridge",
    build: ({ parameters }) => <DeepLinkBridgePage rawLink={firstText(parameters.rawLink)} />,
  },
  link("/user/home"),
  link("/user/home/:userId"),
  link("/my/publish"),
  link("/my/review-fail"),
  page(
    "/my/assets",
    () => import("../../features/assets/AssetsPage"),
    (Page, visit) => {
      const { id } = visit.parameters;
      return <Page {...(assetsPage.given(visit) ?? { highlightId: id })} />;
    },
  ),
  { name: "/create/drama", build: () => <CreatePage /> },
  { name: "/create/video", build: () => <CreatePage /> },
  {
    name: "/create/video-gen",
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
  page(
    "/create/article",
    () => import("../../features/publish/article/ArticlePage"),
    (Page, visit) => {
      const { draftId } = visit.parameters;
      return <Page visit={articlePage.given(visit) ?? { draftId }} />;
    },
  ),
  page("/setting", () => import("../../features/settings/SettingPage")),
  page("/privacySetting", () => import("../../features/chat/DmPrivacySettingsPage")),
  page("/privacySetting/blacklist", () => import("../../features/chat/DmBlacklistPage")),
  page("/setting/language", () => import("../../features/settings/LanguageSelectPage")),
  { name: "/setting/theme", build: () => <ColorSelectPage /> },
  page("/setting/formatsize", () => import("../../features/settings/FormatSizePage")),
  page("/setting/notification", () => import("../../features/settings/NotificationSettingsPage")),
  page("/setting/cache", () => import("../../features/settings/CacheCleanPage")),
  { name: "/setting/delete-account", build: () => <DeleteAccountPage /> },
  page("/setting/permission", () => import("../../features/settings/PermissionPage")),
  { name: "/oauth2/github", build: () => <ColorSelectPage /> },
  page("/feedback", () => import("../../features/support/FeedbackPage")),
  page("/help-center", () => import("../../features/support/HelpCenterPage")),
  page("/support", () => import("../../features/support/SupportChatPage")),
  { name: "/login", build: () => <LoginPage /> },
  page(
    "/director/upload-face",
    () => import("../../features/faces/upload/UploadFacePage"),
    (Page, visit) => <Page visit={uploadFacePage.given(visit) ?? {}} />,
  ),
  page(
    "/director/script-creation",
    () => import("../../features/script/creation/ScriptCreationPage"),
    (Page, visit) => {
      const { scriptId, projectId } = { ...visit.parameters, ...scriptPage.given(visit) };
      return <Page scriptId={scriptId} projectId={projectId} />;
    },
  ),
  page(
    "/director/script-post-production",
    () => import("../../features/production/ProductionPage"),
    (Page, visit) => <Page visit={{ ...visit.parameters, ...productionPage.given(visit) }} />,
  ),
  page(
    "/director/video-publish",
    () => import("../../features/publish/episode/EpisodePage"),
    (Page, visit) => <Page visit={episodePage.given(visit) ?? {}} />,
  ),
  page("/register", () => import("../../features/login/registration/RegisterPage")),
  page("/profile", () => import("../../features/profile/edit/ProfilePage")),
  page("/profile/thirdlink", () => import("../../features/account/ThirdLinkPage")),
  page("/account/password", () => import("../../features/login/reset/PasswordResetPage")),
  page("/account/security", () => import("../../features/account/AccountSecurityPage")),
  { name: "/account/delete", build: () => <DeleteAccountPage /> },
  page("/account/switch", () => import("../../features/account/SwitchAccountPage")),
  page("/member/vip", () => import("../../features/member/MemberPage")),
  page("/welcome", () => import("../../features/welcome/WelcomePage")),
  page(
    "/other-person-home",
    () => import("../../features/profile/other/OtherPersonHomePage"),
    (Page, visit) => <Page userId={personIn(visit)} known={personPage.given(visit)} />,
  ),
  page("/member/benefits", () => import("../../features/member/MemberBenefitsDetailPage")),
  { name: "/search", build: (visit) => <SearchPage where="home" former={argumentsOf(visit)} /> },
  {
    name: "/circle/search",
    build: (visit) => <SearchPage where="circle" former={argumentsOf(visit)} />,
  },
  linkedRoute("/circle/post", postPage, (visit) => <PostPage {...visit} />),
  page("/messages/strangers", () => import("../../features/chat/DmStrangerPage")),
  page(
    "/chat/:userId",
    () => import("../../features/chat/conversation/DmChatPage"),
    (Page, visit) => {
      const { userId = "" } = visit.parameters;
      return <Page visit={chatPage.given(visit) ?? { peerId: userId }} />;
    },
  ),
  noticeList("/messages/fans", () => import("../../features/messages/MessageFansPage")),
  noticeList("/messages/comments", () => import("../../features/messages/MessageCommentsPage")),
  noticeList("/messages/likes", () => import("../../features/messages/MessageLikesPage")),
  { name: "/messages/system", build: () => <GlobalMessagePage title="系统通知" name="system" /> },
  {
    name: "/messages/activities",
    build: () => <GlobalMessagePage title="活动消息" name="activities" />,
  },
  page("/notifications", () => import("../../features/messages/NotificationsPage")),
  page("/cart", () => import("../../features/cart/CartPage")),
  page("/face/market", () => import("../../features/faces/market/FaceMarketPage")),
  page("/market", () => import("../../features/market/MarketPage")),
  page(
    "/market/:scriptId",
    () => import("../../features/market/script/ScriptDetailPage"),
    (Page, visit) => {
      const { scriptId = "" } = visit.parameters;
      return <Page visit={marketScriptPage.given(visit) ?? { scriptId }} />;
    },
  ),
  page(
    "/text-to-video",
    () => import("../../features/generation/once/TextToVideoPage"),
    (Page, visit) => <Page {...argumentsOf(visit)} />,
  ),
  page(
    "/scene-painting",
    () => import("../../features/generation/once/ScenePaintingPage"),
    (Page, visit) => <Page {...argumentsOf(visit)} />,
  ),
  page(
    "/ai-photo",
    () => import("../../features/generation/once/AiPhotoPage"),
    (Page, visit) => {
      const given = argumentsOf(visit);
      return <Page {...given} initialPrompt={textOf(given.initialPrompt)} />;
    },
  ),
  page(
    "/create_post",
    () => import("../../features/publish/editor/EditorPage"),
    (Page, visit) => {
      const { draftId } = visit.parameters;
      return <Page visit={editorPage.given(visit) ?? { draftId }} />;
    },
  ),
  page("/post_upload", () => import("../../features/publish/simple/PostUploadPage")),
  page("/script/list", () => import("../../features/script/list/ScriptListPage")),
  page(
    "/script/upload-market",
    () => import("../../features/offer/OfferPage"),
    (Page, visit) => {
      const given = offerPage.given(visit);
      return given?.scriptId ? (
        <Page visit={given} />
      ) : (
        <IncompletePage
          title="错误"
          text={"错误：未接收到剧本数据\n请从剧本创作页面重新尝试上传"}
        />
      );
    },
  ),
  {
    name: "/video/:postId",
    standsAlone: true,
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
    ...page(
      "/download-guide",
      () => import("../../features/share/AppDownloadGuidePage"),
      (Page, visit) => (
        <Page postId={firstText(argumentsOf(visit).postId, visit.parameters.postId)} />
      ),
    ),
    standsAlone: true,
  },
  {
    ...terms("/privacy_policy", () => import("../../features/agreements/PrivacyPolicyPage")),
    hasFrame: true,
  },
  terms("/user_agreement", () => import("../../features/agreements/UserAgreementPage")),
  terms(
    "/about/vip_payment_agreement",
    () => import("../../features/agreements/VipPaymentAgreementPage"),
  ),
  terms("/about/points_rules", () => import("../../features/agreements/PointsRulesPage")),
  terms(
    "/about/community_convention",
    () => import("../../features/agreements/CommunityConventionPage"),
  ),
  terms("/about/ai_disclaimer", () => import("../../features/agreements/AiDisclaimerPage")),
  page("/check-in", () => import("../../features/checkin/center/CheckInCenterPage")),
  { name: "/check-in/check-rules", build: () => <CheckInRulesPage about="checkIn" /> },
  { name: "/check-in/points-rules", build: () => <CheckInRulesPage about="knowledge" /> },
  page(
    "/lottery",
    () => import("../../features/lottery/LotteryPage"),
    (Page, visit) => <Page source={sourceIn(visit)} />,
  ),
  page("/lottery/rules", () => import("../../features/lottery/rules/LotteryRulesPage")),
  page("/lottery/records", () => import("../../features/lottery/records/LotteryRecordsPage")),
  page("/recharge/center", () => import("../../features/recharge/RechargeCenterPage")),
  terms("/recharge/agreement", () => import("../../features/agreements/RechargeAgreementPage")),
  ...developerPages,
];

export const notFound: Route = { name: "/notfound", build: () => <NotFoundHandler /> };

/** The tab of the follow list: 0 for followed users, 1 for fans, 2 for recommendations. */
function followTabIn(visit: Visit): number {
  const tab = Number(firstText(argumentsOf(visit).initialTab, visit.parameters.initialTab));
  return tab === 1 || tab === 2 ? tab : 0;
}

/** The server's number for the place where the user opened the lottery. */
function sourceIn({ parameters }: Visit): number | undefined {
  const source = Number.parseInt(firstText(parameters.source), 10);
  return Number.isNaN(source) ? undefined : source;
}

function personIn({ parameters }: Visit): string {
  return textOf(firstPresent(parameters, "userId", "userid", "be_user_id", "beUserId"));
}
