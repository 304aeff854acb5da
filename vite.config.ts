import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { build, loadEnv, type Plugin, type Rolldown, runnerImport } from "vite";
import { defineConfig } from "vitest/config";
import { isFramedPolicy, PRIVACY_POLICY } from "./server/privacyPolicy.ts";

const server = `http://127.0.0.1:${process.env.PORT ?? 8080}`;

const PAGES = ["index.html", PRIVACY_POLICY];

/** Builds the service worker last, as it contains the names of the other files. */
const serviceWorker: Plugin = {
  name: "service-worker",
  apply: "build",
  enforce: "post",
  async generateBundle(_, bundle) {
    // Leaves out the code that converts videos and photos and writes PDFs, as it is large and few people need
    // it.
    const files = Object.keys(bundle).filter(
      (name) => /\.(js|css)$/.test(name) && !/ffmpeg|decodeHeic|writePdf/.test(name),
    );
    const paths = files.toSorted().map((name) => `/${name}`);
    const hash = createHash("sha256").update(paths.join());
    for (const name of PAGES) {
      const page = bundle[name];
      if (page?.type !== "asset")
        throw new Error("The pages must be there before the service worker");
      hash.update(page.source);
    }
    const name = hash.digest("hex");
    const result = await build({
      configFile: false,
      publicDir: false,
      logLevel: "error",
      define: { BUILD: JSON.stringify(name), BUILD_FILES: JSON.stringify(paths) },
      build: {
        target: "es2023",
        write: false,
        rolldownOptions: { input: "src/worker/sw.ts", output: { format: "iife" } },
      },
    });
    const [output] = [result].flat();
    if (!output || !("output" in output)) throw new Error("The service worker was not built");
    this.emitFile({ type: "asset", fileName: "sw.js", source: output.output[0].code });
  },
};

/** Matches `import("../../features/login/LoginPage")`, for example, in the route table. */
const PAGE_IMPORT = /\bimport\("[^"]+"\)/g;

/**
 * The list of the pages' files, with all that each of them loads, is long. The build moves it out of the
 * route table into a file of its own, so that the app starts without it.
 */
const pageList: Plugin = {
  name: "page-list",
  enforce: "pre",
  load(id) {
    if (!id.endsWith("/routes.tsx?pages")) return undefined;
    const table = readFileSync(id.replace("?pages", ""), "utf8");
    const loaders = table.match(PAGE_IMPORT)?.map((load) => `() => ${load}`);
    return `export const loaders = [${loaders}];`;
  },
  transform(code, id) {
    if (this.environment.mode !== "build" || !id.endsWith("/routes.tsx")) return undefined;
    let index = 0;
    const table = code.replace(PAGE_IMPORT, () => `loadPage(${index++})`);
    return `${table}
      const loadPage = async (index) => (await import("./routes.tsx?pages")).loaders[index]();`;
  },
};

/**
 * Lets the page send its first requests before its first script has loaded: for a newcomer's first posts, or
 * for the post that somebody shared with them. `firstReply.ts` takes over the reply. The app's own files are
 * also requested early, except on a shared post, which `main.ts` shows first.
 */
const headStart: Plugin = {
  name: "head-start",
  apply: "build",
  async transformIndexHtml(_, { filename, chunk, bundle = {} }) {
    if (!filename.endsWith("index.html")) return [];
    const app = filesBehind(chunk?.dynamicImports ?? [], bundle);
    const pageFiles = (page: string) =>
      filesBehind([chunkOf(page, bundle)], bundle).filter((file) => !app.includes(file));
    return [
      { tag: "script", children: await firstSteps(), injectTo: "head-prepend" },
      template("app-files", app),
      template("image-files", pageFiles("ImageSharePage")),
      template("video-files", pageFiles("VideoSharePage")),
    ];
  },
};

const STYLE_LINK = "link.href = dep.href;";

/**
 * Safari shows no new element while a stylesheet is loading. So the styles of a page are preloaded first, or
 * the page would be white until they are there.
 */
const patientStyles: Plugin = {
  name: "patient-styles",
  apply: "build",
  transform(code, id) {
    if (!id.includes("vite/preload-helper")) return undefined;
    if (!code.includes(STYLE_LINK)) throw new Error("Pages load their styles in another way now");
    return code.replace(
      STYLE_LINK,
      `${STYLE_LINK}
      if (isCss) {
        link.rel = "preload";
        link.as = "style";
        link.addEventListener("load", (event) => {
          event.stopImmediatePropagation();
          link.rel = "stylesheet";
        }, { once: true });
      }`,
    );
  },
};

