/*
 * Offers ways to share a thing, and optionally other actions on it, in a sheet. A tapped way first
 * composes its text or resolves the link, then may make an `attempt` that decides whether the
 * sheet closes, and finally runs `take`. Actions skip the text and go straight to the attempt.
 * While one choice is in progress the others are disabled, and the sheet frees them again if the
 * choice leads nowhere.
 */
import { useState } from "react";
import { bestEffort } from "../../kernel/bestEffort";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CachedImage } from "../../media/CachedImage";
import { square } from "../../media/ShownSize";
import { copyText } from "../../platform/copyText";
import { BottomSheet } from "../../ui/BottomSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon, type IconName } from "../../ui/Icon";
import { openShareSheet } from "../../ui/openShareSheet";
import { weChat, type WeChatCard } from "../weChat/weChat";
import { resolveShareUrl, type SharedThing } from "./resolveShareUrl";
import { Spinner } from "../../ui/Spinner";
import styles from "./ShareBottomSheet.module.css";

export interface Shareable {
  readonly title: string;
  readonly description?: string;
  readonly thumbnailUrl?: string;
  readonly link: string;
  /** Why nobody else could open the link. It is shown instead of sharing. */
  readonly problem?: string | undefined;
  /** If somebody is signed in, adds their id to the link. */
  readonly shared?: SharedThing;
  /**
   * Called once the text is ready and before the way is attempted, so it doesn't prove that
   * anything was sent.
   */
  readonly onShare?: () => void;
  /** If missing, the usual ways share the link. */
  readonly ways?: readonly Way[];
}

interface Offer {
  readonly label: string;
  readonly icon: IconName;
  /** Runs while the sheet is open. If it returns false, the sheet stays for another choice. */
  readonly attempt?: () => Promise<boolean>;
}

/** Something else to do with the shared thing, such as deleting or reporting a post. */
export interface ShareAction extends Offer {
  /** Runs after the sheet has begun to close. */
  readonly take?: () => unknown;
}

export const ShareBottomSheet = {
  show: (item: Shareable, actions: readonly ShareAction[] = []) =>
    pages.openOverlay<void>(<ShareSheet item={item} actions={actions} />),
};

export interface Way extends Offer {
  readonly colour: string;
  /** Makes the text to share, for which the sheet waits. If missing, `take` gets the link. */
  readonly compose?: (item: Shareable) => Promise<string>;
  /**
   * Gets the composed text, or else the resolved link. It is not called if that text is empty.
   */
  readonly take: (item: Shareable, text: string) => Promise<unknown>;
}

export const WECHAT_LOOK = { icon: "chat", colour: "#07c160" } as const;
export const COPY_LOOK = { label: "复制链接", icon: "link", colour: "#f2913d" } as const;

/**
 * Copying does all its work in `compose`, while the sheet is still open, so nothing is left for
 * `take`.
 */
const WAYS: readonly Way[] = [
  { label: "微信好友", ...WECHAT_LOOK, ...toWeChat("session") },
  { label: "朋友圈", icon: "moments", colour: "#3a9bf4", ...toWeChat("timeline") },
  { ...COPY_LOOK, compose: copyLink, take: async () => {} },
];

const LINK_READY = { title: "链接已准备好", confirmLabel: "分享" };

const MORE: Way = {
  label: "更多",
  icon: "share",
  colour: "#8e8e93",
  take: async ({ title, description: text }, url) =>
    bestEffort(openShareSheet({ title, text, url }, LINK_READY)),
};

interface Props {
  item: Shareable;
  actions: readonly ShareAction[];
}

