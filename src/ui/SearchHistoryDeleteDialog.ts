/*
 * Asks before the whole search history is deleted; the caller does the deleting.
 */
import { decide } from "./decide";

export const SearchHistoryDeleteDialog = {
  show: () => decide({ title: "历史记录清除后无法恢复，是否删除全部记录", confirmLabel: "删除" }),
};
