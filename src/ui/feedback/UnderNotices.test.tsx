import { act, render, screen } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { MoneyForm } from '@/ui/inputs/MoneyForm';
import { useStandingNotice } from './noticeRoom';
import { UnderNotices } from './UnderNotices';

const METRICS = {
  frame: { x: 0, y: 0, width: 360, height: 640 },
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
};
const SLIDER_HEIGHT = 60;

afterEach(() => act(() => useStandingNotice.setState({ name: '', height: 0 })));

test.each([
  ['nothing', null, 0],
  ['the slide that confirms a form', <MoneyForm key="form">{null}</MoneyForm>, SLIDER_HEIGHT],
])('while the screens make room for a notice, they take %s', (_what, content, reach) => {
  render(
    <SafeAreaProvider initialMetrics={METRICS}>
      <UnderNotices>{content}</UnderNotices>
    </SafeAreaProvider>,
  );
  act(() => useStandingNotice.setState({ name: 'deposit', height: 60 }));
  const uncovered = Number.parseFloat(getComputedStyle(screen.getByTestId('notices.moving')).bottom);
  expect(uncovered > 0).toBe(reach > 0);
  expect(uncovered).toBeGreaterThanOrEqual(reach);
});