function ShareSheet({ item, actions }: Props) {
  const page = usePage();
  // Undefined means that the buttons are free. The busy way is found by identity, so the same
  // object must be passed to `share` and compared in the list.
  const [chosen, setChosen] = useState<Offer>();
  // An item's own ways replace the usual ones entirely, "更多" included. That one appears only if
  // the browser has a share function.
  const ways = item.ways ?? ("share" in navigator ? [...WAYS, MORE] : WAYS);

  async function share(way: Way) {
    // Stops before anything is marked as chosen, so the sheet stays usable for its other actions.
    if (item.problem) return CustomSnackBar.showCenterToast(item.problem);
    setChosen(way);
    const text = await (way.compose?.(item) ?? resolveShareUrl(item.link, item.shared));
    // The person may have closed the sheet during the wait. Then nothing is shared and `onShare`
    // isn't called.
    if (page.scope.ended) return;
    item.onShare?.();
    // An empty text falls through to the message below, and the buttons are freed again.
    if (text) return choose(way, () => way.take(item, text));
    CustomSnackBar.showCenterToast("分享链接为空");
    setChosen(undefined);
  }

  async function choose(offer: Offer, take?: () => unknown) {
    // Ways are already marked by `share`, but actions come here directly and need it to lock the
    // buttons.
    setChosen(offer);
    // For example, if WeChat isn't installed, the attempt returns false and the person can still
    // copy the link.
    if (offer.attempt && !(await offer.attempt())) return setChosen(undefined);
    // Goes before `take`, so that whatever it opens or waits for doesn't keep this sheet on the
    // screen.
    pages.remove(page);
    await take?.();
  }

  return (
    <BottomSheet label="分享">
      <div className={styles.sheet}>
        <span className={styles.handle} />
        <h1>分享</h1>
        <div className={styles.item}>
          {item.thumbnailUrl && (
            <CachedImage
              className={styles.thumbnail}
              url={item.thumbnailUrl}
              shown={square(48)}
              width={48}
              height={48}
            />
          )}
          <strong>{item.title}</strong>
          {item.description && <small>{item.description}</small>}
        </div>
        <div className={styles.ways}>
          {ways.map((way) => (
            <Choice
              key={way.label}
              {...way}
              busy={way === chosen}
              disabled={chosen !== undefined}
              onTake={() => void share(way)}
            />
          ))}
        </div>
        {actions.length > 0 && (
          <div className={styles.ways}>
            {actions.map((action) => (
              <Choice
                key={action.label}
                {...action}
                disabled={chosen !== undefined}
                onTake={() => void choose(action, action.take)}
              />
            ))}
          </div>
        )}
        <button type="button" className={styles.cancel} onClick={() => pages.remove(page)}>
          取消
        </button>
      </div>
    </BottomSheet>
  );
}

interface ChoiceProps {
  label: string;
  icon: IconName;
  colour?: string;
  busy?: boolean;
  disabled?: boolean;
  onTake: () => void;
}

/**
 * Without a colour, as for the actions, the icon keeps the style sheet's look.
 */
function Choice({ label, icon, colour, busy, disabled, onTake }: ChoiceProps) {
  return (
    <button type="button" aria-busy={busy} disabled={disabled} onClick={onTake}>
      <span style={colour ? { background: colour, color: "#fff" } : undefined}>
        {busy ? <Spinner size={26} label="请稍候" /> : <Icon name={icon} size={26} />}
      </span>
      {label}
    </button>
  );
}

/**
 * Both WeChat entries differ only in the scene. The check for the app is the attempt, so it runs
 * before the sheet closes.
 */
function toWeChat(scene: WeChatCard["scene"]): Pick<Way, "attempt" | "take"> {
  return {
    attempt: findWeChat,
    // A missing description is replaced by the title, but an empty one is kept, since defaults
    // apply only to undefined.
    take: ({ title, description = title, thumbnailUrl }, url) =>
      weChat.shareWebPage({ scene, title, description, thumbnailUrl, url }),
  };
}

/**
 * Tells the person why WeChat can't be used, so callers need only the result. A failed check
 * counts as false, like a missing app, but has its own message.
 */
export async function findWeChat(): Promise<boolean> {
  try {
    if (await weChat.isWeChatInstalled()) return true;
    CustomSnackBar.showCenterToast("未检测到微信安装");
  } catch {
    CustomSnackBar.showCenterToast("无法打开微信");
  }
  return false;
}

/**
 * Reports the outcome of the copying itself, and returns the link because `share` takes an empty
 * text for a missing link.
 */
async function copyLink({ link, shared }: Shareable): Promise<string> {
  const url = resolveShareUrl(link, shared);
  const copied = await copyText(url);
  CustomSnackBar.showCenterToast(copied ? "链接已复制到剪贴板" : "复制链接失败");
  return url;
}
