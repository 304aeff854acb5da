/*
 * Holds the state of a page that tries out API calls: the chosen endpoint, the typed parameters, a
 * token and the last response. Choosing an endpoint fills in its samples and clears the response.
 * Executing builds the call from the typed texts, sends it and stores either the masked reply with
 * its status or a failure text without one. That missing status is how the rest of the code tells
 * a failure from a success.
 */
import { makeAutoObservable } from "mobx";
import { hostedLogin } from "../../../api/HostedLogin";
import { environment } from "../../../api/environment";
import { apiAddress } from "../../../api/request";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { pause } from "../../../kernel/pause";
import { Scope } from "../../../kernel/Scope";
import { maskedJson, maskSecrets } from "../../../services/maskSecrets";
import { copyAndTell } from "../../../ui/copyAndTell";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { buildCall } from "./buildCall";
import { catalogue, type Endpoint } from "./catalogue";

export const API = "/api/v1";
const SHEET_DELAY_MS = 300;

/** Doesn't use `request()`, so that a refusal has no effect on the app, such as ending the login. */
export class ApiTestController {
  readonly scope = new Scope();
  readonly sending = new OneAtATime();
  category = catalogue[0]!;
  /**
   * Undefined until an endpoint or a category is picked. Sending before that ends in a failure
   * text.
   */
  endpoint: Endpoint | undefined = undefined;
  typed: Record<string, string> = {};
  response = "";
  /** Undefined after a failure. */
  status: number | undefined = undefined;
  /**
   * Empty means that none was taken or pasted; `send` then falls back to the session's token.
   */
  private token = "";

  constructor() {
    // `autoBind` lets the page pass methods such as `api.selectCategory` as bare handlers without
    // losing `this`.
    makeAutoObservable(this, { scope: false }, { autoBind: true });
  }

  onOpen(): void {
    bestEffort(this.takeLoginToken());
  }

  get maskedToken(): string {
    // A token of 30 characters shows the dots and its last four. One of 24 or fewer shows dots
    // only, as four characters would be a larger share of it. No token gives an empty text.
    return this.token && `••••••••${this.token.length > 24 ? this.token.slice(-4) : ""}`;
  }

  selectCategory(label: string): void {
    // The label must come from the catalogue, as the result isn't checked for undefined.
    this.category = catalogue.find((category) => category.label === label)!;
    this.select(this.category.endpoints[0]!);
  }

  select(endpoint: Endpoint): void {
    this.endpoint = endpoint;
    // Replaces the whole record, so texts typed for the previous endpoint don't reach this one.
    this.typed = Object.fromEntries(endpoint.parameters.map(({ name, sample }) => [name, sample]));
    this.clearResponse();
  }

  type(name: string, text: string): void {
    this.typed[name] = text;
  }

  useToken(token: string): void {
    this.token = token.trim();
  }

  async refreshToken(): Promise<void> {
    await this.takeLoginToken().catch(() => undefined);
    CustomSnackBar.showCenterToast("已刷新登录令牌");
  }

  async copyToken(): Promise<void> {
    if (!this.token) return CustomSnackBar.showCenterToast("令牌为空，无法复制");
    // The clipboard gets the masked form, as the message says.
    await copyAndTell(this.maskedToken, "令牌已复制，内容已遮盖");
  }

  clearToken(): void {
    this.token = "";
    CustomSnackBar.showCenterToast("访问令牌已清除");
  }

  clearResponse(): void {
    this.show("");
  }

  async copyResponse(): Promise<void> {
    if (this.response) await copyAndTell(this.response, "响应内容已复制到剪贴板");
  }

  async copyDocsAddress(): Promise<void> {
    const address = `${environment.apiRootUrl}/docs`;
    await copyAndTell(address, `API文档地址已复制: ${address}`);
  }

  /** Returns whether the call succeeded and the page is still open. */
  async execute(): Promise<boolean> {
    await this.sending.run(async () => {
      this.clearResponse();
      try {
        const { status, reply } = await this.send();
        this.show(maskedJson(reply), status);
      } catch (failure) {
        // Lands here for a missing endpoint, a refused path part, a network error and a status
        // outside 200 to 299.
        const { message } = failure as Error;
        this.show(maskSecrets(`请求失败: Exception: ${message}`));
      }
    });
    // `clearResponse` reset the status before the call, so a number here comes from this call.
    if (this.status === undefined) return false;
    await pause(SHEET_DELAY_MS);
    // The page may have been closed during the call or the pause.
    return !this.scope.ended;
  }

  private async send(): Promise<{ status: number; reply: unknown }> {
    const { endpoint } = this;
    if (!endpoint) throw new Error("API定义未找到");

    const { path, query, body } = buildCall(endpoint, this.typed);
    // Only POST and PUT carry a body, and only if at least one parameter was filled in.
    const hasBody = ["POST", "PUT"].includes(endpoint.method) && Object.keys(body).length > 0;
    // A token taken or pasted here wins over the session's. For an endpoint without login this is
    // false, and no Authorization header is added.
    const token = endpoint.needsLogin && (this.token || session.getAccessToken());
    // With `redirect: "error"` a redirect rejects the call instead of being followed.
    const response = await fetch(apiAddress(API + path, query), {
      method: endpoint.method,
      headers: {
        "Content-Type": "application/json",
        ...(token && { Authorization: `Bearer ${token}` }),
      },
      body: hasBody ? JSON.stringify(body) : undefined,
      redirect: "error",
    });
    const isJson = response.headers.get("Content-Type")?.includes("json");
    const reply: unknown = await (isJson ? response.json() : response.text());
    // The thrown text carries the status and the masked reply, for example "HTTP 404" and the body
    // below it. `execute` shows it but leaves `status` undefined.
    if (!response.ok) throw new Error(`HTTP ${response.status}\n${maskedJson(reply)}`);
    return { status: response.status, reply };
  }

  /** `getSession` renews the token if it has expired. */
  private async takeLoginToken(): Promise<void> {
    const { data } = await (await hostedLogin.client()).getSession();
    // Without a session the token held so far stays.
    if (data.session) this.useToken(data.session.access_token);
  }

  /**
   * One action for both fields, so observers never see a new response with an old status.
   */
  private show(response: string, status?: number): void {
    this.response = response;
    this.status = status;
  }
}
