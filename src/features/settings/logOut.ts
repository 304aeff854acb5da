/*
 * Signs the person out after a confirmation and then goes to the login page.
 */
import { session } from "../../api/Session";
import { lossOnSignOut } from "../../chat/lossOnSignOut";
import { OneAtATime } from "../../kernel/OneAtATime";
import { pages } from "../../kernel/PageStack";
import { confirm } from "../../ui/confirm";

const loggingOut = new OneAtATime();

/** Asks first, and names what signing out deletes from this device. */
export const logOut = () =>
  loggingOut.run(async () => {
    // Call this only while someone is signed in: without a current user, this throws before any
    // question is asked.
    const { id } = session.currentUser!;
    const title = "确定要退出登录？";
    if (!(await confirm({ title, text: await lossOnSignOut(id), confirmLabel: "确定退出" })))
      return;
    // Must succeed before the pages are reset; a rejection leaves the person where they were.
    await session.logout();
    pages.reset("/login");
  });
