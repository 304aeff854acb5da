/*
 * Draws the request side of the API test page: the endpoint's method and address, the token card
 * and one field for each parameter. Each keystroke goes straight to the controller, whose typed
 * texts are the only copy of the form. Nothing is checked here; that happens when the call is
 * built.
 */
import { observer } from "mobx-react-lite";
import { environment } from "../../../api/environment";
import { isSecretName } from "../../../services/maskSecrets";
import { TextBox } from "../../../ui/form/TextBox";
import { TextField } from "../../../ui/form/TextField";
import { Tag } from "../../../ui/Tag";
import { API, type ApiTestController } from "./ApiTestController";
import { MethodBadge } from "./Badge";
import type { Parameter } from "./catalogue";
import styles from "./RequestForm.module.css";

interface Props {
  api: ApiTestController;
}

/**
 * Before an endpoint is chosen, the optional chaining leaves the heading empty and the parameter
 * section out. The address shows the path as in the catalogue, with placeholders such as
 * "{project_id}" unfilled.
 */
export const RequestForm = observer(({ api }: Props) => {
  const { endpoint } = api;
  return (
    <>
      <section className={styles.card}>
        <div className={styles.tags}>
          <MethodBadge method={endpoint?.method} />
          {endpoint?.needsLogin && <Tag color="#b25000">需要认证</Tag>}
        </div>
        <h2>{endpoint?.label}</h2>
        <code>{endpoint && environment.apiRootUrl + API + endpoint.path}</code>
      </section>
      <TokenCard api={api} />
      {endpoint && endpoint.parameters.length > 0 && (
        <section className={styles.card}>
          <h2>请求参数</h2>
          {endpoint.parameters.map((parameter) => (
            <ParameterField key={endpoint.key + parameter.name} api={api} parameter={parameter} />
          ))}
        </section>
      )}
    </>
  );
});

/**
 * The field shows the masked token, so it is read-only: typing would edit the dots instead of the
 * token. Pasting replaces the whole token through the handler, since a read-only input still gets
 * paste events.
 */
const TokenCard = observer(({ api }: Props) => (
  <section className={styles.card}>
    <TextField
      label="JWT访问令牌"
      hint="使用登录令牌或粘贴JWT令牌"
      readOnly
      value={api.maskedToken}
      onText={api.useToken}
      onPaste={({ clipboardData }) => api.useToken(clipboardData.getData("text"))}
    />
    <small>令牌为只读，可通过粘贴或刷新获取</small>
    <div className={styles.buttons}>
      <button type="button" onClick={() => void api.refreshToken()}>
        刷新
      </button>
      <button type="button" onClick={() => void api.copyToken()}>
        复制
      </button>
      <button type="button" onClick={api.clearResponse}>
        清除响应
      </button>
    </div>
  </section>
));

/**
 * The star only informs. An empty field is left out of the query or body, whereas an empty path
 * parameter makes the call fail.
 */
const ParameterField = observer(({ api, parameter }: Props & { parameter: Parameter }) => {
  const { name, type, isRequired } = parameter;
  // Shared by both kinds of field. A name that counts as secret gets a password input; others get
  // a text box, with up to six lines for an array and two otherwise.
  const field = {
    label: isRequired ? `${name} *` : name,
    hint: "",
    value: api.typed[name] ?? "",
    onText: (text: string) => api.type(name, text),
  };
  return (
    <div>
      {isSecretName(name) ? (
        <TextField {...field} type="password" autoComplete="off" />
      ) : (
        <TextBox {...field} mostLines={type === "array" ? 6 : 2} />
      )}
      <small>Type: {type}</small>
    </div>
  );
});
