import { Button } from '@/ui/controls/Button';
import type { SeasonXpCampaign } from '../season/campaigns';
import { getCampaignAction } from './campaignTexts';

interface CampaignButtonProps {
  campaign: SeasonXpCampaign;
  onPress: (campaign: SeasonXpCampaign) => void;
  testID: string;
}

/** What can be done for a mission now. */
export function CampaignButton({ campaign, onPress, testID }: CampaignButtonProps) {
  const { label, disabled } = getCampaignAction(campaign);
  return (
    <Button
      size="extrasmall"
      variant={disabled ? 'secondary' : 'primary'}
      disabled={disabled}
      accessibilityLabel={`${label}: ${campaign.title}`}
      onPress={() => onPress(campaign)}
      testID={testID}
    >
      {label}
    </Button>
  );
}
