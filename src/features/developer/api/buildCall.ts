/*
 * Sorts the typed texts of an endpoint's parameters into path, query and body, converting body
 * values by their declared type.
 */
import { segment } from "../../../api/request";
import type { Endpoint } from "./catalogue";

export function buildCall(endpoint: Endpoint, typed: Readonly<Record<string, string>>) {
  const query: Record<string, string> = {};
  const body: Record<string, unknown> = {};
  let { path } = endpoint;
  for (const { name, type } of endpoint.parameters) {
    const text = typed[name] ?? "";
    const place = `{${name}}`;
    // The path comes first, so an empty path parameter is refused rather than skipped like other
    // empty ones.
    if (path.includes(place)) path = path.replaceAll(place, pathPart(name, text));
    else if (text === "") continue;
    else if (endpoint.method === "GET") query[name] = text;
    else body[name] = valueOf(type, text);
  }
  return { path, query, body };
}

/** Refuses an empty value, "." and "..". */
function pathPart(name: string, text: string): string {
  // URL parsing resolves "." and "..", which would send the call to another path.
  if (/^\s*\.{0,2}\s*$/.test(text)) throw new Error(`请填写路径参数 ${name}`);
  return segment(text);
}

function valueOf(type: string, text: string): unknown {
  // " +7 " gives 7, while "1.5" gives 0.
  if (type === "int") return /^\s*[+-]?\d+\s*$/.test(text) ? Number(text) : 0;
  return type === "array" ? listIn(text) : text;
}

function listIn(text: string): unknown {
  try {
    // Accepts any JSON value, not just an array.
    return JSON.parse(text);
  } catch {
    return text.split(",").map((part) => part.trim());
  }
}
