/*
 * Gives some residents a photographic avatar in two steps. addSampleAvatars writes the URL into
 * the accounts; storeSampleAvatars draws the pictures that storage still lacks. Both derive the
 * place from keyOf, so the URL is known before the file exists.
 */
import { createCanvas, loadImage } from "@napi-rs/canvas";
import type { Backend } from "../Backend";
import { Dice } from "../media/Dice";
import { folderOf, urlOf } from "../storage/ObjectStorage";
import { residentNamed } from "./people";

const PHOTOGRAPHED = [
  "陈屿",
  "苏小满",
  "周一鸣",
  "江南的阿远",
  "老方的厨房",
  "顾小北",
  "何以秋",
  "阮青禾",
];

/** The size to which the app crops an avatar. */
const SIDE = 720;
/**
 * Half of this is the furthest that grain moves a colour from middle grey.
 */
const GRAIN = 44;
const GRAIN_SIDE = 240;

const keyOf = (id: string) => `${folderOf(id)}avatar.png`;

export function addSampleAvatars({ accounts }: Backend): void {
  for (const { id } of PHOTOGRAPHED.map(residentNamed))
    accounts.change(accounts.get(id)!, { avatarUrl: urlOf(keyOf(id)) });
}

export async function storeSampleAvatars({ accounts, storage }: Backend): Promise<void> {
  // Someone whose avatar has since changed no longer has this URL and is left out, as is anyone
  // whose file is already stored.
  const missing = PHOTOGRAPHED.map(residentNamed).filter(
    ({ id }) => accounts.get(id)?.avatarUrl.endsWith(keyOf(id)) && !storage.has(keyOf(id)),
  );
  if (missing.length === 0) return;
  const grain = drawGrain();
  const store = async ({ id, face }: (typeof missing)[number]) =>
    storage.add(keyOf(id), "image/png", await photograph(face, grain));
  await Promise.all(missing.map(store));
}

async function photograph(face: string, grain: ReturnType<typeof drawGrain>): Promise<Uint8Array> {
  const picture = await loadImage(new URL(`../media/pictures/${face}.webp`, import.meta.url));
  const canvas = createCanvas(SIDE, SIDE);
  const context = canvas.getContext("2d");
  // The clip has to be set before anything is drawn; it keeps the corners outside the circle
  // transparent.
  context.arc(SIDE / 2, SIDE / 2, SIDE / 2, 0, 2 * Math.PI);
  context.clip();
  context.drawImage(picture, 0, 0, SIDE, SIDE);
  // Overlay leaves the picture nearly as it is where the grain is middle grey, and lightens or
  // darkens it elsewhere.
  context.globalCompositeOperation = "overlay";
  context.fillStyle = context.createPattern(grain, "repeat")!;
  context.fillRect(0, 0, SIDE, SIDE);
  return canvas.encode("png");
}

function drawGrain() {
  const dice = new Dice("grain");
  const canvas = createCanvas(GRAIN_SIDE, GRAIN_SIDE);
  const context = canvas.getContext("2d");
  const image = context.createImageData(GRAIN_SIDE, GRAIN_SIDE);
  // Every fourth byte is alpha and stays opaque. The others lie between 128 - 22 = 106 and 128 +
  // 22 = 150.
  for (let at = 0; at < image.data.length; at++)
    image.data[at] = at % 4 === 3 ? 255 : 128 + dice.between(-GRAIN, GRAIN) / 2;
  context.putImageData(image, 0, 0);
  return canvas;
}
