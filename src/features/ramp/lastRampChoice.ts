import { deviceHome } from '@/core/stores/homes';
import type { RampDirection } from './catalog/rampTypes';

/** What worked for an account the last time. It stays on the device, under the account's own keys. */

export type RampFundingRoute = 'buy' | 'deposit';

interface RampMethodContext {
  accountId: string;
  direction: RampDirection;
  countryCode?: string;
  fiatCurrency: string;
}

const methodKey = ({ accountId, direction, countryCode = '', fiatCurrency }: RampMethodContext) =>
  [
    '@nuvra/ramp/last-method/v1',
    accountId,
    direction,
    countryCode.toUpperCase(),
    fiatCurrency.toUpperCase(),
  ].join(':');
const routeKey = (accountId: string) => `@nuvra/ramp/last-funding-route/v1:${accountId}`;

/** "moonpay:credit_debit_card", or null. */
export const getLastSuccessfulRampMethod = (context: RampMethodContext): Promise<string | null> =>
  deviceHome.async.getItem(methodKey(context));

export const setLastSuccessfulRampMethod = (context: RampMethodContext, method: string): Promise<void> =>
  deviceHome.async.setItem(methodKey(context), method);

export async function getLastSuccessfulFundingRoute(accountId: string): Promise<RampFundingRoute | null> {
  const route = await deviceHome.async.getItem(routeKey(accountId));
  return route === 'buy' || route === 'deposit' ? route : null;
}

export const setLastSuccessfulFundingRoute = (accountId: string, route: RampFundingRoute): Promise<void> =>
  deviceHome.async.setItem(routeKey(accountId), route);

/** A purchase has gone through. It has, whether or not the device can remember how. */
export function rememberPurchase(context: Omit<RampMethodContext, 'direction'>, method: string): void {
  setLastSuccessfulRampMethod({ ...context, direction: 'buy' }, method).catch(() => undefined);
  setLastSuccessfulFundingRoute(context.accountId, 'buy').catch(() => undefined);
}
