/** A random generator that gives the same numbers each time for the same text. */
export class Dice {
  private state: number;

  constructor(text: string) {
    // Turns the text into a number by the FNV-1a hash, but of code points instead of bytes.
    this.state = 0x811c9dc5;
    for (const character of text)
      this.state = Math.imul(this.state ^ character.codePointAt(0)!, 0x01000193);
  }

  /** From 0 up to, but not including, 1. */
  roll(): number {
    // Draws the next number by the Mulberry32 generator.
    this.state = (this.state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.state ^ (this.state >>> 15), this.state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }

  between(min: number, max: number): number {
    return min + this.roll() * (max - min);
  }

  chance(probability: number): boolean {
    return this.roll() < probability;
  }

  pick<T>(choices: readonly T[]): T {
    return choices[Math.floor(this.roll() * choices.length)]!;
  }
}
