import { useEffect } from "react";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { openSupportChat } from "../../services/openSupportChat";
import { LoadingView } from "../../ui/LoadingView";

/** The page to which the QR code on the feedback page leads. */
export function SupportChatPage() {
  const page = usePage();
  useEffect(() => {
    void openSupportChat().then(() => pages.remove(page));
  }, [page]);
  return <LoadingView />;
}
