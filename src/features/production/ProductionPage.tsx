/*
 * Draws the production page: a login notice for visitors without access, otherwise a title bar and
 * four tabs. Studio creates the controller from the visit, and Content shows what its state
 * allows. Tabs and pager both read the controller's tab and report back through showTab, so they
 * stay in step.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { ProductionVisit } from "../../scripts/scriptPages";
import { useScriptOnShow } from "../../scripts/useScriptOnShow";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { LoadingView } from "../../ui/LoadingView";
import { LoginFirstPage } from "../../ui/LoginFirstPage";
import { LoadFailed, NoData } from "../../ui/NoData";
import { SwipePager } from "../../ui/SwipePager";
import { Tabs } from "../../ui/Tabs";
import { TitleBar } from "../../ui/TitleBar";
import { ClipsTab } from "./clips/ClipsTab";
import { FacesTab } from "./faces/FacesTab";
import { FilmTab } from "./film/FilmTab";
import { askForRatio, RatioSign } from "./parts/RatioSheet";
import { ProductionController } from "./ProductionController";
import styles from "./ProductionPage.module.css";
import { useOwnPage } from "../../ui/useOwnPage";
import { ShotsTab } from "./shots/ShotsTab";

/**
 * The position in this list is the tab number that the controller stores and checks, so a new
 * order or length needs changes there as well.
 */
const TABS = [
  { title: "关联人脸", Tab: FacesTab },
  { title: "场景分镜", Tab: ShotsTab },
  { title: "生成视频", Tab: ClipsTab },
  { title: "视频剪辑", Tab: FilmTab },
];

/**
 * Studio is mounted only when useOwnPage allows it, so no controller exists and nothing is loaded
 * before that.
 */
export const ProductionPage = observer(({ visit }: { visit: ProductionVisit }) =>
  useOwnPage() ? (
    <Studio visit={visit} />
  ) : (
    <LoginFirstPage title="剧本后期制作" text="登录后，把剧本拍成短剧" />
  ),
);

const Studio = observer(({ visit }: { visit: ProductionVisit }) => {
  const page = usePage();
  // The visit that the controller wants kept is stored with this very page.
  const controller = usePageController(
    () => new ProductionController(visit, (kept) => pages.keep(page, kept)),
  );
  // The director is undefined until loading ends, so the hook must accept that; it cannot be
  // called conditionally.
  useScriptOnShow(controller.director?.production.work);
  return (
    <DefaultGradientBackground>
      <TitleBar title={controller.director?.script.title || "剧本后期制作"}>
        <button type="button" className={styles.publish} onClick={() => void controller.publish()}>
          发布
        </button>
      </TitleBar>
      <Content controller={controller} />
    </DefaultGradientBackground>
  );
});

/**
 * The order of the checks matters. Without an id nothing is ever loaded, and after a failure there
 * may be no director, so both cases must come before the loading view, which would otherwise stay
 * forever.
 */
const Content = observer(({ controller }: { controller: ProductionController }) => {
  const { director, error, tab } = controller;
  if (controller.isMissing) return <NoData text="未找到剧本数据，请返回重新加载项目" />;
  if (error !== undefined)
    return <LoadFailed error={error} onRetry={() => void controller.load()} />;
  if (!director) return <LoadingView />;
  // The script has loaded but has no episodes, so the person is sent to write some first.
  if (controller.episodes.length === 0)
    return (
      <NoData text="暂无剧集信息，请先前往剧本创作界面创建剧本内容">
        <GradientButton onClick={() => controller.write()}>前往剧本创作</GradientButton>
      </NoData>
    );
  return (
    <div className={styles.studio}>
      <div className={styles.side}>
        <Tabs
          label="制作步骤"
          className={styles.tabs}
          titles={TABS.map(({ title }) => title)}
          index={tab}
          onSelect={(index) => controller.showTab(index)}
        />
        <small className={styles.caption}>当前比例</small>
        <RatioButton controller={controller} />
      </div>
      <SwipePager
        index={tab}
        onIndexChange={(index) => controller.showTab(index)}
        pages={TABS.map(({ title, Tab }) => ({
          key: title,
          // Each tab gets the director as a separate prop, already known to exist, and needs no
          // check of its own.
          build: () => <Tab controller={controller} director={director} />,
        }))}
      />
    </div>
  );
});

/**
 * An observer of its own, so that it redraws when the ratio changes.
 */
const RatioButton = observer(({ controller }: { controller: ProductionController }) => {
  async function choose() {
    const ratio = await askForRatio(controller.ratio);
    // Closing the sheet without a choice keeps the present ratio.
    if (ratio) controller.setRatio(ratio);
  }

  return (
    <button
      type="button"
      className={styles.ratio}
      aria-label={`视频比例 ${controller.ratio}`}
      onClick={() => void choose()}
    >
      <RatioSign ratio={controller.ratio} />
      {controller.ratio}
      <Icon name="chevronRight" size={14} />
    </button>
  );
});
