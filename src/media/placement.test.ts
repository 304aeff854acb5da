import { expect, it } from "vitest";
import { shownPart } from "./cropPicture";
import { AT_REST, cover, isThrownAway, settle, zoomAbout } from "./placement";

const frame = { width: 300, height: 400 };

it("keeps the point between the fingers where it is", () => {
  const finger = { x: 60, y: -40 };
  const place = zoomAbout({ x: 10, y: 20, scale: 2 }, finger, 5);
  const onPicture = ({ x, y, scale }: typeof place) => [
    (finger.x - x) / scale,
    (finger.y - y) / scale,
  ];
  expect(onPicture(place)).toEqual(onPicture({ x: 10, y: 20, scale: 2 }));
});

it.each([
  ["stays where nothing is uncovered", { x: 40, y: -90, scale: 2 }, { x: 40, y: -90, scale: 2 }],
  ["returns to its edges", { x: 400, y: -900, scale: 2 }, { x: 150, y: -100, scale: 2 }],
  ["fills its place again", { x: 0, y: 0, scale: 0.3 }, AT_REST],
])("comes to rest: %s", (_, place, rest) => {
  expect(settle(place, { width: 300, height: 300 }, frame)).toEqual(rest);
});

it.each([
  { height: 800, distance: 143, speed: 0, leaves: false },
  { height: 800, distance: 144, speed: 0, leaves: true },
  { height: 500, distance: 109, speed: 0, leaves: false },
  { height: 1200, distance: 180, speed: 0, leaves: true },
  { height: 800, distance: 30, speed: 1500, leaves: true },
  { height: 800, distance: 20, speed: 1500, leaves: false },
])(
  "dismisses a picture that was dragged down far or fast: %o",
  ({ distance, speed, height, leaves }) => {
    expect(isThrownAway(distance, speed, height)).toBe(leaves);
  },
);

it("cuts out what the frame shows, in the picture's own pixels", () => {
  const picture = { width: 4000, height: 2000 };
  expect(cover(picture, frame)).toEqual({ width: 800, height: 400 });
  // First, the left edges of picture and frame meet. Then the picture is zoomed to twice its size.
  expect(shownPart(picture, { frame, place: { x: 250, y: 0, scale: 1 } })).toEqual({
    x: 0,
    y: 0,
    width: 1500,
    height: 2000,
  });
  expect(shownPart(picture, { frame, place: { x: 500, y: 0, scale: 2 } })).toEqual({
    x: 375,
    y: 500,
    width: 750,
    height: 1000,
  });
});
