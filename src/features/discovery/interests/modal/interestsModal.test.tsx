import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import { DEFAULT_PREDICTION_PROFILE, type PredictionPersonalizationProfile } from '../personalizationModel';
import { usePredictionPersonalizationStore } from '../personalizationStore';
import { type InterestsChoice, pressCategory, pressSubtopic, startChoice } from './interestsChoice';
import { PredictionInterestsModal, type PredictionInterestsModalProps } from './PredictionInterestsModal';

const category = (slug: string, subtopics: string[] = [], marketCount = 0): MarketsExploreCategory => ({
  slug,
  label: slug.toUpperCase(),
  description: '',
  filter: { kind: 'tag', value: slug },
  modules: [],
  eventCount: 0,
  marketCount,
  subtopics: subtopics.map((subtopic) => ({ slug: subtopic, label: subtopic, eventCount: 0 })),
});
const politics = category('politics', ['elections', 'usa'], 12);
const crypto = category('crypto', ['bitcoin']);
const world = category('world', ['usa']);
const weather = category('weather');
const offered = [politics, crypto, world, weather];
const many = Array.from({ length: 24 }, (_, index) => `topic-${index}`);

describe('what a press changes', () => {
  const start = (categorySlugs: string[], subtopicSlugs: string[] = []) =>
    startChoice(offered, { ...DEFAULT_PREDICTION_PROFILE, categorySlugs, subtopicSlugs });
  const press = (choice: InterestsChoice, ...pressed: MarketsExploreCategory[]) =>
    pressed.reduce((current, one) => pressCategory(current, one, offered), choice);

  test('the category that was chosen last is the one to narrow down, if it can be', () => {
    expect(start(['weather', 'world', 'crypto']).refinedSlug).toBe('crypto');
    expect(press(start([]), crypto, weather)).toMatchObject({
      categorySlugs: ['crypto', 'weather'],
      refinedSlug: 'crypto',
    });
    const three = press(start([]), world, crypto, politics);
    expect(press(three, politics).refinedSlug).toBe('crypto');
    expect(press(three, crypto).refinedSlug).toBe('politics');
    expect(press(three, politics, crypto, world).refinedSlug).toBeNull();
  });

  test('a category takes its subtopics with it, but for those that another one shares', () => {
    const chosen = start(['politics', 'world', 'crypto'], ['elections', 'usa', 'bitcoin']);
    expect(press(chosen, politics).subtopicSlugs).toEqual(['usa', 'bitcoin']);
    expect(press(chosen, politics, world).subtopicSlugs).toEqual(['bitcoin']);
  });

  test('24 of each kind can be chosen, and one can always be taken back', () => {
    const full = start([...many.slice(1), 'weather'], many);
    expect(press(full, crypto)).toEqual({ ...full, isOverLimit: true });
    expect(press(full, crypto, weather)).toMatchObject({ categorySlugs: many.slice(1), isOverLimit: false });
    expect(pressSubtopic(full, 'bitcoin')).toEqual({ ...full, isOverLimit: true });
    expect(pressSubtopic(full, 'topic-0').subtopicSlugs).toEqual(many.slice(1));
  });
});

async function open(props: Partial<PredictionInterestsModalProps> = {}) {
  const close = jest.fn();
  const modal = (changes?: Partial<PredictionInterestsModalProps>) => (
    <PredictionInterestsModal
      visible
      scope="user:ada"
      categories={offered}
      profile={DEFAULT_PREDICTION_PROFILE}
      close={close}
      {...props}
      {...changes}
    />
  );
  const { rerender } = await renderApp(modal(), { user: 'guest' });
  return { close, change: (changes: Partial<PredictionInterestsModalProps>) => rerender(modal(changes)) };
}
const press = (testID: string) => fireEvent.click(screen.getByTestId(`prediction-interests.${testID}`));
const saved = () => usePredictionPersonalizationStore.getState().profiles;

test('a choice is saved once; when that fails it stays, and can be saved again', async () => {
  let answer = { resolve: () => {}, reject: () => {} };
  const onSave = jest.fn(
    (_: PredictionPersonalizationProfile, _scope: string) =>
      new Promise<void>((resolve, reject) => {
        answer = { resolve, reject: () => reject(new Error('offline')) };
      }),
  );
  const profile = { ...DEFAULT_PREDICTION_PROFILE, excludedTopicSlugs: ['tennis'] };
  const { close } = await open({ profile, onSave });
  const tile = screen.getByRole('checkbox', { name: 'POLITICS' });
  expect(tile).toHaveTextContent('12 markets');
  fireEvent.click(tile);
  fireEvent.click(screen.getByRole('button', { name: 'elections, POLITICS' }));
  expect(tile).toBeChecked();
  press('save');
  press('save');
  press('topic.crypto');
  expect(onSave).toHaveBeenCalledTimes(1);
  await act(async () => answer.reject());
  expect(screen.getByTestId('prediction-interests.notice')).toHaveTextContent("We couldn't save that.");
  expect(close).not.toHaveBeenCalled();
  press('topic.weather');
  expect(screen.queryByTestId('prediction-interests.notice')).toBeNull();
  press('save');
  await act(async () => answer.resolve());
  expect(onSave).toHaveBeenLastCalledWith(
    {
      onboardingStatus: 'completed',
      categorySlugs: ['politics', 'weather'],
      subtopicSlugs: ['elections'],
      excludedTopicSlugs: ['tennis'],
    },
    'user:ada',
  );
  expect(close).toHaveBeenCalledTimes(1);
  expect(saved()).toEqual({});
});

test('a guest’s choice goes to the device and to nobody else', async () => {
  const onSave = jest.fn();
  const { close } = await open({ scope: 'guest', onSave, persistLocally: true });
  press('topic.crypto');
  press('save');
  await waitFor(() => expect(close).toHaveBeenCalled());
  expect(onSave).not.toHaveBeenCalled();
  expect(saved().guest).toMatchObject({ onboardingStatus: 'completed', categorySlugs: ['crypto'] });
});

test('who skips the question leaves at once, and is not asked again', async () => {
  const onSave = jest.fn(() => new Promise(() => undefined));
  const { close } = await open({ onSave });
  press('leave');
  expect(close).toHaveBeenCalledTimes(1);
  const skipped = { ...DEFAULT_PREDICTION_PROFILE, onboardingStatus: 'skipped' };
  expect(onSave).toHaveBeenCalledWith(skipped, 'user:ada');
});

test('nothing can be chosen before earlier interests are known; then the choice starts from them', async () => {
  const onRetry = jest.fn();
  const { change } = await open({ profile: undefined, onRetry });
  expect(screen.queryByRole('checkbox')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }));
  expect(onRetry).toHaveBeenCalled();
  change({ profile: { ...DEFAULT_PREDICTION_PROFILE, categorySlugs: ['crypto'] } });
  expect(screen.getByRole('checkbox', { name: 'CRYPTO' })).toBeChecked();
});
