import { t } from '@/ui/language';

export interface ReferralControlHandlers {
  onOpenDesk?: () => void;
  onShareInvite?: () => void;
  onOpenKickback?: () => void;
  onOpenVanityCode?: () => void;
  onOpenClaim?: () => void;
  onOpenCommission?: () => void;
  onOpenEarnings?: () => void;
}

export interface ReferralControlAction {
  key: string;
  label: string;
  icon: string;
  iconColor: string;
  onPress?: () => void;
}

/** What the controls offer, in their order. */
export const buildReferralControlActions = (handlers: ReferralControlHandlers): ReferralControlAction[] => [
  {
    key: 'desk',
    label: t('referrals.controls.desk', 'Program'),
    icon: 'grid',
    iconColor: '#BFDBFE',
    onPress: handlers.onOpenDesk,
  },
  {
    key: 'invite',
    label: t('referrals.controls.invite', 'Invite'),
    icon: 'paper-plane',
    iconColor: '#FF9A62',
    onPress: handlers.onShareInvite,
  },
  {
    key: 'cashback',
    label: t('referrals.controls.cashback', 'Cashback'),
    icon: 'cash',
    iconColor: '#D9F99D',
    onPress: handlers.onOpenKickback,
  },
  {
    key: 'code',
    label: t('referrals.controls.code', 'Code'),
    icon: 'at',
    iconColor: '#86EFAC',
    onPress: handlers.onOpenVanityCode,
  },
  {
    key: 'claim',
    label: t('referrals.controls.claim', 'Claim'),
    icon: 'wallet',
    iconColor: '#F9A8D4',
    onPress: handlers.onOpenClaim,
  },
  {
    key: 'commission',
    label: t('referrals.controls.commission', 'Rates'),
    icon: 'sparkles',
    iconColor: '#FDBA74',
    onPress: handlers.onOpenCommission,
  },
  {
    key: 'earnings',
    label: t('referrals.controls.earnings', 'Earnings'),
    icon: 'stats-chart',
    iconColor: '#67E8F9',
    onPress: handlers.onOpenEarnings,
  },
];
