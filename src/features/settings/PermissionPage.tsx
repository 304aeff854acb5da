/*
 * Lists the app's permissions as cards with their status and, where it applies, a button to ask.
 * The refresh button runs a full check, during which a spinner replaces the list, whereas a return
 * to the page only calls look, so the cards stay in place. Each card reads its status from the
 * controller's map, derives its texts from it and hands its permission to the controller on a tap.
 * The answer comes back through the same map and redraws the card.
 */
import { observer } from "mobx-react-lite";
import { usePageController, useReturn } from "../../kernel/PageContext";
import type { PermissionStatus } from "../../platform/permissions";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { Tag } from "../../ui/Tag";
import { TitleBar } from "../../ui/TitleBar";
import { APP_PERMISSIONS, type AppPermission } from "./appPermissions";
import { PermissionController } from "./PermissionController";
import styles from "./PermissionPage.module.css";

/**
 * The Record type demands an entry for each status, so a new status doesn't compile until it has a
 * name and a color here.
 */
const STATUSES: Record<PermissionStatus, { name: string; color: string }> = {
  denied: { name: "已拒绝", color: "#a85b00" },
  granted: { name: "已授权", color: "#23744a" },
  restricted: { name: "受限制", color: "#a85b00" },
  limited: { name: "部分授权", color: "#2464c8" },
  permanentlyDenied: { name: "永久拒绝", color: "#ba1a1a" },
  provisional: { name: "临时授权", color: "#7d6200" },
};

export const PermissionPage = observer(() => {
  const held = usePageController(() => new PermissionController());
  // The person may have changed a permission in the system settings while away, so the statuses
  // are read again.
  useReturn(() => void held.look());

  return (
    <DefaultGradientBackground>
      <TitleBar title="权限管理">
        <button
          type="button"
          aria-label="刷新权限状态"
          title="刷新权限状态"
          onClick={() => void held.check()}
        >
          <Icon name="refresh" size={22} />
        </button>
      </TitleBar>
      {held.isChecking ? (
        <p className={styles.waiting}>
          <Spinner size={32} />
        </p>
      ) : (
        <div className={styles.scroller}>
          <section className={styles.about}>
            <h2>
              <Icon name="info" size={20} />
              关于权限
            </h2>
            <p>应用需要以下权限来提供完整功能。标记为"必需"的权限对应用核心功能至关重要。</p>
          </section>
          <ul>
            {APP_PERMISSIONS.map((wanted) => (
              <PermissionCard key={wanted.permission} wanted={wanted} held={held} />
            ))}
          </ul>
        </div>
      )}
    </DefaultGradientBackground>
  );
});

interface CardProps {
  wanted: AppPermission;
  held: PermissionController;
}

/**
 * An observer of its own that looks up its status itself, so one changed permission redraws its
 * card and needn't redraw the page.
 */
const PermissionCard = observer(({ wanted, held }: CardProps) => {
  const { permission, icon, title, description, isRequired, inBrowser } = wanted;
  // A permission that isn't in the map yet is drawn as denied, which leaves the button available.
  const status = held.statuses.get(permission) ?? "denied";
  const { name, color } = STATUSES[status];
  // For a restricted permission, this text takes the place of the entry's own note. Otherwise the
  // note is inBrowser, and if that is undefined, no second paragraph is drawn.
  const note = status === "restricted" ? "这台设备上暂时用不了" : inBrowser;
  // Only the label differs; both lead to the same request. The controller offers the system
  // settings if the answer is again permanentlyDenied.
  const action = status === "permanentlyDenied" ? "去设置" : "授权";
  // The button stays for denied, permanentlyDenied, limited and provisional. With granted nothing
  // is left to ask for, and for restricted the note says that it can't be used for now.
  const canAsk = status !== "granted" && status !== "restricted";

  return (
    <li className={styles.card} data-granted={status === "granted"}>
      <span className={styles.icon}>
        <Icon name={icon} />
      </span>
      <div className={styles.text}>
        <h3>
          {title}
          {isRequired && <small>必需</small>}
        </h3>
        <p>{description}</p>
        {note && <p>{note}</p>}
      </div>
      <div className={styles.side}>
        <Tag color={color}>{name}</Tag>
        {canAsk && (
          <button
            type="button"
            className={styles.ask}
            aria-label={`${action}${title}`}
            onClick={() => held.request(wanted)}
          >
            {action}
          </button>
        )}
      </div>
    </li>
  );
});
