/** In characters as a reader counts them, as many as the server takes. */
export const LONGEST_COMMENT = 2000;

/** On the page of a post, where people read posts, not letters. */
export const LONGEST_COMMENT_ON_PAGE = 350;
