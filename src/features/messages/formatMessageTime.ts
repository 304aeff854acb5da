import { dmFormatTime } from "../../chat/dmFormatTime";
import { formatAge } from "../../ui/format/formatAge";

const WEEK_SECONDS = 7 * 24 * 60 * 60;

/** How long ago a message came; from a week on its date, as in a chat. */
export function formatMessageTime(time?: Date): string {
  if (!time || time.getTime() < 1000) return "";
  const age = (Date.now() - time.getTime()) / 1000;
  return age < WEEK_SECONDS ? formatAge(age) : dmFormatTime(time);
}
