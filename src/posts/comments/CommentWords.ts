/**
 * Holds the texts around a comment thread, so that the same controller can serve places with
 * different wording. `more` is optional: CIRCLE_WORDS has it, USUAL_WORDS doesn't.
 */
export interface CommentWords {
  readonly hint: string;
  readonly empty: string;
  readonly loadFailed: string;
  readonly moreFailed: string;
  readonly deleteFailed: string;
  readonly more?: string;
  readonly end: string;
}

export const USUAL_WORDS: CommentWords = {
  hint: "发条友善的评论~",
  empty: "还没有评论",
  loadFailed: "加载评论失败，请重试",
  moreFailed: "加载更多评论失败，请重试",
  deleteFailed: "评论删除失败，请重试",
  end: "暂时没有更多了~",
};

export const CIRCLE_WORDS: CommentWords = {
  hint: "说点什么...",
  empty: "暂无评论",
  loadFailed: "评论加载失败，请下拉重试",
  moreFailed: "评论加载失败，请下拉重试",
  deleteFailed: "删除失败，请重试",
  more: "上拉加载更多",
  end: "没有更多评论了~",
};
