/*
 * Shows the page for writing an article: title, body, place and declaration, with a button to
 * publish. One controller holds the state and is handed to the parts, which report changes back
 * through it. While the draft is being handed over, the form is locked and the button is busy.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import type { DraftVisit } from "../../../ui/form/DraftKeeper";
import { useDraftOffer } from "../../../ui/form/useDraftOffer";
import { GradientButton } from "../../../ui/GradientButton";
import { FormPage } from "../../../ui/form/FormPage";
import { TextBox } from "../../../ui/form/TextBox";
import { PlaceAndDeclaration } from "../components/PlaceAndDeclaration";
import { ArticleController, LONGEST_TITLE } from "./ArticleController";
import { BodyCard, PictureButton } from "./BodyCard";

export const ArticlePage = observer(({ visit }: { visit: DraftVisit }) => {
  const page = usePage();
  // The controller reports where its draft lies, and the page keeps that as its `visit`, from
  // which a later controller can find the draft.
  const controller = usePageController(
    () => new ArticleController(visit, (place) => pages.keep(page, { place } satisfies DraftVisit)),
  );
  useDraftOffer(controller.draft, { evenEmpty: true });
  // Follows the focus of the body, so the picture tool appears only while there is a caret to
  // insert at.
  const [isWriting, setWriting] = useState(false);

  async function publish() {
    // After a failure the page stays open with the text, and the controller has already shown the
    // reason.
    if (await controller.publish()) pages.remove(page);
  }

  return (
    <FormPage
      title="发表长文"
      isLocked={controller.draft.isHandingOver}
      footer={
        <GradientButton
          busy={controller.draft.isHandingOver}
          disabled={!controller.isReady}
          onClick={() => void publish()}
        >
          立即发布
        </GradientButton>
      }
      tools={isWriting && <PictureButton controller={controller} />}
    >
      <Title controller={controller} />
      <BodyCard controller={controller} onFocus={setWriting} />
      <Details controller={controller} />
    </FormPage>
  );
});

/**
 * Reads the title in an observer of its own, so typing here doesn't redraw the whole page.
 */
const Title = observer(({ controller }: { controller: ArticleController }) => (
  <TextBox
    hint="请输入帖子标题..."
    value={controller.title}
    onText={(title) => controller.edit({ title })}
    longest={LONGEST_TITLE}
    isOneLine
    mostLines={2}
  />
));

/**
 * Both callbacks go through `edit`, so a change of city or declaration outdates an earlier attempt
 * to publish just as new text does.
 */
const Details = observer(({ controller }: { controller: ArticleController }) => (
  <PlaceAndDeclaration
    city={controller.city}
    onCity={(city) => controller.edit({ city })}
    isAi={controller.isAi}
    ordinary="普通图文"
    onDeclare={(declared) => controller.edit({ declared })}
  />
));
