/** Does the work while no other tab does what goes by the same name. */
export const inOneTab = <Result>(name: string, work: () => Promise<Result>): Promise<Result> =>
  globalThis.navigator?.locks?.request(name, work) ?? work();
