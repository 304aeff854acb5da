/**
 * Finds the label for a status in upper or lower case. An unknown status shows as it came.
 */
const LABELS = new Map([
  ["draft", "草稿"],
  ["in_progress", "进行中"],
  ["completed", "已完成"],
  ["published", "已发布"],
  ["archived", "已归档"],
  ["pending", "待处理"],
  ["partial", "部分完成"],
  ["imported", "已导入"],
]);

export const scriptStatusText = (status: string): string =>
  LABELS.get(status.toLowerCase()) ?? status;
