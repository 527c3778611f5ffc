import { router, useLocalSearchParams } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import { isWalletOnlyEvmChain } from '@/core/chains/walletOnlyChains';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { APP_CHAIN } from '@/core/sdk/chains';
import { goBack } from '@/frame/goBack';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { useTranslation } from '@/ui/language';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { PendingSendReceipt } from './pending/PendingSendReceipt';
import { SendModal } from './SendModal';

type SendRouteParams = Partial<
  Record<'tokenAddress' | 'chain' | 'enableTokenSelection' | 'entryPoint' | 'pending', RouteParam>
>;

/** The screen of "/send". */
export function SendRoute() {
  const params = useLocalSearchParams<SendRouteParams>();
  const { user, isAuthLoading } = useAuth();
  const selection = firstParam(params.enableTokenSelection);
  if (!user) {
    return (
      <BackgroundGradient testID="send.background">{!isAuthLoading && <SignInFirst />}</BackgroundGradient>
    );
  }
  const pending = firstParam(params.pending);
  if (pending) {
    return (
      <BackgroundGradient testID="send.background">
        <PendingSendReceipt key={user.id} id={pending} onDone={() => goBack()} />
      </BackgroundGradient>
    );
  }
  return (
    <BackgroundGradient testID="send.background">
      <SendModal
        // Nothing of one person's send may outlast them.
        key={user.id}
        tokenAddress={firstParam(params.tokenAddress) || undefined}
        chain={parseSendChainParam(firstParam(params.chain))}
        enableTokenSelection={selection ? selection === 'true' : undefined}
        entryPoint={firstParam(params.entryPoint) || undefined}
        onClose={() => goBack()}
      />
    </BackgroundGradient>
  );
}

function SignInFirst() {
  const { t } = useTranslation();
  const { isGuestMode, requireAuth } = useGuestGuard({
    actionContext: t('signIn.context.sendMoney', 'Send money'),
  });
  return (
    <EmptyState
      variant="custom"
      icon="paper-plane-outline"
      title={t('send.signIn.title', 'Sign in to send money')}
      primaryAction={{
        label: t('send.signIn.action', 'Sign in'),
        onPress: () => (isGuestMode ? requireAuth() : router.push('/(wallet)')),
      }}
      secondaryAction={{ label: t('common.close', 'Close'), onPress: () => goBack() }}
      testID="send.signed-out"
    />
  );
}

const WALLET_CHAINS: readonly string[] = Object.values(APP_CHAIN);

/** A chain on which people have a wallet in the app; anything else in the address is ignored. */
export const parseSendChainParam = (text: string): string | undefined =>
  WALLET_CHAINS.includes(text) || isWalletOnlyEvmChain(text) ? text : undefined;
