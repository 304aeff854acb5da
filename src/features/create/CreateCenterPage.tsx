/*
 * Shows the creation page: a bar, a header with forms and links, and below it the templates.
 * Templates need a login, while the header is there for everybody. The template list belongs to
 * the mounted page and is turned when the person changes.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { session } from "../../api/Session";
import { FormCards } from "../../generation/FormCards";
import { pages } from "../../kernel/PageStack";
import { PlainImage } from "../../media/PlainImage";
import { partOfScreen } from "../../media/ShownSize";
import { BackButton } from "../../ui/BackButton";
import { Icon } from "../../ui/Icon";
import { LoginFirst } from "../../ui/LoginFirst";
import hero from "./assets/hero.webp";
import styles from "./CreateCenterPage.module.css";
import { templateFeed } from "./templateFeed";
import { TemplateList } from "./TemplateList";
import { CreationLinks } from "./CreationLinks";

export const CreateCenterPage = observer(() => {
  // The initializer runs once, so renders share one feed and its loaded templates aren't thrown
  // away.
  const [list] = useState(() => templateFeed());
  // The value returned by onPersonChange becomes the cleanup, which ties the listener to the life
  // of the page.
  useEffect(() => session.onPersonChange(() => void list.turn()), [list]);

  // Logged in, the header is handed to TemplateList, which places it. Logged out, a plain scroller
  // holds the same header with a request to log in. As an observer, the page switches between the
  // two when isAuthenticated changes.
  return (
    <main className={styles.page}>
      <div className={styles.bar}>
        <BackButton />
        <button type="button" onClick={() => void pages.open("/my/assets")}>
          我的资产
        </button>
      </div>
      {session.isAuthenticated ? (
        <TemplateList list={list} header={<Header />} />
      ) : (
        <div className={styles.scroller}>
          <Header />
          <LoginFirst text="登录后查看模板" />
        </div>
      )}
    </main>
  );
});

/**
 * The fallback carries the same class as the picture, so it takes the same styles while the
 * picture is absent.
 */
const Header = () => (
  <header className={styles.header}>
    <PlainImage
      className={styles.hero}
      url={hero}
      shown={partOfScreen(1)}
      fallback={<span className={styles.hero} />}
    />
    <h1>
      想到什么，
      <br />
      就创作什么
    </h1>
    <FormCards />
    <CreationLinks />
    <div className={styles.heading}>
      <h2>拍同款模板</h2>
      <button type="button" onClick={() => void pages.open("/template-center")}>
        更多
        <Icon name="chevronRight" size={16} />
      </button>
    </div>
  </header>
);
