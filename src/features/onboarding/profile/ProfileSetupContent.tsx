/*
 * Draws the profile screen in one of three forms: choosing a name, with an X card if X is asked
 * for too; connecting X alone; or X connected, with nothing left but to go on. `useProfileSetup`
 * holds the state and the actions, and this component only picks the form and passes presses on.
 * While it is mounted the bottom tabs are hidden. It also scrolls to the end when the referral
 * entry grows.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { type LayoutChangeEvent, ScrollView, type ScrollViewInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useSeasonXpForAction } from '@/features/rewards/xpHint/useSeasonXpForAction';
import { XpEarnHint } from '@/features/rewards/xpHint/XpEarnHint';
import { XSignInIcon } from '@/features/signIn/socialButton/SocialIcons';
import { useBottomTabVisibilityStore } from '@/frame/tabs/tabVisibility';
import { Button } from '@/ui/controls/Button';
import { AlertText } from '@/ui/feedback/AlertText';
import { useHoldsToastsBack } from '@/ui/feedback/heldToasts';
import { useTranslation } from '@/ui/language';
import { KeyboardRoom } from '@/ui/layout/KeyboardRoom';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import type { ProfileSetupRuntime } from './profileSetupRuntime';
import { UsernameField } from './UsernameField';
import { useProfileSetup } from './useProfileSetup';
import { XAccountCard } from './XAccountCard';

interface ProfileSetupContentProps {
  showXPrompt: boolean;
  /** Where a friend's invitation code can be entered. */
  referralEntry: ReactNode;
  runtime: ProfileSetupRuntime;
}

