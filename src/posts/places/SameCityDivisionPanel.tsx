/*
 * Lets a person pick a city from two columns, the provinces and the cities of one of them. The
 * panel starts loading the shared `divisions` and shows a spinner or a retry until they are there.
 * `Choice` then works out which province is open and draws both columns with `Rows`. The caller
 * holds the tapped province and the selected city: taps only go out through the callbacks and come
 * back as props.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useLayoutEffect, useRef } from "react";
import type { HomeDivisionCity } from "../../api/divisions";
import { Icon } from "../../ui/Icon";
import { LoadFailed } from "../../ui/NoData";
import { Spinner } from "../../ui/Spinner";
import { divisions } from "./Divisions";
import styles from "./SameCityDivisionPanel.module.css";

interface Props {
  selectedAdcode: string;
  /** The province that was tapped last. Without one, the panel shows that of the selected city. */
  province: string | undefined;
  onProvince: (adcode: string) => void;
  onSelect: (city: HomeDivisionCity) => void;
}

export const SameCityDivisionPanel = observer((props: Props) => {
  // Costs nothing if the provinces are already there, as `load` then returns at once.
  useEffect(() => void divisions.load(), []);

  if (divisions.provinces.length > 0) return <Choice {...props} />;
  return (
    <div className={styles.waiting}>
      {divisions.hasFailed ? (
        <LoadFailed onRetry={() => void divisions.load()} />
      ) : (
        <Spinner size={24} />
      )}
    </div>
  );
});

/**
 * Needs no observer of its own: it is drawn only once there are provinces, and `load` doesn't
 * replace a list that isn't empty.
 */
function Choice({ selectedAdcode, province: tapped, onProvince, onSelect }: Props) {
  // A tapped province wins over that of the selected city, so one can look around without losing
  // the selection. An unknown code falls through to `provinceOf`.
  const province =
    divisions.provinces.find(({ adcode }) => adcode === tapped) ??
    divisions.provinceOf(selectedAdcode);
  return (
    <div className={styles.panel}>
      <Rows
        className={styles.provinces}
        label="省份"
        places={divisions.provinces}
        selectedAdcode={province?.adcode}
        onSelect={({ adcode }) => onProvince(adcode)}
      />
      {province?.cities.length ? (
        <Rows
          key={province.adcode}
          className={styles.cities}
          label="城市"
          places={province.cities}
          selectedAdcode={selectedAdcode}
          onSelect={onSelect}
        />
      ) : (
        <p className={styles.hint}>请选择城市</p>
      )}
    </div>
  );
}

interface RowsProps {
  className: string | undefined;
  label: string;
  places: readonly HomeDivisionCity[];
  selectedAdcode: string | undefined;
  onSelect: (place: HomeDivisionCity) => void;
}

function Rows({ className, label, places, selectedAdcode, onSelect }: RowsProps) {
  const list = useRef<HTMLDivElement>(null);
  // Runs before the browser paints, so the list doesn't visibly jump, and only on mount. The
  // cities have the province as their key, so another province mounts a new column that scrolls
  // afresh, while the provinces stay where they were when one is tapped.
  useLayoutEffect(() => {
    const { clientHeight } = list.current!;
    const selected = list.current!.querySelector<HTMLElement>("[aria-current]");
    // The selected city may belong to another province. The column then stays at its top.
    if (!selected) return;
    const { offsetTop, offsetHeight } = selected;
    // Puts the selected row in the middle: a row 40 high at 600 in a column 300 high gives 600 -
    // (300 - 40) / 2 = 470. Near the top the result can be negative, which the browser treats as
    // 0.
    list.current!.scrollTo({ top: offsetTop - (clientHeight - offsetHeight) / 2 });
  }, []);

  return (
    <div ref={list} className={className} role="group" aria-label={label}>
      {places.map((place) => (
        <button
          key={place.adcode}
          type="button"
          aria-current={place.adcode === selectedAdcode || undefined}
          onClick={() => onSelect(place)}
        >
          <span>{place.name}</span>
          <Icon name="check" size={18} />
        </button>
      ))}
    </div>
  );
}
