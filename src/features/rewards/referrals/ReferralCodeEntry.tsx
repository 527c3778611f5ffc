/*
 * Shows the form for a typed referral code, or a short note in its place when an invite is pending
 * or a code has just been applied. State comes down in layers: the outermost component requires a
 * signed-in account, the next gathers the pending invite, the attribution query and the mutation
 * into one controller, and the content picks what to draw from that controller. The field at the
 * bottom keeps the typed text and submits it. A surrounding form can trigger the same submission
 * through `ref`.
 */
import { type Ref, useImperativeHandle, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import type { ReferralAttribution } from '@/core/sdk/rewards/AffiliateService';
import { Button } from '@/ui/controls/Button';
import { Disclosure } from '@/ui/controls/Disclosure';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { haptics } from '@/ui/haptics';
import { Input } from '@/ui/inputs/Input';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useAffiliateAddRetroactive } from './affiliate/affiliateMutations';
import { useAffiliateAttribution } from './affiliateQueries';
import { explainFailure } from './explainFailure';
import { getPendingReferralCode, subscribePendingReferralCode } from './pendingReferral';

/** All that the form reads and does. */
export interface ReferralCodeEntryController {
  /** The code of an invite link that is still to be applied, or an empty text. */
  pendingInvite: string;
  /**
   * The answer on whether this person was brought already. `data` and `isError` can both be set,
   * when a later request fails after an earlier one succeeded; the form then goes by `data`.
   */
  attribution: {
    data?: ReferralAttribution;
    isFetching: boolean;
    isError: boolean;
    refetch: () => Promise<unknown>;
  };
  /**
   * The call that applies a typed code. `mutateAsync` rejects on failure, while `error` and
   * `isError` keep that failure for display until `reset` or the next attempt.
   */
  mutation: {
    error: Error | null;
    isError: boolean;
    isPending: boolean;
    isSuccess: boolean;
    reset: () => void;
    mutateAsync: (code: string) => Promise<unknown>;
  };
}

/** For a form around it, whose own button goes on. */
export interface TypedReferral {
  /** Whether nothing is left to apply. */
  apply: () => Promise<boolean>;
}

interface Placement {
  /** Where the form stands. */
  placement?: string;
  /**
   * Filled by the code field alone, so it holds null while the note, the retry button or nothing
   * is shown. Its owner has to allow for that.
   */
  ref?: Ref<TypedReferral>;
}

/** Where people who came without an invite link name the friend who brought them. */
export function ReferralCodeEntry({ placement = 'onboarding', ref }: Placement) {
  const { isAuthenticated, user } = useAuth();
  // Leaving here unmounts the form, and the key below remounts it for another id. Either way the
  // typed code and the mutation's state are dropped.
  if (!isAuthenticated || !user?.id) return null;
  // Nothing that one person has typed may outlast them.
  return <AccountReferralCodeEntry key={String(user.id)} placement={placement} ref={ref} />;
}

function AccountReferralCodeEntry({ placement, ref }: Placement) {
  const pendingInvite = useSyncExternalStore(subscribePendingReferralCode, getPendingReferralCode);
  // Asked only once no invite is pending. The stale time of 0 replaces the hook's default of five
  // minutes, so a cached answer counts as outdated at once.
  const attribution = useAffiliateAttribution({ enabled: pendingInvite === '', staleTime: 0 });
  const mutation = useAffiliateAddRetroactive();
  return (
    <ReferralCodeEntryContent
      placement={placement}
      controller={{ pendingInvite, attribution, mutation }}
      ref={ref}
    />
  );
}

interface ReferralCodeEntryContentProps extends Placement {
  controller: ReferralCodeEntryController;
}

/**
 * Works from the controller alone and calls no query itself. The order of the early returns
 * matters: being referred hides everything, then comes the note, then silence until the status is
 * known or has failed.
 */
