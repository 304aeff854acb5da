/** The most characters that the server accepts. */
export const LONGEST_COMMENT = 2000;

export const LONGEST_COMMENT_ON_PAGE = 350;
