/*
 * Renders one part of a film and encodes it as a clip of its own. Frames are painted on a canvas,
 * converted to YUV in one large buffer and handed to ffmpeg through its virtual file system. Time,
 * camera and fade depend on the frame's place in the whole film, so parts can be made separately
 * and still fit together.
 */
import { setImmediate } from "node:timers/promises";
import { createCanvas } from "@napi-rs/canvas";
import { Dice } from "../../media/Dice";
import type { Size } from "../../media/svg";
import { loadFfmpeg, run } from "./ffmpeg";
import { FRAMES_PER_PART, FRAMES_PER_SECOND } from "./pace";
import { type Camera, render } from "./render";
import type { Scene } from "./Scene";

export function travelOf(words: string, seed: string): Camera {
  const dice = new Dice(seed);
  const side = dice.chance(0.5) ? 1 : -1;
  // The first match wins, so words with both 固定 and 推 keep the camera almost still.
  if (/镜头不动|固定|定格/.test(words)) return { x: 0, y: 0, zoom: 0.015 };
  if (/横移|平移|环绕|跟随|掠过/.test(words)) return { x: side * 42, y: 0, zoom: 0.05 };
  if (/上升|升起|仰/.test(words)) return { x: 0, y: -40, zoom: 0.05 };
  if (/推/.test(words)) return { x: 0, y: 0, zoom: 0.14 };
  return dice.pick([
    { x: side * 30, y: 0, zoom: 0.06 },
    { x: 0, y: 0, zoom: 0.11 },
    { x: side * 14, y: -16, zoom: 0.08 },
  ]);
}

export interface Shot {
  readonly scene: Scene;
  /** If given, `scene` fades into this one, from about the middle of the film. */
  readonly ending?: Scene | undefined;
  readonly travel: Camera;
  readonly pixels: Size;
  readonly frames: number;
}

export async function filmPart(
  { scene, ending, travel, pixels, frames }: Shot,
  part: number,
): Promise<Uint8Array> {
  const ffmpeg = await loadFfmpeg();
  const { width, height } = pixels;
  const canvas = createCanvas(width, height);
  const pen = canvas.getContext("2d");
  const over = ending && createCanvas(width, height);
  // The last part may be shorter. A part that starts after `frames` would give a negative buffer
  // size, which throws.
  const [from, to] = [part * FRAMES_PER_PART, Math.min(frames, (part + 1) * FRAMES_PER_PART)];
  const frameSize = width * height * 1.5;
  const raw = new Uint8Array(frameSize * (to - from));
  for (let frame = from; frame < to; frame++) {
    const share = frame / frames;
    const seconds = frame / FRAMES_PER_SECOND;
    // Starts gently and is still moving at the end: halfway through, 0.25 * 1.3 = 0.325 of the
    // travel is done.
    render(scene, canvas, seconds, moved(travel, share ** 2 * (1.6 - 0.6 * share)));
    const turn = Math.min(1, Math.max(0, (share - 0.45) / 0.4));
    if (ending && over && turn > 0) {
      // The way is negative until the last frame, where it becomes 0, so the film comes to rest
      // exactly on the ending's own framing.
      render(ending, over, 0, moved(travel, (share - (frames - 1) / frames) * 0.8));
      pen.globalAlpha = turn * turn * (3 - 2 * turn);
      pen.drawImage(over, 0, 0);
      pen.globalAlpha = 1;
    }
    toYuv(canvas.data(), width, height, raw.subarray((frame - from) * frameSize));
    // Lets the event loop turn, since the drawing library frees memory only then.
    await setImmediate();
  }
  ffmpeg.FS.writeFile("frames", raw, { canOwn: true });
  // A part starts with a key frame and has no B-frames, and the time base is fixed, because
  // joinClips.ts later copies the video without encoding it again.
  run(
    ffmpeg,
    `-f rawvideo -pix_fmt yuv420p -s ${width}x${height} -r ${FRAMES_PER_SECOND} -i frames ` +
      `-c:v libx264 -preset superfast -crf 22 -g ${FRAMES_PER_PART} -bf 0 -colorspace smpte170m ` +
      "-video_track_timescale 12288 part.mp4",
  );
  ffmpeg.FS.unlink("frames");
  return ffmpeg.FS.readFile("part.mp4");
}

const moved = ({ x, y, zoom }: Camera, way: number): Camera => ({
  x: x * way,
  y: y * way,
  zoom: zoom * way,
});

/** Width and height must be even. */
function toYuv(rgba: Uint8Array, width: number, height: number, out: Uint8Array): void {
  const pixels = width * height;
  // The planes lie one after another: full-size Y, then U and V with a quarter of the pixels each,
  // hence the 1.5 bytes per pixel above.
  let [at, u, v] = [0, pixels, pixels * 1.25];
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++, at++) {
      const red = rgba[at * 4]!;
      const green = rgba[at * 4 + 1]!;
      const blue = rgba[at * 4 + 2]!;
      // 4224 is 16 * 256 plus 128 for rounding; white gives 60324 >> 8 = 235.
      out[at] = (66 * red + 129 * green + 25 * blue + 4224) >> 8;
      if (y & 1 || x & 1) continue;
      out[u++] = (-38 * red - 74 * green + 112 * blue + 32896) >> 8;
      out[v++] = (112 * red - 94 * green - 18 * blue + 32896) >> 8;
    }
}
