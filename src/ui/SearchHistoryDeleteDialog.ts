import { confirm } from "./confirm";

export const SearchHistoryDeleteDialog = {
  show: () => confirm({ title: "历史记录清除后无法恢复，是否删除全部记录", confirmLabel: "删除" }),
};
