import type { ComponentType, ReactElement } from "react";
import { uploadFacePage } from "../../api/uploadFacePage";
import { episodePage } from "../../api/scripts/episodePage";
import { myPage } from "../../features/profile/my/myPage";
import { formPages } from "../../generation/formPages";
import { resultPage } from "../../generation/resultPage";
import type { Destination } from "../../kernel/Destination";
import type { Route, Visit } from "../../kernel/RouteTable";
import { addressOf } from "../../posts/addressOf";
import { players } from "../../player/players";
import { articlePage } from "../../posts/publish/articlePage";
import { editorPage } from "../../posts/publish/editorPage";
import { dramaPage, postPage } from "../../posts/openPost";
import { personPage } from "../../posts/people/openPersonPage";
import { assetsPage } from "../../posts/publish/pickAssets";
import { offerPage } from "../../scripts/offerPage";
import { productionPage, scriptPage } from "../../scripts/scriptPages";
import { activityPage } from "../../services/activityPage";
import { chatPage } from "../../services/chatPage";
import { marketScriptPage } from "../../services/market/marketScriptPage";
import { IncompletePage } from "../../ui/IncompletePage";
import { AdaptiveLayoutPage } from "../shell/AdaptiveLayoutPage";
import { lazyPage } from "../lazyPage";
import { farPage } from "./farPage";
import { ActivityRoute } from "./ActivityRoute";
import { NotFoundHandler } from "./NotFoundHandler";
import { argumentsOf, firstPresent, firstText, textOf } from "./visitReader";

export const LoginPage = lazyPage(() => import("../../features/login/LoginPage"));
export const PostPage = lazyPage(() => import("../../features/post/PostPage"));
export const DramaPage = lazyPage(() => import("../../features/drama/DramaPage"));

/** The pages behind shared links, which open before anything else of the app is there. */
export const SharePage = {
  image: lazyPage(() => import("../../features/share/ImageSharePage")),
  video: lazyPage(() => import("../../features/share/VideoSharePage")),
};