export function ReferralCodeEntryContent({
  placement = 'onboarding',
  controller: { pendingInvite, attribution, mutation },
  ref,
}: ReferralCodeEntryContentProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const testID = `referralEntry.${placement}`;
  // This also ends the note after a success: the mutation invalidates the attribution, and once
  // the fresh answer says `isReferred`, the whole entry disappears.
  if (attribution.data?.isReferred) return null;
  // A pending invite wins over a finished mutation in the choice of text, too.
  if (pendingInvite || mutation.isSuccess) {
    return (
      <View style={styles.note} testID={`${testID}.note`}>
        <NativeIcon name="gift-outline" size={20} color={colors.secondaryText} />
        <Text variant="bodySmall" color="secondary" style={styles.text}>
          {pendingInvite
            ? t('referrals.entry.pending', 'Your friend’s invite is being applied.')
            : t('referrals.entry.done', 'Your friend’s code is applied.')}
        </Text>
      </View>
    );
  }
  // Nobody is offered what they may not need.
  if (!attribution.data && !attribution.isError) return null;
  return (
    <Disclosure
      title={t('referrals.entry.title', 'Have a referral code?')}
      leading={<NativeIcon name="gift-outline" size={20} color={colors.typography} />}
      testID={testID}
    >
      {attribution.data ? (
        <CodeField mutation={mutation} isChecking={attribution.isFetching} testID={testID} ref={ref} />
      ) : (
        <View style={styles.form}>
          <AlertText variant="bodySmall" color="secondary">
            {t('referrals.entry.unavailable', 'We couldn’t check whether you were invited already.')}
          </AlertText>
          <Button
            variant="secondary"
            loading={attribution.isFetching}
            onPress={() => void attribution.refetch()}
            testID={`${testID}.retry`}
          >
            {t('referrals.entry.retry', 'Try again')}
          </Button>
        </View>
      )}
    </Disclosure>
  );
}

interface CodeFieldProps extends Pick<ReferralCodeEntryController, 'mutation'> {
  isChecking: boolean;
  testID: string;
  ref?: Ref<TypedReferral>;
}

/**
 * Keeps the typed text and turns the mutation and the status check into one of three states:
 * ready, busy or failed.
 */
function CodeField({ mutation, isChecking, testID, ref }: CodeFieldProps) {
  const { t } = useTranslation();
  const [code, setCode] = useState('');
  // The code may have been applied although the answer was lost: the status says so before anything reads failed.
  const isFailed = mutation.isError && !isChecking;
  // A failed attempt stays busy while the status is fetched again. With `isError` and `isChecking`
  // both true, the field is disabled and shows no error; when the check ends without a referral,
  // `isFailed` turns true and the message appears.
  const isBusy = mutation.isPending || (mutation.isError && isChecking);
  const submit = async () => {
    // The keyboard and the `ref` can still call this while the button is loading, so a second
    // attempt is stopped here.
    if (isBusy) return false;
    try {
      // The text goes out as typed, because `applyReferralCode` trims it and refuses a blank one
      // with a message for this field.
      await mutation.mutateAsync(code);
      haptics.success();
      return true;
    } catch {
      // The field shows the failure.
      haptics.error();
      // The failure becomes false instead of being thrown again, so the callers that ignore the
      // promise leave no unhandled rejection and `apply` can report it.
      return false;
    }
  };
  // A blank field counts as nothing left to apply: "  " gives true without a request, while "abc"
  // gives the result of `submit`. Without a dependency list the handle is renewed after each
  // render, so it reads the current text.
  useImperativeHandle(ref, () => ({ apply: async () => code.trim() === '' || submit() }));
  return (
    <View style={styles.form}>
      <Input
        value={code}
        onChangeText={(text) => {
          setCode(text);
          // The first edit after a failure clears the error, so the message does not stand beside
          // a code it was not about.
          if (mutation.isError) mutation.reset();
        }}
        accessibilityLabel={t('referrals.entry.code', 'Referral code')}
        placeholder={t('referrals.entry.code', 'Referral code')}
        autoCapitalize="none"
        autoCorrect={false}
        disabled={isBusy}
        error={isFailed}
        errorMessage={isFailed ? explainFailure(mutation.error) : undefined}
        onSubmitEditing={() => void submit()}
        testID={`${testID}.field`}
      />
      <Button variant="secondary" loading={isBusy} onPress={() => void submit()} testID={`${testID}.submit`}>
        {t('referrals.entry.submit', 'Apply')}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  note: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
  },
  text: { flex: 1, minWidth: 0 },
  form: { gap: theme.spacing.md, paddingBottom: theme.spacing.lg },
}));
