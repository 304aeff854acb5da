/*
 * Shows one storage box as foldable rows, with a field to choose the box and buttons to read it
 * again or empty it. The controller holds the state and the component observes it, so the handlers
 * just call the controller and the new rows appear by themselves.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../../kernel/PageContext";
import { SelectField } from "../../../ui/form/SelectField";
import { Icon } from "../../../ui/Icon";
import { NoData } from "../../../ui/NoData";
import { TitleBar } from "../../../ui/TitleBar";
import { DatabaseTestController } from "./DatabaseTestController";
import styles from "./DatabaseTestPage.module.css";
import { BOX_NAMES, type BoxName } from "./readBox";

export const DatabaseTestPage = observer(() => {
  const storage = usePageController(() => new DatabaseTestController());

  // Rows are keyed by box and key together. The same key in another box thus makes a new element,
  // and a row unfolded in one box does not stay open in the next, while a refresh keeps open rows
  // open. The load method can be passed bare because the controller binds its methods.
  return (
    <main className={styles.page}>
      <TitleBar title="数据库测试">
        <button type="button" aria-label="刷新" onClick={storage.load}>
          <Icon name="refresh" size={22} />
        </button>
        <button type="button" aria-label="清空" onClick={() => void storage.clear()}>
          <Icon name="delete" size={22} />
        </button>
      </TitleBar>
      <div className={styles.choice}>
        <SelectField
          label="选择数据库"
          options={BOX_NAMES}
          value={storage.box}
          onChange={(name) => storage.select(name as BoxName)}
        />
      </div>
      <div className={styles.rows}>
        {storage.rows.length === 0 && <NoData text="数据库为空" />}
        {storage.rows.map(({ key, type, fields }) => (
          <details key={`${storage.box} ${key}`}>
            <summary>
              <strong>{key}</strong>
              <small>{type}</small>
            </summary>
            <dl>
              {Object.entries(fields).map(([name, text]) => (
                <div key={name}>
                  <dt>{name}:</dt>
                  <dd className={styles.value}>{text}</dd>
                </div>
              ))}
            </dl>
          </details>
        ))}
      </div>
    </main>
  );
});
