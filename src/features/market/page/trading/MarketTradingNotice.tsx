import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SetupReason } from '@/core/trading/setup/setupState';
import { PredictionRestrictionNotice } from '@/features/trade/notices/PredictionRestrictionNotice';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Card } from '@/ui/display/Card';
import { t } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import type { MarketTradingGate } from './tradingGate';

const SETUP_STEPS = {
  no_balance: {
    tell: () => t('market.trading.addCash', 'Add cash to buy at these prices.'),
    label: () => t('prediction.hero.deposit', 'Deposit'),
    testID: 'prediction.deposit',
  },
  not_connected: {
    tell: () => t('market.trading.connectWallet', 'Connect your trading wallet to buy at these prices.'),
    label: () => t('market.trading.connect', 'Connect wallet'),
    testID: 'prediction.detail.connectTrading',
  },
  needs_setup: {
    tell: () => t('market.trading.turnOn', 'Turn on trading to buy at these prices.'),
    label: () => t('upOrDown.trade.enable', 'Enable trading'),
    testID: 'prediction.detail.enableTrading',
  },
} as const;

const LABELS_BY_REASON: Partial<Record<SetupReason, () => string>> = {
  wallet_session_required: () => t('market.trading.signIn', 'Sign in to reconnect'),
  auth_required: () => t('market.trading.reconnect', 'Reconnect trading'),
  readiness_unavailable: () => t('market.trading.retry', 'Retry connection'),
};

interface MarketTradingNoticeProps {
  gate: MarketTradingGate;
  isBusy: boolean;
  onEnableTrading(): void;
  /** Without it, the notice about cash has no button. */
  onDeposit?(): void;
}

/** Says why prices can't be bought, and offers the step that helps. */
export function MarketTradingNotice({ gate, isBusy, onEnableTrading, onDeposit }: MarketTradingNoticeProps) {
  const { colors } = useUnistyles().theme;
  if (gate.kind === 'ready') return null;
  if (gate.kind === 'closed') {
    return (
      <View testID="prediction.detail.tradingUnavailable" style={styles.closed}>
        <NativeIcon name="lock-closed-outline" size={16} color={colors.tertiaryText} />
        <Text variant="caption" style={styles.message}>
          {gate.message}
        </Text>
      </View>
    );
  }
  if (gate.kind === 'self_excluded') {
    return (
      <Card testID="prediction.detail.tradingNotice">
        <PredictionRestrictionNotice />
      </Card>
    );
  }
  const { tell, label, testID } = SETUP_STEPS[gate.state];
  const labelByReason =
    gate.state === 'needs_setup' && gate.reason ? LABELS_BY_REASON[gate.reason] : undefined;
  const isUnread = gate.state === 'needs_setup' && gate.reason === 'readiness_unavailable';
  const onPress = gate.state === 'no_balance' ? onDeposit : onEnableTrading;
  return (
    <Card testID="prediction.detail.tradingNotice">
      <Text variant="bodySmall" color="secondary">
        {isUnread
          ? t('prediction.setup.reason.unavailable', 'We couldn’t check whether you can trade.')
          : tell()}
      </Text>
      {onPress && (
        <Button loading={isBusy} disabled={isBusy} onPress={() => onPress()} testID={testID}>
          {(labelByReason ?? label)()}
        </Button>
      )}
    </Card>
  );
}

const styles = StyleSheet.create((theme) => ({
  closed: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  message: { flex: 1 },
}));