const AppDownloadGuidePage = farPage("AppDownloadGuidePage");
const RegisterPage = farPage("RegisterPage");
const UserAgreementPage = farPage("UserAgreementPage");
const WelcomePage = farPage("WelcomePage");
const SearchPage = farPage("SearchPage");
const CheckInCenterPage = farPage("CheckInCenterPage");
const ScriptListPage = farPage("ScriptListPage");
const CheckInRulesPage = farPage("CheckInRulesPage");
const LotteryPage = farPage("LotteryPage");
const LotteryRulesPage = farPage("LotteryRulesPage");
const LotteryRecordsPage = farPage("LotteryRecordsPage");
const ScriptCreationPage = farPage("ScriptCreationPage");
const PrivacyPolicyPage = farPage("PrivacyPolicyPage");
const ProductionPage = farPage("ProductionPage");
const EpisodePage = farPage("EpisodePage");
const PostUploadPage = farPage("PostUploadPage");
const FollowListPage = farPage("FollowListPage");
const OtherPersonHomePage = farPage("OtherPersonHomePage");
const EditorPage = farPage("EditorPage");
const FaceMarketPage = farPage("FaceMarketPage");
const CommunityConventionPage = farPage("CommunityConventionPage");
const CreateCenterPage = farPage("CreateCenterPage");
const TemplateCenterPage = farPage("TemplateCenterPage");
const CreatePage = farPage("CreatePage");
const TextToVideoPage = farPage("TextToVideoPage");
const ScenePaintingPage = farPage("ScenePaintingPage");
const AiPhotoPage = farPage("AiPhotoPage");
const MarketPage = farPage("MarketPage");
const ScriptDetailPage = farPage("ScriptDetailPage");
const GenerationFormPage = farPage("GenerationFormPage");
const ResultPage = farPage("ResultPage");
const ArticlePage = farPage("ArticlePage");
const AssetsPage = farPage("AssetsPage");
const DmStrangerPage = farPage("DmStrangerPage");
const DmPrivacySettingsPage = farPage("DmPrivacySettingsPage");
const DmBlacklistPage = farPage("DmBlacklistPage");
const PasswordResetPage = farPage("PasswordResetPage");
const ProfilePage = farPage("ProfilePage");
const ThirdLinkPage = farPage("ThirdLinkPage");
const SwitchAccountPage = farPage("SwitchAccountPage");
const PermissionPage = farPage("PermissionPage");
const LanguageSelectPage = farPage("LanguageSelectPage");
const ColorSelectPage = farPage("ColorSelectPage");
const SettingPage = farPage("SettingPage");
const FormatSizePage = farPage("FormatSizePage");
const CacheCleanPage = farPage("CacheCleanPage");
const NotificationSettingsPage = farPage("NotificationSettingsPage");
const AccountSecurityPage = farPage("AccountSecurityPage");
const DeleteAccountPage = farPage("DeleteAccountPage");
const MyPage = farPage("MyPage");
const PointsListPage = farPage("PointsListPage");
const DmChatPage = farPage("DmChatPage");
const MessageLikesPage = farPage("MessageLikesPage");
const MessageFansPage = farPage("MessageFansPage");
const MessageCommentsPage = farPage("MessageCommentsPage");
const GlobalMessagePage = farPage("GlobalMessagePage");
const OfferPage = farPage("OfferPage");
const RechargeCenterPage = farPage("RechargeCenterPage");
const VipPaymentAgreementPage = farPage("VipPaymentAgreementPage");
const PointsRulesPage = farPage("PointsRulesPage");
const AiDisclaimerPage = farPage("AiDisclaimerPage");
const RechargeAgreementPage = farPage("RechargeAgreementPage");
const CartPage = farPage("CartPage");
const MemberPage = farPage("MemberPage");
const MemberBenefitsDetailPage = farPage("MemberBenefitsDetailPage");
const AboutPage = farPage("AboutPage");
const FeedbackPage = farPage("FeedbackPage");
const HelpCenterPage = farPage("HelpCenterPage");
const SupportChatPage = farPage("SupportChatPage");
const NotificationsPage = farPage("NotificationsPage");
const DeepLinkBridgePage = farPage("DeepLinkBridgePage");
const UploadFacePage = farPage("UploadFacePage");

/**
 * For those who build the app: the shared views side by side, and the error log with its tools. Other
 * builds leave their code out.
 */
const developerPages: Route[] = [];
if (import.meta.env.DEV || import.meta.env.VITE_GALLERY) {
  const GalleryPage = lazyPage(() => import("../gallery/GalleryPage"));
  const LogsPage = lazyPage(() => import("../../features/developer/logs/LogsPage"));
  developerPages.push(
    { name: "/gallery", build: () => <GalleryPage /> },
    { name: "/logs", build: () => <LogsPage /> },
  );
}

/** A name that stands for a page elsewhere in this table. */
const link = (name: string): Route => ({
  name,
  build: ({ location }) => <DeepLinkBridgePage rawLink={location} />,
});

/** A page that takes more than its address says. When a visit brings no more, the address counts as a link. */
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

/** A push names the notice that it is about. */
const noticeList = (name: string, Page: ComponentType<{ highlightId: string }>): Route => ({
  name,
  build: (visit) => <Page highlightId={firstText(argumentsOf(visit).highlightId)} />,
});

const shell = (visit: Visit) => <AdaptiveLayoutPage visit={visit} />;

