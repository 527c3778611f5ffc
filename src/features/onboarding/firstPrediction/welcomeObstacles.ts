import { isRecord } from '@/core/records';
import { PREDICTION_SELF_EXCLUSION_MESSAGE } from '@/core/trading/selfExclusion';
import { asksToSignIn } from '@/features/trade/predictionBuy';
import type { WelcomeChoice } from './useWelcomeChoice';
import type { WelcomeStatusProps } from './WelcomeStatus';

type Obstacle = Omit<WelcomeStatusProps, 'onExit'>;

interface WelcomePerson {
  isSignedIn: boolean;
  isSelfExcluded: boolean;
  /** They trade from an account that is not the app's own. */
  usesLinkedAccount: boolean;
}

/** Why there is nothing to choose from, or to review. The first case that applies wins. */
export function getWelcomeObstacle(
  { isSignedIn, isSelfExcluded, usesLinkedAccount }: WelcomePerson,
  { offer, estimate, backToMarkets }: WelcomeChoice,
): Obstacle | undefined {
  if (!isSignedIn) {
    return {
      title: 'Sign in to make your first prediction',
      message: 'New to Nuvra? Your first one is on us.',
      action: { title: 'Sign in', onPress: asksToSignIn },
    };
  }
  if (isSelfExcluded) {
    return { title: 'Predictions are turned off', message: PREDICTION_SELF_EXCLUSION_MESSAGE };
  }
  if (usesLinkedAccount) {
    return {
      title: 'This one needs your Nuvra account',
      message: 'You’re trading from another account. Switch back to make your free prediction.',
    };
  }
  if (offer.isPending) {
    return { title: 'Finding today’s markets', message: 'This takes a moment.', busy: true };
  }
  if (offer.data === null) {
    return {
      title: 'There’s no free prediction for you right now',
      message: 'It’s for people who haven’t made a prediction yet.',
    };
  }
  if (!offer.data) {
    return {
      title: 'We couldn’t load your prediction',
      message: 'It’s still here for you. Check your connection and try again.',
      action: { title: 'Try again', onPress: () => void offer.refetch() },
    };
  }
  if (!estimate.error || estimate.isFetching) return undefined;
  return {
    title: 'We couldn’t get your estimate',
    message: 'Nothing was bought.',
    // What the backend has refused, it would refuse again.
    action: isRefusal(estimate.error)
      ? { title: 'Choose another prediction', onPress: backToMarkets }
      : { title: 'Try again', onPress: estimate.refresh },
  };
}

function isRefusal(error: unknown): boolean {
  const status = isRecord(error) ? Number(error.status) : 0;
  return status >= 400 && status < 500;
}
