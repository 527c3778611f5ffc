import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getExplorerAddressUrl } from '@/core/assets/manifest/explorerUrls';
import type { UnknownApproval } from '@/core/chains/venue/approvalQuestion';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { APP_CHAIN } from '@/core/sdk/chains';
import { QuestionSheet } from '@/features/settings/kit/QuestionSheet';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { openLink } from '@/platform/links';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

const { PUSD, USDC, CONDITIONAL_TOKENS, POSITION_MANAGER } = POLYMARKET_CONTRACTS;
const isOneOf = (address: string, ...known: readonly string[]) =>
  known.some((one) => one.toLowerCase() === address);

function describeTaking({ holder }: UnknownApproval, t: Translate): string {
  if (isOneOf(holder, PUSD)) return t('venueApproval.cash', 'Can use all your cash on Polymarket');
  if (isOneOf(holder, USDC)) return t('venueApproval.dollars', 'Can use all your USDC.e on Polymarket');
  if (isOneOf(holder, CONDITIONAL_TOKENS, POSITION_MANAGER)) {
    return t('venueApproval.shares', 'Can use all your shares on Polymarket');
  }
  return t('venueApproval.other', 'Can use all that you hold in {{contract}}', { contract: holder });
}

/** Asks about a contract of Polymarket's that the app doesn't know, or about a transaction that nobody can read. */
export function VenueApprovalSheet({
  question,
  onAnswer,
  onClose,
  scrollRef,
}: SheetProps<typeof SHEET_IDS.VENUE_APPROVAL>) {
  const { t } = useTranslation();
  const isUnseen = 'hash' in question;
  const approvals = isUnseen ? [] : question.approvals;
  const takers = [...new Set(approvals.map(({ taker }) => taker))];
  const answer = (isAgreed: boolean) => () => {
    onAnswer(isAgreed);
    onClose();
  };
  return (
    <QuestionSheet
      icon={isUnseen ? 'warning-outline' : 'shield-checkmark-outline'}
      tone={isUnseen ? 'warning' : 'accent'}
      title={
        isUnseen
          ? t('venueApproval.unseenTitle', 'Sign without seeing it?')
          : t('venueApproval.title', 'New approval needed')
      }
      text={
        isUnseen
          ? t(
              'venueApproval.unseenText',
              'Polymarket needs approvals from this account, but Nuvra can’t read the request. It could also move everything the account holds. Not sure? Trade once on Polymarket’s website instead: that sets the account up, too.',
            )
          : t(
              'venueApproval.text',
              'Before you can trade, Polymarket wants you to approve a contract that Nuvra doesn’t know yet. Not sure? Look its address up first.',
            )
      }
      buttons={[
        {
          label: t('venueApproval.decline', 'Not now'),
          onPress: answer(false),
          testID: 'venueApproval.decline',
        },
        {
          label: isUnseen ? t('venueApproval.sign', 'Sign anyway') : t('venueApproval.agree', 'Approve'),
          variant: isUnseen ? 'danger' : 'primary',
          onPress: answer(true),
          testID: 'venueApproval.agree',
        },
      ]}
      scrollRef={scrollRef}
      testID="venueApproval"
    >
      {isUnseen && <Contract address={question.wallet} lines={[t('venueApproval.account', 'Account')]} />}
      {takers.map((taker) => (
        <Contract
          key={taker}
          address={taker}
          lines={approvals.filter((one) => one.taker === taker).map((one) => describeTaking(one, t))}
        />
      ))}
    </QuestionSheet>
  );
}

/** An address in full, which leads to what the chain's explorer says of it. */
function Contract({ address, lines }: { address: string; lines: readonly string[] }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="link"
      accessibilityHint={t('venueApproval.lookUp', 'Shows it on PolygonScan')}
      onPress={() => void openLink(getExplorerAddressUrl(address, APP_CHAIN.POLYGON))}
      style={styles.card}
      testID="venueApproval.contract"
    >
      <View style={styles.row}>
        <View style={styles.lines}>
          {lines.map((line) => (
            <Text key={line} variant="bodySmall" fontWeight="semiBold">
              {line}
            </Text>
          ))}
        </View>
        <NativeIcon name="open-outline" size={sizes.iconSm} color={colors.secondaryText} />
      </View>
      <Text variant="caption" color="secondary" style={tabularFigures}>
        {address}
      </Text>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.xs,
    padding: theme.layout.cardPadding,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    borderRadius: theme.layout.cardRadius,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  lines: { flex: 1, gap: theme.spacing.xs },
}));
