/*
 * Defines the destination "/home" and the numbers of two tabs.
 */
import type { HomeVisit } from "../api/loginPage";
import { Destination } from "../kernel/Destination";

export const HOME_TAB = 0;
export const CIRCLE_TAB = 1;

export const homePage = new Destination<HomeVisit>(() => "/home");
