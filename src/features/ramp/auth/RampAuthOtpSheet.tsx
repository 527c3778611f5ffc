import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { messageOf } from '@/core/errorMessage';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { OtpInput } from '@/ui/inputs/OtpInput';
import { useTranslation } from '@/ui/language';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { ButtonContent } from '../coinbase/ButtonContent';
import type { RampAuthOtpPayload } from './rampAuthOtpPayload';

const LONGEST_CODE = 8;
const SHORTEST_CODE = 4;

/** Asks for the code that a provider sent by e-mail. Whoever opened it checks the code. */
export function RampAuthOtpSheet() {
  const payload = useSheetPayload(SHEET_IDS.RAMP_AUTH_OTP);
  // Opened once more for another code, it starts anew.
  return payload && <CodeForm key={payload.stateToken} {...payload} />;
}

function CodeForm({ providerName, onVerify, onCancel }: RampAuthOtpPayload) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const paddingBottom = useBottomSafeArea(20);
  const [code, setCode] = useState('');
  const [error, setError] = useState<string>();
  const [isBusy, setBusy] = useState(false);
  const hasLeft = useRef(false);
  useEffect(() => {
    hasLeft.current = false;
    return () => {
      hasLeft.current = true;
    };
  }, []);

  const leave = () => {
    hasLeft.current = true;
    return dismissSheet(SHEET_IDS.RAMP_AUTH_OTP).catch(() => undefined);
  };
  const verify = async () => {
    const typed = code.trim();
    if (typed.length < SHORTEST_CODE) {
      setError(t('ramp.auth.tooShort', 'Enter the verification code from your email'));
      return;
    }
    setBusy(true);
    setError(undefined);
    try {
      await onVerify(typed);
      // By now another code may be asked for in this sheet's place.
      if (!hasLeft.current) await leave();
    } catch (failure) {
      setError(messageOf(failure) ?? t('ramp.auth.failed', 'Verification failed'));
    }
    setBusy(false);
  };

  const label = t('ramp.auth.continue', 'Continue');
  return (
    <View style={[styles.form, { paddingBottom }]} testID="ramp.auth">
      <View style={styles.header}>
        <View style={styles.badge}>
          <NativeIcon name="shield-checkmark" size={sizes.iconLg} color={colors.primary} />
        </View>
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('common.close', 'Close')}
          onPress={() => {
            onCancel?.();
            void leave();
          }}
          style={styles.close}
          testID="ramp.auth.close"
        >
          <NativeIcon name="close" size={sizes.iconLg} color={colors.secondaryText} />
        </MotionPressable>
      </View>
      <Text variant="heading" fontWeight="bold" accessibilityRole="header">
        {t('ramp.auth.title', 'Verify {{provider}}', { provider: providerName ?? 'Ramp' })}
      </Text>
      <Text variant="caption" color="secondary">
        {t('ramp.auth.intro', 'Enter the code sent to your account email to continue checkout.')}
      </Text>
      <OtpInput
        value={code}
        otpCount={LONGEST_CODE}
        enableAutoFocus
        editable={!isBusy}
        error={error !== undefined}
        onInputChange={(typed) => {
          setCode(typed);
          setError(undefined);
        }}
      />
      {error && (
        <AlertText variant="bodySmall" color="error" testID="ramp.auth.error">
          {error}
        </AlertText>
      )}
      <Button
        size="full"
        disabled={isBusy}
        accessibilityLabel={label}
        onPress={() => void verify()}
        testID="ramp.auth.continue"
      >
        <ButtonContent loading={isBusy} label={label} />
      </Button>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  form: { gap: theme.spacing.lg, paddingTop: theme.spacing.lg, paddingHorizontal: theme.layout.pageGutter },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  badge: {
    width: theme.sizes.containerLg,
    height: theme.sizes.containerLg,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primarySoft,
  },
  close: {
    width: theme.sizes.containerLg,
    height: theme.sizes.containerLg,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
