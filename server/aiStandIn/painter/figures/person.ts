/*
 * Turns a description into a person in two stages. lookFor reads the words and fills the gaps from
 * the dice, giving a plain Look that can be kept and reused. person then builds the sculpture from
 * that Look, taking mood, pose and umbrella from the words; it draws no dice, so equal arguments
 * give the same figure. The body, head, hair and umbrella helpers all add to one sculpture and fit
 * together only through fixed coordinates, with the feet near y 0 and the face towards positive z.
 */
import type { Dice } from "../../../media/Dice";
import { mixRgb, type Rgb, rgbOf, soft } from "../colour";
import { type Material, Sculpture } from "../Sculpture";
import { ball, block, drum, rod, ring, turned, within, without, type Point } from "../solids";

export type HairCut = "short" | "bob" | "long" | "bun" | "plaits" | "curly";
export type Mood = "happy" | "sad" | "angry" | "surprised" | "calm";
export type Dress = "shirt" | "coat" | "robe" | "skirt";

export interface Look {
  readonly skin: string;
  readonly hair: string;
  readonly cut: HairCut;
  readonly dress: Dress;
  readonly top: string;
  readonly bottom: string;
  readonly glasses?: boolean;
  /**
   * Holds either a colour for a brimmed hat or the HELMET marker, which addHair must test for
   * before using the value as a colour.
   */
  readonly hat?: string;
  readonly beard?: boolean;
}

const SKINS = ["#fbdcc6", "#f6cfb2", "#eebd9a", "#dba682"];
const HAIRS = ["#211c22", "#2f2321", "#4a332b", "#6b4631"];
const CLOTHES = [
  "#d9483b",
  "#2f5d8c",
  "#f2c14e",
  "#f4efe6",
  "#3f7d6b",
  "#8a5a9e",
  "#e98a5b",
  "#35506b",
  "#b8d4c0",
  "#e7a7b0",
];

const COLOURS: Readonly<Record<string, string>> = {
  红: "#d5402f",
  黄: "#f4c23c",
  蓝: "#3468a8",
  绿: "#4a8a5c",
  白: "#f8f5ee",
  黑: "#2e2c36",
  紫: "#8458a8",
  粉: "#f0a3b4",
  橙: "#ee8a3c",
  灰: "#8d919c",
  青: "#4f9a9a",
  棕: "#8a6044",
};
const HELMET = "helmet";

/**
 * Becomes a character class in colourOf, so each key of COLOURS has to be a single character. A
 * longer key would be split, and looking up one of its halves would find nothing.
 */
const COLOURED = Object.keys(COLOURS).join("");

/**
 * Finds the colour given to one of the things, which is a list of alternatives separated by bars.
 * Up to two characters may stand between them, but no comma or full stop, so a colour from another
 * clause is not picked up. In 红色的长裙 with 裙, the class captures 红, the gap takes 长, and the result
 * is #d5402f. Without a match it returns undefined, which callers use to fall back.
 */
function colourOf(words: string, things: string): string | undefined {
  const named = new RegExp(`([${COLOURED}])色?的?[^，。,]{0,2}(?:${things})`).exec(words)?.[1];
  return named && COLOURS[named];
}

