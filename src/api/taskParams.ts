import { isRecord } from "../kernel/RecordReader";

type Params = Readonly<Record<string, unknown>>;

const NAMES = ["task_param", "task_params"];

/** Reads the parameters of an earlier run: an object, its JSON text, or a query string. */
export function parseTaskParam(value: unknown): Params {
  if (isRecord(value)) return value;
  if (typeof value !== "string") return {};
  if (!value.trimStart().startsWith("{")) return Object.fromEntries(new URLSearchParams(value));
  try {
    const params: unknown = JSON.parse(value);
    return isRecord(params) ? params : {};
  } catch {
    return {};
  }
}

/**
 * Lets the model, the prompt and the size of an earlier run, given with the request, take the place
 * of the request's own. Ask for the price of what this gives, for that is what will be made.
 */
export function mergeTaskParams(body: Params): Params {
  const name = NAMES.find((each) => each in body);
  if (!name) return body;
  const { [name]: value, ...rest } = body;
  const params = parseTaskParam(value);
  const merged: Record<string, unknown> = { ...rest };
  for (const key of ["model", "prompt"]) if (params[key]) merged[key] = String(params[key]);
  for (const key of ["width", "height"]) {
    const side = String(params[key] ?? "").trim();
    if (/^\d+$/.test(side)) merged[key] = Number(side);
  }
  return merged;
}
