/** The address of a picture in the size in which another view, such as the page below, has loaded it. */
export function loadedCopy(address = ""): string | undefined {
  const [picture] = address.split("#");
  // Only pictures without a query of their own come in several sizes.
  if (!picture || picture.includes("?")) return undefined;
  const text = CSS.escape(picture);
  const copies = document.querySelectorAll<HTMLImageElement>(
    `img:is([src="${text}"], [src^="${text}?"])`,
  );
  return [...copies].find(({ complete, naturalWidth }) => complete && naturalWidth > 0)?.src;
}
