/*
 * Gives tests a paid decision with a new random key each time.
 */
import type { PaidDecision } from "../kernel/Decision";
import { decided } from "./testDecision";

export const paid = () => decided() as PaidDecision;
