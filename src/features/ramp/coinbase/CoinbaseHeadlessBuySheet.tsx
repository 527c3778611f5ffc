import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { CoinbaseCheckoutStep } from './CoinbaseCheckoutStep';
import { CoinbaseCodeStep, CoinbasePhoneStep } from './CoinbasePhoneSteps';
import { CoinbaseReviewStep } from './CoinbaseReviewStep';
import type { CoinbaseHeadlessBuyPayload } from './coinbaseBuyPayload';
import { type CoinbaseBuy, useCoinbaseBuy } from './useCoinbaseBuy';

/** Pays with Coinbase's own button, without leaving the app. */
export function CoinbaseHeadlessBuySheet({ onClose, scrollRef }: SheetControls) {
  const payload = useSheetPayload(SHEET_IDS.COINBASE_HEADLESS_BUY);
  if (!payload) return null;
  // Opened once more for another purchase, it starts anew.
  return (
    <CoinbaseBuyContent
      key={payload.transactionDetails.partnerOrderId}
      payload={payload}
      onClose={onClose}
      scrollRef={scrollRef}
    />
  );
}

function CoinbaseBuyContent({
  payload,
  onClose,
  scrollRef,
}: SheetControls & { payload: CoinbaseHeadlessBuyPayload }) {
  const { t } = useTranslation();
  const bottom = useBottomSafeArea(20);
  const buy = useCoinbaseBuy(payload, onClose);
  return (
    <ScrollView
      ref={scrollRef}
      style={styles.scroll}
      contentContainerStyle={[styles.content, { paddingBottom: bottom }]}
      keyboardShouldPersistTaps="handled"
      testID="ramp.coinbase"
    >
      <SheetHeader
        title={t('ramp.coinbase.title', 'Pay with Coinbase')}
        onClose={buy.payment.leave}
        testID="ramp.coinbase.header"
      />
      <View style={styles.step}>
        <Step buy={buy} payload={payload} />
      </View>
    </ScrollView>
  );
}

function Step({ buy, payload }: { buy: CoinbaseBuy; payload: CoinbaseHeadlessBuyPayload }) {
  const { colors } = useUnistyles().theme;
  switch (buy.step) {
    case 'phone':
      return <CoinbasePhoneStep buy={buy} />;
    case 'otp':
      return <CoinbaseCodeStep buy={buy} />;
    case 'review':
      return <CoinbaseReviewStep buy={buy} />;
    case 'checkout':
      return <CoinbaseCheckoutStep buy={buy} payload={payload} />;
    case undefined:
      return <ActivityIndicator size="large" color={colors.primary} />;
  }
}

const styles = StyleSheet.create((theme) => ({
  scroll: { flexGrow: 0 },
  content: { gap: theme.spacing.xl },
  step: { gap: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter },
}));
