/*
 * Offers the actions for one person in a sheet and runs the chosen one. Each choice carries a
 * function as its value, which is called after the sheet has answered; without a choice nothing
 * happens.
 */
import { follows } from "../../../api/follow";
import type { FollowUser } from "../../../api/peopleLists";
import { ActionSheet } from "../../../ui/ActionSheet";
import { InputDialog } from "../../../ui/InputDialog";
import type { FollowListController } from "./FollowListController";

const LONGEST_REMARK = 12;

export async function showPersonActions(
  controller: FollowListController,
  person: FollowUser,
): Promise<void> {
  const isFollowed = follows.isOn(person.id);
  const take = await ActionSheet.show([
    { label: "设置备注名", value: () => askForRemark(controller, person) },
    {
      label: isFollowed ? "取消关注" : "关注",
      value: () => controller.toggleFollow(person),
      isLoss: isFollowed,
    },
  ]);
  await take?.();
}

async function askForRemark(controller: FollowListController, person: FollowUser): Promise<void> {
  const name = await InputDialog.show({
    title: "设置备注名",
    text: `最多不超过${LONGEST_REMARK}个字`,
    hint: person.name,
    value: person.remarkName || person.name,
    confirmLabel: "确定",
    longest: LONGEST_REMARK,
  });
  // Undefined means that no name was confirmed. Blanks alone are trimmed to an empty name, which
  // `rename` refuses with a message.
  if (name !== undefined) await controller.rename(person, name.trim());
}
