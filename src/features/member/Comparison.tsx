/*
 * Draws the table that compares the membership tiers feature by feature, with columns from TIERS
 * and rows from COMPARISON.
 */
import styles from "./Comparison.module.css";
import { COMPARISON, TIERS } from "./tiers";

/**
 * A row's values are matched to tiers by position, so they must follow the order of TIERS and not
 * outnumber them.
 */
export const Comparison = () => (
  <section className={styles.card}>
    <h2>详细对比</h2>
    <div>
      <table>
        <thead>
          <tr>
            <th>功能</th>
            {TIERS.map(({ id, name }) => (
              <th key={id} data-tier={id}>
                {name}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {COMPARISON.map(([feature, ...values]) => (
            <tr key={feature}>
              <th>{feature}</th>
              {values.map((value, index) => (
                <td key={TIERS[index]!.id} data-tier={TIERS[index]!.id}>
                  {value}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  </section>
);
