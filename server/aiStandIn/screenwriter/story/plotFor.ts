/*
 * Recasts a tale with a plot that suits the user's idea and keeps the rest of the tale, such as
 * its genre. plotsFor tests the idea for a thing, a wrong, a riddle and the number of people, and
 * lists the fitting plots by preference; plotFor takes the first. The plot files are read once,
 * when the module loads.
 */
import { patternOf } from "./patternOf";
import { peopleIn } from "./peopleIn";
import { premiseOf } from "./premise";
import { moodIn, type Plot, readPlot, type Tale } from "./tales";

export const IDEA_PLOTS = {
  thing: readPlot("ideas/物件.txt").plot,
  /** Somebody is wronged. */
  wrong: readPlot("ideas/较量.txt").plot,
  riddle: readPlot("ideas/谜团.txt").plot,
  pair: readPlot("ideas/两人.txt").plot,
  /** The hero sets out to do something. */
  deed: readPlot("ideas/心愿.txt").plot,
};
const WRONG =
  /[报复]仇|逆袭|翻身|打脸|陷害|冤枉|背叛|出卖|害死|出轨|小三|看不起|瞧不起|赶出|抢[走了功]|骗[走光]|被[^，]{0,6}骗|骗了[我她他钱]|好上了|劈腿|退婚|悔婚|变心|(?:娶|嫁)[了给]?别人|夺回|被欺负|霸凌|反击/;
const RIDDLE =
  /真相|凶手|死者|凶案|命案|不见了|消失|闹鬼|怪事|[去调]查|查.{0,4}案|破案|谁(?:偷|杀|干)|每天都?[少多死]/;

/** The first scene in the genre's mood comes after the scene with this index. */
const FIRST_OF_MOOD = 3;

export const aboutSubject = (subject: string): string => `一个关于${subject}的故事`;
export const isSubject = (idea: string): boolean => /^一个关于[^，。]+的故事$/.test(idea);

export const plotFor = (tale: Tale, idea?: string, names?: readonly string[]): Tale =>
  plotsFor(tale, idea, names)[0]!;

export function plotsFor(tale: Tale, idea = "", names: readonly string[] = []): Tale[] {
  const mentioned = names.filter((name) => idea.includes(name));
  const { thing, wrong, riddle, pair, deed } = IDEA_PLOTS;
  const isOfTwo = peopleIn(idea, mentioned).length > 1;
  const told = [
    ...(premiseOf(idea).thing ? [thing] : []),
    ...(WRONG.test(idea) ? [wrong] : []),
    ...(RIDDLE.test(idea) ? [riddle] : []),
    ...(isOfTwo ? [pair, deed] : [deed, pair]),
  ].map((plot) => withPlot(tale, plot));
  // The tale's own plot leads if there is no idea, if the idea is a mere subject without two
  // people, or if it fits the opener. As pair and deed are both added in either order, the list is
  // never empty.
  return !idea || (isSubject(idea) && !isOfTwo) || patternOf(tale.opener).test(idea)
    ? [tale, ...told]
    : told;
}

/**
 * Names are taken by position, so the tale needs at least as many cast members as the plot.
 * Moments of the mood follow scenes 3, 5, 7 and so on, counted from 0.
 */
function withPlot(tale: Tale, { titles, logline, cast, scenes }: Plot): Tale {
  const moods = moodIn(tale.genre)?.moments ?? [];
  return {
    ...tale,
    titles,
    logline,
    hero: "A",
    place: "城里",
    cast: cast.map((part, index) => ({ ...part, names: tale.cast[index]!.names })),
    scenes: scenes.flatMap((scene, index) => [
      scene,
      ...moods.filter((_, place) => index === FIRST_OF_MOOD + 2 * place),
    ]),
  };
}
