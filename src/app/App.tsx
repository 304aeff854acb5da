/*
 * Shows the closed screen while the consent gate is closed, otherwise the pages with the snack
 * bars. `PageBoundary` frames the pages: one that throws while rendering gives way to `FailedPage`
 * and the error is reported, while the snack bars, outside the frame, stay.
 */
import { observer } from "mobx-react-lite";
import { Component, type ReactNode } from "react";
import { pages } from "../kernel/PageStack";
import { PageStackView } from "../kernel/PageStackView";
import { errorCatcher } from "../services/ErrorCatcher";
import { SnackBarLayer } from "../ui/SnackBarLayer";
import { ClosedScreen, FailedPage } from "./endings";
import { consentGate } from "./consentGate";

export const App = observer(() =>
  consentGate.closed ? (
    <ClosedScreen />
  ) : (
    <>
      <PageStackView stack={pages} Frame={PageBoundary} />
      <SnackBarLayer />
    </>
  ),
);

class PageBoundary extends Component<{ children: ReactNode }, { failed: boolean }> {
  /**
   * Nothing sets this back to false, so a failed page stays failed until its boundary is mounted
   * anew.
   */
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    void errorCatcher.report(error);
  }

  override render() {
    return this.state.failed ? <FailedPage /> : this.props.children;
  }
}
