import { countCharacters } from "../../../ui/format/countCharacters";
import styles from "./CountedField.module.css";

interface Props {
  hint: string;
  value: string;
  onChange: (value: string) => void;
  /** In characters as a reader counts them. More can be typed, but shows in red. */
  longest: number;
  /** Beyond these the text scrolls. */
  mostLines: number;
}

/** A box to write in, which grows with its text and counts it. */
export function CountedField({ hint, value, onChange, longest, mostLines }: Props) {
  const length = countCharacters(value);
  return (
    <label className={styles.field} data-too-long={length > longest}>
      <textarea
        rows={1}
        style={{ maxHeight: `${mostLines * 1.5}em` }}
        aria-label={hint.replace("...", "")}
        aria-invalid={length > longest}
        placeholder={hint}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
      <span>
        {length}/{longest}
      </span>
    </label>
  );
}
