import { now } from "../kernel/clock";
import type { Decision } from "../kernel/Decision";
import { type Page, pageOfTotal } from "../kernel/PagedList";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { passIfGone } from "./ApiError";
import { deleteSurely } from "./deleteSurely";
import { bodyOfTerms, type PurchaseTerms, type Receipt, receiptOf } from "./purchases";
import { perform, request, requestRecord, requestReply, segment } from "./request";

export const MARKET_GENRES: readonly string[] = [
  "爱情",
  "悬疑",
  "喜剧",
  "科幻",
  "历史",
  "动作",
  "恐怖",
];

type ScriptData = Readonly<Record<string, unknown>>;

export interface ScriptMarketItem {
  readonly id: string;
  readonly userId: string;
  readonly title: string;
  readonly description: string;
  readonly genre: string;
  readonly tags: readonly string[];
  readonly coverImage?: string;
  /** Whether the signed-in person bought the script; undefined if the server doesn't say. */
  readonly isPurchased?: boolean;
  /** In yuan. */
  readonly price: number;
  readonly rating: number;
  readonly downloadCount: number;
  readonly purchaseCount: number;
  readonly episodeCount: number;
  readonly updatedAt: Date;
}

export interface ScriptMarketDetail extends ScriptMarketItem {
  /** Only the author and buyers get more than a preview. Some servers have none. */
  readonly scriptData?: ScriptData | undefined;
}

export interface CreateScriptRequest {
  /** The author's project that this offer is made from. */
  readonly projectId?: string;
  readonly title: string;
  readonly genre: string;
  readonly description: string;
  readonly scriptData: ScriptData;
  readonly tags: readonly string[];
  readonly isPublic: boolean;
  readonly price: number;
  readonly coverImage?: string;
}

const SCRIPTS = "/api/v1/scripts";
const PAGE_SIZE = 50;
/** The label of the tab that shows every genre. */
const ALL_GENRES = "全部";

export async function fetchScripts(
  page: number,
  genre = ALL_GENRES,
): Promise<Page<ScriptMarketItem>> {
  const query = {
    page,
    size: PAGE_SIZE,
    sort: "created_at",
    order: "desc",
    genre: genre === ALL_GENRES ? undefined : genre,
  };
  const reply = new RecordReader(await requestReply("GET", SCRIPTS, { query }));
  const items = reply.list("items", readItem);
  return pageOfTotal(items, { page, size: PAGE_SIZE, total: reply.optionalInteger("total") });
}

export async function fetchScriptDetail(id: string): Promise<ScriptMarketDetail> {
  const query = { include_script_data: true };
  const record = new RecordReader(await request("GET", pathOf(id), { query }));
  return { ...readItem(record), scriptData: readScriptData(record) };
}

export async function createScript(
  script: CreateScriptRequest,
  once: Decision,
): Promise<ScriptMarketItem> {
  const body = {
    project_id: script.projectId,
    title: script.title,
    genre: script.genre,
    description: script.description,
    script_data: script.scriptData,
    tags: script.tags,
    is_public: script.isPublic,
    price: script.price,
    cover_image: script.coverImage,
  };
  return readItem(new RecordReader(await request("POST", SCRIPTS, { body, once })));
}

export function purchaseScript(id: string, terms: PurchaseTerms, once: string): Promise<Receipt> {
  const options = { body: bodyOfTerms(terms), once };
  return receiptOf(requestRecord("POST", `${pathOf(id)}/purchase`, options));
}

/** The script's whole text, for its author and for buyers. */
export async function downloadScript(id: string): Promise<ScriptData> {
  const record = new RecordReader(await request("POST", `${pathOf(id)}/download`));
  return readScriptData(record) ?? {};
}

/** Takes a script off the market. */
export async function deleteScript(id: string, once: Decision): Promise<void> {
  await deleteSurely(
    () => perform("DELETE", pathOf(id), { once }),
    async () => (await findScript(id)) !== undefined,
  );
}

/** Gives undefined if the script was taken off the market. People who have bought it still get it. */
export async function findScript(id: string): Promise<ScriptMarketDetail | undefined> {
  const script = await fetchScriptDetail(id).catch(passIfGone);
  // A 404 may also mean that the server has no market at all. Then this call throws.
  if (!script) await fetchScripts(1);
  return script;
}

const pathOf = (id: string) => `${SCRIPTS}/${segment(id)}`;

function readItem(record: RecordReader): ScriptMarketItem {
  return {
    id: record.text("id"),
    userId: record.text("user_id"),
    title: record.text("title"),
    description: record.text("description"),
    genre: record.text("genre"),
    tags: record.texts("tags"),
    coverImage: record.filledText("cover_image"),
    isPurchased: record.optionalFlag("is_purchased"),
    price: record.optionalNumber("price") ?? 0,
    rating: record.optionalNumber("rating") ?? 0,
    downloadCount: record.integer("download_count"),
    purchaseCount: record.integer("purchase_count"),
    episodeCount: record.integer("episode_count"),
    updatedAt: record.date("updated_at") ?? new Date(now()),
  };
}

function readScriptData(record: RecordReader): ScriptData | undefined {
  const data = record.value("script_data");
  return isRecord(data) ? data : undefined;
}
