/*
 * The read-only shape of a rule text, nodes in reading order.
 */
import type { RuleNode } from "../../../ui/RuleNodeView";

export interface RuleDocument {
  readonly title: string;
  readonly effectiveDate: string;
  readonly nodes: readonly RuleNode[];
}
