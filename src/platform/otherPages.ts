/** A browser may have several pages of the app open; a phone runs it once. */
export const inTurnWithOtherPages = <Result>(_name: string, work: () => Promise<Result>): Promise<Result> =>
  work();
