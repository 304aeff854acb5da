/*
 * Shows two rows, one for a post's place and one for whether an AI made it, each of which opens a
 * sheet. The sheets keep no result themselves: they close by passing the choice to `pages.remove`,
 * which settles the promise from `pages.openOverlay`. The rows then report it through `onCity` or
 * `onDeclare`, and the parent holds the values.
 */
import { useState } from "react";
import type { HomeDivisionCity } from "../../../api/divisions";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { SameCityDivisionPanel } from "../../../posts/places/SameCityDivisionPanel";
import type { PublishRequest } from "../../../posts/publish/PublishRequest";
import { BottomSheet } from "../../../ui/BottomSheet";
import { Icon } from "../../../ui/Icon";
import { SheetHeader } from "../../../ui/SheetHeader";
import styles from "./PlaceAndDeclaration.module.css";

type City = NonNullable<PublishRequest["city"]>;
/**
 * 0 means that an AI made the content and 1 that it didn't, so a test for truthiness would read it
 * backwards.
 */
type Declaration = PublishRequest["isAi"];

export const DEFAULT_CITY: City = { adcode: "330100", name: "杭州市" };

interface Props {
  city: City | undefined;
  onCity: (city: City) => void;
  isAi: Declaration;
  /** The label for a post that wasn't made by an AI. */
  ordinary: string;
  onDeclare: (isAi: Declaration) => void;
}

export function PlaceAndDeclaration({ city, onCity, isAi, ordinary, onDeclare }: Props) {
  const declarations = [
    { label: "内容由AI生成", value: 0 },
    { label: ordinary, value: 1 },
  ] as const;

  async function choosePlace() {
    const chosen = await pages.openOverlay<City>(<PlaceSheet selected={city?.adcode ?? ""} />);
    // A sheet closed without a choice leaves the city as it was.
    if (chosen) onCity(chosen);
  }

  async function declare() {
    const chosen = await pages.openOverlay<Declaration>(
      <DeclarationSheet declarations={declarations} isAi={isAi} />,
    );
    // Compares with undefined because 0, the declaration of AI content, is a valid answer that a
    // plain truth test would lose.
    if (chosen !== undefined) onDeclare(chosen);
  }

  return (
    <div className={styles.rows}>
      <button type="button" onClick={() => void choosePlace()}>
        <Icon name="place" size={22} />
        <span>{city?.name || "标记地点"}</span>
        <Icon name="chevronRight" size={18} />
      </button>
      <button type="button" onClick={() => void declare()}>
        <Icon name="warning" size={22} />
        <span>声明</span>
        <small>{declarations.find(({ value }) => value === isAi)?.label}</small>
        <Icon name="chevronRight" size={18} />
      </button>
    </div>
  );
}

function PlaceSheet({ selected }: { selected: string }) {
  const page = usePage();
  // The province being browsed belongs to this sheet alone, so each opening starts without one.
  const [province, setProvince] = useState<string>();
  // Passes on just the two fields of a `City`, so nothing else from the division ends up in the
  // post.
  const select = ({ adcode, name }: HomeDivisionCity) =>
    pages.remove(page, { adcode, name } satisfies City);
  return (
    <BottomSheet label="地点">
      <div className={styles.places}>
        <SheetHeader title="地点" />
        <SameCityDivisionPanel
          selectedAdcode={selected}
          province={province}
          onProvince={setProvince}
          onSelect={select}
        />
      </div>
    </BottomSheet>
  );
}

interface SheetProps {
  declarations: readonly { label: string; value: Declaration }[];
  isAi: Declaration;
}

/**
 * Choosing the option that is already marked also closes the sheet and reports its value again.
 */
function DeclarationSheet({ declarations, isAi }: SheetProps) {
  const page = usePage();
  return (
    <BottomSheet label="声明">
      <div className={styles.declarations}>
        <SheetHeader title="声明" />
        <div className={styles.rows}>
          {declarations.map(({ label, value }) => (
            <button
              key={value}
              type="button"
              aria-pressed={value === isAi}
              onClick={() => pages.remove(page, value)}
            >
              <span>{label}</span>
              {value === isAi && <Icon name="check" size={20} />}
            </button>
          ))}
        </div>
      </div>
    </BottomSheet>
  );
}
