-- What a server without samples had kept of one person, when each version still began a file of its own.

CREATE TABLE documents (
  position INTEGER PRIMARY KEY,
  collection TEXT NOT NULL,
  id TEXT NOT NULL,
  body TEXT NOT NULL,
  UNIQUE (collection, id)
);
INSERT INTO documents (collection, id, body) VALUES
  ('accounts', 'ning', '{"id":"ning","phone":"13812345678","createdAt":1798421472104,"name":"阿宁","bio":"","avatarUrl":"","backgroundUrl":"","passwordHash":"34f3e2cb22741ac2d36c933e3c48fa9a:f59ce6a9e104be2c84b0a4b7b96473ad8ddc95160a1943451ad111461f187370"}'),
  ('projects', 'rain', '{"title":"雨夜","description":"","genre":"悬疑","status":"draft","cover_image_url":"","dialog_history":[],"id":"rain","created_at":"2026-12-28T01:31:12.145Z","updated_at":"2026-12-28T01:31:12.155Z","user_id":"ning"}'),
  ('episodes', 'first', '{"episode_number":1,"title":"第一集","description":"","status":"draft","duration_minutes":0,"final_video_url":"","thumbnail_url":"","id":"first","created_at":"2026-12-28T01:31:12.150Z","updated_at":"2026-12-28T01:31:12.150Z","project_id":"rain"}'),
  ('scenes', 'pier', '{"episode_id":"first","scene_number":1,"location":"码头","time_of_day":"","description":"","stage_direction":"","dialogues":[],"shots":[],"id":"pier","created_at":"2026-12-28T01:31:12.155Z","updated_at":"2026-12-28T01:31:12.155Z","project_id":"rain"}');

CREATE TABLE posts (
  position INTEGER PRIMARY KEY,
  id TEXT NOT NULL UNIQUE,
  authorId TEXT NOT NULL,
  contentType TEXT NOT NULL,
  scope INTEGER NOT NULL,
  review INTEGER NOT NULL,
  reviewAt INTEGER,
  adcode TEXT,
  isTemplate INTEGER NOT NULL,
  createdAt INTEGER NOT NULL,
  likes INTEGER NOT NULL,
  favorites INTEGER NOT NULL,
  shares INTEGER NOT NULL,
  comments INTEGER NOT NULL DEFAULT 0,
  views INTEGER NOT NULL,
  heat REAL NOT NULL DEFAULT 0,
  isStirred INTEGER NOT NULL DEFAULT 1
);
INSERT INTO posts (id, authorId, contentType, scope, review, isTemplate, createdAt, likes, favorites, shares, views)
  VALUES ('dusk', 'ning', 'IMAGE_SET', 2, 1, 0, 1798421472125, 3, 1, 0, 20);

CREATE TABLE post_details (
  post INTEGER PRIMARY KEY REFERENCES posts ON DELETE CASCADE,
  details TEXT NOT NULL
);
INSERT INTO post_details VALUES
  (1, '{"title":"晚霞","description":"昨天拍的","coverUrl":"/media/art/dusk.svg?w=720&h=1280","mediaUrls":[],"tagIds":[],"region":"","aiPromptSummary":{}}');
