/*
 * Shows the guide pages as a strip to swipe through, with a background for each page behind it.
 * The scroll position leads: `followSwipe` derives `index` from it, and `goOn` only scrolls, so
 * that the button and a swipe change the page in the same way. `index` then decides which
 * background, text and dot are marked as shown and whether the skip button is there. Skipping and
 * the button on the last page both end in `enterApp`.
 */
import { useRef, useState } from "react";
import { pages } from "../../kernel/PageStack";
import { GStorage } from "../../storage/GStorage";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { guidePages } from "./guidePages";
import styles from "./WelcomePage.module.css";

const LAST = guidePages.length - 1;

export function WelcomePage() {
  const strip = useRef<HTMLDivElement>(null);
  const [index, setIndex] = useState(0);

  function followSwipe() {
    // The page that fills more than half of the strip counts: at a width of 390, a scroll of 580
    // gives page 1 and one of 585 gives page 2. The defaults stand for page 0 while there is no
    // element.
    const { scrollLeft = 0, clientWidth = 1 } = strip.current ?? {};
    setIndex(Math.round(scrollLeft / clientWidth));
  }

  function goOn() {
    if (index === LAST) return enterApp();
    // The strip's children must be exactly the sections, in the order of `guidePages`, since
    // `index` is used to find them.
    const next = strip.current?.children[index + 1];
    next?.scrollIntoView({ behavior: "smooth", inline: "start" });
  }

  return (
    <main className={styles.page}>
      {guidePages.map(({ title, gradient }, page) => (
        <div
          key={title}
          className={styles.background}
          style={{ backgroundImage: `linear-gradient(to bottom right, ${gradient.join()})` }}
          data-shown={page === index}
        />
      ))}

      <div ref={strip} className={styles.strip} onScroll={followSwipe}>
        {guidePages.map(({ title, subtitle }, page) => (
          <section key={title} className={styles.guide} data-shown={page === index}>
            <h1>{title}</h1>
            <p>{subtitle}</p>
          </section>
        ))}
      </div>

      <footer className={styles.bar}>
        {index < LAST && (
          <button type="button" className={styles.skip} onClick={enterApp}>
            跳过
          </button>
        )}
        <div className={styles.indicator}>
          {guidePages.map(({ title }, page) => (
            <span key={title} data-shown={page === index} />
          ))}
        </div>
        <button
          type="button"
          className={styles.next}
          aria-label={index === LAST ? "开始体验" : "下一页"}
          onClick={goOn}
        >
          <Icon name="chevronRight" />
        </button>
      </footer>
    </main>
  );
}

function enterApp() {
  // Not awaited, so the way into the app doesn't wait for the storage.
  void GStorage.setting.put("isFirstLaunch", false);
  CustomSnackBar.showCenterToast("开始精彩短剧之旅");
  pages.reset("/home");
}