export function lookFor(words: string, dice: Dice): Look {
  const isOld = /老人|爷爷|奶奶|外婆|老板娘|老伯/.test(words);
  const isAncient =
    /古风|汉服|剑客|侠|江湖|公主|书生|仙|古代|宫|将军|王爷|古装|水墨|国风|丫鬟|掌柜/.test(words);
  // Words for a woman outweigh words for a man, so 公主 together with 将军 gives a woman. The dice
  // decide only when neither list matches, and only then is that draw spent.
  const isWoman =
    /女|她|姑娘|公主|奶奶|妈|母|外婆|小姐|裙|长发/.test(words) ||
    (!/男|他|少年|爸|父|爷爷|先生|剑客|书生|将军/.test(words) && dice.chance(0.5));
  // Draws happen in the order of these properties, so moving one changes the look that a given run
  // of dice produces. Repeated entries carry more weight: "long" holds two of the five places.
  const look: Look = {
    skin: dice.pick(SKINS),
    hair: isOld ? "#d8d5d2" : dice.pick(HAIRS),
    cut: isWoman
      ? dice.pick(["bob", "long", "bun", "plaits", "long"])
      : dice.pick(["short", "short", "curly"]),
    dress: isWoman ? dice.pick(["coat", "skirt", "shirt"]) : dice.pick(["shirt", "coat"]),
    top: dice.pick(CLOTHES),
    bottom: dice.pick(["#2e3a52", "#4a4550", "#6a5b4d", "#e8e0d2"]),
    glasses: dice.chance(0.15),
    beard: isOld && !isWoman,
  };
  // Later spreads overrule earlier ones, so specific wishes stand below general ones. An ancient
  // man starts with a bun, but 长发 further down makes the hair long; 眼镜 likewise restores glasses
  // that an earlier line removed. A condition that fails spreads false, which adds nothing.
  const wished: Partial<Look> = {
    ...(isAncient && { dress: "robe", cut: isWoman ? "long" : "bun", glasses: false }),
    ...(/宇航|航天|太空人/.test(words) && {
      hat: HELMET,
      cut: "short",
      dress: "shirt",
      top: "#f4f5f8",
      bottom: "#e6e9ef",
      glasses: false,
    }),
    ...(/裙/.test(words) && !isAncient && { dress: "skirt" }),
    ...(/雨衣|大衣|外套|风衣|白大褂/.test(words) && { dress: "coat" }),
    ...(/长发/.test(words) && { cut: "long" }),
    ...(/短发/.test(words) && { cut: isWoman ? "bob" : "short" }),
    ...(/卷发/.test(words) && { cut: "curly" }),
    ...(/眼镜/.test(words) && { glasses: true }),
    ...(/斗笠|草帽|帽/.test(words) && { hat: colourOf(words, "帽") ?? "#e6c67c" }),
  };
  const top = colourOf(words, "衣|裙|衫|袍|外套|毛衣|汉服|装");
  // A named clothing colour is applied last and beats even the space suit: 红色的航天装 gives a red top.
  // With 裙 it also goes to bottom, because addBody paints the skirt from bottom, not from top.
  return { ...look, ...wished, ...(top && { top, ...(/裙/.test(words) && { bottom: top }) }) };
}

const HEAD: Point = [0, 204, 0];

/**
 * The first matching row decides, so the order ranks the moods. 又惊又怒 matches both the angry and
 * the surprised row and comes out angry. Text that matches none is treated as happy by person.
 */
const MOODS: readonly (readonly [words: RegExp, mood: Mood])[] = [
  [/哭|泪|悲|难过|伤心|失落|委屈|叹|愧|沉默/, "sad"],
  [/怒|生气|愤|冷笑|质问|吼|警惕|严肃|咬牙|冷冷/, "angry"],
  [/惊|愣|震|吓|慌|瞪|不敢相信|紧张/, "surprised"],
  [/平静|冷静|淡淡|安静|思考|犹豫/, "calm"],
];

export function person(look: Look, words = "", face?: "blinking" | "talking"): Sculpture {
  const sculpture = new Sculpture();
  const umbrella = /伞/.test(words) ? (colourOf(words, "伞") ?? "#d5402f") : undefined;
  // An umbrella forces the raised arm, since its handle is placed to run through the raised hand.
  // Changing that hand's position in addBody means moving the rod in addUmbrella as well.
  const arms =
    umbrella || /挥手|招手|举|指/.test(words) ? "up" : /背影|背手/.test(words) ? "back" : "down";
  addBody(sculpture, look, arms);
  addHead(sculpture, look, MOODS.find(([named]) => named.test(words))?.[1] ?? "happy", face);
  addHair(sculpture, look);
  if (umbrella) addUmbrella(sculpture, umbrella);
  return sculpture;
}

