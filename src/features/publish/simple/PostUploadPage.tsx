import { useState } from "react";
import { messageOf } from "../../../api/ApiError";
import { usePage } from "../../../kernel/PageContext";
import { RequestKey } from "../../../kernel/RequestKey";
import { pages } from "../../../kernel/PageStack";
import { createPost, PUBLISH_SCOPE } from "../../../posts/publish/createPost";
import { pickVideo } from "../../../posts/publish/pickMedia";
import { uploadFile } from "../../../upload/uploadFile";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import { FormPage } from "../../../ui/form/FormPage";
import { TextBox } from "../../../ui/form/TextBox";
import { LONGEST_TEXT, LONGEST_TITLE } from "../editor/EditorController";
import styles from "./PostUploadPage.module.css";

/** For those who build the app: tries the call that makes a post, with a video and nothing around it. */
export function PostUploadPage() {
  const page = usePage();
  const [title, setTitle] = useState("");
  const [text, setText] = useState("");
  const [video, setVideo] = useState<File>();
  const [isPublishing, setPublishing] = useState(false);
  const [key] = useState(() => new RequestKey());

  async function publish() {
    const problem = problemWith(title, text, video);
    if (problem || !video) return CustomSnackBar.showCenterToast(problem!);
    setPublishing(true);
    try {
      const { fileUrl } = await uploadFile(video, { signal: page.scope.signal });
      const post = {
        title: title.trim(),
        description: text.trim(),
        contentType: "VIDEO",
        mediaUrls: [fileUrl],
        scope: PUBLISH_SCOPE.circle,
        isAi: 1,
      } as const;
      await createPost(post, { once: key.for(post) });
      CustomSnackBar.showCenterToast("发布成功！");
      pages.remove(page);
    } catch (error) {
      if (!page.scope.ended) CustomSnackBar.showCenterToast(`发布失败：${messageOf(error)}`);
    }
    setPublishing(false);
  }

  return (
    <FormPage
      title="发布帖子"
      footer={
        <GradientButton busy={isPublishing} onClick={() => void publish()}>
          发布
        </GradientButton>
      }
    >
      <TextBox
        hint="请输入帖子标题..."
        value={title}
        onText={setTitle}
        longest={LONGEST_TITLE}
        mostLines={2}
      />
      <TextBox hint="请输入帖子内容..." value={text} onText={setText} longest={LONGEST_TEXT} />
      {video ? (
        <div className={styles.media}>
          <Icon name="play" />
          <p>{video.name}</p>
          <button type="button" aria-label="删除" onClick={() => setVideo(undefined)}>
            <Icon name="close" size={18} />
          </button>
        </div>
      ) : (
        <button
          type="button"
          className={styles.media}
          onClick={() => void pickVideo().then(setVideo)}
        >
          <Icon name="picture" />
          点击添加媒体
        </button>
      )}
    </FormPage>
  );
}

function problemWith(title: string, text: string, video: File | undefined): string | undefined {
  if (!title.trim()) return "请输入帖子标题";
  if (!text.trim()) return "请输入帖子内容";
  return video ? undefined : "请上传图片或视频";
}
