import { reloadAppAsync } from 'expo';

/** A browser may have several pages of the app open, which share what is stored; a phone runs it once. */
export const hasOtherPages: boolean = false;

export const inTurnWithOtherPages = <Result>(_name: string, work: () => Promise<Result>): Promise<Result> =>
  work();

export function tellOtherPages(_news: string): void {}

export function hearOtherPages(_news: string, _listener: () => void): void {}

export function startAnew(): void {
  void reloadAppAsync();
}
