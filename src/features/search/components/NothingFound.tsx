import { NoData } from "../../../ui/NoData";

export const NothingFound = ({ text }: { text: string }) => (
  <NoData picture="unfound" text={`搜索结果为空\n${text}`} />
);