/** Shows the privacy policy in frames that open the app's mobile web address, as the local server does. */
const framedPolicy: Plugin = {
  name: "framed-policy",
  apply: "serve",
  configureServer({ middlewares }) {
    middlewares.use((request, _, next) => {
      const { url = "", headers } = request;
      if (isFramedPolicy(url, headers)) request.url = `/${PRIVACY_POLICY}`;
      next();
    });
  },
};

/** The files load only when a script puts the template's content into the page. */
const template = (id: string, files: readonly string[]) => ({
  tag: "template",
  attrs: { id },
  children: files.map((file) => ({ tag: "link", attrs: preload(file) })),
  injectTo: "head" as const,
});

/** Gives the first script and the first posts a start before the app's other files. */
const APP_AFTER_MS = 200;

/** The first posts are requested only if the phone has none from an earlier visit. */
async function firstSteps(): Promise<string> {
  const [{ streamCall }, { postCall }, { SHARED_POST, HAS_APP }] = await Promise.all([
    load<typeof import("./src/posts/calls/streamCall")>("./src/posts/calls/streamCall.ts"),
    load<typeof import("./src/posts/calls/postCall")>("./src/posts/calls/postCall.ts"),
    load<typeof import("./src/posts/share/sharedPost")>("./src/posts/share/sharedPost.ts"),
  ]);
  const { VITE_API_ROOT: root = "" } = loadEnv("production", process.cwd());
  const options = {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    redirect: "error",
  };
  return `try {
      const call = ({ path, body }) => {
        const options = { ...${JSON.stringify(options)}, body: JSON.stringify(body) };
        window.firstReply = fetch("${root}" + path, options);
      };
      const { pathname, hash } = location;
      const postId = !localStorage.${HAS_APP} && ${SHARED_POST}.exec(pathname + hash)?.[2];
      if (postId) call((${postCall})(decodeURIComponent(postId)));
      else setTimeout(() => document.head.append(document.querySelector("#app-files").content), ${APP_AFTER_MS});
      if (/^\\/(home)?$/.test(pathname) && !localStorage.first_cards_v2)
        call(${JSON.stringify(streamCall())});
    } catch {}`;
}

const load = async <Module>(file: string) => (await runnerImport<Module>(file)).module;

function preload(file: string) {
  const kind = file.endsWith(".css") ? { rel: "preload", as: "style" } : { rel: "modulepreload" };
  return { ...kind, crossorigin: true, href: `/${file}` };
}

function chunkOf(page: string, bundle: Rolldown.OutputBundle): string {
  const chunk = Object.values(bundle).find((file) => file.type === "chunk" && file.name === page);
  if (!chunk) throw new Error(`${page} has no file of its own`);
  return chunk.fileName;
}

function filesBehind(
  names: readonly string[],
  bundle: Rolldown.OutputBundle,
  found = new Set<string>(),
) {
  for (const name of names) {
    const file = bundle[name];
    if (file?.type !== "chunk" || file.isEntry || found.has(name)) continue;
    found.add(name);
    file.viteMetadata?.importedCss.forEach((style) => found.add(style));
    filesBehind(file.imports, bundle, found);
  }
  return [...found];
}

/** The package doesn't export its fonts, so this path starts from its main file. */
const chineseFont = fileURLToPath(
  new URL("../fonts/NotoSansHans-Regular.otf", import.meta.resolve("@embedpdf/fonts-sc")),
);

export default defineConfig({
  plugins: [pageList, react(), headStart, patientStyles, framedPolicy, serviceWorker],
  resolve: { alias: { "chinese-font?url": `${chineseFont}?url` } },
  server: {
    host: "127.0.0.1",
    proxy: {
      ...Object.fromEntries(["/api", "/auth", "/dev", "/media"].map((path) => [path, server])),
      "/ws/": { target: server, ws: true, changeOrigin: true },
    },
  },
  // Lets a worker load code only when it needs it.
  worker: { format: "es" },
  build: {
    target: "es2023",
    // The first versions that know the CSS function `light-dark()`.
    cssTarget: ["chrome123", "firefox120", "safari17.5"],
    modulePreload: { polyfill: false },
    // Some packages' licences require that their text comes with the app.
    license: { fileName: "licences/packages.md" },
    rolldownOptions: { input: PAGES },
  },
  test: {
    include: ["{docs,server,src}/**/*.test.{ts,tsx}"],
    // Long enough for a busy machine: these limits only end tests that hang.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    expect: { poll: { timeout: 10_000 } },
    // The package's imports lack the file endings that Node requires.
    server: { deps: { inline: ["@material/material-color-utilities"] } },
  },
});
