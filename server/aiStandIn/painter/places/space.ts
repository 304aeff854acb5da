/*
 * Paints a galaxy with twinkling stars, two planets and a rocky foreground. The galaxy step picks
 * the three-colour palette and a noise offset and returns both, and the ground and mountains reuse
 * them so that the landscape matches the sky. Planets are solid sculptures coloured by a function
 * of the surface point.
 */
import { MARGIN, Scene } from "../Scene";
import { Sculpture } from "../Sculpture";
import { dab, glow, texture } from "../brushes";
import { type Rgb, clear, mix, mixRgb, rgbOf, soft } from "../colour";
import { paintMountains } from "../land";
import { ball } from "../solids";
import { type Spot, place } from "../stage";

export function paintGalaxy(scene: Scene) {
  const { dice, width, height, noise } = scene;
  const [deep, cloud, bright] = dice.pick([
    ["#0a0a24", "#5b3f9c", "#f08cb4"],
    ["#06121f", "#1f6f86", "#8fe3d0"],
    ["#140a22", "#7a3a7c", "#ffb27a"],
  ] as const);
  const [dark, mid, light] = [deep, cloud, bright].map(rgbOf) as [Rgb, Rgb, Rgb];
  const start = dice.between(0, 99);
  scene.paint(0, (pen) =>
    texture(
      pen,
      { x: -MARGIN, y: -MARGIN, width: width + 2 * MARGIN, height: height + 2 * MARGIN },
      0.4,
      (x, y, out, at) => {
        // The bright band is a slanted strip, rising to the right through the centre at 0.35 of
        // the height. It is 1 on its axis and reaches 0 at 0.4 of the height above or below.
        const band =
          1 - Math.min(1, Math.abs((y - height * 0.35 + (x - width / 2) * 0.5) / (height * 0.4)));
        // With noise at 0.5, gas is 0.78 on the band's axis and 0.33 outside it. Both blends meet
        // at the middle colour at 0.55, so there is no visible step.
        const gas = noise.layered(x / 330 + start, y / 260, 6) * 1.5 - 0.42 + band * 0.45;
        const colour =
          gas < 0.55
            ? mixRgb(dark, mid, soft(0, 0.55, gas))
            : mixRgb(mid, light, soft(0.55, 1.25, gas));
        [out[at], out[at + 1], out[at + 2]] = colour;
        out[at + 3] = 255;
      },
    ),
  );
  // The stars are drawn up once, outside the animation, so they keep their places and only their
  // brightness changes. The sixth power keeps most of them tiny.
  const stars = Array.from({ length: 420 }, () => ({
    x: dice.between(-MARGIN, width + MARGIN),
    y: dice.between(-MARGIN, height),
    size: 0.6 + 2.6 * dice.roll() ** 6,
  }));
  scene.animate(0.02, (pen, seconds) => {
    for (const { x, y, size } of stars) {
      // Brightness swings between 0.2 and 1 about every 3.7 seconds, with x as the phase so that
      // stars don't blink together.
      pen.fillStyle = clear("#fffaf0", 0.6 + 0.4 * Math.sin(seconds * 1.7 + x));
      dab(pen, x, y, size, size, 0);
      if (size > 2.3) glow(pen, x, y, size * 8, "#bcd3ff", 0.5);
    }
  });
  return { deep, cloud, bright, start };
}

