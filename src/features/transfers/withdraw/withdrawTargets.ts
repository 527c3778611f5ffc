import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import {
  DESTINATION_OPTIONS,
  type WithdrawDestinationOption,
  type WithdrawDestinationToken,
} from './withdrawDestinations';

/** One token on one chain in which cash can arrive. */
interface WithdrawTarget extends Pick<WithdrawDestinationOption, 'chainId' | 'chainName' | 'appChain'> {
  id: string;
  token: WithdrawDestinationToken;
  /** The person's own wallet there. */
  recipient: string;
}

/** Where cash of this venue can go: only to chains on which the person has a wallet. */
export function listWithdrawTargets(
  platform: PredictionPlatform,
  getReceivingAddress: (chain: string) => string,
): WithdrawTarget[] {
  return DESTINATION_OPTIONS.flatMap(({ chainId, chainName, appChain, tokens }) =>
    tokens.map((token) => ({
      id: `${appChain}-${token.symbol}`,
      chainId,
      chainName,
      appChain,
      token,
      recipient: getReceivingAddress(appChain),
    })),
  ).filter(({ appChain, recipient }) => appChain !== platform && recipient !== '');
}

/** The one that was chosen, else the chain that was asked for, else Base, where a dollar costs least to move on. */
export const pickWithdrawTarget = (
  targets: readonly WithdrawTarget[],
  chosenId: string | undefined,
  destinationChainId: number | undefined,
): WithdrawTarget | undefined =>
  targets.find(({ id }) => id === chosenId) ??
  targets.find(({ chainId }) => chainId === destinationChainId) ??
  targets.find(({ appChain }) => appChain === 'base') ??
  targets[0];

/** An entered amount as the screen shows it: "2.5" as "2.50", nothing as "0.00". */
export function showWithdrawAmount(amount: string): string {
  const [whole = '', fraction = ''] = amount.split('.');
  return `${whole || '0'}.${fraction.slice(0, 2).padEnd(2, '0')}`;
}
