import { createHash } from "node:crypto";
import react from "@vitejs/plugin-react";
import { build, type Plugin } from "vite";
import { defineConfig } from "vitest/config";

const server = `http://127.0.0.1:${process.env.PORT ?? 8080}`;

/** Builds the service worker last, as one file that knows the names of the others. */
const serviceWorker: Plugin = {
  name: "service-worker",
  apply: "build",
  enforce: "post",
  async generateBundle(_, bundle) {
    const files = Object.keys(bundle).filter((name) => /\.(js|css)$/.test(name));
    const paths = files.toSorted().map((name) => `/${name}`);
    const page = bundle["index.html"];
    if (page?.type !== "asset") throw new Error("The page must be there before the service worker");
    const name = createHash("sha256").update(paths.join()).update(page.source).digest("hex");
    const result = await build({
      configFile: false,
      publicDir: false,
      logLevel: "warn",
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

/** Lets the browser fetch the app while the small script before it shows the first cards. */
const appPreload: Plugin = {
  name: "app-preload",
  apply: "build",
  transformIndexHtml(_, { chunk, bundle = {} }) {
    const wanted = new Set<string>();
    const want = (name: string) => {
      const file = bundle[name];
      if (file?.type !== "chunk" || wanted.has(name) || file === chunk) return;
      wanted.add(name);
      file.imports.forEach(want);
      file.viteMetadata?.importedCss.forEach((style) => wanted.add(style));
    };
    chunk?.dynamicImports.forEach(want);
    return [...wanted].map((name) => ({
      tag: "link",
      attrs: name.endsWith(".css")
        ? { rel: "preload", as: "style", crossorigin: true, href: `/${name}` }
        : { rel: "modulepreload", crossorigin: true, href: `/${name}` },
      injectTo: "head",
    }));
  },
};

export default defineConfig({
  plugins: [react(), appPreload, serviceWorker],
  server: {
    host: "127.0.0.1",
    proxy: {
      ...Object.fromEntries(["/api", "/auth", "/dev", "/media"].map((path) => [path, server])),
      "/ws/": { target: server, ws: true },
    },
  },
  build: { target: "es2023" },
  test: {
    include: ["src/**/*.test.{ts,tsx}", "server/**/*.test.ts"],
    // Its imports lack the file endings that Node asks for.
    server: { deps: { inline: ["@material/material-color-utilities"] } },
  },
});
