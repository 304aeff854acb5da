import type { ComponentType, ReactElement } from "react";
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
import { productionPage, scriptPage } from "../../scripts/scriptPages";
import { activityPage } from "../../services/activityPage";
import { chatPage } from "../../services/chatPage";
import { PlainPage } from "../../ui/PlainPage";
import { AdaptiveLayoutPage } from "../shell/AdaptiveLayoutPage";
import { lazyPage } from "../lazyPage";
import { ActivityRoute } from "./ActivityRoute";
import { NotFoundHandler } from "./NotFoundHandler";
import { argumentsOf, firstPresent, firstText, textOf } from "./visitReader";

export const LoginPage = lazyPage(() => import("../../features/login/LoginPage"));

const RegisterPage = lazyPage(() => import("../../features/login/registration/RegisterPage"));
const WelcomePage = lazyPage(() => import("../../features/welcome/WelcomePage"));
const SearchPage = lazyPage(() => import("../../features/search/SearchPage"));
const CheckInCenterPage = lazyPage(() => import("../../features/checkin/center/CheckInCenterPage"));
const ScriptListPage = lazyPage(() => import("../../features/script/list/ScriptListPage"));
const CheckInRulesPage = lazyPage(() => import("../../features/checkin/rules/CheckInRulesPage"));
const LotteryPage = lazyPage(() => import("../../features/lottery/LotteryPage"));
const LotteryRulesPage = lazyPage(() => import("../../features/lottery/rules/LotteryRulesPage"));
const LotteryRecordsPage = lazyPage(
  () => import("../../features/lottery/records/LotteryRecordsPage"),
);
const ScriptCreationPage = lazyPage(
  () => import("../../features/script/creation/ScriptCreationPage"),
);
const ProductionPage = lazyPage(() => import("../../features/production/ProductionPage"));
const EpisodePage = lazyPage(() => import("../../features/publish/episode/EpisodePage"));
const PostUploadPage = lazyPage(() => import("../../features/publish/simple/PostUploadPage"));
const FollowListPage = lazyPage(() => import("../../features/profile/follows/FollowListPage"));
const OtherPersonHomePage = lazyPage(
  () => import("../../features/profile/other/OtherPersonHomePage"),
);
export const PostPage = lazyPage(() => import("../../features/post/PostPage"));
export const DramaPage = lazyPage(() => import("../../features/drama/DramaPage"));
const EditorPage = lazyPage(() => import("../../features/publish/editor/EditorPage"));
const CreateCenterPage = lazyPage(() => import("../../features/create/CreateCenterPage"));
const TemplateCenterPage = lazyPage(() => import("../../features/create/TemplateCenterPage"));
const CreatePage = lazyPage(() => import("../../features/create/CreatePage"));
const TextToVideoPage = lazyPage(() => import("../../features/generation/once/TextToVideoPage"));
const ScenePaintingPage = lazyPage(
  () => import("../../features/generation/once/ScenePaintingPage"),
);
const AiPhotoPage = lazyPage(() => import("../../features/generation/once/AiPhotoPage"));
const GenerationFormPage = lazyPage(
  () => import("../../features/generation/form/GenerationFormPage"),
);
const ResultPage = lazyPage(() => import("../../features/generation/result/ResultPage"));
const ArticlePage = lazyPage(() => import("../../features/publish/article/ArticlePage"));
const AssetsPage = lazyPage(() => import("../../features/assets/AssetsPage"));
const DmStrangerPage = lazyPage(() => import("../../features/chat/DmStrangerPage"));
const DmPrivacySettingsPage = lazyPage(() => import("../../features/chat/DmPrivacySettingsPage"));
const DmBlacklistPage = lazyPage(() => import("../../features/chat/DmBlacklistPage"));
const PasswordResetPage = lazyPage(() => import("../../features/login/reset/PasswordResetPage"));
const ProfilePage = lazyPage(() => import("../../features/profile/edit/ProfilePage"));
const ThirdLinkPage = lazyPage(() => import("../../features/account/ThirdLinkPage"));
const SwitchAccountPage = lazyPage(() => import("../../features/account/SwitchAccountPage"));
const SettingPage = lazyPage(() => import("../../features/settings/SettingPage"));
const FormatSizePage = lazyPage(() => import("../../features/settings/FormatSizePage"));
const CacheCleanPage = lazyPage(() => import("../../features/settings/CacheCleanPage"));
const NotificationSettingsPage = lazyPage(
  () => import("../../features/settings/NotificationSettingsPage"),
);
const AccountSecurityPage = lazyPage(() => import("../../features/account/AccountSecurityPage"));
const DeleteAccountPage = lazyPage(() => import("../../features/account/DeleteAccountPage"));
const MyPage = lazyPage(() => import("../../features/profile/my/MyPage"));
const PointsListPage = lazyPage(() => import("../../features/profile/points/PointsListPage"));
const DmChatPage = lazyPage(() => import("../../features/chat/conversation/DmChatPage"));
const MessageLikesPage = lazyPage(() => import("../../features/messages/MessageLikesPage"));
const MessageFansPage = lazyPage(() => import("../../features/messages/MessageFansPage"));
const MessageCommentsPage = lazyPage(() => import("../../features/messages/MessageCommentsPage"));
const GlobalMessagePage = lazyPage(() => import("../../features/messages/GlobalMessagePage"));
const RechargeCenterPage = lazyPage(() => import("../../features/recharge/RechargeCenterPage"));
const RechargeAgreementPage = lazyPage(
  () => import("../../features/recharge/RechargeAgreementPage"),
);
const MemberPage = lazyPage(() => import("../../features/member/MemberPage"));
const MemberBenefitsDetailPage = lazyPage(
  () => import("../../features/member/MemberBenefitsDetailPage"),
);
const DeepLinkBridgePage = lazyPage(() => import("../links/DeepLinkBridgePage"));

