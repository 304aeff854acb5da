/*
 * Lists the outside accounts and lets the person link or unlink each. The page owns the controller
 * and hands it down; `Links` decides between failure, waiting and rows, and each `LinkRow` reads
 * its own state from it. On a return to the page the list is loaded anew.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { usePageController, useReturn } from "../../kernel/PageContext";
import { CardRow } from "../../ui/CardRow";
import { Icon } from "../../ui/Icon";
import { LoadingView } from "../../ui/LoadingView";
import { LoadFailed } from "../../ui/NoData";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";
import { type Provider, ThirdLinkController } from "./ThirdLinkController";

export const ThirdLinkPage = observer(() => {
  const links = usePageController(() => new ThirdLinkController());
  useReturn(() => void links.load());

  return (
    <main className={styles.page}>
      <TitleBar title={S.thirdPartyAccount} />
      <Links links={links} />
    </main>
  );
});

const Links = observer(({ links }: Pick<RowProps, "links">) => {
  // The error takes the whole page only while nothing is known. If a later load fails, the rows
  // already known stay.
  if (!links.isKnown && links.error)
    return <LoadFailed text="加载失败，请稍后重试" onRetry={() => void links.load()} />;
  if (!links.isKnown) return <LoadingView />;
  return (
    <div className={styles.card}>
      <LinkRow links={links} provider="github" name={S.github} />
      <LinkRow links={links} provider="twitter" name={S.x} />
    </div>
  );
});

interface RowProps {
  links: ThirdLinkController;
  provider: Provider;
  name: string;
}

const LinkRow = observer(({ links, provider, name }: RowProps) => {
  const isLinked = links.isLinked(provider);
  const label = (
    <>
      {name}
      <small>{isLinked ? S.bound : S.unbound}</small>
    </>
  );
  // An unlinked row can be tapped anywhere to link it. A linked one reacts only to its button, so
  // a stray tap on the row doesn't unlink.
  if (!isLinked) return <CardRow label={label} onTap={() => void links.link(provider)} />;
  return (
    <CardRow label={label}>
      <button
        type="button"
        className={styles.side}
        aria-label={`解除绑定${name}`}
        onClick={() => void links.unlink(provider)}
      >
        <Icon name="unlink" size={20} />
      </button>
    </CardRow>
  );
});
