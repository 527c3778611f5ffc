import { steerHabits } from '@sandbox/world/money/habits.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderApp } from '@test/renderApp';
import type { MoneyJourney } from '@test/unanswered';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { Button } from '@/ui/controls/Button';
import { t } from '@/ui/language';
import { holdingNobody, usable } from './steps.fixture';

/**
 * Somebody new turns trading on, while the venue has a contract that the app doesn't know. Nothing is paid: `paid` counts whether
 * they can trade.
 */
export const turnTradingOn = ({ isAgreeing }: { isAgreeing: boolean }): MoneyJourney => ({
  options: { ready: false },
  says: {
    done: /Setup Complete/,
    notSent: /Nothing was signed/,
    unknown: /still confirming/,
  },
  prepare: ({ sandbox }) =>
    steerHabits(sandbox, ['approves-an-unknown-contract', 'confirms-approvals-later']),
  async open({ sandbox, person }) {
    const open = () => void presentSheet(SHEET_IDS.TRADING_SETUP, { platforms: ['polymarket'] });
    await renderApp(
      <Button onPress={open} testID="setUp">
        {t('tradingSetup.title', 'Setting Up Trading')}
      </Button>,
    );
    const question = () => usable('venueApproval.agree');
    return {
      control: () => (question() ? isAgreeing && question() : usable('setUp')) || null,
      paid: () => Number(venueAccountOf(sandbox, person.id).isApproved),
      ...holdingNobody,
    };
  },
});
