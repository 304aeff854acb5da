import { useEffect } from "react";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { openSupportChat } from "../../services/openSupportChat";
import { LoadingView } from "../../ui/LoadingView";

/** Where the code on the feedback page leads: on to the chat with the house. */
export function SupportChatPage() {
  const page = usePage();
  useEffect(() => {
    void openSupportChat().then(() => pages.remove(page));
  }, [page]);
  return <LoadingView />;
}
