import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { ADDRESS_QR_SIZE, AddressQrCard } from '@/ui/display/AddressQrCard';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useDepositIntentStatus } from '../data/depositQueries';
import type { DepositRoute } from '../data/depositRoutes';
import { formatAddressLimits } from '../data/networkTexts';
import { statusBannerDescription, statusLabel } from '../data/receiptTexts';
import { useCloseOnDepositArrival } from '../data/useCloseOnDepositArrival';
import { useReceiveBalanceRefresh } from '../data/useReceiveBalanceRefresh';
import { MemoFastQRCode } from '../pieces/FastQRCode';
import { NetworkIcon } from '../pieces/NetworkIcon';
import { createQRCodePathData } from '../pieces/qrCodePath';
import { DepositReceiptList } from '../receipts/DepositReceiptList';
import { StatusStrip, type StripStatus } from '../receipts/StatusStrip';

interface AddressViewProps {
  /** Verified for this route. */
  intent: DepositIntent;
  route: DepositRoute;
  /** It takes one payment only, and that has come. */
  onUsed: () => void;
  /** Something else is being chosen: the screen must not close over it. */
  isChoosing: boolean;
  onArrived: () => void;
}

/** An address to send to, and what happens to the money that is sent there. */
export function AddressView({ intent, route, onUsed, isChoosing, onArrived }: AddressViewProps) {
  const isFocused = useIsFocused();
  const { data, error, isFetching, refetch } = useDepositIntentStatus(intent.id, isFocused, intent);
  useReceiveBalanceRefresh(isFocused);
  useCloseOnDepositArrival(intent, data?.transfers, () => {
    // Another screen may stand over this one by now.
    if (isFocused && !isChoosing) onArrived();
  });

  const { provider } = intent;
  const status = data?.status ?? intent.status;
  const isPaid = route.network.requiresAmount && status !== 'waiting';
  const noteUsed = useEffectEvent(onUsed);
  useEffect(() => {
    if (isPaid) noteUsed();
  }, [isPaid]);

  return (
    <>
      {!isPaid && (
        <>
          <AddressHeading intent={intent} route={route} />
          <AddressQrCard
            address={intent.depositAddress}
            code={<AddressCode address={intent.depositAddress} />}
            testID="funding.address"
          />
        </>
      )}
      <StatusStrip
        status={STRIP_STATUS[status] ?? 'processing'}
        title={statusLabel(status, provider)}
        description={statusBannerDescription({ ...intent, status })}
        testID="funding.status"
      />
      <DepositReceiptList
        intent={intent}
        response={data}
        error={error}
        checking={isFetching}
        onRefresh={() => void refetch()}
      />
    </>
  );
}

const STRIP_STATUS: Partial<Record<DepositIntent['status'], StripStatus>> = {
  waiting: 'waiting',
  completed: 'success',
  failed: 'attention',
};

/** What may be sent, in the largest letters of the screen: over another network it would be lost. */
function AddressHeading({ intent, route: { option, network } }: Pick<AddressViewProps, 'intent' | 'route'>) {
  const { t } = useTranslation();
  const values = { symbol: option.symbol, network: network.name };
  const amount = network.requiresAmount ? intent.amountFormatted : undefined;
  const only = t('deposit.address.only', 'Send only {{symbol}} on {{network}} to this address.', values);
  const exactly = t(
    'deposit.address.exactly',
    'Exactly this amount, in one payment. Exchanges take their fee out of what you send, so add it on top.',
  );
  // The backend says the same, always in English.
  const saysOnly = `Send only ${option.symbol} on ${network.name} to this address.`;
  const warnings = intent.warnings.filter((warning) => warning !== saysOnly);
  return (
    <View style={styles.heading} testID="funding.address.route">
      <View style={styles.title}>
        <NetworkIcon network={network} />
        <Text variant="heading" accessibilityRole="header" style={styles.titleText}>
          {amount
            ? t('deposit.address.exactTitle', '{{amount}} {{symbol}} must arrive on {{network}}', {
                ...values,
                amount,
              })
            : t('deposit.address.title', 'Send {{symbol}} on {{network}}', values)}
        </Text>
      </View>
      {[...new Set([...(amount ? [exactly] : []), only, ...warnings])].map((warning) => (
        <Text key={warning} variant="bodySmall" color="warning">
          {warning}
        </Text>
      ))}
      {!amount && (
        <Text variant="bodySmall" color="secondary" testID="funding.address.limits">
          {formatAddressLimits(network)}
        </Text>
      )}
    </View>
  );
}

/** Scanners need four light modules on each side, in a dark theme, too. */
const QUIET_MODULES = 4;

function AddressCode({ address }: { address: string }) {
  const { colors } = useUnistyles().theme;
  const code = createQRCodePathData(address);
  if (!code) return null;
  const padding = (QUIET_MODULES * ADDRESS_QR_SIZE) / code.qrCodeSize;
  return (
    <View style={{ padding, backgroundColor: colors.white }}>
      <MemoFastQRCode qrCodeData={code} size={ADDRESS_QR_SIZE} color={colors.blackText} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  heading: { gap: theme.spacing.sm },
  title: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  titleText: { flex: 1 },
}));
