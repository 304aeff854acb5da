/*
 * Brings a given picture into a scene: as the whole view, as a round disc in the sky, or as a
 * thing cut out of its background and stood on a spot. A full view is painted in two layers, so
 * that its lower middle can move apart from the rest. The stars around a picture come from a
 * second scene that is flattened and laid over the first with a hole in it. Most of the shaping is
 * done with composite modes, so the order of the drawing steps matters.
 */
import { createCanvas, type Image } from "@napi-rs/canvas";
import { dab, fade, glow } from "./brushes";
import { clear, mix } from "./colour";
import type { Reference } from "./reference";
import { paintGalaxy } from "./places/space";
import { MARGIN, type Pen, Scene } from "./Scene";
import type { Spot } from "./stage";

/** Mirror images continue the picture beyond the edges. */
function cover(pen: Pen, { width, height }: Scene, image: Image): void {
  // The larger ratio wins, so the picture fills both directions and the surplus is cut evenly. A
  // 1000 by 1000 picture in a 1600 by 900 scene is drawn 1600 by 1600, with 350 lost at the top
  // and at the bottom.
  const scale = Math.max(width / image.width, height / image.height);
  const [wide, high] = [image.width * scale, image.height * scale];
  for (const [flipX, flipY] of [
    [0, null],
    [width, null],
    [null, 0],
    [null, height],
    [null, null],
  ] as const) {
    pen.save();
    // Mirrors around the line x = flipX: a point at x lands on 2 * flipX - x, so the copy meets
    // the picture at the edge without a jump.
    if (flipX !== null) pen.transform(-1, 0, 0, 1, 2 * flipX, 0);
    if (flipY !== null) pen.transform(1, 0, 0, -1, 0, 2 * flipY);
    pen.beginPath();
    pen.rect(0, 0, width, height);
    // The clip is mirrored too. It holds each copy to its own side, as the drawn picture is often
    // larger than the scene and would spill over its neighbours.
    pen.clip();
    pen.drawImage(image, (width - wide) / 2, (height - high) / 2, wide, high);
    pen.restore();
  }
}

export function paintView(scene: Scene, image: Image): Spot {
  paintPicture(scene, image);
  return { foot: scene.height * 0.94, depth: 0.85, ground: "land" };
}

/** Gives a flat picture some depth: its lower middle is painted once more, closer to the camera. */
export function paintPicture(scene: Scene, image: Image): void {
  const { width, height } = scene;
  scene.paint(0.3, (pen) => cover(pen, scene, image));
  scene.paint(
    0.62,
    (pen) => {
      cover(pen, scene, image);
      // Keeps what this layer already holds only where the gradient is opaque. Just the alpha of
      // the colour stops counts.
      pen.globalCompositeOperation = "destination-in";
      const near = pen.createRadialGradient(
        width / 2,
        height * 0.74,
        Math.min(width, height) * 0.16,
        width / 2,
        height * 0.8,
        Math.max(width, height) * 0.52,
      );
      near.addColorStop(0, "#000000ff");
      near.addColorStop(0.55, "#000000cc");
      near.addColorStop(1, "#00000000");
      pen.fillStyle = near;
      pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
      pen.globalCompositeOperation = "source-over";
    },
    { sway: height },
  );
}

/** Surrounds the middle of a picture with stars. */
export function openGalaxy(scene: Scene): void {
  const { width, height, pixels, light, dice } = scene;
  // The second scene shares the dice, so painting its stars also moves the sequence on for
  // whatever is painted later.
  const beyond = new Scene(pixels, light, dice);
  paintGalaxy(beyond);
  const [wide, high] = [width + 2 * MARGIN, height + 2 * MARGIN];
  scene.paint(0.8, (pen) => {
    pen.drawImage(beyond.flatten(), -MARGIN, -MARGIN, wide, high);
    pen.globalCompositeOperation = "destination-in";
    pen.translate(width / 2, height / 2);
    // In these units the picture with its margins runs from -1 to 1 both ways, which turns the
    // round gradient into an oval that fits the format. Corners lie beyond radius 1 and take the
    // last, opaque stop.
    pen.scale(wide / 2, high / 2);
    const opening = pen.createRadialGradient(0, 0, 0.3, 0, 0, 1);
    opening.addColorStop(0, "#00000000");
    opening.addColorStop(0.5, "#000000d0");
    opening.addColorStop(1, "#000000ff");
    pen.fillStyle = opening;
    pen.fillRect(-1, -1, 2, 2);
  });
}

