/** Does the work as soon as no other tab is doing work of the same name. */
export const inOneTab = <Result>(name: string, work: () => Promise<Result>): Promise<Result> =>
  globalThis.navigator?.locks?.request(name, work) ?? work();
