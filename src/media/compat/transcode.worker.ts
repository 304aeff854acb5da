/*
 * Converts one video to a fragmented MP4 and posts it in parts while it is written. A message with
 * an address starts the download and the loading of the converter side by side. The file is then
 * mounted and probed, its head is posted, and the conversion runs into a device that posts what is
 * written to it. Last comes either `isDone` or the failure.
 */
import coreUrl from "@ffmpeg/core?url";
import wasmUrl from "@ffmpeg/core/wasm?url";
import type { TranscoderNews } from "./transcode";

interface Converter {
  FS: {
    filesystems: { WORKERFS: object };
    mkdir(path: string): void;
    mount(type: object, options: { blobs: { name: string; data: Blob }[] }, path: string): void;
    makedev(major: number, minor: number): number;
    registerDevice(device: number, operations: object): void;
    mkdev(path: string, mode: number, device: number): void;
  };
  setLogger(log: (line: { type: "stdout" | "stderr"; message: string }) => void): void;
  /**
   * Returns the exit code once the whole run has ended; 0 means success.
   */
  exec(...args: string[]): number;
  ffprobe(...args: string[]): number;
}

const MAX_BYTES = 100 * 1024 * 1024;
const MAX_SECONDS = 3 * 60;

const SOURCE = "/source/video";
const COPY = "/copy";

/**
 * Both sides come out even, as yuv420p needs: 1920 by 1080 becomes 960 by 540, and 641 by 481
 * becomes 640 by 480.
 */
const PICTURE = [
  // Limits the picture's size, since conversion must be faster than playback.
  ["-vf", "scale='trunc(iw*min(1,960/max(iw,ih))/2)*2':'trunc(ih*min(1,960/max(iw,ih))/2)*2'"],
  ["-fpsmax", "30"],
  ["-c:v", "libx264"],
  ["-profile:v", "baseline"],
  ["-level", "3.1"],
  ["-pix_fmt", "yuv420p"],
  ["-preset", "ultrafast"],
  ["-crf", "23"],
  // A key frame every two seconds, for seeking.
  ["-force_key_frames", "expr:gte(t,n_forced*2)"],
].flat();
const SOUND = ["-c:a", "aac", "-b:a", "96k"];
/** A fragmented MP4, which can be played while it is written. */
const IN_PARTS = [
  ["-f", "mp4"],
  ["-movflags", "+empty_moov+default_base_moof"],
  ["-frag_duration", "1000000"],
  ["-flush_packets", "1"],
].flat();

/**
 * Must agree with `PICTURE` and `SOUND`: 42 is the baseline profile, and 1F is 31 in hexadecimal,
 * for level 3.1.
 */
const CODECS: Readonly<Record<string, string>> = { video: "avc1.42C01F", audio: "mp4a.40.2" };

/**
 * Marks failures that lie in the video itself. They are posted with `isFinal`, while others, such
 * as a failed download, may be tried again.
 */
class Unfit extends Error {}

function tell(news: TranscoderNews, transfer: Transferable[] = []): void {
  postMessage(news, { transfer });
}

async function transcode(url: string): Promise<void> {
  const response = await fetch(url, { credentials: "omit" });
  if (!response.ok) throw new Error(`${url}: ${response.status}`);
  // Checked before the body is read. A reply without this header counts as 0 and goes on.
  if (Number(response.headers.get("content-length")) > MAX_BYTES) throw new Unfit("Too large");
  const [video, converter] = await Promise.all([response.blob(), loadConverter()]);

  const { FS } = converter;
  FS.mkdir("/source");
  FS.mount(FS.filesystems.WORKERFS, { blobs: [{ name: "video", data: video }] }, "/source");
  // Must come before `exec`, which holds this thread until the conversion ends and posts the parts
  // meanwhile.
  tell({ head: examine(converter) });
  passOn(converter, COPY);
  if (converter.exec("-i", SOURCE, ...PICTURE, ...SOUND, ...IN_PARTS, COPY) !== 0)
    throw new Unfit("Not a video that can be read");
}

async function loadConverter(): Promise<Converter> {
  const { default: create } = await import(/* @vite-ignore */ coreUrl);
  // The converter finds the address of its WebAssembly file here: behind the "#", as JSON in Base64.
  const place = btoa(JSON.stringify({ wasmURL: new URL(wasmUrl, location.href).href }));
  return create({ mainScriptUrlOrBlob: `${coreUrl}#${place}` });
}

function examine(converter: Converter): { type: string; seconds: number } {
  const facts: string[] = [];
  // The probe prints lines such as "codec_type=video" and "duration=12.5" to stdout.
  converter.setLogger(({ type, message }) => type === "stdout" && facts.push(message));
  converter.ffprobe(
    "-v",
    "error",
    "-show_entries",
    "stream=codec_type:format=duration",
    "-of",
    "default=noprint_wrappers=1",
    SOURCE,
  );
  const valuesOf = (name: string) =>
    facts.filter((fact) => fact.startsWith(`${name}=`)).map((fact) => fact.slice(name.length + 1));

  const seconds = Number(valuesOf("duration")[0]);
  // Written as a negation so that NaN is refused too, which is what a missing or unreadable
  // duration gives.
  if (!(seconds <= MAX_SECONDS)) throw new Unfit("Too long, or not a video");
  // Going through `CODECS` names each kind once, video first, and leaves out streams such as
  // subtitles. A film with sound gives `codecs="avc1.42C01F,mp4a.40.2"`.
  const kinds = Object.keys(CODECS).filter((kind) => valuesOf("codec_type").includes(kind));
  const codecs = kinds.map((kind) => CODECS[kind]);
  return { type: `video/mp4; codecs="${codecs.join()}"`, seconds };
}

/** Creates a file that stores nothing: what is written to it is posted to the page at once. */
function passOn({ FS }: Converter, path: string): void {
  const device = FS.makedev(64, 0);
  FS.registerDevice(device, {
    open(stream: { seekable: boolean }) {
      // What has been posted can't be rewritten, so the output must be written strictly from front
      // to back.
      stream.seekable = false;
    },
    write(_: object, memory: Uint8Array, start: number, length: number) {
      // A transfer gives away a whole buffer, and `memory` is more than this part, so the bytes
      // are first copied into a buffer of their own.
      const part = new Uint8Array(memory.subarray(start, start + length));
      tell({ part }, [part.buffer]);
      return length;
    },
  });
  FS.mkdev(path, 0o666, device);
}

addEventListener("message", ({ data: url }: MessageEvent<string>) => {
  transcode(url).then(
    () => tell({ isDone: true }),
    (error: unknown) => tell({ failure: String(error), isFinal: error instanceof Unfit }),
  );
});