/** Shows a picture as a round disc, like a moon. */
export function hangDisc(scene: Scene, image: Image): void {
  const { width, height, light } = scene;
  const radius = Math.min(width, height) * 0.37;
  const [x, y] = [width / 2, height * 0.36];
  scene.paintBehind(
    0.1,
    (pen) => {
      glow(pen, x, y, radius * 1.9, mix(light.sun, "#ffffff", 0.4), 0.8);
      pen.save();
      pen.beginPath();
      pen.arc(x, y, radius, 0, Math.PI * 2);
      pen.clip();
      // The shorter side of the image spans the disc: with a radius of 300, an 800 by 600 image
      // keeps its size and loses 100 on the left and right.
      const scale = (2 * radius) / Math.min(image.width, image.height);
      pen.drawImage(
        image,
        x - (image.width * scale) / 2,
        y - (image.height * scale) / 2,
        image.width * scale,
        image.height * scale,
      );
      // The clip must end before the rim is drawn, or the outer half of its line would be cut off.
      pen.restore();
      pen.strokeStyle = clear("#fffdf4", 0.85);
      pen.lineWidth = 7;
      pen.beginPath();
      pen.arc(x, y, radius, 0, Math.PI * 2);
      pen.stroke();
    },
    { isApart: true },
  );
}

/**
 * Turns the ground marks into a mask, cuts the thing out with it, tints it with the scene's light
 * and sets it down by its own outline rather than by the borders of its image. The marks must form
 * a square grid, stored row by row, with at least one cell that isn't ground.
 */
export function placeCutout(
  scene: Scene,
  { image, ground }: Extract<Reference, { kind: "thing" }>,
  spot: Spot,
): void {
  const { width, height, light } = scene;
  const side = Math.sqrt(ground.length);
  const mask = createCanvas(side, side);
  const stencil = mask.getContext("2d");
  const marks = stencil.createImageData(side, side);
  // The box starts inside out, so the first cell of the thing sets all four sides. With a side of
  // 8, cell 37 is x 5, y 4.
  let [top, bottom, left, right] = [side, 0, side, 0];
  for (const [at, isGround] of ground.entries()) {
    marks.data[at * 4 + 3] = isGround ? 0 : 255;
    if (isGround) continue;
    const [x, y] = [at % side, Math.floor(at / side)];
    [top, bottom, left, right] = [
      Math.min(top, y),
      Math.max(bottom, y),
      Math.min(left, x),
      Math.max(right, x),
    ];
  }
  stencil.putImageData(marks, 0, 0);
  const cutout = createCanvas(image.width, image.height);
  const knife = cutout.getContext("2d");
  // Softens the steps of the coarse mask once it is stretched: 4 pixels for an image 1200 wide,
  // and at least 1.
  knife.filter = `blur(${Math.max(1, Math.round(image.width / 300))}px)`;
  knife.drawImage(mask, 0, 0, image.width, image.height);
  // Without this reset the image itself would be blurred as well.
  knife.filter = "none";
  knife.globalCompositeOperation = "source-in";
  knife.drawImage(image, 0, 0);
  // Tints only pixels that are already there, so the surroundings of the thing stay transparent.
  knife.globalCompositeOperation = "source-atop";
  knife.fillStyle = clear(mix(light.sun, light.shade, 0.5), light.hour === "night" ? 0.34 : 0.14);
  knife.fillRect(0, 0, image.width, image.height);

  // A thing that is cut off at the lower edge of its own picture also ends at the lower edge of the scene.
  const isCut = bottom > side * 0.95;
  const tall = ((bottom - top) / side) * image.height;
  const wide = ((right - left) / side) * image.width;
  // The tighter limit decides. In a scene 1600 by 1000, an uncut thing 300 wide and 500 tall gets
  // min(4.59, 0.88) = 0.88.
  const scale = Math.min((height * (isCut ? 0.66 : 0.44)) / tall, (width * 0.86) / wide);
  // A cut thing goes 8 below the edge, which hides the cut.
  const foot = isCut ? height + 8 : spot.ground === "air" ? height * 0.66 : spot.foot;
  const x = width / 2 - ((left + right) / 2 / side) * image.width * scale;
  const y = foot - (bottom / side) * image.height * scale;
  scene.paint(0.9, (pen) => {
    // The shadow comes first so that the thing covers its upper part. Cut or floating things touch
    // no ground and get none.
    if (!isCut && spot.ground === "land") {
      pen.fillStyle = fade(pen, foot - 20, foot + 20, [
        [0, clear(light.shade, 0)],
        [0.5, clear(mix(light.shade, "#101020", 0.5), 0.5)],
        [1, clear(light.shade, 0)],
      ]);
      dab(pen, width / 2, foot, wide * scale * 0.52, 18, 0);
    }
    pen.drawImage(cutout, x, y, image.width * scale, image.height * scale);
  });
}
