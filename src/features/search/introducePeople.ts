import { wordsIn } from "../../posts/wordsIn";
import type { FoundPerson, SearchResult } from "../../posts/calls/search";

export function introducePeople({ people, items }: SearchResult): FoundPerson[] {
  return people
    .filter(({ id }, index) => id && people.findIndex((other) => other.id === id) === index)
    .map((person) => {
      const posts = items.filter(({ userId }) => userId === person.id);
      const words = [person.bio, ...posts.flatMap((post) => [wordsIn(post), post.title])];
      const bio = words.map((text) => text.replaceAll(/\s+/g, " ").trim()).find(Boolean) ?? "";
      return { ...person, name: person.name || person.id, bio };
    });
}
