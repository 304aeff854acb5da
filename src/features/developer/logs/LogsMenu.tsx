/*
 * Shows a menu over the logs page and runs the entry chosen there. The overlay does not act
 * itself: a tap removes it with the entry as its result, and showLogsMenu, which waits for that
 * result, calls the entry's act. The developer entries follow below a rule when the controller has
 * them switched on.
 */
import { S } from "../../../i18n/S";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { segment } from "../../../api/request";
import { bestEffort } from "../../../kernel/bestEffort";
import { marketScriptPage } from "../../../services/market/marketScriptPage";
import { Icon, type IconName } from "../../../ui/Icon";
import { InputDialog } from "../../../ui/InputDialog";
import { Overlay } from "../../../ui/Overlay";
import { ApiTestPage } from "../api/ApiTestPage";
import { DatabaseTestPage } from "../storage/DatabaseTestPage";
import type { LogsController } from "./LogsController";
import styles from "./LogsMenu.module.css";

interface Entry {
  readonly icon: IconName;
  readonly label: string;
  readonly act: () => void;
}

/**
 * Built anew for each menu because copying and clearing need the controller. The developer entries
 * need nothing from it and can stay one constant list.
 */
const logEntries = (logs: LogsController): Entry[] => [
  { icon: "copy", label: S.copyLogs, act: () => void logs.copyAll() },
  { icon: "report", label: S.reportIssue, act: () => void pages.open("/feedback") },
  { icon: "delete", label: S.clearLogs, act: () => bestEffort(logs.clear()) },
];

const developerEntries: readonly Entry[] = [
  { icon: "link", label: "API测试", act: () => void pages.openPage(<ApiTestPage />) },
  { icon: "folder", label: "数据库测试", act: () => void pages.openPage(<DatabaseTestPage />) },
  {
    icon: "article",
    label: "剧本详情入口",
    act: () =>
      void openById("剧本详情入口", "请输入剧本ID", (scriptId) =>
        marketScriptPage.open({ scriptId }),
      ),
  },
  { icon: "write", label: "发布帖子", act: () => void pages.open("/post_upload") },
  {
    icon: "film",
    label: "视频分享调试",
    act: () =>
      void openById("视频分享页面调试", "请输入视频帖子ID", (id) =>
        pages.open(`/video/${segment(id)}`),
      ),
  },
  {
    icon: "picture",
    label: "图片分享调试",
    act: () =>
      void openById("图片分享页面调试", "请输入图片帖子ID", (id) =>
        pages.open(`/image/${segment(id)}`),
      ),
  },
];

/**
 * Asks for an ID and hands it to the given function, which builds the page from it. An empty
 * answer opens nothing.
 */
async function openById(title: string, hint: string, open: (id: string) => unknown) {
  const id = await InputDialog.show({ title, hint });
  if (id) open(id);
}

export async function showLogsMenu(logs: LogsController): Promise<void> {
  const chosen = await pages.openOverlay<Entry>(<LogsMenu logs={logs} />);
  // Runs once the overlay has given its result, so a page or dialog opened by the act does not
  // start from within the menu. Without a chosen entry nothing happens.
  chosen?.act();
}

function LogsMenu({ logs }: { logs: LogsController }) {
  // The page of the overlay itself, not of the logs below it; removing it is what closes the menu.
  const page = usePage();
  const choices = (entries: readonly Entry[]) =>
    entries.map((entry) => (
      <button
        key={entry.label}
        type="button"
        role="menuitem"
        onClick={() => pages.remove(page, entry)}
      >
        <Icon name={entry.icon} size={18} />
        {entry.label}
      </button>
    ));

  return (
    <Overlay dismissible isClear>
      <div className={styles.menu} role="menu">
        {choices(logEntries(logs))}
        {logs.hasDeveloperEntries && (
          <>
            <hr />
            {choices(developerEntries)}
          </>
        )}
      </div>
    </Overlay>
  );
}
