import { fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { Card, formatChange } from './Card';
import { ConvertibleAssetRow } from './ConvertibleAssetRow';
import { type DecayStatus, DecayStatusIndicator } from './DecayStatusIndicator';
import { type SkillLevel, SkillLevelBadge } from './SkillLevelBadge';

describe('ConvertibleAssetRow', () => {
  const token = { symbol: 'ETH', detail: '0.4 ETH on Base', value: '$1,320.10', testID: 'eth' };

  it('converts a ready token', async () => {
    const onConvert = jest.fn();
    await renderSettled(
      <ConvertibleAssetRow state="ready" {...token} reason="Old price" onConvert={onConvert} />,
    );
    fireEvent.click(screen.getByTestId('eth.convert'));
    expect(onConvert).toHaveBeenCalledTimes(1);
    expect(screen.queryByText('Old price')).toBeNull();
    expect(screen.getByLabelText('ETH, 0.4 ETH on Base, $1,320.10, Old price')).toBeVisible();
  });

  it('says why a blocked token cannot be converted', async () => {
    await renderSettled(<ConvertibleAssetRow state="blocked" {...token} reason="Too small" />);
    expect(screen.queryByRole('button')).toBeNull();
    expect(screen.getByText('Too small')).toBeVisible();
  });
});

describe('Card', () => {
  it('lets the arrow carry the sign of a change', () => {
    const fall = { value: 46, change: -1.5, changePercentage: -3.25, isUp: false };
    expect(formatChange(fall)).toBe('↓ 1.50 (3.25%)');
    expect(formatChange({ ...fall, isUp: true, change: 1.5 })).toBe('↑ 1.50 (3.25%)');
  });

  it('shows only the figures it has, and its actions', async () => {
    const onPress = jest.fn();
    await renderSettled(<Card marketCap="$385B" actions={[{ label: 'Buy', variant: 'danger', onPress }]} />);
    expect(screen.getByText('Market Cap')).toBeVisible();
    expect(screen.queryByText('24h Volume')).toBeNull();
    fireEvent.click(screen.getByRole('button', { name: 'Buy' }));
    expect(onPress).toHaveBeenCalledTimes(1);
  });
});

describe('marks of a trader', () => {
  it('speak their meaning, also when they show no words', async () => {
    await renderSettled(
      <>
        <SkillLevelBadge skillLevel="EMERGING_WINNER" />
        <DecayStatusIndicator status="DECAYING" compact />
      </>,
    );
    expect(screen.getByLabelText('Skill level: Emerging')).toHaveTextContent('Emerging');
    expect(screen.getByLabelText('Performance trend: Decaying')).toBeVisible();
    expect(screen.queryByText('Decaying')).toBeNull();
  });

  it('show nothing for too little data and for values they do not know', async () => {
    const { container } = await renderSettled(
      <>
        <DecayStatusIndicator status="INSUFFICIENT_DATA" />
        <DecayStatusIndicator status={'SURGING' as DecayStatus} />
        <SkillLevelBadge skillLevel={'LEGEND' as SkillLevel} />
      </>,
    );
    expect(container).toBeEmptyDOMElement();
  });
});
