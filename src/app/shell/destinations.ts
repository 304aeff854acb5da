/*
 * Defines the tab indexes and what the bar shows for the tabs that can be tapped. The indexes also
 * address the shell's list of pages and the controller's `tabInitialized`, so a change here has to
 * be made there too.
 */
import { CIRCLE_TAB, HOME_TAB } from "../../services/homePage";
import circle from "../../ui/assets/tab-circle.svg";
import circleOff from "../../ui/assets/tab-circle-deg.svg";
import home from "../../ui/assets/tab-home.svg";
import homeOff from "../../ui/assets/tab-home-deg.svg";
import message from "../../ui/assets/tab-message.svg";
import messageOff from "../../ui/assets/tab-message-deg.svg";
import my from "../../ui/assets/tab-my.svg";
import myOff from "../../ui/assets/tab-my-deg.svg";

export interface NavDestination {
  readonly index: number;
  readonly label: string;
  readonly selectedAsset: string;
  readonly unselectedAsset: string;
}

/** In the tab bar, the create button takes the place of this tab. */
export const CREATE_TAB = 2;
export const MESSAGES_TAB = 3;
export const MY_TAB = 4;
/**
 * Counts the create tab, so it is one more than the entries in `destinations`. Valid indexes run
 * from 0 to 4.
 */
export const TAB_COUNT = 5;

export const destinations: readonly NavDestination[] = [
  { index: HOME_TAB, label: "首页", selectedAsset: home, unselectedAsset: homeOff },
  { index: CIRCLE_TAB, label: "圈子", selectedAsset: circle, unselectedAsset: circleOff },
  { index: MESSAGES_TAB, label: "消息", selectedAsset: message, unselectedAsset: messageOff },
  { index: MY_TAB, label: "我的", selectedAsset: my, unselectedAsset: myOff },
];