export function space(scene: Scene): Spot {
  const { dice, width, height, noise } = scene;
  const { deep, cloud, bright, start } = paintGalaxy(scene);
  // Expects at least two colours, since the surface blends neighbouring pairs and the halo uses
  // the second.
  const planet = (
    x: number,
    y: number,
    radius: number,
    colours: readonly string[],
    hasRing: boolean,
  ) => {
    const bands = colours.map(rgbOf);
    const sculpture = new Sculpture().add(
      {
        colour: (px, py, pz) => {
          // The noise changes faster with height than sideways, which stretches it into horizontal
          // stripes; the height term shifts the colours from one pole to the other.
          const at =
            (noise.layered(px / radius + start, py / (radius * 0.3) + pz / radius, 4) +
              py / radius / 3 +
              0.35) *
            (bands.length - 1);
          // Clamping keeps the next index valid. With three colours, 1.4 blends the second and
          // third, and 2.6 still uses that pair.
          const from = Math.max(0, Math.min(bands.length - 2, Math.floor(at)));
          return mixRgb(bands[from]!, bands[from + 1]!, soft(0, 1, at - from));
        },
      },
      ball([0, 0, 0], radius),
    );
    if (hasRing)
      sculpture.add(
        {
          // The ring's stripes depend on distance from the planet's axis, so they form circles.
          colour: (px, _y, pz) =>
            mixRgb(
              rgbOf("#f3dcb8"),
              rgbOf("#a8827a"),
              0.5 + 0.5 * Math.sin(Math.hypot(px, pz) * 0.4),
            ),
        },
        { ...flatRing(radius * 1.4, radius * 1.95) },
      );
    scene.paint(0.1, (pen) => glow(pen, x, y, radius * 2, colours[1]!, 0.5), { shines: true });
    place(scene, sculpture, {
      x,
      foot: y,
      depth: 0.96,
      ground: "air",
      size: 1,
      view: { pitch: 0.35, yaw: 0.2 },
      motion: { drift: 1 },
    });
  };
  planet(
    width * dice.between(0.3, 0.7),
    height * dice.between(0.24, 0.36),
    Math.min(width, height) * dice.between(0.15, 0.22),
    dice.pick([
      ["#8a4a3c", "#e8a05f", "#ffe0a8"],
      ["#2f5f8a", "#7fc0d8", "#f0f8f2"],
      ["#5a3a7c", "#c07fb8", "#ffd6d0"],
    ]),
    dice.chance(0.65),
  );
  planet(
    width * dice.pick([0.12, 0.87]),
    height * dice.between(0.5, 0.6),
    48,
    ["#55607a", "#a9b6c8", "#ffffff"],
    false,
  );
  paintMountains(scene, {
    depth: 0.5,
    foot: height * 0.82,
    rise: height * 0.13,
    colour: cloud,
    roughness: 0.8,
  });
  const [shade, sun] = [rgbOf(mix(deep, cloud, 0.5)), rgbOf(mix(cloud, bright, 0.65))];
  const ground = (x: number) => height * 0.82 + 22 * Math.sin(x / 260 + start);
  scene.paint(0.78, (pen) =>
    texture(
      pen,
      { x: -MARGIN, y: height * 0.78, width: width + 2 * MARGIN, height: height * 0.22 + MARGIN },
      0.6,
      (x, y, out, at) => {
        const rock = (atX: number) => noise.layered(atX / 90, y / 30, 4);
        // The noise difference over 5 pixels acts as a slope, so one flank of a rock is lit and
        // the other dark: a difference of 0.05 adds 0.35. The last term darkens the ground towards
        // the viewer.
        const lit = 0.55 + (rock(x) - rock(x + 5)) * 7 - (y - ground(x)) / (height * 0.5);
        [out[at], out[at + 1], out[at + 2]] = mixRgb(shade, sun, Math.max(0, Math.min(1, lit)));
        // Alpha rises over the first 3 pixels below the ground line, which softens the horizon's
        // edge.
        out[at + 3] = 255 * soft(0, 3, y - ground(x));
      },
    ),
  );
  return { foot: scene.low(0.9), depth: 0.95, ground: "land" };
}

function flatRing(inner: number, outer: number) {
  return {
    centre: [0, 0, 0] as const,
    reach: outer,
    // Signed distance to a flat ring: negative inside, positive outside. With radii 140 and 195, a
    // point at radius 100 in the ring's plane is 40 from it and returns 36 after the 0.9 scaling,
    // which shortens the result without changing its sign.
    distance(x: number, y: number, z: number) {
      const out = Math.hypot(x, z);
      return Math.max(Math.abs(y) - 1.2, inner - out, out - outer) * 0.9;
    },
  };
}
