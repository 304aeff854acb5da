/*
 * Draws a scene's planes in order onto a canvas for one moment and one camera position. Each plane
 * gets its own transform, so that deeper values shift and grow more and the camera seems to move
 * through space. `move` then adds the plane's own motion, and its painted canvas is drawn before
 * its live `draw` callback. Saving and restoring the pen keeps one plane's transform, alpha and
 * blending from leaking into the next.
 */
import { type Canvas, createCanvas } from "@napi-rs/canvas";
import { MARGIN, type Pen, type Plane, type Scene } from "./Scene";

export interface Camera {
  readonly x: number;
  readonly y: number;
  readonly zoom: number;
}

const STILL: Camera = { x: 0, y: 0, zoom: 0 };

export function render(scene: Scene, canvas: Canvas, seconds = 0, camera = STILL): void {
  const pen = canvas.getContext("2d");
  const { width, height, scale } = scene;
  for (const plane of scene.planes) {
    const { depth, motion } = plane;
    const { x, y, zoom } = motion.isFixed ? STILL : camera;
    // With zoom 0.1, a plane of depth 0 grows by 2% and one of depth 1 by 12%.
    const closer = 1 + zoom * (0.2 + depth);
    pen.save();
    // Shows the middle of the scene on a smaller canvas.
    pen.translate(
      (canvas.width - scene.pixels.width) / 2,
      (canvas.height - scene.pixels.height) / 2,
    );
    pen.scale(scale, scale);
    pen.translate(width / 2 - x * depth, height / 2 - y * depth);
    pen.scale(closer, closer);
    pen.translate(-width / 2, -height / 2);
    move(pen, plane, seconds);
    if (motion.shines) pen.globalCompositeOperation = "lighter";
    if (plane.canvas) drawPlane(pen, scene, plane, plane.canvas, seconds);
    plane.draw?.(pen, seconds);
    pen.restore();
  }
}

function move(pen: Pen, { motion }: Plane, seconds: number): void {
  const { drift, bob, sway, shines } = motion;
  if (drift) pen.translate(drift * seconds, 0);
  if (sway) {
    // Shearing around y = `sway` keeps that line still while points above it swing: 500 units up,
    // by at most 3 units.
    pen.translate(0, sway);
    pen.transform(1, 0, 0.006 * Math.sin(seconds * 1.3), 1, 0, 0);
    pen.translate(0, -sway);
  }
  if (bob) {
    const [x, y] = bob;
    pen.translate(x, y + 3.5 * Math.sin(seconds * 1.1));
    pen.rotate(0.012 * Math.sin(seconds * 0.9));
    pen.translate(-x, -y);
  }
  // The product of two cosines gives an uneven flicker between 0.86 and 1.
  if (shines) pen.globalAlpha = 0.93 + 0.07 * Math.cos(seconds * 5) * Math.cos(seconds * 3.1);
}

function drawPlane(
  pen: Pen,
  { width, height }: Scene,
  { motion }: Plane,
  canvas: Canvas,
  seconds: number,
): void {
  const [wide, high] = [width + 2 * MARGIN, height + 2 * MARGIN];
  if (motion.ripple === undefined || seconds === 0) {
    pen.drawImage(canvas, -MARGIN, -MARGIN, wide, high);
    return;
  }
  // Draws the water in strips that shift sideways.
  const perUnit = canvas.height / high;
  for (let y = motion.ripple; y < height + MARGIN;) {
    const share = (y - motion.ripple) / (height - motion.ripple);
    const strip = 3 + share * 7;
    const phase = y / (3 + share * 16);
    // Subtracting `Math.sin(phase)` makes the shift 0 at the start, so the motion begins exactly
    // at the still picture. Strips grow from 3 to 10 units towards the bottom, and the movement
    // grows with them.
    const shift = (1 + share * 7) * (Math.sin(seconds * 2.1 + phase) - Math.sin(phase));
    // Each strip is drawn 0.6 units taller than its step, so the next one overlaps it and no seams
    // show.
    pen.drawImage(
      canvas,
      0,
      (y + MARGIN) * perUnit,
      canvas.width,
      strip * perUnit,
      -MARGIN + shift,
      y,
      wide,
      strip + 0.6,
    );
    y += strip;
  }
}

export function still(scene: Scene): Canvas {
  const canvas = createCanvas(scene.pixels.width, scene.pixels.height);
  render(scene, canvas);
  return canvas;
}
