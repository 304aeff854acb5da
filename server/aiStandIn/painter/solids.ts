/** Roughly the distance from a point to a surface, negative inside. */
export type Distance = (x: number, y: number, z: number) => number;
export type Point = readonly [x: number, y: number, z: number];

/** A form in space: x to the right, y up, z to the front. */
export interface Solid {
  /**
   * Expects a point in the same space as `centre`. Several forms below return estimates, so only
   * the sign and the rough size can be relied on.
   */
  readonly distance: Distance;
  /** The centre and radius of a ball around the whole form, so that distant forms can be skipped. */
  readonly centre: Point;
  /**
   * Has to enclose the whole form, since parts outside the ball could be skipped.
   */
  readonly reach: number;
}

/**
 * A single radius gives an exact distance, three radii along the axes an estimate for an
 * ellipsoid.
 */
export function ball(centre: Point, radius: number | Point): Solid {
  const [x0, y0, z0] = centre;
  if (typeof radius === "number")
    return {
      centre,
      reach: radius,
      distance: (x, y, z) => Math.sqrt((x - x0) ** 2 + (y - y0) ** 2 + (z - z0) ** 2) - radius,
    };
  const [a, b, c] = radius;
  const least = Math.min(a, b, c);
  return {
    centre,
    reach: Math.max(a, b, c),
    distance(x, y, z) {
      const px = (x - x0) / a;
      const py = (y - y0) / b;
      const pz = (z - z0) / c;
      const from = Math.sqrt(px * px + py * py + pz * pz);
      const gx = px / a;
      const gy = py / b;
      const gz = pz / c;
      const slope = Math.sqrt(gx * gx + gy * gy + gz * gz);
      // Divides by how fast the scaled distance grows at this point, which turns it back into real
      // units. With radii 2, 1, 1 and a point 4 to the right, this is 2 * 1 / 1 = 2. At the centre
      // the slope is 0, so the smallest radius is used instead of 0 / 0.
      return slope < 1e-9 ? -least : (from * (from - 1)) / slope;
    },
  };
}

/**
 * A rod with round ends, whose radius changes evenly from `radius` at `from` to `endRadius` at
 * `to`.
 */
export function rod(from: Point, to: Point, radius: number, endRadius = radius): Solid {
  const [ax, ay, az] = from;
  const [bx, by, bz] = [to[0] - ax, to[1] - ay, to[2] - az];
  // If both ends coincide, the tiny value avoids 0 / 0, and the rod becomes a ball of the first
  // radius.
  const squared = bx * bx + by * by + bz * bz || 1e-9;
  return {
    centre: [ax + bx / 2, ay + by / 2, az + bz / 2],
    reach: Math.sqrt(squared) / 2 + Math.max(radius, endRadius),
    distance(x, y, z) {
      const [px, py, pz] = [x - ax, y - ay, z - az];
      // The nearest place on the axis, as a share of its length. Limiting it to 0 to 1 is what
      // makes the ends round.
      const along = Math.min(1, Math.max(0, (px * bx + py * by + pz * bz) / squared));
      const [dx, dy, dz] = [px - bx * along, py - by * along, pz - bz * along];
      return Math.sqrt(dx * dx + dy * dy + dz * dz) - radius - (endRadius - radius) * along;
    },
  };
}

/** `half` is half the width, height and depth, and `round` the radius of the edges. */
export function block(centre: Point, half: Point, round = 0): Solid {
  const [x0, y0, z0] = centre;
  // The core shrinks by `round`, which `distance` adds again on all sides, so the outer size stays
  // as given. `round` must not exceed the smallest half.
  const [a, b, c] = [half[0] - round, half[1] - round, half[2] - round];
  return {
    centre,
    reach: Math.hypot(...half),
    distance(x, y, z) {
      const [dx, dy, dz] = [Math.abs(x - x0) - a, Math.abs(y - y0) - b, Math.abs(z - z0) - c];
      const [ox, oy, oz] = [Math.max(dx, 0), Math.max(dy, 0), Math.max(dz, 0)];
      // The first part counts only outside the core and the second only inside. With a half of 5
      // and a round of 1, a point 7 to the right gives 3 - 1 = 2, and the centre gives -4 - 1 =
      // -5.
      return Math.sqrt(ox * ox + oy * oy + oz * oz) + Math.min(0, Math.max(dx, dy, dz)) - round;
    },
  };
}

