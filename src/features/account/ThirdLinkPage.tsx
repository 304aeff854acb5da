import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { usePageController } from "../../kernel/PageContext";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AccountPage.module.css";
import { type Provider, ThirdLinkController } from "./ThirdLinkController";

export const ThirdLinkPage = observer(() => {
  const links = usePageController(() => new ThirdLinkController());

  return (
    <main className={styles.page}>
      <TitleBar title={S.thirdPartyAccount} />
      <div className={styles.card}>
        <LinkRow links={links} provider="github" name={S.github} />
        <LinkRow links={links} provider="twitter" name={S.x} />
      </div>
    </main>
  );
});

interface RowProps {
  links: ThirdLinkController;
  provider: Provider;
  name: string;
}

const LinkRow = observer(({ links, provider, name }: RowProps) => {
  const texts = (state: string) => (
    <span className={styles.label}>
      {name}
      <small>{state}</small>
    </span>
  );

  return links.isLinked(provider) ? (
    <div className={styles.row}>
      {texts(S.bound)}
      <button
        type="button"
        className={styles.side}
        aria-label={`解除绑定${name}`}
        onClick={() => void links.unlink(provider)}
      >
        <Icon name="unlink" size={20} />
      </button>
    </div>
  ) : (
    <button type="button" className={styles.row} onClick={() => void links.link(provider)}>
      {texts(S.unbound)}
      <Icon name="chevronRight" size={18} />
    </button>
  );
});
