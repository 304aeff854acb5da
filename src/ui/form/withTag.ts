/**
 * Adds a trimmed tag, or gives back the same array if the tag is empty or already there.
 */
export function withTag(tags: readonly string[], typed: string): readonly string[] {
  const tag = typed.trim();
  return tag && !tags.includes(tag) ? [...tags, tag] : tags;
}
