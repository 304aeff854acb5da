/*
 * Shows the creation page with a help banner, the forms and rows of template posts by section.
 * TemplateSections supplies the sections and the loading state, and the observer redraws as they
 * change. Cards report that they were seen and tapped under one shared place, whose exposure
 * session is cleared when the page goes.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import { environment } from "../../api/environment";
import { FormCards } from "../../generation/FormCards";
import { usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { PlainImage } from "../../media/PlainImage";
import { partOfScreen } from "../../media/ShownSize";
import { coverSize } from "../../posts/card/shownSizes";
import { analysed, exposeSession, useExposure } from "../../posts/card/useExposure";
import { coverOf, isVideo, type Post } from "../../posts/Post";
import { AnalyticsVideoBoxCard, type CardPlace } from "../../services/analytics/PostCardAnalytics";
import { BackButton } from "../../ui/BackButton";
import { Icon } from "../../ui/Icon";
import { UrlOpen } from "../../ui/UrlOpen";
import hero from "./assets/hero.webp";
import styles from "./CreatePage.module.css";
import { openTemplate } from "./openTemplate";
import { TemplateSections } from "./TemplateSections";

/**
 * Seen cards, clicks, the opened template and the final clearing all use this one object. If one
 * of them had a place of its own, its counts would no longer belong together with the rest.
 */
const PLACE: CardPlace = { position: "create", scope: "create_templates" };

export const CreatePage = observer(({ isTab }: { isTab?: boolean }) => {
  // The controller is passed as a function, so the hook decides when to make one; a plain new here
  // would build one on each render.
  const { sections, isLoading } = usePageController(() => new TemplateSections());
  // An effect with nothing but a cleanup: it acts once, when the page is unmounted.
  useEffect(() => () => AnalyticsVideoBoxCard.clearExposeSession(exposeSession(PLACE)), []);

  // As a tab the page has no back button. The skeleton stands above the sections, not in their
  // place, so sections already there stay visible during loading. Sections are keyed by position,
  // which lets two have the same title.
  return (
    <main className={styles.page}>
      <h1 className={styles.spoken}>创作</h1>
      <header className={styles.header}>
        <button type="button" className={styles.banner} aria-label="创作帮助" onClick={openHelp}>
          <PlainImage url={hero} shown={partOfScreen(1)} fallback={null} />
        </button>
        {!isTab && <BackButton />}
        <FormCards />
      </header>
      {isLoading && <Skeleton />}
      {sections.map(({ title, posts }, index) => (
        <section key={index} className={styles.section}>
          <h2>{title}</h2>
          <ul className={styles.row}>
            {posts.map((post) => (
              <Card key={post.id} post={post} />
            ))}
          </ul>
        </section>
      ))}
    </main>
  );
});

/**
 * The help address comes from the environment. Where none is set, the app's own help page opens
 * instead, so the banner always leads somewhere.
 */
function openHelp(): void {
  const { createHelpUrl } = environment;
  if (createHelpUrl) UrlOpen.openUrlWithErrorHandling(createHelpUrl);
  else void pages.open("/help-center");
}

/**
 * One template in a row. The ref sits on the list item, so exposure is measured on the whole card
 * and not just on its picture.
 */
function Card({ post }: { post: Post }) {
  const card = useRef<HTMLLIElement>(null);
  useExposure(card, post, PLACE);

  // The click is counted before the template opens, with the same place under which the card was
  // seen.
  function open() {
    AnalyticsVideoBoxCard.trackClick(analysed(post), PLACE);
    openTemplate({ post, place: PLACE, isPlain: true });
  }

  // The button holds no text, so the post's title is its spoken name. The play icon marks videos
  // alone.
  return (
    <li ref={card}>
      <button type="button" aria-label={post.title} onClick={open}>
        <PlainImage url={coverOf(post)} shown={coverSize()} fallback={<span />} />
        {isVideo(post) && <Icon name="play" size={20} />}
      </button>
    </li>
  );
}

/**
 * Reuses the section and row styles of the real content, with one line for the title and four
 * empty items for cards. The status role lets screen readers announce the wait.
 */
const Skeleton = () => (
  <div className={styles.section} role="status" aria-label="加载中">
    <span className={styles.line} />
    <ul className={styles.row}>
      {[1, 2, 3, 4].map((key) => (
        <li key={key} />
      ))}
    </ul>
  </div>
);
