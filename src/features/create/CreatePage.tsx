import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { session } from "../../api/Session";
import { usePage } from "../../kernel/PageContext";
import { PlainImage } from "../../media/PlainImage";
import { openPost } from "../../posts/openPost";
import { coverOf, isVideo, type Post } from "../../posts/Post";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { BackButton } from "../../ui/BackButton";
import { Icon } from "../../ui/Icon";
import hero from "./assets/hero.webp";
import styles from "./CreatePage.module.css";
import { templateFeed } from "./templateFeed";
import { FormCards } from "./WaysToCreate";

const PLACE: CardPlace = { position: "create" };

/** A first look at creating: two ways to begin, and rows of works to begin from. */
export const CreatePage = observer(({ isTab }: { isTab?: boolean }) => {
  const page = usePage();
  const [{ posts }] = useState(() => templateFeed());
  useEffect(() => {
    const begin = () => void (session.isAuthenticated ? posts.restart() : posts.clear());
    begin();
    return page.scope.add(session.onPersonChange(begin));
  }, [posts, page]);

  const { items, isLoading } = posts;
  const sections = [
    { title: "图片模板", posts: items.filter((post) => !isVideo(post)) },
    { title: "视频模板", posts: items.filter(isVideo) },
  ];
  return (
    <main className={styles.page}>
      <header className={styles.header}>
        <img src={hero} alt="" />
        {!isTab && <BackButton />}
        <FormCards />
      </header>
      {isLoading && <Skeleton />}
      {sections.map(
        (section) =>
          section.posts.length > 0 && (
            <section key={section.title} className={styles.section}>
              <h2>{section.title}</h2>
              <Row posts={section.posts} />
            </section>
          ),
      )}
    </main>
  );
});

const Row = ({ posts }: { posts: readonly Post[] }) => (
  <ul className={styles.row}>
    {posts.map((post) => (
      <li key={post.id}>
        <button
          type="button"
          aria-label={post.title}
          onClick={() => void openPost({ post, place: PLACE })}
        >
          <PlainImage url={coverOf(post)} fallback={<span />} />
          {isVideo(post) && <Icon name="play" size={20} />}
        </button>
      </li>
    ))}
  </ul>
);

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
