import { useEffect, useEffectEvent, useState } from 'react';
import { trackFlowStep } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { getCashAccount } from '../data/cashAccount';
import type { DepositDestination, DepositNetwork, DepositOption } from '../data/depositOptions';
import { useDepositOptions } from '../data/depositQueries';
import {
  type DepositRoute,
  dedupeDepositOptions,
  pickDefaultDepositRoute,
  pickNetworkForOption,
  withPresentLimits,
} from '../data/depositRoutes';
import { type LastDepositRoute, readLastDepositRoute, saveLastDepositRoute } from '../data/lastDepositRoute';
import { readExactAmount } from './exactAmount';
import { useDepositAddress } from './useDepositAddress';

/** What one person sends to one of their balances, and the address for it. Another of either needs a new one. */
export function useAddressDeposit(destination: DepositDestination, startsWithTransfer: boolean) {
  const { user } = useAuth();
  const userId = user?.id;
  const optionsQuery = useDepositOptions();
  const options = dedupeDepositOptions(optionsQuery.data?.options ?? []).filter(
    (option) => option.destination === destination && option.networks.length > 0,
  );
  const [isTransfer, setTransfer] = useState(startsWithTransfer);
  const [route, setRoute] = useState<DepositRoute | null>(null);
  const [picker, setPicker] = useState<'token' | 'network'>();

  /** Undefined until it has been looked up. */
  const [lastRoute, setLastRoute] = useState<LastDepositRoute | null>();
  useEffect(() => {
    if (userId !== undefined) void readLastDepositRoute(userId, destination).then(setLastRoute);
  }, [userId, destination]);

  const [typedAmount, setTypedAmount] = useState('');
  const amount = (route?.network.requiresAmount && readExactAmount(typedAmount)) || undefined;
  const isCash = destination === 'polymarket';
  const account = isCash ? getCashAccount(user) : undefined;
  const address = useDepositAddress({
    user,
    destination,
    account,
    route,
    amount,
    onVerified({ option, network }) {
      const verified = { optionId: option.id, networkKey: network.key };
      setLastRoute(verified);
      if (userId !== undefined) void saveLastDepositRoute(userId, destination, verified);
    },
  });

  /** Every change of what is sent goes through here. */
  function choose(next: DepositRoute | null): void {
    address.reset();
    setTypedAmount('');
    setPicker(undefined);
    setRoute(next);
  }

  const describe = ({ option, network }: DepositRoute) => ({
    feature: 'wallet',
    destination,
    asset_symbol: option.symbol,
    network: network.key,
  });

  function startTransfer(): void {
    const start = pickDefaultDepositRoute(options, lastRoute);
    choose(start);
    if (!start) return;
    const isLast = lastRoute?.optionId === start.option.id && lastRoute.networkKey === start.network.key;
    void trackFlowStep('deposit', 'route_prefilled', { ...describe(start), from_last_route: isLast });
  }

  function selectOption(option: DepositOption): void {
    const network = pickNetworkForOption(option, route?.network);
    void trackFlowStep('deposit', 'asset_selected', {
      feature: 'wallet',
      destination,
      asset_kind: option.kind,
      asset_symbol: option.symbol,
      network_count: option.networks.length,
    });
    choose(network ? { option, network } : null);
  }

  function selectNetwork(network: DepositNetwork): void {
    if (!route) return;
    const next = { ...route, network };
    void trackFlowStep('deposit', 'network_selected', {
      ...describe(next),
      provider: network.provider,
      requires_amount: network.requiresAmount,
    });
    choose(next);
  }

  const needsSetup = isCash && account === undefined;
  // An empty list may fill later. One that fails or empties later changes nothing: what is on screen must not begin anew.
  const hasChoice = options.length > 0 || route !== null;
  const canStart = isTransfer && hasChoice && lastRoute !== undefined && !needsSetup;
  const start = useEffectEvent(startTransfer);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another account needs another address
  useEffect(() => {
    if (canStart) start();
  }, [canStart, account]);

  const request = useEffectEvent(address.requestDepositAddress);
  useEffect(() => {
    if (route && !route.network.requiresAmount) request();
  }, [route]);

  return {
    optionsQuery,
    options,
    needsSetup,
    isTransfer: isTransfer || route !== null,
    openTransfer: () => setTransfer(true),
    leaveTransfer() {
      setTransfer(false);
      choose(null);
    },
    route: route && withPresentLimits(route, options),
    selectOption,
    selectNetwork,
    picker,
    setPicker,
    typedAmount,
    changeAmount(text: string) {
      // The address belongs to the amount that was asked for.
      address.reset();
      setTypedAmount(text);
    },
    amount,
    address,
  };
}

export type DepositFlow = ReturnType<typeof useAddressDeposit>;