export const routes: readonly Route[] = [
  { name: "/", build: shell },
  { name: "/about", build: () => <AboutPage /> },
  { name: "/my", build: (visit) => <MyPage visit={myPage.given(visit)} /> },
  { name: "/my/profile", build: (visit) => <MyPage visit={myPage.given(visit)} /> },
  {
    name: "/follow-list",
    build: (visit) => <FollowListPage initialTab={followTabIn(visit)} />,
  },
  { name: "/my/points", build: () => <PointsListPage /> },
  {
    ...linkedRoute("/drama", dramaPage, (visit) => <DramaPage {...visit} />),
    transition: "slide",
    prepare(visit) {
      const { post, watched } = dramaPage.given(visit) ?? {};
      if (post) players.prepare(addressOf(post), watched?.position);
    },
  },
  linkedRoute("/post/:postId", postPage, (visit) => <PostPage {...visit} />),
  {
    ...linkedRoute("/activity-webview", activityPage, (given) => <ActivityRoute given={given} />),
    hasFrame: true,
  },
  { name: "/create", build: () => <CreateCenterPage /> },
  { name: "/template-center", build: () => <TemplateCenterPage /> },
  { name: "/home", build: shell },
  {
    name: "/deep-link-bridge",
    build: ({ parameters }) => <DeepLinkBridgePage rawLink={firstText(parameters.rawLink)} />,
  },
  link("/user/home"),
  link("/user/home/:userId"),
  link("/my/publish"),
  link("/my/review-fail"),
  {
    name: "/my/assets",
    build(visit) {
      const { id } = visit.parameters;
      return <AssetsPage {...(assetsPage.given(visit) ?? { highlightId: id })} />;
    },
  },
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
  {
    name: "/create/article",
    build(visit) {
      const { draftId } = visit.parameters;
      return <ArticlePage visit={articlePage.given(visit) ?? { draftId }} />;
    },
  },
  { name: "/setting", build: () => <SettingPage /> },
  { name: "/privacySetting", build: () => <DmPrivacySettingsPage /> },
  { name: "/privacySetting/blacklist", build: () => <DmBlacklistPage /> },
  { name: "/setting/language", build: () => <LanguageSelectPage /> },
  { name: "/setting/theme", build: () => <ColorSelectPage /> },
  { name: "/setting/formatsize", build: () => <FormatSizePage /> },
  { name: "/setting/notification", build: () => <NotificationSettingsPage /> },
  { name: "/setting/cache", build: () => <CacheCleanPage /> },
  { name: "/setting/delete-account", build: () => <DeleteAccountPage /> },
  { name: "/setting/permission", build: () => <PermissionPage /> },
  { name: "/oauth2/github", build: () => <ColorSelectPage /> },
  { name: "/feedback", build: () => <FeedbackPage /> },
  { name: "/help-center", build: () => <HelpCenterPage /> },
  { name: "/support", build: () => <SupportChatPage /> },
  { name: "/login", build: () => <LoginPage /> },
  {
    name: "/director/upload-face",
    build: (visit) => <UploadFacePage visit={uploadFacePage.given(visit) ?? {}} />,
  },
  {
    name: "/director/script-creation",
    build(visit) {
      const { scriptId, projectId } = { ...visit.parameters, ...scriptPage.given(visit) };
      return <ScriptCreationPage scriptId={scriptId ?? projectId} />;
    },
  },
  {
    name: "/director/script-post-production",
    build: (visit) => (
      <ProductionPage visit={{ ...visit.parameters, ...productionPage.given(visit) }} />
    ),
  },
  {
    name: "/director/video-publish",
    build: (visit) => <EpisodePage visit={episodePage.given(visit) ?? {}} />,
  },
  { name: "/register", build: () => <RegisterPage /> },
  { name: "/profile", build: () => <ProfilePage /> },
  { name: "/profile/thirdlink", build: () => <ThirdLinkPage /> },
  { name: "/account/password", build: () => <PasswordResetPage /> },
  { name: "/account/security", build: () => <AccountSecurityPage /> },
  { name: "/account/delete", build: () => <DeleteAccountPage /> },
  { name: "/account/switch", build: () => <SwitchAccountPage /> },
  { name: "/member/vip", build: () => <MemberPage /> },
  { name: "/welcome", build: () => <WelcomePage /> },
  {
    name: "/other-person-home",
    build: (visit) => (
      <OtherPersonHomePage userId={personIn(visit)} known={personPage.given(visit)} />
    ),
  },
  { name: "/member/benefits", build: () => <MemberBenefitsDetailPage /> },
  { name: "/search", build: (visit) => <SearchPage where="home" former={argumentsOf(visit)} /> },
  {
    name: "/circle/search",
    build: (visit) => <SearchPage where="circle" former={argumentsOf(visit)} />,
  },
  linkedRoute("/circle/post", postPage, (visit) => <PostPage {...visit} />),
  { name: "/messages/strangers", build: () => <DmStrangerPage /> },
  {
    name: "/chat/:userId",
    build(visit) {
      const { userId = "" } = visit.parameters;
      return <DmChatPage visit={chatPage.given(visit) ?? { peerId: userId }} />;
    },
  },
  noticeList("/messages/fans", MessageFansPage),
  noticeList("/messages/comments", MessageCommentsPage),
  noticeList("/messages/likes", MessageLikesPage),
  { name: "/messages/system", build: () => <GlobalMessagePage title="系统通知" name="system" /> },
  {
    name: "/messages/activities",
    build: () => <GlobalMessagePage title="活动消息" name="activities" />,
  },
  { name: "/notifications", build: () => <NotificationsPage /> },
  { name: "/cart", build: () => <CartPage /> },
  { name: "/face/market", build: () => <FaceMarketPage /> },
  { name: "/market", build: () => <MarketPage /> },
  {
    name: "/market/:scriptId",
    build(visit) {
      const { scriptId = "" } = visit.parameters;
      return <ScriptDetailPage visit={marketScriptPage.given(visit) ?? { scriptId }} />;
    },
  },
  { name: "/text-to-video", build: (visit) => <TextToVideoPage {...argumentsOf(visit)} /> },
  { name: "/scene-painting", build: (visit) => <ScenePaintingPage {...argumentsOf(visit)} /> },
  {
    name: "/ai-photo",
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
  { name: "/post_upload", build: () => <PostUploadPage /> },
  { name: "/script/list", build: () => <ScriptListPage /> },
  {
    name: "/script/upload-market",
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
    standsAlone: true,
    build: (visit) => (
      <AppDownloadGuidePage
        postId={firstText(argumentsOf(visit).postId, visit.parameters.postId)}
      />
    ),
  },
  { name: "/privacy_policy", build: () => <PrivacyPolicyPage />, hasFrame: true },
  { name: "/user_agreement", build: () => <UserAgreementPage /> },
  { name: "/about/vip_payment_agreement", build: () => <VipPaymentAgreementPage /> },
  { name: "/about/points_rules", build: () => <PointsRulesPage /> },
  { name: "/about/community_convention", build: () => <CommunityConventionPage /> },
  { name: "/about/ai_disclaimer", build: () => <AiDisclaimerPage /> },
  { name: "/check-in", build: () => <CheckInCenterPage /> },
  { name: "/check-in/check-rules", build: () => <CheckInRulesPage about="checkIn" /> },
  { name: "/check-in/points-rules", build: () => <CheckInRulesPage about="knowledge" /> },
  { name: "/lottery", build: (visit) => <LotteryPage source={sourceIn(visit)} /> },
  { name: "/lottery/rules", build: () => <LotteryRulesPage /> },
  { name: "/lottery/records", build: () => <LotteryRecordsPage /> },
  { name: "/recharge/center", build: () => <RechargeCenterPage /> },
  { name: "/recharge/agreement", build: () => <RechargeAgreementPage /> },
  ...developerPages,
];

export const notFound: Route = { name: "/notfound", build: () => <NotFoundHandler /> };

/** 0 for whom one follows, 1 for one's fans, 2 for others. */
function followTabIn(visit: Visit): number {
  const tab = Number(firstText(argumentsOf(visit).initialTab, visit.parameters.initialTab));
  return tab === 1 || tab === 2 ? tab : 0;
}

/** From where somebody came to the lottery, by the server's numbers. */
function sourceIn({ parameters }: Visit): number | undefined {
  const source = Number.parseInt(firstText(parameters.source), 10);
  return Number.isNaN(source) ? undefined : source;
}

/** The person whose home a visit asks for; empty when it names nobody. */
export function personIn({ parameters }: Visit): string {
  return textOf(firstPresent(parameters, "userId", "userid", "be_user_id", "beUserId"));
}
