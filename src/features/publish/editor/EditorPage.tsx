/*
 * Shows the form on which a person writes a post and sends it. One EditorController, created for
 * this page from the visit, holds the state: the sections read from it and report changes through
 * its edit and declare methods, and as observers they redraw when it changes. While the draft is
 * being handed over, the form is locked and the button is busy. A successful publish names the
 * place to go next.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import type { EditorVisit } from "../../../posts/publish/editorPage";
import type { DraftPlace } from "../../../ui/form/DraftKeeper";
import { useDraftOffer } from "../../../ui/form/useDraftOffer";
import { GradientButton } from "../../../ui/GradientButton";
import { FormPage } from "../../../ui/form/FormPage";
import { TextBox } from "../../../ui/form/TextBox";
import { PlaceAndDeclaration } from "../components/PlaceAndDeclaration";
import { EditorController, LONGEST_TEXT, LONGEST_TITLE } from "./EditorController";
import { MediaSection } from "../media/MediaSection";
import { ScopeTitle } from "./ScopeTitle";

export const EditorPage = observer(({ visit }: { visit: EditorVisit }) => {
  const page = usePage();
  const { circleMediaMode, lockPublishScopeToCircle } = visit;
  // Only the two settings and the draft's place are kept with the page. The visit's other fields,
  // such as its original content, are left out.
  const remember = (place: DraftPlace) =>
    pages.keep(page, { circleMediaMode, lockPublishScopeToCircle, place } satisfies EditorVisit);
  const editor = usePageController(() => new EditorController(visit, remember));
  useDraftOffer(editor.draft);

  async function publish() {
    const target = await editor.publish();
    // Without a target there is nowhere to go, so the page stays open with its form.
    if (target) pages.startAgain(target.location, target.args, page);
  }

  return (
    <FormPage
      title={<ScopeTitle editor={editor} />}
      isLocked={editor.draft.isHandingOver}
      footer={
        <GradientButton
          busy={editor.draft.isHandingOver}
          disabled={editor.media.isEmpty}
          onClick={() => void publish()}
        >
          立即发布
        </GradientButton>
      }
    >
      <MediaSection list={editor.media} />
      <Texts editor={editor} />
      <Details editor={editor} />
    </FormPage>
  );
});

const Texts = observer(({ editor }: { editor: EditorController }) => (
  <>
    <TextBox
      hint="请输入帖子标题..."
      value={editor.details.title}
      onText={(title) => editor.edit({ title })}
      longest={LONGEST_TITLE}
      isOneLine
      mostLines={2}
    />
    <TextBox
      hint="请输入帖子内容..."
      value={editor.details.description}
      onText={(description) => editor.edit({ description })}
      longest={LONGEST_TEXT}
    />
  </>
));

/**
 * The label for ordinary media follows the media mode: 普通图片 in post mode, 普通视频 in any other.
 */
const Details = observer(({ editor }: { editor: EditorController }) => (
  <PlaceAndDeclaration
    city={editor.details.city}
    onCity={(city) => editor.edit({ city })}
    isAi={editor.isAi}
    ordinary={editor.media.mode === "post" ? "普通图片" : "普通视频"}
    onDeclare={(isAi) => editor.declare(isAi)}
  />
));
