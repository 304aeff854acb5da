/*
 * Makes the sound of a film from nothing but arithmetic: background noise with birds or crickets
 * to suit the place, and a simple random melody over chords. Every layer is added onto a track
 * that starts silent, and the ends are faded once all layers are in. The finished ambience and
 * music can then be added together. All random choices come from the dice passed in.
 */
import type { Dice } from "../../media/Dice";
import type { Brief } from "./Brief";

export const SAMPLES_PER_SECOND = 44_100;

/** Stereo samples: left and right alternate. */
type Track = Float32Array;

/**
 * Rounds before doubling, so the length is always even and left and right stay in pairs. Two
 * seconds make 176,400 values.
 */
const trackOf = (seconds: number): Track =>
  new Float32Array(Math.round(seconds * SAMPLES_PER_SECOND) * 2);

export function ambience(
  { place, weather, hour, season }: Brief,
  seconds: number,
  dice: Dice,
): Track {
  const track = trackOf(seconds);
  const isQuiet = place === "room" || place === "backdrop" || place === "space";
  if (place === "sea" || place === "canal" || place === "lake")
    addNoise(track, dice, place === "sea" ? 0.1 : 0.035, 0.06, place === "sea" ? 0.16 : 0.4);
  if (place === "undersea") addNoise(track, dice, 0.12, 0.012, 0.2);
  if (place === "street" || place === "skyline") addNoise(track, dice, 0.08, 0.012, 0.1);
  // Rain is steady, as 0 swells switches the swelling off, and it takes the place of the soft
  // noise that other outdoor scenes get.
  if (weather === "rain") addNoise(track, dice, isQuiet ? 0.03 : 0.075, isQuiet ? 0.08 : 0.5, 0);
  else if (!isQuiet) addNoise(track, dice, 0.05, 0.02, 0.13);
  if (isQuiet) addNoise(track, dice, 0.012, 0.02, 0.05);
  const isGreen =
    !isQuiet &&
    place !== "undersea" &&
    place !== "street" &&
    season !== "winter" &&
    weather === "clear";
  if (isGreen && hour === "night") addCrickets(track, dice);
  if (isGreen && hour !== "night") addBirds(track, dice);
  // Has to come last, since layers added afterwards would start and stop abruptly.
  return fadeEnds(track);
}

/** A higher `colour` sounds brighter, and `swells` is how often the noise swells per second. */
function addNoise(
  track: Track,
  dice: Dice,
  loudness: number,
  colour: number,
  swells: number,
): void {
  const start = dice.between(0, 6);
  let [left, right] = [0, 0];
  // Makes up for the smoothing below, which makes dull noise quieter.
  const gain = loudness / Math.sqrt(colour);
  // The dice only supply a start, and a small generator does the rest. The number of calls to the
  // dice therefore doesn't depend on the track's length.
  let state = Math.floor(dice.roll() * 2 ** 31) | 1;
  const chance = () => {
    // `Math.imul` and `| 0` keep the state within 32 bits, so that the result below lies from -1
    // to just under 1.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) | 0;
    return state / 2 ** 31;
  };
  for (let at = 0; at < track.length; at += 2) {
    // Each value moves only a share of the way to the next random one. With a colour of 0.012 that
    // is 1.2 percent, which leaves a dull rumble, while 0.5 lets much more hiss through.
    left += (chance() - left) * colour;
    right += (chance() - right) * colour;
    // Moves between 0.1 and 1. `at` counts both channels, hence the division by 2.
    const swell = swells
      ? 0.55 + 0.45 * Math.sin(start + (at / 2 / SAMPLES_PER_SECOND) * swells * Math.PI * 2)
      : 1;
    track[at]! += left * gain * swell;
    track[at + 1]! += right * gain * swell;
  }
}

interface Tone {
  /**
   * The start in seconds from the beginning of the track, which must not be negative.
   */
  readonly at: number;
  readonly seconds: number;
  /**
   * In hertz, at the start of the tone.
   */
  readonly pitch: number;
  /** The factor by which the pitch changes until the end. */
  readonly glide?: number;
  readonly loudness: number;
  /** From -1, left, to 1, right. */
  readonly side?: number;
  /** How strong the overtones are. */
  readonly richness?: number;
}

function addTone(
  track: Track,
  { at, seconds, pitch, glide = 1, loudness, side = 0, richness = 0 }: Tone,
): void {
  const start = Math.round(at * SAMPLES_PER_SECOND);
  // Cuts off a tone that runs past the end. One starting after the end gets a negative length and
  // adds nothing.
  const length = Math.min(Math.round(seconds * SAMPLES_PER_SECOND), track.length / 2 - start);
  let phase = 0;
  for (let index = 0; index < length; index++) {
    const share = index / (seconds * SAMPLES_PER_SECOND);
    // The phase is summed step by step because the pitch may change on the way. A pitch of 4000
    // with a glide of 0.75 ends near 3000.
    phase += (pitch * (1 + (glide - 1) * share) * Math.PI * 2) / SAMPLES_PER_SECOND;
    // Rises over 260 samples, about 6 milliseconds, to avoid a click, then dies away: halfway
    // through, a quarter of the strength is left.
    const shape = Math.min(1, index / 260) * (1 - share) ** 2;
    const value =
      (Math.sin(phase) +
        richness *
          (Math.sin(phase * 2) * (1 - share) + 0.4 * Math.sin(phase * 3) * (1 - share) ** 3)) *
      shape *
      loudness;
    // A side of 1 gives 0.4 on the left and 1.6 on the right, so neither channel falls silent.
    track[(start + index) * 2]! += value * (1 - side * 0.6);
    track[(start + index) * 2 + 1]! += value * (1 + side * 0.6);
  }
}

