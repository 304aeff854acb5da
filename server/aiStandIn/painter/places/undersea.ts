/*
 * Builds an underwater scene from back to front: a gradient of water with a glow at the surface,
 * slanting light beams, three ridges with branching plants, and rising bubbles. Random choices
 * come from the scene's dice, so the order of the rolls shapes the result. The returned spot tells
 * the caller where a figure belongs; its ground is "air", so figures float at mid-height instead
 * of standing on the seabed.
 */
import { MARGIN, Scene } from "../Scene";
import { fade, glow } from "../brushes";
import { clear, mix } from "../colour";
import type { Spot } from "../stage";

export function undersea(scene: Scene): Spot {
  const { dice, width, height, noise } = scene;
  scene.paint(0, (pen) => {
    pen.fillStyle = fade(pen, 0, height, [
      [0, "#a8ecdf"],
      [0.2, "#45b5c4"],
      [0.6, "#1a6a94"],
      [1, "#0b2f5c"],
    ]);
    pen.fillRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN);
    glow(pen, width * 0.5, -40, height * 0.6, "#f4fff0", 0.9);
  });
  scene.paint(
    0.3,
    (pen) => {
      for (let beam = 0; beam < 11; beam++) {
        const x = width * dice.between(0.1, 0.9);
        // Beams fan out from the middle: at x = 0.9 of the width the foot shifts outwards by 0.36
        // of the width, while at the centre it doesn't shift.
        const lean = (x - width / 2) * 0.9;
        const wide = dice.between(10, 60);
        pen.fillStyle = fade(pen, 0, height * 0.85, [
          [0, clear("#d8fff0", 0.2)],
          [1, clear("#d8fff0", 0)],
        ]);
        pen.beginPath();
        pen.moveTo(x, -MARGIN);
        pen.lineTo(x + wide, -MARGIN);
        pen.lineTo(x + wide * 2.6 + lean, height * 0.85);
        pen.lineTo(x - wide + lean, height * 0.85);
        pen.fill();
      }
    },
    { shines: true, drift: 3 },
  );
  for (const [index, colour] of ["#2a7ea0", "#1c5f88", "#143f6c"].entries()) {
    // A separate noise offset for each ridge keeps the three outlines from being copies of each
    // other.
    const start = dice.between(0, 99);
    const line = (x: number) =>
      height * (0.76 + index * 0.08) - 120 * noise.layered(x / 190 + start, 4, 4) + 50;
    scene.paint(
      0.3 + index * 0.22,
      (pen) => {
        pen.fillStyle = fade(pen, height * 0.66, height, [
          [0, colour],
          [1, mix(colour, "#061a3c", 0.7)],
        ]);
        pen.beginPath();
        pen.moveTo(-MARGIN, height + MARGIN);
        for (let x = -MARGIN; x <= width + MARGIN; x += 5) pen.lineTo(x, line(x));
        pen.lineTo(width + MARGIN, height + MARGIN);
        pen.fill();
        for (let plant = 0; plant < 16; plant++) {
          const x = dice.between(-30, width + 30);
          // The share passed to `mix` falls from 0.62 to 0.36 to 0.10, so plants on the back ridge
          // sink into its colour and those on the front one stand out.
          const tone = mix(
            dice.pick(["#e8636f", "#f29a5a", "#b45fa8", "#3fa88c", "#f2c46a"]),
            colour,
            0.62 - index * 0.26,
          );
          const size = (30 + index * 34) * dice.between(0.6, 1.4);
          for (let arm = 0; arm < 9; arm++) {
            // Nine arms spread around straight up, from 0.8 radians on one side to 0.8 on the
            // other.
            const angle = -Math.PI / 2 + (arm - 4) * 0.2;
            pen.strokeStyle = mix(tone, "#ffffff", arm % 3 === 0 ? 0.22 : 0);
            pen.lineWidth = size * 0.1;
            pen.lineCap = "round";
            pen.beginPath();
            // Starts 12 units below the ridge line so that the stem looks rooted even on a slope.
            pen.moveTo(x, line(x) + 12);
            pen.quadraticCurveTo(
              x + Math.cos(angle) * size * 0.3,
              line(x) - size * 0.6,
              x + Math.cos(angle) * size,
              line(x) + Math.sin(angle) * size * dice.between(0.8, 1.2),
            );
            pen.stroke();
          }
        }
      },
      { sway: height },
    );
  }
  // Rolled once, outside the callback, so that each bubble keeps its path from frame to frame.
  const bubbles = Array.from({ length: 46 }, () => ({
    x: dice.between(0, width),
    y: dice.between(0, height),
    size: dice.between(2, 10),
    pace: dice.between(20, 60),
  }));
  scene.animate(0.7, (pen, seconds) => {
    for (const { x, y, size, pace } of bubbles) {
      // `%` keeps the sign in JavaScript, hence the second step: with height 1000, y 100 and pace
      // 50, after 4 seconds -100 becomes 900, so the bubble re-enters at the bottom.
      const atY = (((y - seconds * pace) % height) + height) % height;
      pen.strokeStyle = clear("#e4fffa", 0.6);
      pen.lineWidth = 1.4;
      pen.beginPath();
      // An end angle of 7 exceeds a full turn (about 6.28), which closes the circle.
      pen.arc(x + Math.sin(seconds + y) * 6, atY, size, 0, 7);
      pen.stroke();
    }
  });
  return { foot: height * 0.5, depth: 0.97, ground: "air" };
}
