import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/controls/Button';
import { AlertText } from '@/ui/feedback/AlertText';
import { Input, type InputProps } from '@/ui/inputs/Input';
import { OtpInput } from '@/ui/inputs/OtpInput';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import type { MoonPayGuestSetupResult } from './guestSetup';
import { useMoonPayGuestSetup } from './useMoonPayGuestSetup';

type Setup = ReturnType<typeof useMoonPayGuestSetup>;

/** Lets somebody without an account of the provider's pay with their phone's wallet. */
export function MoonPayGuestSetup({ onContinue }: { onContinue: (result: MoonPayGuestSetupResult) => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const setup = useMoonPayGuestSetup(onContinue);
  const { step, isBusy, isCodeSent, error, canSubmit } = setup;
  return (
    <View style={styles.setup} testID="buy.moonpay-guest-setup">
      {!step ? (
        <ActivityIndicator
          size="large"
          color={colors.primary}
          accessibilityLabel={t('ramp.moonpay.guest.checking', 'Checking MoonPay checkout')}
        />
      ) : (
        <>
          <Text variant="heading" accessibilityRole="header">
            {t('ramp.moonpay.guest.title', 'Pay without a MoonPay account')}
          </Text>
          <Text variant="body" color="secondary">
            {t(
              'ramp.moonpay.guest.intro',
              'Verify your contact details to check out with Apple Pay or Google Pay. MoonPay may ask for additional verification.',
            )}
          </Text>
          {step === 'terms' ? (
            <Terms setup={setup} />
          ) : (
            <>
              {isCodeSent ? <CodeEntry setup={setup} /> : <ContactEntry setup={setup} />}
              <Button
                size="full"
                loading={isBusy}
                disabled={!canSubmit}
                onPress={setup.sendOrVerify}
                testID="buy.moonpay-guest-submit"
              >
                {isBusy
                  ? t('ramp.moonpay.guest.wait', 'Please wait…')
                  : isCodeSent
                    ? t('ramp.moonpay.guest.verify', 'Verify code')
                    : t('ramp.moonpay.guest.send', 'Send code')}
              </Button>
              {isCodeSent && (
                <Button variant="text" disabled={isBusy} onPress={setup.changeContact}>
                  {t('ramp.moonpay.guest.change', 'Change contact or request a new code')}
                </Button>
              )}
            </>
          )}
          {error ? <AlertText color="error">{error}</AlertText> : null}
          <Button
            variant="secondary"
            size="full"
            disabled={isBusy}
            onPress={setup.continueWithAccount}
            testID="buy.moonpay-with-account"
          >
            {t('ramp.moonpay.guest.account', 'Continue with a MoonPay account')}
          </Button>
        </>
      )}
    </View>
  );
}

const plain = { autoCapitalize: 'none', autoCorrect: false } as const;

function ContactEntry({ setup: { step, contact, setContact } }: { setup: Setup }) {
  const { t } = useTranslation();
  const email: InputProps = {
    label: t('ramp.moonpay.guest.email', 'Email address'),
    keyboardType: 'email-address',
    autoComplete: 'email',
    textContentType: 'emailAddress',
    placeholder: t('ramp.moonpay.guest.emailSample', 'name@example.com'),
  };
  const phone: InputProps = {
    label: t('ramp.moonpay.guest.phone', 'US phone number'),
    keyboardType: 'phone-pad',
    autoComplete: 'tel',
    textContentType: 'telephoneNumber',
    placeholder: '+14155551234',
  };
  return (
    <>
      <Text variant="body" fontWeight="semiBold">
        {step === 'sms'
          ? t('ramp.moonpay.guest.verifyPhone', 'Verify your US phone number')
          : t('ramp.moonpay.guest.verifyEmail', 'Verify your email')}
      </Text>
      <Input
        key={step}
        {...plain}
        {...(step === 'sms' ? phone : email)}
        value={contact}
        onChangeText={setContact}
        testID="buy.moonpay-guest-contact"
      />
    </>
  );
}

function CodeEntry({ setup: { contact, code, setCode, isBusy, error } }: { setup: Setup }) {
  const { t } = useTranslation();
  return (
    <>
      <Text variant="body" fontWeight="semiBold">
        {t('ramp.moonpay.guest.codeSent', 'Enter the code sent to {{contact}}', { contact })}
      </Text>
      <OtpInput value={code} onInputChange={setCode} editable={!isBusy} error={error !== undefined} />
    </>
  );
}

function Terms({ setup: { eligibility, acceptTerms } }: { setup: Setup }) {
  const { t } = useTranslation();
  if (!eligibility) return null;
  const link = (text: string, url: string) => (
    <Text color="link" underline accessibilityRole="link" onPress={() => void openLink(url)}>
      {text}
    </Text>
  );
  return (
    <>
      <Text variant="body">{eligibility.termsText}</Text>
      {link(t('ramp.moonpay.guest.terms', 'MoonPay Terms of Use'), eligibility.termsUrl)}
      {link(t('ramp.moonpay.guest.privacy', 'MoonPay Privacy Policy'), eligibility.privacyUrl)}
      <Button size="full" onPress={acceptTerms} testID="buy.moonpay-accept-terms">
        {t('ramp.moonpay.guest.accept', 'Accept and continue')}
      </Button>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  setup: { gap: theme.spacing.lg, padding: theme.layout.pageGutter },
}));
