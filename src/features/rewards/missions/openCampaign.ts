import type { Href } from 'expo-router';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { openLinkOnceKnown } from '@/platform/links';
import { useTranslation } from '@/ui/language';
import { useGamification } from '../GamificationProvider';
import type { SeasonXpCampaign } from '../season/campaigns';
import type { SeasonXpSdk } from '../season/seasonXpRequest';
import { getCampaignAction } from './campaignTexts';
import { openMissionLink } from './openMissionLink';
import { submitReviewVerificationForCampaign } from './reviewVerification';

/** Where missions are shown. */
interface MissionsPlace {
  /** Closes the sheet that the missions are in. */
  close?: () => Promise<void>;
  /** Where combos are built. */
  sports: Href;
  /** Told when a mission could not be opened. */
  failure: string;
}

const getCampaignLink = ({ notification, task }: SeasonXpCampaign): string | undefined =>
  notification.deepLink || task.externalUrl;

/** Opens what a mission leads to; one without a link leads nowhere. */
export async function openCampaignUrl(campaign: SeasonXpCampaign, push: (href: Href) => void): Promise<void> {
  const link = getCampaignLink(campaign);
  if (link) await openMissionLink(link, push);
}

/** Brings somebody to what a mission asks for. A guest is asked to sign in first. */
export function useOpenCampaign({ close = async () => undefined, sports, failure }: MissionsPlace) {
  const { t } = useTranslation();
  const { sdk } = useNuvraSDK();
  const { requireAuth } = useGuestGuard();
  const { push, navigate } = useSimpleNavigationGuard({ lockDuration: 700 });
  const refreshRewardsData = useGamification((season) => season.refreshRewardsData);

  function leaveFor(href: Href): void {
    close().catch(() => undefined);
    navigate(href);
  }

  /** Under the open sheet nobody would see the page. An address outside the app leaves the sheet where it is. */
  function openPage(href: Href): void {
    close().catch(() => undefined);
    push(href);
  }

  async function openVerificationBot(campaign: SeasonXpCampaign, owner: WorkOwner): Promise<void> {
    const submitting = owner.settle(submitReview(sdk, campaign)).then(async ({ telegramUrl }) => {
      refreshRewardsData();
      await owner.settle(close());
      return telegramUrl;
    });
    if (!(await openLinkOnceKnown(submitting))) throw new Error('Nothing on this device could open the bot');
  }

  async function open(campaign: SeasonXpCampaign, owner: WorkOwner): Promise<void> {
    switch (getCampaignAction(campaign).kind) {
      case 'onramp':
        if (!requireAuth(t('engagement.season.auth.addFunds', 'Add funds'))) return;
        await owner.settle(close());
        return presentSheet(SHEET_IDS.UNIFIED_BUY_FLOW);
      case 'prediction_trade':
        if (requireAuth(t('engagement.season.auth.tradePredictions', 'Trade predictions'))) {
          leaveFor('/(tabs)/prediction');
        }
        return;
      case 'combo_execution':
        if (!requireAuth(t('engagement.season.auth.buildCombo', 'Build combo'))) return;
        if (getCampaignLink(campaign)) return openCampaignUrl(campaign, openPage);
        return leaveFor(sports);
      case 'swap':
        // Tokens are converted where the person's own are listed.
        if (requireAuth(t('engagement.season.auth.swap', 'Convert tokens'))) {
          leaveFor('/prediction/positions?tab=assets');
        }
        return;
      case 'open_external':
        if (requireAuth(t('engagement.season.auth.completeMission', 'Complete campaign'))) {
          return openCampaignUrl(campaign, openPage);
        }
        return;
      case 'verify_with_bot':
        if (requireAuth(t('engagement.season.auth.verifyMission', 'Complete campaign'))) {
          return openVerificationBot(campaign, owner);
        }
    }
  }

  return async (campaign: SeasonXpCampaign): Promise<void> => {
    const owner = noteOwner();
    try {
      await open(campaign, owner);
    } catch {
      if (owner.isCurrent()) toasts.error(failure);
    }
  };
}

async function submitReview(sdk: SeasonXpSdk | null, campaign: SeasonXpCampaign) {
  if (!sdk) throw new Error('Nuvra SDK is not ready');
  return submitReviewVerificationForCampaign(sdk, campaign);
}
