/*
 * Lays out a form with title, text and media, and publishes it through a PostUploadController. The
 * controller holds all that is entered, and the page renders again as an observer when that
 * changes. While publishing is busy, the same flag locks the form and marks the button.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { FormPage } from "../../../ui/form/FormPage";
import { FormSection } from "../../../ui/form/FormSection";
import { TextBox } from "../../../ui/form/TextBox";
import { GradientButton } from "../../../ui/GradientButton";
import { MediaSection } from "../media/MediaSection";
import { LONGEST_TEXT, LONGEST_TITLE, PostUploadController } from "./PostUploadController";

/** A page for the app's developers. */
export const PostUploadPage = observer(() => {
  const page = usePage();
  const post = usePageController(() => new PostUploadController());
  const isPublishing = post.publishing.isBusy;

  async function publish() {
    // The page goes only after a success. Otherwise it stays with everything entered, so the
    // author can correct it and try again; publish() reports errors itself and answers false.
    if (await post.publish()) pages.remove(page);
  }

  return (
    <FormPage
      title="发布帖子"
      isLocked={isPublishing}
      footer={
        <GradientButton busy={isPublishing} onClick={() => void publish()}>
          发布
        </GradientButton>
      }
    >
      <FormSection title="标题">
        <TextBox
          hint="请输入帖子标题..."
          value={post.title}
          onText={(title) => post.setTitle(title)}
          longest={LONGEST_TITLE}
          mostLines={2}
        />
      </FormSection>
      <FormSection title="内容">
        <TextBox
          hint="请输入帖子内容..."
          value={post.text}
          onText={(text) => post.setText(text)}
          longest={LONGEST_TEXT}
        />
      </FormSection>
      <MediaSection list={post.media} title="媒体（可选）" />
    </FormPage>
  );
});
