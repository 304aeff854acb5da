/*
 * Turns a flat list of headings, paragraphs and bullets into an article. The three builder
 * functions make the nodes, and `RuleNodeView` hands each one to `Piece`, which picks the element.
 */
import styles from "./RuleNodeView.module.css";

/** Level 1 is a main heading, and all others are subheadings. */
export type RuleNode =
  | { kind: "heading"; text: string; level: number }
  | { kind: "paragraph" | "bullet"; text: string };

export const RuleHeading = (text: string, level = 1): RuleNode => ({
  kind: "heading",
  text,
  level,
});
export const RuleParagraph = (text: string): RuleNode => ({ kind: "paragraph", text });
export const RuleBullet = (text: string): RuleNode => ({ kind: "bullet", text });

export function RuleNodeView({ nodes }: { nodes: readonly RuleNode[] }) {
  return (
    <article className={styles.document}>
      {nodes.map((node, index) => (
        <Piece key={index} node={node} />
      ))}
    </article>
  );
}

function Piece({ node }: { node: RuleNode }) {
  // The kind doubles as the class name, so the style sheet needs a class for each kind except
  // `heading`.
  if (node.kind !== "heading") return <p className={styles[node.kind]}>{node.text}</p>;
  return node.level === 1 ? <h2>{node.text}</h2> : <h3>{node.text}</h3>;
}
