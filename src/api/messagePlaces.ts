/** Objects nested in a message, each with the names it may have. */
export const MESSAGE_PARTS = {
  user: ["user_info", "user", "from_user", "sender", "be_user", "author"],
  comment: ["comment", "reply"],
  toComment: ["to_comment", "parent_comment", "to_comment_info"],
  replyComment: ["reply_comment", "target_comment", "comment"],
  post: ["post_info", "post", "comment_info", "work", "data"],
};

/**
 * One step of a search: where to look, then the names to try there. "message" is the message
 * itself, "link" the ids in its address, and the keys of `MESSAGE_PARTS` are its nested objects.
 * Order decides which value wins. A message with `reply_comment_id` 9 and `comment_id` 1 gives 9
 * as `commentId`, because the place with the reply's name comes first. "anywhere" also finds
 * values deep inside unrelated objects, so it stands after the exact places in each list that has
 * it; moved up, it could return the id or name of something else.
 */
export type MessagePlace = readonly [
  where: keyof typeof MESSAGE_PARTS | "message" | "link" | "anywhere",
  ...names: string[],
];

/** Where a message may hold each value. The first place that isn't empty counts. */
export const MESSAGE_PLACES = {
  messageType: [["message", "message_type", "type", "msg_type", "messageType"]],
  title: [
    ["message", "title", "message_title", "subject", "message_name"],
    ["comment", "title"],
    ["post", "title", "post_title"],
    ["anywhere", "title", "message_title", "subject", "message_name"],
  ],
  content: [
    ["message", "comment_content", "reply_content", "post_title"],
    ["message", "message_content", "desc", "content"],
    ["comment", "content", "comment_content", "reply_content", "text", "comment_text"],
    ["post", "content", "comment_content", "desc", "title", "post_title"],
    ["toComment", "content", "comment_content"],
    ["anywhere", "comment_content", "reply_content", "content", "message_content"],
    ["anywhere", "post_title", "desc", "text", "comment_text"],
  ],
  // Leaves out the message's own "id", which isn't a person's.
  userId: [
    ["message", "user_id", "from_user_id", "be_user_id"],
    ["user", "userid", "user_id", "id"],
    ["anywhere", "userid", "user_id"],
  ],
  userName: [
    ["message", "user_name", "nickname"],
    ["user", "user_name", "nickname", "nick_name", "username", "name"],
    ["anywhere", "user_name", "nickname", "nick_name", "username", "name"],
  ],
  avatarUrl: [
    ["message", "user_avatar", "avatar_url", "user_head_url"],
    ["user", "user_head_url", "avatar_url", "head_url", "avatar", "faceUrl"],
    ["anywhere", "user_head_url", "avatar_url", "head_url", "avatar", "faceurl", "face_url"],
  ],
  isFollowed: [
    ["message", "is_followed", "followed_status", "be_followed"],
    ["user", "is_followed", "followed_status"],
    ["anywhere", "is_followed", "followed_status", "be_followed"],
  ],
  postId: [
    ["message", "post_id", "postId", "target_post_id", "related_post_id"],
    ["comment", "post_id"],
    ["toComment", "post_id"],
    ["replyComment", "post_id"],
    ["post", "post_id"],
    ["link", "post_id"],
    ["anywhere", "post_id", "postid", "target_post_id", "related_post_id"],
  ],
  coverUrl: [
    ["message", "post_cover_url", "cover_url", "post_cover", "thumbnail", "image_url"],
    ["post", "post_cover_url", "cover_url", "cover", "image_url", "thumbnail"],
    ["anywhere", "post_cover_url", "cover_url", "post_cover", "thumbnail", "image_url"],
  ],
  commentId: [
    ["message", "reply_comment_id", "target_comment_id"],
    ["replyComment", "comment_id", "id"],
    ["message", "commentId"],
    ["toComment", "comment_id", "id"],
    ["comment", "comment_id", "id"],
    ["message", "comment_id"],
    ["link", "comment_id"],
    ["anywhere", "comment_id", "reply_comment_id", "target_comment_id", "commentid"],
  ],
  linkUrl: [
    ["message", "link_url", "url", "web_url"],
    ["post", "link_url"],
    ["anywhere", "link_url", "url", "web_url"],
  ],
  linkName: [
    ["message", "url_name", "link_name", "web_name"],
    ["post", "url_name", "link_name"],
    ["anywhere", "url_name", "link_name", "web_name"],
  ],
  createdAt: [
    ["message", "created_at", "message_time", "date", "updated_at", "create_time"],
    ["anywhere", "created_at", "message_time", "date", "updated_at", "create_time"],
  ],
} satisfies Record<string, readonly MessagePlace[]>;
