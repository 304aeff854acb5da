/*
 * Checks that names are trimmed and cut between whole characters, with a family emoji counting as
 * one.
 */
import { expect, it } from "vitest";
import { UsernameDisplay } from "./UsernameDisplay";

it.each([
  ["   ", "匿名用户"],
  [" 一二三四五六七八 ", "一二三四五六七八"],
  ["一二三四五六七八九", "一二三四五六七..."],
  ["👨‍👩‍👧的书店在海边吖", "👨‍👩‍👧的书店在海边吖"],
  ["一二三四五六👨‍👩‍👧八九", "一二三四五六👨‍👩‍👧..."],
])("shortens %j to %j", (name, shown) => expect(UsernameDisplay.toShortUsername(name)).toBe(shown));
