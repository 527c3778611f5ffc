import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { truncateAddress } from '@/core/assets/formatters/addresses';
import { useAuth } from '@/core/auth/AuthProvider';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useLinkedPredictionTradingAccount } from '@/core/trading/linked/linkedAccountStore';
import { useBuyer } from '@/core/trading/purchases/buyer';
import { isPredictionSelfExcluded } from '@/core/trading/selfExclusion';
import { goBack } from '@/frame/goBack';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useBackButton } from '@/frame/useBackButton';
import { useIsSlow } from '@/ui/late';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { placeFirstPrediction } from './placement';
import { tellPlacementProblem, tellUnseenChange, tellWalletMissing } from './placementProblems';
import { useWelcomeChoice } from './useWelcomeChoice';
import { useWelcomePurchase } from './useWelcomePurchase';
import { WelcomePrediction } from './WelcomePrediction';
import { WelcomeStatus } from './WelcomeStatus';
import { getWelcomeObstacle } from './welcomeObstacles';

/** The first prediction, anew for each person and each account that they trade from. */
export function FirstPredictionLive() {
  const { user } = useAuth();
  const tradingAccount = useLinkedPredictionTradingAccount();
  return <Live key={`${user?.id ?? ''}:${tradingAccount?.accountId ?? 'managed'}`} />;
}

const leave = () => runGuarded(DOUBLE_TAP_MS, () => goBack('/prediction'));

function Live() {
  // For a look at the screens: nothing can be bought.
  const readOnly = useLocalSearchParams().preview === 'true';
  const { sdk } = useNuvraSDK();
  const { user } = useAuth();
  const usesLinkedAccount = useLinkedPredictionTradingAccount() !== null;
  const buyer = useBuyer();
  const purchase = useWelcomePurchase();
  const choice = useWelcomeChoice(readOnly);
  const [isAtPosition, setAtPosition] = useState(false);
  const { offer, estimate } = choice;
  const { review } = estimate;

  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  async function confirm(): Promise<void> {
    if (readOnly || !sdk || !review || !choice.selection) return;
    if (!buyer) return tellWalletMissing();
    const end = await placeFirstPrediction({ sdk, buyer, review, selection: choice.selection });
    if (end?.kind === 'failed') tellPlacementProblem(end.error);
    else if (end?.kind === 'gone') choice.startAnew();
    else if (end?.kind === 'outdated' && isOpen.current) estimate.markOutdated();
    else if (end?.kind === 'outdated') tellUnseenChange();
  }

  const chooseAgain = () => {
    purchase.forget();
    choice.backToMarkets();
  };
  const stage = purchase.stage ?? choice.stage;
  const isOnTheWay = purchase.stage === undefined && ['rules', 'review', 'expired'].includes(stage);
  useBackButton(isOnTheWay, stage === 'rules' ? choice.closeRules : chooseAgain);

  const person = {
    isSignedIn: user !== null,
    isSelfExcluded: isPredictionSelfExcluded(user),
    usesLinkedAccount,
  };
  // A purchase on its way is told whatever has changed since.
  const obstacle = purchase.stage ? undefined : getWelcomeObstacle(person, choice);
  const isLoadingBriefly = !useIsSlow(obstacle?.busy === true) && obstacle?.busy === true;
  if (isLoadingBriefly) return <ScreenWrapper />;
  return (
    <ScreenWrapper>
      {obstacle ? (
        <WelcomeStatus {...obstacle} onExit={leave} />
      ) : (
        <WelcomePrediction
          stage={stage === 'confirmed' && isAtPosition ? 'position' : stage}
          budgetUsd={purchase.budgetUsd ?? offer.data?.budgetUsd}
          markets={choice.markets}
          selection={purchase.stage ? purchase.selection : choice.selection}
          rulesMarket={choice.rulesMarket}
          receipt={purchase.receipt}
          accountLabel="Nuvra account"
          accountIdentity={truncateAddress(offer.data?.account.address)}
          manualReview={purchase.manualReview}
          readOnly={readOnly}
          hasCredit={offer.data?.hasCredit}
          isEstimating={!review || estimate.isFetching}
          onStage={(next) => (next === 'position' ? setAtPosition(true) : chooseAgain())}
          onSelect={choice.pick}
          onRules={choice.readRules}
          onBack={choice.closeRules}
          onDismiss={leave}
          onConfirm={() => void confirm()}
          onRefresh={estimate.refresh}
        />
      )}
    </ScreenWrapper>
  );
}
