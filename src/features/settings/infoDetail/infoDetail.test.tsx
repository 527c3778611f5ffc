import { screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { InfoDetailContent, type InfoDetailPayload } from './InfoDetailContent';

const payload = { title: 'Totals', description: 'Both scores count.' };

test.each<[InfoDetailPayload | undefined, string]>([
  [undefined, 'More InfoNo additional details are available.'],
  [{ ...payload, bullets: [] }, 'TotalsOverviewBoth scores count.'],
  [
    { ...payload, summary: 'Short', bullets: ['One', 'Two'], note: 'Half points' },
    'TotalsShortOverviewBoth scores count.1One2TwoWhy It MattersHalf points',
  ],
])('%j is explained', async (given, text) => {
  await renderSettled(<InfoDetailContent payload={given} />);
  // Icons are letters of a font of their own.
  expect(screen.getByTestId('infoDetail').textContent?.replace(/[\ue000-\uffff]/g, '')).toBe(text);
});