function addHead(
  sculpture: Sculpture,
  { skin, hair, glasses, beard }: Look,
  mood: Mood,
  moment?: "blinking" | "talking",
): void {
  // Curvature of the mouth line. A positive value lifts the corners: at x = 6 the happy mouth is
  // 36 / 34, about 1.06, higher than in the middle. Negative values pull them down, and 0 is
  // straight.
  const bend = { happy: 1 / 34, sad: -1 / 38, angry: -1 / 90, surprised: 0, calm: 1 / 200 }[mood];
  // Brows fall inwards in anger, and outwards in sorrow.
  const slant = { happy: 0, sad: -0.32, angry: 0.42, surprised: 0, calm: 0 }[mood];
  const rise = mood === "surprised" ? 18.5 : 15.5;
  const bare: Material = { colour: skin, glow: 0.32 };
  const [own, blush, lips, brow] = [skin, "#ee8f80", "#b8494a", hair].map(rgbOf) as [
    Rgb,
    Rgb,
    Rgb,
    Rgb,
  ];
  const face: Material = {
    glow: 0.32,
    colour(x, y, z) {
      // The tests below look only at x and y, so without this the mouth, cheeks and brows would be
      // painted on the back of the head too.
      if (z < 10) return own;
      const [side, up] = [Math.abs(x), y - HEAD[1]];
      const cheek = 0.5 * (1 - soft(3, 13, Math.hypot(side - 24, (up + 14) * 1.25)));
      const line = Math.abs(up + 21 - x * x * bend) < 1.15 ? 1 - soft(7, 8.4, side) : 0;
      // Talking replaces the mouth of any mood with an open oval, while the brows go on showing
      // the mood. Surprise has its own, narrower and taller oval.
      const smile =
        moment === "talking"
          ? soft(1.12, 0.9, Math.hypot(x / 5.5, (up + 21) / 4.2))
          : mood === "surprised"
            ? soft(1.1, 0.9, Math.hypot(x / 4, (up + 21) / 5))
            : line;
      // The brow is a shallow arch around 16 units to each side. With no slant it peaks at rise
      // and drops by 49 / 46, about 1.07, seven units away. Using side instead of x mirrors it for
      // both eyes.
      const arch =
        Math.abs(up - rise + (side - 16) ** 2 / 46 - (side - 16) * slant) < 1.35
          ? soft(7.5, 9, side) * (1 - soft(22, 23.5, side))
          : 0;
      return mixRgb(mixRgb(mixRgb(own, blush, cheek), lips, smile), brow, arch);
    },
  };
  sculpture
    .add(bare, rod([0, 150, -2], [0, 180, -2], 11), 4)
    .add(face, ball(HEAD, [42, 43, 40]), 5)
    .add(face, ball([0, 188, 8], [33, 27, 31]), 12)
    .add(bare, ball([0, 196, 40], [4.6, 4, 4.5]), 4);
  for (const side of [-1, 1]) {
    sculpture
      .add(bare, ball([side * 42, 197, -2], [6, 9, 7]), 3)
      .add(
        { colour: "#241d24", gloss: 1 },
        ball([side * 16.5, 203, 35.5], moment === "blinking" ? [6, 1.3, 4.2] : [5, 7, 4]),
      );
    // A blink flattens the eye from a half-height of 7 to 1.3, so the highlight is dropped; it
    // would otherwise float above the closed lid. Its offset of 1.8 is not mirrored, which keeps
    // the light on the same side in both eyes.
    if (moment !== "blinking")
      sculpture.add({ colour: "#ffffff", glow: 1 }, ball([side * 16.5 + 1.8, 206, 39], 1.7));
    // A ring lies flat, as the collar in addBody does, so a quarter turn of pitch stands it up
    // before the eye. The pivot equals the ring's centre, so it turns without moving.
    if (glasses)
      sculpture.add(
        { colour: "#3a3036", gloss: 1 },
        turned(ring([side * 16.5, 202, 41], 12.5, 1.3), [side * 16.5, 202, 41], {
          pitch: Math.PI / 2,
        }),
      );
  }
  if (glasses)
    sculpture.add({ colour: "#3a3036", gloss: 1 }, rod([-4.5, 203, 42], [4.5, 203, 42], 1.2));
  // The second ball is cut away so that the beard leaves the mouth, at about y 183, uncovered.
  if (beard)
    sculpture.add(
      { colour: hair },
      without(ball([0, 184, 10], [34, 28, 32]), ball([0, 196, 42], [26, 16, 22])),
      3,
    );
}