/** Asks for what a profile still lacks: a name, an X account, or both. */
export function ProfileSetupContent({ showXPrompt, referralEntry, runtime }: ProfileSetupContentProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const setup = useProfileSetup(showXPrompt, runtime);
  // Shown only in the form that asks for X alone, and only until an account is connected.
  const earnedXp = useSeasonXpForAction('x_link');
  // A missing name outweighs X: with an account connected but `asksForName` true, `isDone` stays
  // false, so the main button claims the name and "Do it later" remains. Once no name is asked for
  // and connecting has ended, the card shows the account and the only button left is "Continue",
  // which calls `handleLater` just as the skipping button does.
  const { asksForName, connectedX, isConnecting, isClaiming } = setup;
  // Their account may have been linked although the answer was lost.
  const isDone = !asksForName && connectedX !== null && !isConnecting;
  useEffect(() => {
    // Read through `getState`, so the screen doesn't render again when the store changes. Hiding
    // and showing must use the same key, and the cleanup is what brings the tabs back when the
    // screen goes.
    const { setHidden } = useBottomTabVisibilityStore.getState();
    setHidden(true, 'profile-setup');
    return () => setHidden(false, 'profile-setup');
  }, []);
  useHoldsToastsBack(true);
  const scrollable = useRef<ScrollViewInstance>(null);
  // A ref and not state: the height is only compared with the next one, and remembering it needs
  // no new render.
  const referralHeight = useRef(0);
  /** The field for the code opens below what a phone shows. */
  const revealReferral = ({ nativeEvent }: LayoutChangeEvent) => {
    // Layout reports 0 while the entry is empty. Going from 0 to 50 is its first appearance and
    // must not move the page; from 50 to 120 the field has opened, so the page scrolls to its end;
    // from 120 back to 50 only the height is kept.
    const { height } = nativeEvent.layout;
    // It appears once it is known that nobody has named a friend yet.
    if (referralHeight.current > 0 && height > referralHeight.current) scrollable.current?.scrollToEnd();
    // Has to come after the comparison, which would otherwise set the new height against itself
    // and never scroll.
    referralHeight.current = height;
  };
  // The buttons stand outside the scroll view and so stay in sight however long the content gets.
  // "handled" lets a press on the suggestions or the X card count while the keyboard is open,
  // instead of merely closing it. The claim button is disabled while X is being connected, and the
  // X card while a name is being claimed. The referral entry keeps its wrapper in every form, so
  // its height goes on being measured when the form changes.
  return (
    <ScreenWrapper testID="profileSetup">
      <KeyboardRoom>
        <ScrollView
          ref={scrollable}
          contentContainerStyle={styles.content}
          keyboardShouldPersistTaps="handled"
        >
          {!asksForName && (
            <View style={styles.mark}>
              <XSignInIcon size={32} color={colors.typography} />
            </View>
          )}
          <View style={styles.heading}>
            <Text variant="overline" color="secondary">
              {t('wallet.profileSetup.eyebrow', 'Your profile')}
            </Text>
            <Text variant="title" accessibilityRole="header">
              {asksForName
                ? t('wallet.profileSetup.title', 'Choose your name')
                : t('wallet.profileSetup.xTitle', 'Connect your X account')}
            </Text>
            <Text variant="body" color="secondary">
              {asksForName
                ? t('wallet.profileSetup.subtitle', 'Friends find you by it and can send you money.')
                : t('wallet.profileSetup.xSubtitle', 'It shows others that it’s really you.')}
            </Text>
            {!asksForName && connectedX === null && (
              <XpEarnHint xp={earnedXp} testID="profileSetup.xp-hint" />
            )}
          </View>
          {asksForName && (
            <UsernameField
              field={setup.field}
              suggestions={setup.suggestions}
              disabled={isClaiming}
              onSubmit={() => void setup.handleClaimUsername()}
            />
          )}
          {(isDone || (asksForName && setup.asksForX)) && (
            <XAccountCard
              account={connectedX}
              isConnecting={isConnecting}
              disabled={isClaiming}
              onConnect={() => void setup.handleConnectX()}
            />
          )}
          <View onLayout={revealReferral}>{referralEntry}</View>
          {setup.message !== null && (
            <AlertText variant="bodySmall" color="error" testID="profileSetup.message">
              {setup.message}
            </AlertText>
          )}
        </ScrollView>
        <View style={styles.actions}>
          {asksForName ? (
            <Button
              size="full"
              loading={isClaiming}
              disabled={!setup.canClaim || isConnecting}
              onPress={() => void setup.handleClaimUsername()}
              testID="profileSetup.claim"
            >
              {t('wallet.profileSetup.claim.action', 'Continue')}
            </Button>
          ) : (
            <Button
              size="full"
              loading={isConnecting}
              onPress={() => void (isDone ? setup.handleLater() : setup.handleConnectX())}
              testID={isDone ? 'profileSetup.continue' : 'profileSetup.connectX'}
            >
              {isDone
                ? t('wallet.profileSetup.claim.action', 'Continue')
                : t('wallet.profileSetup.connectX', 'Connect X')}
            </Button>
          )}
          {!isDone && (
            <Button
              variant="text"
              size="full"
              disabled={isClaiming || isConnecting}
              onPress={() => void setup.handleLater()}
              testID="profileSetup.later"
            >
              {asksForName
                ? t('wallet.profileSetup.later', 'Do it later')
                : t('wallet.profileSetup.notNow', 'Not now')}
            </Button>
          )}
        </View>
      </KeyboardRoom>
    </ScreenWrapper>
  );
}

/** A form stays a column on wider screens. */
const MOST_WIDTH = 480;

/**
 * `content` and `actions` share the greatest width, the centring and the page gutter, so that the
 * buttons line up with the fields above them; change these in both.
 */
const styles = StyleSheet.create((theme) => ({
  content: {
    flexGrow: 1,
    width: '100%',
    maxWidth: MOST_WIDTH,
    alignSelf: 'center',
    gap: theme.spacing.xxl,
    padding: theme.layout.pageGutter,
    paddingTop: theme.spacing.xxxl,
  },
  mark: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  heading: { gap: theme.spacing.sm },
  actions: {
    width: '100%',
    maxWidth: MOST_WIDTH,
    alignSelf: 'center',
    gap: theme.spacing.xs,
    paddingHorizontal: theme.layout.pageGutter,
    paddingVertical: theme.spacing.sm,
  },
}));
