import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect, useState } from "react";
import type { EpisodeVisit } from "../../../api/scripts/episodePage";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { LocalImage } from "../../../media/LocalImage";
import { MediaKitPlayerWidget } from "../../../player/MediaKitPlayerWidget";
import { DefaultGradientBackground } from "../../../ui/DefaultGradientBackground";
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

/** Publishes the video that an episode has become. */
export const EpisodePage = observer(({ visit }: { visit: EpisodeVisit }) => {
  const page = usePage();
  const [controller] = useState(() => new EpisodeController(visit));
  useEffect(() => pages.keep(page, JSON.parse(JSON.stringify(visit))), [page, visit]);

  return (
    <DefaultGradientBackground>
      <TitleBar title="视频发布" />
      {controller.videoUrl ? (
        <div className={styles.scroller}>
          <div className={styles.column}>
            <Cover controller={controller} />
            <Section title="视频预览">
              <div className={styles.video}>
                <MediaKitPlayerWidget url={controller.videoUrl} loadingText="正在加载视频..." />
              </div>
            </Section>
            <Form controller={controller} />
            <Actions controller={controller} />
            {controller.hasPublished && <Success />}
          </div>
        </div>
      ) : (
        <NoVideo />
      )}
    </DefaultGradientBackground>
  );
});

const Cover = observer(({ controller }: Part) => {
  const { pickedCover, coverUrl } = controller;
  const nothing = (
    <span className={styles.noCover}>
      <Icon name="picture" size={40} />
      暂无封面
    </span>
  );
  const upload = (
    <button type="button" onClick={() => void controller.pickCover()}>
      上传封面
    </button>
  );
  return (
    <Section title="封面确认" action={upload}>
      <div className={styles.cover}>
        {pickedCover ? (
          <LocalImage file={pickedCover} errorView={nothing} />
        ) : coverUrl ? (
          <CachedImage url={coverUrl} errorView={nothing} />
        ) : (
          nothing
        )}
      </div>
      <p className={styles.hint}>建议尺寸：16:9 或 9:16，格式：JPG/PNG</p>
    </Section>
  );
});

const Form = observer(({ controller }: Part) => {
  const { title, description, tags, category, isPublic } = controller.form;
  return (
    <Section title="发布信息">
      <label className={styles.field}>
        视频标题
        <input
          value={title}
          placeholder="请输入视频标题"
          onChange={({ target }) => controller.edit({ title: target.value })}
        />
      </label>
      <label className={styles.field}>
        视频描述
        <textarea
          rows={3}
          value={description}
          placeholder="请输入视频描述"
          onChange={({ target }) => controller.edit({ description: target.value })}
        />
      </label>
      <label className={styles.field}>
        标签
        <input
          value={tags}
          placeholder="请输入标签，用逗号分隔"
          onChange={({ target }) => controller.edit({ tags: target.value })}
        />
      </label>
      <label className={styles.field}>
        分类
        <select
          value={category}
          onChange={({ target }) => controller.edit({ category: target.value })}
        >
          {CATEGORIES.map((each) => (
            <option key={each}>{each}</option>
          ))}
        </select>
      </label>
      <label className={styles.public}>
        公开设置
        <Switch checked={isPublic} onChange={(checked) => controller.edit({ isPublic: checked })} />
        <span data-on={isPublic}>{isPublic ? "公开" : "私密"}</span>
      </label>
    </Section>
  );
});

const Actions = observer(({ controller }: Part) => {
  const { state, downloading } = controller;
  const isDownloading = downloading.isBusy;
  return (
    <div className={styles.actions}>
      <GradientButton disabled={state !== "editing"} onClick={() => void controller.publish()}>
        {{ editing: "发布到平台", publishing: "发布中...", published: "已发布" }[state]}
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
    </div>
  );
});

const Success = () => (
  <section className={styles.success} role="status">
    <Icon name="checkCircle" />
    <div>
      <h2>发布成功！</h2>
      <p>您的视频已成功发布到平台，用户现在可以观看了。</p>
    </div>
  </section>
);

const NoVideo = () => (
  <NoData text="暂无可发布的视频">
    <p className={styles.hint}>请先完成视频生成和拼合</p>
    <GradientButton onClick={() => void pages.back()}>返回编辑</GradientButton>
  </NoData>
);

function Section(props: { title: string; action?: ReactNode; children: ReactNode }) {
  return (
    <section className={styles.section}>
      <header>
        <h2>{props.title}</h2>
        {props.action}
      </header>
      {props.children}
    </section>
  );
}
