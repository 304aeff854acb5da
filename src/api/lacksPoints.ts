/*
 * Tells whether a failure means too few points.
 */
import { refusesWith } from "./ApiError";

/**
 * The lookahead leaves out "insufficient_scope" and "insufficient_permissions", which are about
 * rights.
 */
const WORDS = /积分不足|积分不够|余额不足|insufficient(?!_scope|_permissions)/;

export const lacksPoints = (failure: unknown): boolean => refusesWith(failure, WORDS);