function addHair(sculpture: Sculpture, { hair, cut, hat }: Look): void {
  const [own, sheen] = [rgbOf(hair), mixRgb(rgbOf(hair), [255, 214, 190], 0.22)];
  const material: Material = {
    // Fine strands come from the angle around the head: the squared sine gives 92 light streaks
    // per turn. The last factor limits them to a band of shine around height 229.
    colour: (x, y, z) =>
      mixRgb(
        own,
        sheen,
        (0.35 + 0.65 * Math.sin(Math.atan2(x, z) * 46) ** 2) * (1 - soft(4, 14, Math.abs(y - 229))),
      ),
    gloss: 0.12,
  };
  // The cap is larger than the head on every axis, so the opening has to be carved out of it or
  // the hair would cover the face.
  const cap = ball([0, 210, -4], [47, 45, 45]);
  const opening =
    cut === "short" || cut === "curly"
      ? ball([3, 190, 46], [39, 36, 44])
      : ball([0, 188, 46], [36, 34, 44]);
  sculpture.add(material, without(cap, opening), 2);
  const fringe = cut === "bob" || cut === "plaits" ? [-26, -13, 0, 13, 26] : [-27, -14, 4, 20, 30];
  // Each lock starts nearer the middle than it ends, and the outer ones end further back to follow
  // the forehead. For x = -27 on a short cut the lock runs from x -24.2 at height 243 to height
  // 228 at z 29.9.
  for (const [index, x] of fringe.entries())
    sculpture.add(
      material,
      rod(
        [x * 0.6 + (cut === "bob" ? 0 : -8), 243, 20],
        [x, cut === "bob" || cut === "plaits" ? 221 : 228 - index, 38 - Math.abs(x) * 0.3],
        9,
        4.5,
      ),
      5,
    );
  for (const side of [-1, 1]) {
    if (cut === "bob")
      sculpture.add(material, rod([side * 38, 208, 2], [side * 37, 172, 6], 13, 10), 8);
    if (cut === "long")
      sculpture.add(material, rod([side * 39, 208, -2], [side * 37, 128, 10], 12, 7), 2);
    if (cut === "plaits") {
      for (let knot = 0; knot < 5; knot++)
        sculpture.add(
          material,
          ball([side * (43 - knot), 178 - knot * 14, 8 + knot * 2], 10.5 - knot),
          2,
        );
      sculpture.add("#d9483b", ball([side * 40, 118, 17], 4.5));
    }
  }
  if (cut === "bob") sculpture.add(material, ball([0, 192, -18], [42, 32, 30]), 10);
  if (cut === "long") sculpture.add(material, rod([0, 205, -22], [0, 118, -24], 32, 24), 12);
  if (cut === "bun")
    sculpture
      .add(material, ball([0, 262, -8], [19, 17, 19]), 4)
      .add("#c9473d", ring([0, 250, -7], 11, 3));
  if (cut === "curly")
    for (let curl = 0; curl < 22; curl++) {
      // A step of 2.4 radians is close to the golden angle, so successive curls scatter instead of
      // lining up.
      const [turn, rise] = [curl * 2.4, 0.15 + (curl % 11) / 13];
      const out = Math.cos(rise * 1.4) * 44;
      const z = Math.cos(turn) * out - 6;
      // Leaves out low curls at the front, which would hang over the face.
      if (z > 20 && rise < 0.5) continue;
      sculpture.add(
        material,
        ball([Math.sin(turn) * out, 208 + Math.sin(rise * 1.4) * 44, z], 11),
        4,
      );
    }
  // Has to come before the plain hat branch: the marker is a non-empty string, so that branch
  // would accept it and pass it on as a colour.
  if (hat === HELMET) {
    const shell = without(ball([0, 206, 0], 60), ball([0, 206, 58], [44, 38, 46]));
    sculpture
      .add({ colour: "#f6f7fa", gloss: 0.7 }, shell)
      .add("#e08a3c", ring([0, 156, 0], 31, 5))
      .add({ colour: "#8fa6c4", gloss: 1 }, ball([58, 206, 0], 9));
  } else if (hat)
    sculpture
      .add(hat, drum([0, 232, -3], 78, 2.5, 2, 70))
      .add(hat, within(ball([0, 232, -3], [45, 36, 45]), block([0, 262, 0], [60, 30, 60])), 4)
      .add("#a34a3a", drum([0, 237, -3], 46, 4, 1, 44.5));
}

