/*
 * Puts the circle page together: header, one feed for each entry of CIRCLE_TABS, and the publish
 * button. The state lives in one CircleController kept in services, so the chosen tab and the
 * lists outlast the page component.
 */
import { observer } from "mobx-react-lite";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { services } from "../../kernel/ServiceLocator";
import { CircleFeed } from "../../posts/circle/CircleFeed";
import { PublishRows } from "../../posts/publish/PublishRows";
import { CIRCLE_TABS, CircleController } from "./CircleController";
import styles from "./CirclePage.module.css";
import { CirclePageHeader } from "./CirclePageHeader";
import { PublishButton } from "./publish/PublishButton";

export const CirclePage = observer(({ isActive }: { isActive: boolean }) => {
  const circle = theCircle();
  const isOnShow = isActive && pages.topPage === usePage();

  // Both feeds are rendered, and the one not chosen is told to hide. At most one gets isOnShow,
  // and neither does while the page is inactive or another page is on top.
  return (
    <main className={styles.page}>
      <h1 className={styles.spoken}>圈子</h1>
      <CirclePageHeader circle={circle} />
      <div className={styles.lists}>
        {CIRCLE_TABS.map(({ key, label }) => (
          <CircleFeed
            key={key}
            list={circle.lists[key]}
            label={label}
            isHidden={key !== circle.tab}
            isOnShow={isOnShow && key === circle.tab}
            header={<PublishRows inCircle />}
          />
        ))}
      </div>
      <PublishButton isAside={circle.list.isGoingDown} />
    </main>
  );
});

/**
 * Makes the controller at first use and registers it for later calls. A second one would listen to
 * new posts, lost posts and person changes as well, and the controller has no way to stop
 * listening.
 */
function theCircle(): CircleController {
  const present = services.maybe(CircleController);
  if (present) return present;
  const circle = new CircleController();
  services.put(CircleController, circle);
  return circle;
}
