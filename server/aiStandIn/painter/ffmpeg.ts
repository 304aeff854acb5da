/*
 * Loads ffmpeg as WebAssembly and runs commands on it. Each thread that imports this gets one
 * instance, whose files and logger are shared by its callers. Files go in and out through `FS`,
 * around a call of `run`.
 */
import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";

/** Only for workers, since `exec` blocks. */
export interface Ffmpeg {
  readonly FS: {
    writeFile(
      path: string,
      bytes: Uint8Array | string,
      options?: { readonly canOwn: boolean },
    ): void;
    readFile(path: string): Uint8Array;
    unlink(path: string): void;
  };
  exec(...options: string[]): number;
  setLogger(log: (entry: { readonly message: string }) => void): void;
}

let loaded: Promise<Ffmpeg> | undefined;

/**
 * Keeps the promise, not the result, so calls that come during loading wait for the same instance.
 */
export const loadFfmpeg = (): Promise<Ffmpeg> => (loaded ??= load());

async function load(): Promise<Ffmpeg> {
  const script = import.meta.resolve("@ffmpeg/core");
  const wasmBinary = await readFile(fileURLToPath(new URL("ffmpeg-core.wasm", script)));
  // The script expects the globals of a browser's worker.
  Object.assign(globalThis, { self: globalThis, location: { href: script } });
  const { default: create } = (await import(script)) as {
    default: (options: object) => Promise<Ffmpeg>;
  };
  const addresses = Buffer.from(JSON.stringify({ wasmURL: script, workerURL: "" })).toString(
    "base64",
  );
  return create({ wasmBinary, mainScriptUrlOrBlob: `${script}#${addresses}` });
}

/**
 * Options are split at each single space, so no path or value may contain one. A failure throws
 * with the last four lines of the log.
 */
export function run(ffmpeg: Ffmpeg, options: string): void {
  const lines: string[] = [];
  ffmpeg.setLogger(({ message }) => void lines.push(message));
  if (ffmpeg.exec("-hide_banner", "-y", ...options.split(" ")) !== 0)
    throw new Error(`ffmpeg: ${lines.slice(-4).join(" ")}`);
}
