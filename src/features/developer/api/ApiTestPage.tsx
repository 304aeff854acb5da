/*
 * Lays out the API test page: the endpoints of a category on one side, the request form with its
 * execute button on the other. The controller made here is handed to the parts, which read it as
 * observers and call its methods. A successful call opens the response sheet by itself; after a
 * failure the text waits behind the result button. That button appears whenever there is a
 * response.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../../kernel/PageContext";
import { SelectField } from "../../../ui/form/SelectField";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import { Tag } from "../../../ui/Tag";
import { TitleBar } from "../../../ui/TitleBar";
import { ApiTestController } from "./ApiTestController";
import styles from "./ApiTestPage.module.css";
import { colourOf, StatusBadge } from "./Badge";
import { catalogue } from "./catalogue";
import { RequestForm } from "./RequestForm";
import { showResponse } from "./ResponseSheet";

interface Props {
  api: ApiTestController;
}

export const ApiTestPage = observer(() => {
  // The controller belongs to this page, and the parts below must use this one rather than make
  // their own.
  const api = usePageController(() => new ApiTestController());
  // The methods are passed without their object, which works because the controller binds them.
  // `act` may or may not return a promise; `void` covers both.
  const actions = [
    { icon: "article", label: "打开API文档", act: api.copyDocsAddress },
    { icon: "delete", label: "清除响应", act: api.clearResponse },
    { icon: "unlink", label: "清除令牌", act: api.clearToken },
  ] as const;

  return (
    <main className={styles.page}>
      <TitleBar
        title={
          <span className={styles.title}>
            API测试 <Tag>Beta</Tag>
          </span>
        }
      >
        {actions.map(({ icon, label, act }) => (
          <button
            key={label}
            type="button"
            title={label}
            aria-label={label}
            onClick={() => void act()}
          >
            <Icon name={icon} size={20} />
          </button>
        ))}
      </TitleBar>
      <div className={styles.panels}>
        <EndpointList api={api} />
        <section className={styles.request}>
          <div className={styles.scroller}>
            <RequestForm api={api} />
            <GradientButton
              className={styles.execute}
              disabled={api.sending.isBusy}
              onClick={() => void execute(api)}
            >
              {api.sending.isBusy ? "执行中..." : "执行 API 请求"}
            </GradientButton>
          </div>
          {api.response && (
            <button type="button" className={styles.result} onClick={() => showResponse(api)}>
              查看响应结果
              <StatusBadge status={api.status} />
            </button>
          )}
        </section>
      </div>
    </main>
  );
});

/**
 * Opens the sheet only if the call succeeded and the page is still there. The button is disabled
 * while a call is under way.
 */
async function execute(api: ApiTestController): Promise<void> {
  if (await api.execute()) showResponse(api);
}

/**
 * Changing the category also selects its first endpoint, so the form never shows one from another
 * category. The selected row is found by identity, which holds because both sides come from the
 * same catalogue objects.
 */
const EndpointList = observer(({ api }: Props) => (
  <nav className={styles.endpoints}>
    <SelectField
      label="API分类"
      options={catalogue.map(({ label }) => label)}
      value={api.category.label}
      onChange={api.selectCategory}
    />
    <div className={styles.list}>
      {api.category.endpoints.map((endpoint) => (
        <button
          key={endpoint.key}
          type="button"
          aria-pressed={endpoint === api.endpoint}
          onClick={() => api.select(endpoint)}
        >
          <Tag color={colourOf(endpoint.method)}>{endpoint.method}</Tag>
          <span>
            <strong>{endpoint.key}</strong>
            <small>{endpoint.label}</small>
          </span>
          {endpoint.needsLogin && <Icon name="lock" size={16} />}
          {endpoint === api.endpoint && <Icon name="chevronRight" size={18} />}
        </button>
      ))}
    </div>
  </nav>
));
