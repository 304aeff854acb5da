/*
 * Pins down how scripts and faces are stored, and that reading gives back what was written. One
 * filled-in script, nested down to its shots, and one face serve as samples. The expected records
 * are built by hand from type ids and field numbers, so a number changed in the adapters fails
 * here instead of making stored records unreadable.
 */
import { expect, it } from "vitest";
import { FaceModel } from "../api/FaceModel";
import { ScriptModel } from "../api/scripts/ScriptModel";
import { RecordReader } from "../kernel/RecordReader";
import {
  DialogueModelAdapter,
  FaceModelAdapter,
  readKeptFace,
  readKeptScript,
  ScriptModelAdapter,
  UserInfoDataAdapter,
} from "./adapters";

const TIME = 1_750_000_000_000;
/**
 * The two times differ by 1 ms, so fields that were swapped would show.
 */
const times = { createdAt: TIME, updatedAt: TIME + 1 };

const shot = { shot_number: 1, generated_images: ["a.png"], image_ratio: "9:16" };
const dialogue = {
  id: "d",
  characterId: "c",
  characterName: "林",
  content: "谁？",
  emotion: "怕",
  action: "退",
};
const scene = {
  id: "s",
  sceneNumber: 2,
  location: "巷",
  timeOfDay: "夜",
  description: "雨",
  dialogues: [dialogue],
  stageDirection: "近",
  episodeId: "e",
  ...times,
  shots: [shot],
};
const episode = {
  id: "e",
  episodeNumber: 3,
  title: "信",
  description: "来信",
  scenes: [scene],
  ...times,
  projectId: "p",
  status: "done",
  durationMinutes: 4,
  finalVideoUrl: "e.mp4",
  thumbnailUrl: "e.png",
  finalVideoClips: ["s.mp4"],
};
const character = {
  id: "c",
  name: "林",
  description: "邮差",
  role: "主角",
  projectId: "p",
  ...times,
  avatarUrl: "c.png",
  faceId: "f",
  background: "孤儿",
};
/**
 * Made with `fromMap`, as stored maps are. It names no status, so the "draft" expected below is
 * the model's default.
 */
const script = ScriptModel.fromMap(
  new RecordReader({
    id: "p",
    title: "雨夜",
    description: "一把伞",
    genre: "悬疑",
    characters: [character],
    episodes: [episode],
    ...times,
    userId: "u",
    settings: { ratio: "1:1" },
    lastCached: TIME + 2,
    dialogHistory: [{ id: "m", timestamp: TIME, messageType: "MessageType.error" }],
    coverImageUrl: "p.png",
  }),
);
const face = FaceModel.fromMap(
  new RecordReader({
    id: "f",
    userId: "u",
    name: "林",
    description: "圆脸",
    tags: ["女"],
    imageUrls: ["f.png"],
    isPublic: true,
    price: 9.9,
    ...times,
    profession: "邮差",
    matchScore: 0.5,
  }),
);

/**
 * The trip through JSON leaves plain data: class instances lose their type and undefined fields
 * vanish, so the reader gets no help from the original object.
 */
const throughBox = (value: object) => new RecordReader(JSON.parse(JSON.stringify(value)));
/**
 * The list begins with the number of pairs, then number and value take turns: `typed(14, 0, "d",
 * 1, "c")` gives the fields [2, 0, "d", 1, "c"].
 */
const typed = ($type: number, ...pairs: unknown[]) => ({
  $type,
  fields: [pairs.length / 2, ...pairs],
});
/** A stored record with `values` under the field numbers 0, 1, 2…, and `own` under 100, 101… */
const numbered = ($type: number, values: unknown[], own: unknown[] = []) =>
  typed($type, ...[...values.entries()].flat(), ...own.flatMap((value, at) => [100 + at, value]));

it("keeps its type ids and field numbers", () => {
  const [made, changed] = [TIME, TIME + 1];
  const lines = [numbered(14, ["d", "c", "林", "谁？", "怕", "退"])];
  // Shots are stored as maps by field name, so only the named fields are compared.
  const shots = [expect.objectContaining(shot)];
  const scenes = [numbered(13, ["s", 2, "巷", "夜", "雨", lines, "近", "e", made, changed, shots])];
  const episodes = [
    numbered(
      12,
      ["e", 3, "信", "来信", scenes, made, changed, "p", "done", 4, "e.mp4", "e.png"],
      [["s.mp4"]],
    ),
  ];
  // The background is written twice: under 5 in a list of what is filled in, and under 100 between
  // two empty texts, where its position is kept.
  const cast = [
    numbered(
      11,
      ["c", "林", "邮差", "主角", "p", ["孤儿"], made, changed, "c.png", "f"],
      [["", "孤儿", ""]],
    ),
  ];
  const chat = [expect.objectContaining({ id: "m" })];
  expect(ScriptModelAdapter.write(script)).toEqual(
    numbered(
      10,
      [
        "p",
        "雨夜",
        "一把伞",
        "悬疑",
        cast,
        episodes,
        made,
        changed,
        "u",
        "draft",
        { ratio: "1:1" },
        TIME + 2,
        chat,
      ],
      ["p.png"],
    ),
  );
  // Fields without a value are written too: `isPurchased` as its default false, and the last one,
  // `lastCached`, as null.
  expect(FaceModelAdapter.write(face)).toEqual(
    numbered(20, [
      "f",
      "u",
      "林",
      "圆脸",
      ["女"],
      ["f.png"],
      true,
      9.9,
      made,
      changed,
      "邮差",
      false,
      0.5,
      null,
    ]),
  );
});

it("gives back all of a script and a face, whether typed or kept as a map", () => {
  // Both stored forms must lead to the same object. `toStrictEqual` also compares classes and
  // undefined fields.
  for (const stored of [ScriptModelAdapter.write(script), script.toMap()])
    expect(readKeptScript(throughBox(stored))).toStrictEqual(script);
  for (const stored of [FaceModelAdapter.write(face), face.toMap()])
    expect(readKeptFace(throughBox(stored))).toStrictEqual(face);
});

it("takes defaults, whole numbers and the later of two values, and passes over unknown fields", () => {
  // The record ends at field 9. The null values at 8 and 9 and the absent fields from 10 on must
  // all give the model's defaults.
  const bare = numbered(10, ["p", "", "", "", [], [], 0, 0, null, null]);
  expect(ScriptModelAdapter.read(bare)).toStrictEqual(new ScriptModel({ id: "p" }));
  // 3.9 is cut to 3, the second value under 12 wins, and 30 belongs to no field.
  const user = typed(4, 4, 3.9, 12, "旧", 12, "新", 30, "?");
  expect(UserInfoDataAdapter.read(user)).toEqual({ mid: 3, uname: "新" });
});

// Each row holds a name, a record and a part of the message. In the first, null counts as missing
// while the empty text after it is a value. The last one announces 3 pairs but holds 2.
it.each([
  ["a missing field", numbered(14, ["d", "c", "林", "谁？", null, ""]), "needs its emotion"],
  ["a value of another kind", numbered(14, [1, "c", "林", "谁？", "", ""]), "Not a text"],
  ["another type", numbered(13, []), "Not a record of type 14"],
  ["an early end", { $type: 14, fields: [3, 0, "d", 1, "c"] }, "Not enough bytes available."],
])("refuses a record with %s", (_, stored, message) => {
  expect(() => DialogueModelAdapter.read(stored)).toThrow(message);
});