function addBody(
  sculpture: Sculpture,
  { skin, dress, top, bottom }: Look,
  arms: "down" | "up" | "back",
): void {
  const cloth: Material = { colour: top };
  const isLong = dress === "robe" || dress === "coat";
  if (dress === "robe") {
    const [own, edge, sash] = [top, "#f5ecdc", bottom].map(rgbOf) as [Rgb, Rgb, Rgb];
    const robe: Material = {
      colour(x, y, z) {
        // The sash returns early and so hides the collar where the two meet. The collar is a
        // slanted band on the front only, centred at x = (150 - y) * 0.32 - 6, so it passes from
        // -6 at height 150 to 2 at height 125.
        if (y > 98 && y < 112) return sash;
        const collar =
          z > 0 && y > 105 ? 1 - soft(3.2, 4.2, Math.abs(x - (150 - y) * 0.32 + 6)) : 0;
        return mixRgb(own, edge, collar);
      },
    };
    sculpture
      .add(robe, drum([0, 55, 0], 47, 52, 10, 26))
      .add(robe, rod([0, 100, 0], [0, 138, 0], 25, 24), 10);
  } else {
    for (const side of [-1, 1])
      sculpture
        .add(
          dress === "skirt" ? skin : bottom,
          rod([side * 13, 74, 0], [side * 14, 12, 0], 13, 10.5),
          3,
        )
        .add("#3d3036", ball([side * 15, 6, 6], [11, 8, 17]), 2);
    if (dress === "skirt")
      sculpture
        .add(bottom, drum([0, 72, 0], 42, 24, 5, 24))
        .add(cloth, rod([0, 100, 0], [0, 138, 0], 24, 24), 5);
    if (dress === "shirt")
      sculpture
        .add(cloth, drum([0, 86, 0], 28, 18, 5, 27))
        .add(cloth, rod([0, 98, 0], [0, 136, 0], 25, 24), 6);
    if (dress === "coat") {
      const [own, line] = [rgbOf(top), mixRgb(rgbOf(top), [20, 14, 24], 0.45)];
      const buttoned: Material = {
        colour(x, y, z) {
          if (z < 0) return own;
          // The remainder repeats the button every 22 units. Centres lie where it equals 13, such
          // as heights 79 and 101, set 7 to one side of the dark front seam.
          const button = y % 22 > 9 && Math.hypot(x - 7, (y % 22) - 13) < 2.7;
          return button || Math.abs(x) < 0.8 ? line : own;
        },
      };
      sculpture
        .add(buttoned, drum([0, 80, 0], 40, 42, 8, 27))
        .add(buttoned, rod([0, 112, 0], [0, 138, 0], 27, 25), 8);
    }
  }
  sculpture.add(isLong ? top : "#fbf6ee", ring([0, 156, -1], 14, 5.5), 2);
  // Only the arm on the positive side is raised for "up"; the other hangs as usual. For "back"
  // both hands meet behind the body.
  for (const side of [-1, 1]) {
    const shoulder: Point = [side * 22, 138, 0];
    const elbow: Point =
      arms === "up" && side > 0
        ? [side * 46, 128, 18]
        : [side * 34, 110, arms === "back" ? -14 : 2];
    const hand: Point =
      arms === "up" && side > 0
        ? [side * 36, 150, 36]
        : arms === "back"
          ? [side * 12, 92, -32]
          : [side * 35, 82, 10];
    const width = dress === "robe" ? 15 : 10.5;
    // The hand sits beyond the end of the sleeve: 7 below the wrist normally, but 8 above it on
    // the raised arm, where the double minus turns into a plus.
    sculpture
      .add(cloth, rod(shoulder, elbow, 11.5, 10), 6)
      .add(cloth, rod(elbow, hand, 10, width), 4)
      .add(
        skin,
        ball([hand[0], hand[1] - (arms === "up" && side > 0 ? -8 : 7), hand[2] + 1], 8.5),
        2,
      );
  }
}

function addUmbrella(sculpture: Sculpture, colour: string): void {
  const [own, rib] = [rgbOf(colour), mixRgb(rgbOf(colour), [60, 30, 30], 0.35)];
  const paper: Material = {
    // The sine of eight times the angle is zero 16 times per turn, which gives 16 ribs. The
    // offsets 30 and 20 must match the canopy's centre, or the ribs would not meet at its tip.
    colour: (x, _y, z) =>
      mixRgb(own, rib, Math.abs(Math.sin(Math.atan2(x - 30, z - 20) * 8)) < 0.09 ? 1 : 0),
  };
  // Subtracting the same cone moved down by 7 leaves a thin, hollow canopy open from below.
  const canopy = without(drum([30, 296, 20], 104, 20, 1, 5), drum([30, 289, 20], 104, 20, 0, 5));
  sculpture.add(paper, canopy).add("#6b4a36", rod([36, 130, 38], [30, 322, 20], 2.3));
}
