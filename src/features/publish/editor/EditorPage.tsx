import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { useKeyboardHeight } from "../../../platform/useKeyboardHeight";
import type { EditorVisit } from "../../../posts/publish/editorPage";
import { GradientButton } from "../../../ui/GradientButton";
import { TitleBar } from "../../../ui/TitleBar";
import { CountedField } from "../components/CountedField";
import { PlaceAndDeclaration } from "../components/PlaceAndDeclaration";
import { useDraftOffer } from "../useDraftOffer";
import { EditorController, LONGEST_TEXT, LONGEST_TITLE } from "./EditorController";
import styles from "./EditorPage.module.css";
import { MediaSection } from "./MediaSection";
import { ScopeTitle } from "./ScopeTitle";

export const EditorPage = observer(({ visit }: { visit: EditorVisit }) => {
  const page = usePage();
  const editor = usePageController(
    () => new EditorController(visit, (kept) => pages.keep(page, kept)),
  );
  useDraftOffer(editor);
  const keyboardHeight = useKeyboardHeight();

  return (
    <main className={styles.page}>
      <TitleBar title={<ScopeTitle editor={editor} />} />
      <div className={styles.scroller} style={{ paddingBottom: keyboardHeight }}>
        <div className={styles.column}>
          <MediaSection editor={editor} />
          <Texts editor={editor} />
          <Details editor={editor} />
        </div>
      </div>
      <footer className={styles.footer}>
        <GradientButton
          busy={editor.isPublishing}
          disabled={editor.media.length === 0}
          onClick={() => void editor.publish()}
        >
          立即发布
        </GradientButton>
      </footer>
    </main>
  );
});

const Texts = observer(({ editor }: { editor: EditorController }) => (
  <>
    <CountedField
      hint="请输入帖子标题..."
      value={editor.details.title}
      onChange={(title) => editor.edit({ title: title.replaceAll("\n", "") })}
      longest={LONGEST_TITLE}
      mostLines={2}
    />
    <CountedField
      hint="请输入帖子内容..."
      value={editor.details.description}
      onChange={(description) => editor.edit({ description })}
      longest={LONGEST_TEXT}
      mostLines={8}
    />
  </>
));

const Details = observer(({ editor }: { editor: EditorController }) => (
  <PlaceAndDeclaration
    city={editor.details.city}
    onCity={(city) => editor.edit({ city })}
    isAi={editor.details.isAi}
    ordinary={editor.mediaMode === "post" ? "普通图片" : "普通视频"}
    onDeclare={(isAi) => editor.edit({ isAi })}
  />
));