function addBirds(track: Track, dice: Dice): void {
  const end = track.length / 2 / SAMPLES_PER_SECOND;
  for (let at = dice.between(0.3, 1.4); at < end; at += dice.between(0.9, 2.6)) {
    const pitch = dice.between(2300, 4200);
    const side = dice.between(-1, 1);
    // The limit is rolled anew before each note, so calls have two to six notes and long ones are
    // rarer.
    for (let note = 0; note < dice.between(2, 6); note++)
      addTone(track, {
        at: at + note * 0.13,
        seconds: 0.11,
        pitch: pitch * dice.between(0.9, 1.15),
        glide: dice.between(0.75, 1.3),
        loudness: 0.028,
        side,
      });
  }
}

function addCrickets(track: Track, dice: Dice): void {
  const end = track.length / 2 / SAMPLES_PER_SECOND;
  // Two crickets at fixed places, chirping independently at about 4092 and 4430 hertz. The pulses
  // start 45 milliseconds apart and last 35, which leaves short gaps.
  for (const side of [-0.8, 0.5])
    for (let at = dice.between(0, 0.5); at < end; at += dice.between(0.55, 0.8))
      for (let pulse = 0; pulse < 3; pulse++)
        addTone(track, {
          at: at + pulse * 0.045,
          seconds: 0.035,
          pitch: 4300 + side * 260,
          loudness: 0.016,
          side,
        });
}

/** A pentatonic scale, whose notes go well together in any order. */
const SCALE = [0, 2, 4, 7, 9];
/**
 * Semitones above the root. The three notes of a chord are spread from left to right by their
 * index.
 */
const CHORDS = [
  [0, 7, 16],
  [9, 16, 24],
  [5, 12, 21],
  [7, 14, 23],
] as const;

export function music(seconds: number, dice: Dice): Track {
  const track = trackOf(seconds);
  // Twelve semitones double the pitch, so a pick of 3 gives about 155.5 hertz.
  const root = 130.8 * 2 ** (dice.pick([0, 2, 3, 5, -2]) / 12);
  const pitchOf = (step: number) => root * 2 ** (step / 12);
  const beat = dice.between(0.42, 0.56);
  let step = 5;
  for (let at = 0, count = 0; at < seconds; at += beat, count++) {
    // A new chord starts every eight beats but sounds for ten, so it overlaps the next one.
    if (count % 8 === 0)
      for (const [index, note] of CHORDS[(count / 8) % CHORDS.length]!.entries())
        addTone(track, {
          at,
          seconds: beat * 10,
          pitch: pitchOf(note),
          loudness: 0.05,
          side: index - 1,
          richness: 0.25,
        });
    // Every fourth beat nearly always has a note, the others about half the time. This check must
    // follow the chords, or some would be left out.
    if (!dice.chance(count % 4 === 0 ? 0.92 : 0.5)) continue;
    // The melody wanders by at most two notes of the scale at a time and stays between 3 and 13.
    step = Math.max(3, Math.min(13, step + Math.round(dice.between(-2.4, 2.4))));
    // Five steps make an octave. Step 13 is note 3 of the scale, 7, plus two octaves: 31
    // semitones.
    const pitch = pitchOf(SCALE[step % 5]! + 12 * Math.floor(step / 5));
    // The second, softer tone is an echo.
    addTone(track, { at, seconds: 1.9, pitch, loudness: 0.085, richness: 0.5, side: -0.2 });
    addTone(track, {
      at: at + 0.31,
      seconds: 1.6,
      pitch,
      loudness: 0.025,
      richness: 0.3,
      side: 0.7,
    });
  }
  return fadeEnds(track, 1.2);
}

/**
 * Changes and returns `first`. If `second` is longer, its remainder is dropped.
 */
export function mixed(first: Track, second: Track): Track {
  for (let at = 0; at < Math.min(first.length, second.length); at++) first[at]! += second[at]!;
  return first;
}

function fadeEnds(track: Track, seconds = 0.12): Track {
  // At most half the playing time, so the fade at the end never reaches back past the middle.
  const length = Math.min(seconds * SAMPLES_PER_SECOND, track.length / 4);
  for (let at = 0; at < length; at++)
    for (const side of [0, 1]) {
      // The beginning always rises over 0.12 seconds. Only the fade at the end follows `seconds`.
      track[at * 2 + side]! *= Math.min(1, at / (0.12 * SAMPLES_PER_SECOND));
      track[track.length - 1 - at * 2 - side]! *= at / length;
    }
  return track;
}
