import { act, fireEvent, screen } from '@testing-library/react';
import { type ReactElement, StrictMode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import {
  clearHip4BuyInputActionPayload,
  getHip4BuyInputActionPayload,
  type Hip4BuyInputActionPayload,
  openHip4BuyInputAction,
} from '@/features/trade/hip4Buy';
import {
  getInputActionModalConfig,
  presentInputActionModal,
  updateInputActionModal,
} from '@/features/trade/inputActionModals';
import {
  openPredictionBuyInputAction,
  type PredictionBuyInputActionPayload,
  presentPredictionBuyInputActionPayload,
  usePredictionBuyInputActionStore,
} from '@/features/trade/predictionBuy';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { renderSettled } from '@/ui/controls/renderSettled';
import { Hip4BuyInputActionRoute } from './Hip4BuyInputActionRoute';
import { InputActionModalRoute } from './InputActionModalRoute';
import { PredictionBuyInputActionRoute } from './PredictionBuyInputActionRoute';

const mockRoute: { modalId?: string | string[] } = {};
const mockRouter = { canGoBack: jest.fn(() => true), back: jest.fn(), replace: jest.fn(), push: jest.fn() };
jest.mock('expo-router', () => ({
  useLocalSearchParams: () => ({ ...mockRoute }),
  useRouter: () => mockRouter,
  get router() {
    return mockRouter;
  },
}));
jest.mock('expo-router/react-navigation', () => ({ HeaderHeightContext: require('react').createContext(0) }));
// The route's part is the payload. The modal itself needs the whole app, and has its own tests.
jest.mock('@/features/trade/buy/PredictionBuyInputActionModal', () => ({
  PredictionBuyInputActionModal: ({ eventTitle }: { eventTitle: string }) => (
    <p data-testid="buy">{eventTitle}</p>
  ),
}));
jest.mock('@/features/hip4/trade/Hip4BuyInputActionModal', () => ({
  Hip4BuyInputActionModal: ({ eventTitle }: { eventTitle: string }) => <p data-testid="buy">{eventTitle}</p>,
}));
beforeEach(() => jest.clearAllMocks());

const payload: PredictionBuyInputActionPayload = {
  eventTitle: 'Will it rain?',
  outcome: { id: 'no', label: 'No', probability: 0.38, price: 2.63, tokenId: '2', outcomeIndex: 1 },
  side: 'YES',
  tokenId: '2',
};
const frame = { x: 0, y: 0, width: 390, height: 844 };
const insets = { top: 47, right: 0, bottom: 34, left: 0 };
const inApp = (route: ReactElement) => (
  <SafeAreaProvider initialMetrics={{ frame, insets }}>{route}</SafeAreaProvider>
);
const show = (route: ReactElement) => renderSettled(inApp(route));
const stored = () => [...usePredictionBuyInputActionStore.getState().payloads.keys()];
const later = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));

it('hands over what was pressed, keeps it while the view is built anew, and forgets it with the route', async () => {
  const id = presentPredictionBuyInputActionPayload(payload);
  expect(id).toMatch(/^prediction-buy-[\da-z]{8}-[\da-z]{1,6}$/);
  presentPredictionBuyInputActionPayload(payload, 'other');
  mockRoute.modalId = [id, 'other'];
  // Development takes every view away once, and so does a change of language.
  const route = (language: string) => (
    <StrictMode>
      <PredictionBuyInputActionRoute key={language} />
    </StrictMode>
  );
  const { rerender, unmount } = await show(route('en'));
  await later();
  rerender(inApp(route('tr')));
  await later();
  expect(screen.getByTestId('buy')).toHaveTextContent('Will it rain?');
  unmount();
  await later();
  expect(stored()).toEqual(['other']);
});

it('asks somebody without an account to sign in, and keeps nothing of the purchase', () => {
  const before = stored();
  expect(openPredictionBuyInputAction(payload)).toBeNull();
  expect(useSheetPayloadStore.getState().openSheets.has(SHEET_IDS.AUTH_PROMPT)).toBe(true);
  expect(stored()).toEqual(before);
  expect(mockRouter.push).not.toHaveBeenCalled();
});

it('opens a HIP-4 trade under an id of its own, and forgets it when it is cleared', async () => {
  const trade = { eventTitle: 'Rain?', outcomeId: 1, side: 'NO', action: 'buy' } as Hip4BuyInputActionPayload;
  const id = openHip4BuyInputAction(trade);
  expect(id).toMatch(/^hip4-buy-[\da-z]{8}-[\da-z]{1,6}$/);
  expect(mockRouter.push).toHaveBeenCalledWith({
    pathname: '/input-action/hip4-buy/[modalId]',
    params: { modalId: id },
  });
  expect([getHip4BuyInputActionPayload(id), getHip4BuyInputActionPayload('')]).toEqual([trade, undefined]);
  mockRoute.modalId = id;
  await show(<Hip4BuyInputActionRoute />);
  expect(screen.getByTestId('buy')).toHaveTextContent('Rain?');
  await act(async () => clearHip4BuyInputActionPayload(id));
  expect(screen.getByRole('heading', { level: 2 })).toHaveTextContent('This HIP-4 trade modal expired');
});

it('says so when there is nothing to buy any more, and leads back', async () => {
  mockRoute.modalId = undefined;
  await show(<PredictionBuyInputActionRoute />);
  expect(screen.getByRole('heading', { level: 2 })).toHaveTextContent('This buy modal expired');
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(mockRouter.back).toHaveBeenCalledTimes(1);
  mockRouter.canGoBack.mockReturnValueOnce(false);
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(mockRouter.replace).toHaveBeenCalledTimes(1);
});

it('shows an amount modal as its screen describes it, up to the end', async () => {
  const onClose = jest.fn(() => expect(mockRouter.back).not.toHaveBeenCalled());
  const id = presentInputActionModal({ title: 'Deposit', subtitle: 'Cash', onClose });
  mockRoute.modalId = id;
  await show(<InputActionModalRoute />);
  act(() => updateInputActionModal(id, { title: 'Withdraw' }));
  expect(screen.getByRole('heading')).toHaveTextContent('Withdraw');
  act(() => updateInputActionModal(id, ({ title }) => ({ title: `${title} all`, onClose })));
  expect(screen.getByRole('heading')).toHaveTextContent('Withdraw all');
  expect(screen.queryByText('Cash')).toBeNull();
  updateInputActionModal('unknown', { title: 'Nobody asked' });
  expect(getInputActionModalConfig('unknown')).toBeUndefined();

  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(mockRouter.back).toHaveBeenCalledTimes(1);
});
