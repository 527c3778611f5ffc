import type { SocialProfile } from '@/core/social/records/postRecords';
import type {
  OnchainTraderResult,
  SocialProfileResult,
  SocialTraderSearch,
} from '@/core/social/records/searchRecords';
import type { Translate } from '@/ui/language';

export type TraderSearchItem =
  | { id: string; type: 'header'; title: string; subtitle: string }
  | { id: string; type: 'onchain'; result: OnchainTraderResult }
  | { id: string; type: 'nuvra' | 'suggestion'; result: SocialProfileResult };

/** What was found, people of the app before public wallets: a name alone does not prove that both are one person. */
export function buildResultItems(
  { groups: { nuvraProfiles, onchainTraders } }: SocialTraderSearch,
  t: Translate,
): TraderSearchItem[] {
  const items: TraderSearchItem[] = [];
  if (nuvraProfiles.length > 0) {
    items.push(
      {
        id: 'header-nuvra',
        type: 'header',
        title: t('social.search.nuvra', 'On Nuvra'),
        subtitle: t('social.search.nuvraLine', 'Profiles of people who use the app'),
      },
      ...nuvraProfiles.map((result) => ({
        id: `nuvra-${result.profile.id}`,
        type: 'nuvra' as const,
        result,
      })),
    );
  }
  if (onchainTraders.length > 0) {
    items.push(
      {
        id: 'header-onchain',
        type: 'header',
        title: t('social.search.onchain', 'On Polymarket'),
        subtitle: t('social.search.onchainLine', 'Public wallets. Who owns them isn’t verified.'),
      },
      ...onchainTraders.map((result) => ({
        id: `onchain-${result.walletAddress}`,
        type: 'onchain' as const,
        result,
      })),
    );
  }
  return items;
}

export function buildSuggestionItems(profiles: readonly SocialProfile[], t: Translate): TraderSearchItem[] {
  if (profiles.length === 0) return [];
  return [
    {
      id: 'header-suggestions',
      type: 'header',
      title: t('social.search.suggested', 'Suggested traders'),
      subtitle: t('social.search.suggestedLine', 'Active on Nuvra lately'),
    },
    ...profiles.map(toSuggestion),
  ];
}

const toSuggestion = (profile: SocialProfile): TraderSearchItem => ({
  id: `suggestion-${profile.id}`,
  type: 'suggestion',
  result: {
    profile,
    sourceLabel: 'Nuvra profile',
    records: [],
    matchedRecordWalletAddress: null,
    matchedBy: ['nuvra_text'],
    viewer: profile.viewerRelationship,
    actions: { canFollow: !profile.viewerRelationship.isSelf, canViewRecord: false },
  },
});
