/*
 * Answers an unknown address with a notice and a return to the home page, over a loading view.
 */
import { useEffect } from "react";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { LoadingView } from "../../ui/LoadingView";

export function NotFoundHandler() {
  const page = usePage();
  // Rendering must stay free of side effects, so the navigation waits for the effect.
  useEffect(() => {
    CustomSnackBar.showNotice("提示", "页面未找到，已自动返回首页");
    pages.startAgain("/");
    pages.remove(page);
  }, [page]);
  return <LoadingView />;
}
