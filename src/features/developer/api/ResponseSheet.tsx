/*
 * Shows the last API response in a bottom sheet that can be resized by its handle. It reads the
 * controller live, so it follows a cleared or new response while open. Pressing the handle
 * captures the pointer, and later moves turn the pointer's position into a height.
 */
import { observer } from "mobx-react-lite";
import { type PointerEvent, useState } from "react";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { BottomSheet } from "../../../ui/BottomSheet";
import { Icon } from "../../../ui/Icon";
import { NoData } from "../../../ui/NoData";
import type { ApiTestController } from "./ApiTestController";
import styles from "./ResponseSheet.module.css";
import { StatusBadge } from "./Badge";

/** Heights of the sheet, as shares of the screen's height. */
const HEIGHT = { least: 0.3, first: 0.6, most: 0.95 };

export const showResponse = (api: ApiTestController) =>
  void pages.openOverlay(<ResponseSheet api={api} />);

/**
 * Height is a share of the screen and lives only as long as this sheet; the next one starts at the
 * first height again.
 */
const ResponseSheet = observer(({ api }: { api: ApiTestController }) => {
  const page = usePage();
  const [height, setHeight] = useState(HEIGHT.first);

  function drag({ buttons, clientY }: PointerEvent) {
    // Moves also arrive while a mouse merely hovers, with no button down.
    if (buttons === 0) return;
    // The sheet stands at the bottom, so its top edge follows the pointer. On a window 800 high, a
    // pointer at 200 gives 0.75; one at 700 gives 0.125, which is raised to 0.3.
    const wanted = 1 - clientY / window.innerHeight;
    setHeight(Math.min(Math.max(wanted, HEIGHT.least), HEIGHT.most));
  }

  async function copy() {
    // Closes the sheet only after the copying is over.
    await api.copyResponse();
    pages.remove(page);
  }

  return (
    <BottomSheet label="响应结果">
      <div className={styles.sheet} style={{ height: `${height * 100}dvh` }}>
        <div className={styles.handle} onPointerDown={hold} onPointerMove={drag} />
        <header>
          <h1>响应结果</h1>
          {api.response && (
            <button
              type="button"
              title="复制响应"
              aria-label="复制响应"
              onClick={() => void copy()}
            >
              <Icon name="copy" size={20} />
            </button>
          )}
          <StatusBadge status={api.status} />
          <button type="button" title="关闭" aria-label="关闭" onClick={() => pages.remove(page)}>
            <Icon name="close" size={20} />
          </button>
        </header>
        {api.response ? (
          <pre className={styles.body}>{api.response}</pre>
        ) : (
          <NoData text="暂无响应数据" />
        )}
      </div>
    </BottomSheet>
  );
});

function hold(event: PointerEvent) {
  // Keeps the sheet from moving down with the finger.
  event.stopPropagation();
  // Keeps the moves coming to the handle when a fast drag leaves its small area.
  event.currentTarget.setPointerCapture(event.pointerId);
}
