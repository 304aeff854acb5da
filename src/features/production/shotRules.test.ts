/*
 * Checks the rules by which clips, films and their pictures are judged: what counts as a clip, in
 * which order clips follow, what is missing or outdated, and with which picture a film begins. The
 * models are built by hand, and no server is needed.
 */
import { expect, it } from "vitest";
import { EpisodeModel } from "../../api/scripts/EpisodeModel";
import { SceneModel } from "../../api/scripts/SceneModel";
import { ShotModel } from "../../api/scripts/ShotModel";
import { clipOf, clipsOf, describeGaps, hasOldFilm, hasOtherRatio, openingOf } from "./shotRules";

const sceneOf = (id: string, count: number) =>
  new SceneModel({
    id,
    shots: Array.from({ length: count }, (_, index) => {
      // Numbers run backwards, so 3 shots are stored as 3, 2, 1. A rule that relied on the stored
      // order would be noticed.
      const shotNumber = count - index;
      return new ShotModel({ shotNumber, generatedVideoUrl: `/${id}/${shotNumber}.MP4` });
    }),
  });

it("lists clips in the order of the story, whatever the ids of the scenes", () => {
  // Twelve shots show that numbers aren't sorted as text, where 10 would come before 2. The ids
  // begin alike, and their order here isn't alphabetical.
  const scenes = [sceneOf("s_1", 12), sceneOf("s_12", 2), sceneOf("s", 1)];
  const urls = clipsOf(new EpisodeModel({ scenes })).map(({ url }) => url);
  const first = Array.from({ length: 12 }, (_, index) => `/s_1/${index + 1}.MP4`);
  expect(urls).toEqual([...first, "/s_12/1.MP4", "/s_12/2.MP4", "/s/1.MP4"]);
});

it("ignores a picture's address in the field of a clip, unless a run has made a clip there", () => {
  // This address has no video ending. Only the picture noted in `videoImageUrl` shows that a clip
  // was made.
  const stored = new ShotModel({ generatedVideoUrl: "/made/1" });
  expect(clipOf(stored)).toBeUndefined();
  expect(clipOf(stored.copyWith({ videoImageUrl: "/1.jpg" }))).toBe("/made/1");
});

it.each([
  ["a clip of the chosen picture", { videoImageUrl: "/2.jpg", generatedVideoUrl: "/a.mp4" }, ""],
  [
    "a clip of a former picture",
    { videoImageUrl: "/1.jpg", generatedVideoUrl: "/a.mp4" },
    "还是旧的",
  ],
  ["an old clip made from an unknown picture", { generatedVideoUrl: "/a.mp4" }, ""],
  ["no clip", {}, "1个镜头还没有视频"],
])("says which clips are missing or outdated: %s", (_, fields, gap) => {
  const generatedImages = ["/1.jpg", "/2.jpg"];
  // The second picture is chosen, so a clip made from the first is outdated. Where no picture is
  // noted, nothing is claimed.
  const shot = new ShotModel({ generatedImages, selectedImageUrl: "/2.jpg", ...fields });
  const episode = new EpisodeModel({ scenes: [new SceneModel({ shots: [shot] })] });
  const gaps = describeGaps(episode);
  // Every text contains the empty one, so an expected silence has to be compared exactly.
  if (gap) expect(gaps).toContain(gap);
  else expect(gaps).toBe("");
});

it("says which scenes have no shots yet", () => {
  const scenes = [sceneOf("one", 2), sceneOf("two", 0)];
  expect(describeGaps(new EpisodeModel({ scenes }))).toBe("1个场景还没有分镜");
});

it("marks a clip only if its ratio is known to differ", () => {
  const clip = new ShotModel({ generatedVideoUrl: "/a.mp4", videoRatio: "16:9" });
  expect(hasOtherRatio(clip, "9:16")).toBe(true);
  expect(hasOtherRatio(clip, "16:9")).toBe(false);
  expect(hasOtherRatio(clip.copyWith({ videoRatio: undefined }), "9:16")).toBe(false);
});

it("recognises a film whose clips have changed since, unless its clips aren't known", () => {
  const joined = new EpisodeModel({
    scenes: [sceneOf("s", 2)],
    finalVideoUrl: "/film.mp4",
    finalVideoClips: ["/s/1.MP4", "/s/2.MP4"],
  });
  // The shots are stored as 2, 1 while the film lists 1, 2: it is compared in the order of the
  // story.
  expect(hasOldFilm(joined)).toBe(false);
  expect(hasOldFilm(joined.copyWith({ scenes: [sceneOf("s", 3)] }))).toBe(true);
  // The same clips in another order make another film.
  expect(hasOldFilm(joined.copyWith({ finalVideoClips: ["/s/2.MP4", "/s/1.MP4"] }))).toBe(true);
  // An empty list means that the film's clips aren't known, not that it has none.
  expect(hasOldFilm(joined.copyWith({ finalVideoClips: [] }))).toBe(false);
});

it("finds the picture with which a film begins, even if the shot has a new picture by now", () => {
  const filmed = {
    generatedVideoUrl: "/2.mp4",
    videoImageUrl: "/2.jpg",
    selectedImageUrl: "/3.jpg",
  };
  const shots = [
    new ShotModel({ shotNumber: 1, generatedVideoUrl: "/1.mp4", selectedImageUrl: "/1.jpg" }),
    new ShotModel({ shotNumber: 2, ...filmed }),
  ];
  const episode = new EpisodeModel({ scenes: [new SceneModel({ shots })] });
  const openingWith = (...finalVideoClips: string[]) =>
    openingOf(episode.copyWith({ finalVideoClips }));
  // The clip was made from the second picture, though the third is chosen by now.
  expect(openingWith("/2.mp4")).toBe("/2.jpg");
  // If the film's first clip is gone, the next one doesn't take its place: its picture isn't how
  // the film begins.
  expect(openingWith("/gone.mp4", "/2.mp4")).toBeUndefined();
  // Without known clips the episode's first shot counts, here with its chosen picture.
  expect(openingWith()).toBe("/1.jpg");
});
