/*
 * Draws the page on which a person checks the cover and the video of an episode, fills in the
 * details, and publishes or downloads it. One EpisodeController holds this state; the parts get it
 * as a prop, pass taps and typing back to it, and as observers redraw when what they read changes.
 * Its publication decides which notice appears and, together with unpublished edits, what the main
 * button says. Without a video there is only a hint and a way back.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { partOfScreen } from "../../../media/ShownSize";
import type { EpisodeVisit } from "../../../scripts/scriptPages";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { LocalImage } from "../../../media/LocalImage";
import { MediaKitPlayerWidget } from "../../../player/MediaKitPlayerWidget";
import { DefaultGradientBackground } from "../../../ui/DefaultGradientBackground";
import { FormPage } from "../../../ui/form/FormPage";
import { FormSection } from "../../../ui/form/FormSection";
import { SelectField } from "../../../ui/form/SelectField";
import { TextBox } from "../../../ui/form/TextBox";
import { TextField } from "../../../ui/form/TextField";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import { NoData } from "../../../ui/NoData";
import { Spinner } from "../../../ui/Spinner";
import { Switch } from "../../../ui/Switch";
import { TitleBar } from "../../../ui/TitleBar";
import { CATEGORIES, EpisodeController } from "./EpisodeController";
import styles from "./EpisodePage.module.css";

interface Part {
  controller: EpisodeController;
}

export const EpisodePage = observer(({ visit }: { visit: EpisodeVisit }) => {
  const page = usePage();
  // Created before the check for a video, both because hooks must run on every render and because
  // the controller is what finds the address.
  const controller = usePageController(() => new EpisodeController(visit));
  // An episode object isn't plain data.
  useEffect(() => pages.keep(page, JSON.parse(JSON.stringify(visit))), [page, visit]);
  const isPublishing = controller.publishing.isBusy;

  if (!controller.videoUrl) return <NoVideo />;
  // The notice about an earlier publication stands at the top, ahead of the form, and the one
  // about success at the end. At most one of them shows, as publication has a single value. The
  // success text reads settled rather than form, since the switch may have been moved after
  // publishing.
  return (
    <FormPage
      title="视频发布"
      isWarm
      isLocked={isPublishing}
      footer={<Actions controller={controller} />}
    >
      {controller.publication === "earlier" && (
        <Notice title="该视频已发布">再次发布会多出一个作品。</Notice>
      )}
      <Cover controller={controller} />
      <FormSection title="视频预览">
        <div className={styles.video}>
          <MediaKitPlayerWidget url={controller.videoUrl} loadingText="正在加载视频..." />
        </div>
      </FormSection>
      <Form controller={controller} />
      {controller.publication === "new" && (
        <Notice title="发布成功！">
          {`您的视频已成功发布到平台，${controller.settled.isPublic ? "用户现在可以观看了" : "仅自己可见"}。`}
        </Notice>
      )}
    </FormPage>
  );
});

const Cover = observer(({ controller }: Part) => {
  const { pickingCover, form } = controller;
  // A picture from the phone is shown in preference to coverUrl, because it takes that address's
  // place on publishing.
  const { coverUrl, ownCover } = form;
  // Serves two cases: a form without a cover, and a cover that can't be displayed.
  const nothing = (
    <span className={styles.noCover}>
      <Icon name="picture" size={40} />
      暂无封面
    </span>
  );
  // Disabled while a picked picture is being prepared, so that a second one can't be started
  // meanwhile.
  const upload = (
    <button
      type="button"
      disabled={pickingCover.isBusy}
      onClick={() => void controller.pickCover()}
    >
      上传封面
    </button>
  );
  return (
    <FormSection title="封面确认" aside={upload}>
      <div className={styles.cover}>
        {ownCover && <LocalImage file={ownCover} errorView={nothing} />}
        {!ownCover &&
          (coverUrl ? (
            <CachedImage url={coverUrl} shown={partOfScreen(1)} errorView={nothing} />
          ) : (
            nothing
          ))}
      </div>
      <p className={styles.hint}>建议尺寸：16:9 或 9:16，格式：JPG/PNG</p>
    </FormSection>
  );
});

const Form = observer(({ controller }: Part) => {
  // The tags stay a single text while the person types. They are split only for sending, so a
  // comma at the end isn't swallowed during typing.
  const { title, description, tags, category, isPublic } = controller.form;
  return (
    <FormSection title="发布信息">
      <TextField
        label="视频标题"
        hint="请输入视频标题"
        value={title}
        onText={(text) => controller.edit({ title: text })}
      />
      <TextBox
        label="视频描述"
        hint="请输入视频描述"
        lines={3}
        value={description}
        onText={(text) => controller.edit({ description: text })}
      />
      <TextField
        label="标签"
        hint="请输入标签，用逗号分隔"
        value={tags}
        onText={(text) => controller.edit({ tags: text })}
      />
      <SelectField
        label="分类"
        options={CATEGORIES}
        value={category}
        onChange={(name) => controller.edit({ category: name })}
      />
      <label className={styles.public}>
        公开设置
        <Switch checked={isPublic} onChange={(checked) => controller.edit({ isPublic: checked })} />
        <span data-on={isPublic}>{isPublic ? "公开" : "私密"}</span>
      </label>
    </FormSection>
  );
});

const Actions = observer(({ controller }: Part) => {
  const { publication, isBegun, publishing, pickingCover } = controller;
  const isDownloading = controller.downloading.isBusy;
  // An edit after publishing makes this false again, and the button goes back to 发布到平台, since the
  // changes aren't out yet.
  const isOut = publication !== "none" && !isBegun;
  // Publishing is blocked while a cover is being prepared, as the video could otherwise go out
  // with the former one. The button stays usable when it says 已发布: another tap leads to the
  // question about publishing again.
  return (
    <>
      <GradientButton
        className={isOut ? styles.published : ""}
        busy={publishing.isBusy}
        busyLabel="发布中..."
        disabled={pickingCover.isBusy}
        onClick={() => void controller.publish()}
      >
        {isOut && <Icon name="checkCircle" size={20} />}
        {isOut ? "已发布" : "发布到平台"}
      </GradientButton>
      <button
        type="button"
        className={styles.download}
        disabled={isDownloading}
        onClick={() => void controller.download()}
      >
        {isDownloading && <Spinner size={18} />}
        {isDownloading ? "下载中..." : "下载视频"}
      </button>
    </>
  );
});

/**
 * The role lets screen readers announce the notice when it appears, while the ref scrolls it into
 * view for everyone else.
 */
const Notice = ({ title, children }: { title: string; children: string }) => (
  <section ref={bringIntoSight} className={styles.notice} role="status">
    <Icon name="checkCircle" />
    <div>
      <h2>{title}</h2>
      <p>{children}</p>
    </div>
  </section>
);

/**
 * Defined outside the component so that it stays the same function. React calls a new ref function
 * after every render, which would scroll the page each time. It also passes null when the notice
 * goes away, hence the optional call.
 */
const bringIntoSight = (section: Element | null) =>
  section?.scrollIntoView({ behavior: "smooth", block: "nearest" });

/**
 * Stands in for the whole page, so it brings its own background and title bar, and its one button
 * leads back.
 */
const NoVideo = () => (
  <DefaultGradientBackground>
    <TitleBar title="视频发布" />
    <NoData text="暂无可发布的视频">
      <p className={styles.hint}>请先完成视频生成和拼合</p>
      <GradientButton onClick={() => void pages.back()}>返回编辑</GradientButton>
    </NoData>
  </DefaultGradientBackground>
);
