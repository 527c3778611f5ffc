import { LiveUpdates } from '@/core/query/liveUpdates';
import type { UserActivityState } from './activityState';
import { normalizeUserAddress } from './names';
import type { UserPerpsState } from './perpsState';
import type { UserSpotState } from './spotState';

/** What the exchange has lately pushed of people's accounts, as what each push makes of a record. */
class Pushed<State extends { user: string }> {
  readonly #updates: LiveUpdates<{ user: string; change: (state: State) => State }>;

  constructor(name: string) {
    this.#updates = new LiveUpdates(`hyperliquid ${name}`);
  }

  /** A push takes the place of the one before it with the same name. */
  tell(address: string, name: string, change: (state: State) => State): void {
    const user = normalizeUserAddress(address);
    this.#updates.tell(`${user}:${name}`, { user, change });
  }

  /** The answer to a question of that moment, with what was pushed since. */
  layOver(answer: State, askedAt: number): State {
    return this.#updates
      .since(askedAt)
      .filter(({ user }) => user === answer.user)
      .reduce((state, { change }) => change(state), answer);
  }
}

export const pushed = {
  perps: new Pushed<UserPerpsState>('perps'),
  spot: new Pushed<UserSpotState>('spot'),
  activity: new Pushed<UserActivityState>('activity'),
};
