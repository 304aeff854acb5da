/*
 * Joins clips into one film and lays sound under them. The exported functions only choose the
 * audio options; `assemble` puts clips, list and sounds into ffmpeg's file system under the names
 * those options use. The video is copied as it is, so the clips must be encoded alike.
 */
import { type Ffmpeg, loadFfmpeg, run } from "./ffmpeg";
import { SAMPLES_PER_SECOND } from "./sound";

const LIST = "-f concat -safe 0 -i list";
const PCM = `-f f32le -ar ${SAMPLES_PER_SECOND} -ac 2 -i sound`;
const OUT = `-map 0:v -c:v copy -c:a aac -b:a 112k -ar ${SAMPLES_PER_SECOND} -movflags +faststart film.mp4`;

export function joinParts(
  parts: readonly Uint8Array[],
  sound: Float32Array,
  voice?: Uint8Array,
): Promise<Uint8Array> {
  if (!voice) return assemble(parts, { sound }, `${LIST} ${PCM} -map 1:a -shortest ${OUT}`);
  // Inputs count in the order of the command: clips 0, sound 1, voice 2. The ambience drops to 35
  // percent, and the mix lasts as long as it does.
  const mix =
    "[1:a]volume=0.35[low];[low][2:a]amix=duration=first:normalize=0[mix] -map [mix] -shortest";
  return assemble(parts, { sound, voice }, `${LIST} ${PCM} -i voice -filter_complex ${mix} ${OUT}`);
}

export function joinFilms(films: readonly Uint8Array[], sound: Float32Array): Promise<Uint8Array> {
  // Mixes with the films' own sound, so the films need an audio track, unlike the parts above.
  const mix = "[0:a][1:a]amix=duration=first:normalize=0[mix] -map [mix]";
  return assemble(films, { sound }, `${LIST} ${PCM} -filter_complex ${mix} ${OUT}`);
}

async function assemble(
  parts: readonly Uint8Array[],
  sounds: Readonly<Record<string, Float32Array | Uint8Array>>,
  options: string,
): Promise<Uint8Array> {
  const ffmpeg = await loadFfmpeg();
  const names = parts.map((_, index) => `${index}.mp4`);
  const files: Record<string, Uint8Array | string> = {
    list: names.map((name) => `file ${name}`).join("\n"),
    ...Object.fromEntries(names.map((name, index) => [name, parts[index]!])),
  };
  // Views the same memory as bytes. Passing the Float32Array itself would turn each sample into
  // one small integer.
  for (const [name, { buffer, byteOffset, byteLength }] of Object.entries(sounds))
    files[name] = new Uint8Array(buffer, byteOffset, byteLength);
  return withFiles(ffmpeg, files, () => run(ffmpeg, options));
}

function withFiles(
  { FS }: Ffmpeg,
  files: Readonly<Record<string, Uint8Array | string>>,
  work: () => void,
): Uint8Array {
  for (const [name, content] of Object.entries(files)) FS.writeFile(name, content);
  try {
    work();
    return FS.readFile("film.mp4");
  } finally {
    // Runs after a failure too, so that the inputs don't stay in ffmpeg's memory.
    for (const name of Object.keys(files)) FS.unlink(name);
  }
}