/** An upright cylinder, whose top may be narrower or wider. `half` is half its height. */
export function drum(
  centre: Point,
  radius: number,
  half: number,
  round = 0,
  topRadius = radius,
): Solid {
  const [x0, y0, z0] = centre;
  // The radius lost per unit of height. With 3 below, 1 on top and a half of 2 this is 0.5, so the
  // radius is 2 in the middle and 1 at the top. `half` must not be 0.
  const slant = (radius - topRadius) / (2 * half);
  // Turns a horizontal distance from the slanted side into one at right angles to it.
  const steep = 1 / Math.sqrt(1 + slant * slant);
  const middle = (radius + topRadius) / 2;
  return {
    centre,
    reach: Math.hypot(Math.max(radius, topRadius), half),
    distance(x, y, z) {
      const up = y - y0;
      const side = (Math.hypot(x - x0, z - z0) - middle + slant * up) * steep + round;
      const end = Math.abs(up) - half + round;
      const [a, b] = [Math.max(side, 0), Math.max(end, 0)];
      return Math.sqrt(a * a + b * b) + Math.min(0, Math.max(side, end)) - round;
    },
  };
}

/** A ring that lies flat. */
export function ring(centre: Point, radius: number, thickness: number): Solid {
  const [x0, y0, z0] = centre;
  return {
    centre,
    reach: radius + thickness,
    // The inner term is the distance from the circle seen from above, the outer one adds the
    // height. With a radius of 5 and a thickness of 1, a point 8 to the right gives 3 - 1 = 2.
    distance: (x, y, z) => Math.hypot(Math.hypot(x - x0, z - z0) - radius, y - y0) - thickness,
  };
}

/**
 * Turns a form around a point: first to the right or left (`yaw`), then forwards (`pitch`), then sideways
 * (`roll`).
 */
export function turned(solid: Solid, around: Point, { yaw = 0, pitch = 0, roll = 0 }): Solid {
  // A positive yaw turns the front to the right, a positive pitch tips the top to the front, and a
  // positive roll tips it to the left.
  const [x0, y0, z0] = around;
  const [cy, sy, cp, sp, cr, sr] = [
    Math.cos(yaw),
    Math.sin(yaw),
    Math.cos(pitch),
    Math.sin(pitch),
    Math.cos(roll),
    Math.sin(roll),
  ];
  // The centre is turned along with the form, so that the enclosing ball still fits. Its radius
  // needs no change.
  const [dx, dy, dz] = [solid.centre[0] - x0, solid.centre[1] - y0, solid.centre[2] - z0];
  const [ax, az] = [cy * dx + sy * dz, -sy * dx + cy * dz];
  const [by, bz] = [cp * dy - sp * az, sp * dy + cp * az];
  const [cx, cyy] = [cr * ax - sr * by, sr * ax + cr * by];
  return {
    centre: [cx + x0, cyy + y0, bz + z0],
    reach: solid.reach,
    distance(x, y, z) {
      // Instead of turning the form, the point is turned back, so the steps run in reverse: roll,
      // pitch, then yaw. Changing an angle's sign or the order here requires the same change for
      // the centre above.
      const [px, py, pz] = [x - x0, y - y0, z - z0];
      const [rx, ry] = [cr * px + sr * py, -sr * px + cr * py];
      const [qy, qz] = [cp * ry + sp * pz, -sp * ry + cp * pz];
      return solid.distance(cy * rx - sy * qz + x0, qy + y0, sy * rx + cy * qz + z0);
    },
  };
}

/**
 * Cuts `hole` out of `solid`. Cutting never enlarges a form, so the ball of `solid` still encloses
 * the result.
 */
