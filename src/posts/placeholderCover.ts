/** Most consecutive ids get very different hues. */
export function hueOf(id: string): number {
  // The remainder at each step keeps the sum below 360, so long ids can't overflow. For "a" it is
  // (7 * 31 + 97) % 360 = 314, for "b" 315.
  const code = [...id].reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % 360, 7);
  // Spreads neighbours apart: 314 becomes 178, and 315 becomes 315. As 137 and 360 share no
  // factor, different codes keep different hues.
  return (code * 137) % 360;
}

export function placeholderCover(id: string): string {
  const hue = hueOf(id);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="600">
    <linearGradient id="g" x2="0.6" y2="1">
      <stop stop-color="hsl(${hue} 45% 78%)"/>
      <stop offset="1" stop-color="hsl(${(hue + 40) % 360} 40% 58%)"/>
    </linearGradient>
    <path fill="url(#g)" d="M0 0h400v600H0z"/>
  </svg>`;
  // Encoding is needed because a bare "#", as in `url(#g)`, would end the data of the address.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
