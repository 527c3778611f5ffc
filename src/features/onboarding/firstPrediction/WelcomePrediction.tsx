import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { InvitationStage } from './stages/InvitationStage';
import { MarketsStage } from './stages/MarketsStage';
import { NothingBoughtStage } from './stages/NothingBoughtStage';
import { ProgressStage } from './stages/ProgressStage';
import { ResultStage } from './stages/ResultStage';
import { ReviewStage } from './stages/ReviewStage';
import { RulesStage } from './stages/RulesStage';
import { WelcomeFooter } from './stages/WelcomeFooter';
import { WelcomeHeader } from './stages/WelcomeHeader';
import { welcomeStyles as styles } from './stages/welcomeStyles';
import type { WelcomePredictionProps } from './welcomeViews';

/** Every screen of the first prediction. It only draws: the owner holds the stage, and moves on. */
export function WelcomePrediction(props: WelcomePredictionProps) {
  const { stage, onStage, onBack, onDismiss } = props;
  const { fontScale } = useAppDimensions();
  const isAtReview = stage === 'review' || stage === 'expired';
  const goBack = stage === 'rules' ? onBack : isAtReview ? () => onStage('markets') : undefined;
  return (
    // Texts that have grown or shrunk are measured anew.
    <View key={fontScale} style={styles.screen} testID={`welcome.${stage}`}>
      {stage !== 'invitation' && <WelcomeHeader onBack={goBack} onClose={onDismiss} />}
      {/* Each stage begins at its top. */}
      <ScrollView
        key={isAtReview ? 'review' : stage}
        showsVerticalScrollIndicator={false}
        style={styles.scroll}
        contentContainerStyle={styles.body}
      >
        {getBody(props)}
      </ScrollView>
      <WelcomeFooter {...props} />
    </View>
  );
}

function getBody({
  stage,
  budgetUsd,
  selection,
  receipt,
  rulesMarket,
  hasCredit = false,
  manualReview = false,
  ...props
}: WelcomePredictionProps): ReactNode {
  const budget = budgetUsd ?? '1';
  switch (stage) {
    case 'invitation':
      return <InvitationStage budget={budget} />;
    case 'markets':
      return <MarketsStage {...props} budget={budget} hasCredit={hasCredit} />;
    case 'rules':
      return rulesMarket && <RulesStage market={rulesMarket} />;
    case 'review':
    case 'expired':
      return (
        selection && (
          <ReviewStage
            {...props}
            selection={selection}
            budgetUsd={budgetUsd}
            hasCredit={hasCredit}
            isExpired={stage === 'expired'}
          />
        )
      );
    case 'placing':
    case 'processing':
      return (
        <ProgressStage
          selection={selection}
          budget={budget}
          isProcessing={stage === 'processing'}
          manualReview={manualReview}
        />
      );
    case 'confirmed':
    case 'position':
      return (
        selection &&
        receipt && <ResultStage selection={selection} receipt={receipt} isNews={stage === 'confirmed'} />
      );
    default:
      return <NothingBoughtStage stage={stage} />;
  }
}