/** For those who build the app: the shared views side by side. Other builds leave its code out. */
const gallery: Route[] = [];
if (import.meta.env.DEV || import.meta.env.VITE_GALLERY) {
  const GalleryPage = lazyPage(() => import("../gallery/GalleryPage"));
  gallery.push({ name: "/gallery", build: () => <GalleryPage /> });
}

/** A route whose page is still to come. */
const plain = (name: string, title: string): Route => ({
  name,
  build: () => <PlainPage title={title} />,
});

/** A shared post's page, which can't do without the post's id. */
const sharedPost = (name: string, title: string, missingId: string): Route => ({
  name,
  build: ({ parameters }) =>
    parameters.postId ? <PlainPage title={title} /> : <PlainPage title="错误" text={missingId} />,
});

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
  plain("/about", "关于"),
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
  plain("/logs", "日志"),
  { name: "/setting", build: () => <SettingPage /> },
  { name: "/privacySetting", build: () => <DmPrivacySettingsPage /> },
  { name: "/privacySetting/blacklist", build: () => <DmBlacklistPage /> },
  plain("/setting/language", "语言"),
  plain("/setting/theme", "主题"),
  { name: "/setting/formatsize", build: () => <FormatSizePage /> },
  { name: "/setting/notification", build: () => <NotificationSettingsPage /> },
  { name: "/setting/cache", build: () => <CacheCleanPage /> },
  { name: "/setting/delete-account", build: () => <DeleteAccountPage /> },
  plain("/setting/permission", "权限管理"),
  plain("/oauth2/github", "主题"),
  plain("/feedback", "意见反馈"),
  plain("/help-center", "帮助中心"),
  { name: "/login", build: () => <LoginPage /> },
  plain("/director/upload-face", "上传人脸模型"),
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
  plain("/notifications", "通知"),
  plain("/cart", "购物车"),
  plain("/face/market", "人脸市场"),
  plain("/market", "剧本市场"),
  { name: "/text-to-video", build: (visit) => <TextToVideoPage {...argumentsOf(visit)} /> },
  { name: "/scene-painting", build: () => <ScenePaintingPage /> },
  {
    name: "/ai-photo",
    build: (visit) => <AiPhotoPage initialPrompt={textOf(argumentsOf(visit).initialPrompt)} />,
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
    build: ({ arguments: script }) =>
      script ? (
        <PlainPage title="上传剧本" />
      ) : (
        <PlainPage title="错误" text={"错误：未接收到剧本数据\n请从剧本创作页面重新尝试上传"} />
      ),
  },
  sharedPost("/video/:postId", "视频分享", "缺少视频ID参数"),
  sharedPost("/image/:postId", "图片分享", "缺少图片ID参数"),
  plain("/download-guide", "下载应用"),
  plain("/privacy_policy", "隐私政策"),
  plain("/user_agreement", "用户协议"),
  plain("/about/vip_payment_agreement", "会员付费协议"),
  plain("/about/points_rules", "积分规则"),
  plain("/about/community_convention", "社区自律公约"),
  plain("/about/ai_disclaimer", "AI免责声明"),
  { name: "/check-in", build: () => <CheckInCenterPage /> },
  { name: "/check-in/check-rules", build: () => <CheckInRulesPage about="checkIn" /> },
  { name: "/check-in/points-rules", build: () => <CheckInRulesPage about="knowledge" /> },
  { name: "/lottery", build: (visit) => <LotteryPage source={sourceIn(visit)} /> },
  { name: "/lottery/rules", build: () => <LotteryRulesPage /> },
  { name: "/lottery/records", build: () => <LotteryRecordsPage /> },
  { name: "/recharge/center", build: () => <RechargeCenterPage /> },
  { name: "/recharge/agreement", build: () => <RechargeAgreementPage /> },
  ...gallery,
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
