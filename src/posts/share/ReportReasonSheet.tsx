/*
 * Lets the user pick a reason for reporting a post, with an optional description, and sends both
 * through `reportPost`. Success closes the sheet. After a failure it stays open with the entries
 * kept, so that the user can send again, unless the server's call is unknown and a retry would be
 * pointless.
 */
import { observer } from "mobx-react-lite";
import { type FormEvent, useState } from "react";
import { isUnknownCall } from "../../api/ApiError";
import { OneAtATime } from "../../kernel/OneAtATime";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { reportPost } from "../reportedPosts";
import { BottomSheet } from "../../ui/BottomSheet";
import { ChoiceChips } from "../../ui/form/ChoiceChips";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { TextArea } from "../../ui/form/TextArea";
import { GradientButton } from "../../ui/GradientButton";
import { SheetHeader } from "../../ui/SheetHeader";
import { countCharacters } from "../../ui/format/countCharacters";
import styles from "./ReportReasonSheet.module.css";

/**
 * The Chinese label is also the value, so it is this text that reaches the server as the reason.
 */
const REASONS = [
  "暴力血腥",
  "危险行为",
  "政治敏感",
  "色情信息",
  "引人不适",
  "不良价值观引导",
  "涉及权利侵犯",
  "其他违规",
].map((reason) => ({ value: reason, label: reason }));

const LONGEST = 400;

export const ReportReasonSheet = {
  show: (postId: string, note?: string) =>
    pages.openOverlay<void>(<ReportSheet postId={postId} note={note} />),
};

/**
 * Reads `sending.isBusy` while rendering, so it has to be an observer for the button to follow the
 * state of the request.
 */
const ReportSheet = observer(({ postId, note }: { postId: string; note: string | undefined }) => {
  const page = usePage();
  // The initialiser function keeps one instance for as long as the sheet is open. A new one at
  // each render would forget the running request.
  const [sending] = useState(() => new OneAtATime());
  const [hasFailed, setHasFailed] = useState(false);
  const [reason, setReason] = useState<string>();
  const [description, setDescription] = useState("");

  function submit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault();
    if (reason) void sending.run(() => report(reason));
  }

  async function report(chosen: string) {
    try {
      await reportPost(postId, chosen, description);
      CustomSnackBar.showCenterToast("举报成功");
      pages.remove(page);
    } catch (failure) {
      // Can promise that the post is hidden, because `reportPost` stores the id before it sends
      // the request. A second attempt finds the id stored and repeats only the request.
      CustomSnackBar.showCenterToast("举报提交失败，已为你隐藏该内容");
      // A retry would fail for a deleted post.
      if (isUnknownCall(failure)) pages.remove(page);
      setHasFailed(true);
    }
  }

  return (
    <BottomSheet label="选择举报理由">
      <form className={styles.sheet} onSubmit={submit}>
        <SheetHeader title="选择举报理由" />
        <div className={styles.body}>
          {note && <p className={styles.note}>{note}</p>}
          <h2>内容违规</h2>
          <ChoiceChips label="内容违规" options={REASONS} value={reason} onChange={setReason} />
          <h2>举报描述（选填）</h2>
          <label className={styles.description}>
            <TextArea
              rows={4}
              placeholder="请填写您要举报的问题"
              value={description}
              limit={LONGEST}
              onText={setDescription}
            />
            <span>
              {countCharacters(description)}/{LONGEST}
            </span>
          </label>
        </div>
        <GradientButton type="submit" disabled={!reason} busy={sending.isBusy}>
          {hasFailed ? "重新提交" : "提交"}
        </GradientButton>
      </form>
    </BottomSheet>
  );
});
