/*
 * Checks how typed texts become a path, a query and a body, using real catalogue entries. The
 * expectations therefore depend on the catalogue's samples, and changing a sample can break them.
 */
import { expect, it } from "vitest";
import { buildCall } from "./buildCall";
import { catalogue, type Endpoint } from "./catalogue";

/**
 * Needs the area too, because keys such as "list" and "delete" occur in more than one.
 */
function find(area: string, key: string): Endpoint {
  const category = catalogue.find((each) => each.key === area);
  return category!.endpoints.find((endpoint) => endpoint.key === key)!;
}

/**
 * Starts from the samples, as the form does, and lets the given texts override them.
 */
function build(area: string, key: string, typed: Record<string, string> = {}) {
  const endpoint = find(area, key);
  const samples = endpoint.parameters.map(({ name, sample }) => [name, sample]);
  return buildCall(endpoint, { ...Object.fromEntries(samples), ...typed });
}

it("puts each parameter where its endpoint expects it", () => {
  // `search` and `genre` have empty samples, so they don't appear in the query.
  expect(build("projects", "list")).toEqual({
    path: "/projects/",
    query: { skip: "0", limit: "10" },
    body: {},
  });
  // The slash and question mark are escaped and stay within one path part. The emptied genre is
  // left out of the body.
  expect(build("projects", "update", { project_id: "a/b?c", genre: "" })).toEqual({
    path: "/projects/a%2Fb%3Fc",
    query: {},
    body: { title: "更新后的项目标题", description: "更新后的项目描述", target_audience: "青少年" },
  });
  const cover = { width: "many", height: "2560" };
  // Text that isn't a whole number becomes 0 for an int, while a double stays text.
  expect(build("projects", "generateCover", cover).body).toMatchObject({ width: 0, height: 2560 });
  expect(build("ai", "generate_audio").body).toMatchObject({ speed: "1.0" });
  expect(build("ai", "chat_completion").body).toMatchObject({
    messages: [{ role: "user", content: "Hello" }],
  });
  // Not valid JSON, so it is split at the commas.
  expect(build("ai", "chat_completion", { messages: "one, two" }).body).toMatchObject({
    messages: ["one", "two"],
  });
});

// Each of these would leave the path part empty or change which path is meant.
it.each(["", "  ", ".", ".."])("refuses %j as a part of the path", (id) => {
  expect(() => build("projects", "delete", { project_id: id })).toThrow("project_id");
});