export function without(solid: Solid, hole: Solid): Solid {
  return {
    ...solid,
    distance: (x, y, z) => Math.max(solid.distance(x, y, z), -hole.distance(x, y, z)),
  };
}

/**
 * Keeps only what lies in both forms. The ball comes from `solid`, so passing the smaller form
 * first gives the tighter one.
 */
export function within(solid: Solid, other: Solid): Solid {
  return {
    ...solid,
    distance: (x, y, z) => Math.max(solid.distance(x, y, z), other.distance(x, y, z)),
  };
}

/** A roof over a rectangle, whose sides sag like cloth and whose corners are turned up. */
export function roof(
  centre: Point,
  halfWidth: number,
  halfDepth: number,
  rise: number,
  lift = 0.22,
): Solid {
  const [x0, y0, z0] = centre;
  const thickness = rise * 0.055;
  return {
    centre: [x0, y0 + rise / 2, z0],
    reach: Math.hypot(halfWidth, halfDepth, rise / 2) * 1.05,
    distance(x, y, z) {
      const across = Math.abs(x - x0) / halfWidth;
      const deep = Math.abs(z - z0) / halfDepth;
      // 0 in the middle and 1 at the eaves, where the larger of the two shares decides, as on a
      // pyramid.
      const out = Math.min(1.1, Math.max(across, deep));
      // The power makes the slopes sag: with a rise of 100, halfway out lies at about 34 instead
      // of 50. The lift depends on both shares together, so it raises corners by 22 but leaves the
      // middle of each eave at 0.
      const surface =
        y0 + rise * (Math.max(0, 1 - out) ** 1.55 + lift * Math.min(1.2, across * deep) ** 4);
      const steep = 1 / Math.sqrt(1 + (rise / Math.min(halfWidth, halfDepth)) ** 2);
      const off = (Math.abs(y - surface) - thickness) * steep;
      const beyond = Math.max((across - 1) * halfWidth, (deep - 1) * halfDepth);
      // Near the middle the surface is steeper than `steep` assumes, so this is an estimate, which
      // 0.9 lowers a little.
      return Math.max(off, beyond) * 0.9;
    },
  };
}

/** A roof with two slopes, whose ridge runs from left to right. */
export function gable(
  centre: Point,
  halfWidth: number,
  halfDepth: number,
  rise: number,
  thickness: number,
): Solid {
  const [x0, y0, z0] = centre;
  // Turns a vertical distance into one at right angles to the slope. A rise of 3 over a half depth
  // of 4 gives 0.8.
  const steep = 1 / Math.sqrt(1 + (rise / halfDepth) ** 2);
  return {
    centre: [x0, y0 + rise / 2, z0],
    reach: Math.hypot(halfWidth, halfDepth, rise) + thickness,
    distance(x, y, z) {
      const surface = y0 + rise * (1 - Math.abs(z - z0) / halfDepth);
      const off = Math.abs(y - surface) * steep - thickness;
      return Math.max(off, Math.abs(x - x0) - halfWidth, Math.abs(z - z0) - halfDepth - thickness);
    },
  };
}

/**
 * Walls and the space under a gable as one filled form. Unlike most forms here, `centre` is the
 * middle of the floor, not of the whole.
 */
export function houseBody(
  centre: Point,
  halfWidth: number,
  height: number,
  halfDepth: number,
  rise: number,
): Solid {
  const [x0, y0, z0] = centre;
  const steep = 1 / Math.sqrt(1 + (rise / halfDepth) ** 2);
  return {
    centre: [x0, y0 + (height + rise) / 2, z0],
    reach: Math.hypot(halfWidth, halfDepth, (height + rise) / 2),
    distance(x, y, z) {
      // The upper limit is highest at the ridge, `height + rise`, and falls to `height` at the
      // front and back walls.
      const top = (y - y0 - height - rise * (1 - Math.abs(z - z0) / halfDepth)) * steep;
      return Math.max(top, y0 - y, Math.abs(x - x0) - halfWidth, Math.abs(z - z0) - halfDepth);
    },
  };
}
