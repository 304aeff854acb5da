import { fileURLToPath } from "node:url";
import { build } from "vite";

/**
 * Bundles a file into a script for a test page. There, a variable with the given name holds the
 * file's exports.
 */
export async function bundle(file: string, name: string): Promise<string> {
  const entry = fileURLToPath(new URL(file, import.meta.url));
  const result = await build({
    configFile: false,
    publicDir: false,
    logLevel: "warn",
    define: { "process.env.NODE_ENV": '"production"' },
    build: { write: false, lib: { entry, formats: ["iife"], name } },
  });
  const [output] = [result].flat();
  if (!output || !("output" in output)) throw new Error(`${file} was not built`);
  return output.output[0].code;
}
