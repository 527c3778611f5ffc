import {
  createLaunchFlowSession,
  getNextLaunchStep,
  type LaunchEnvironment,
  type LaunchFlowSession,
  type LaunchStep,
  launchFlowReducer,
} from './launchSession';

const fresh = createLaunchFlowSession();
const present = (session: LaunchFlowSession, step: LaunchStep) =>
  launchFlowReducer(session, { type: 'present', step });
/** The session after these steps have come and gone. */
const after = (...steps: LaunchStep[]) =>
  steps.reduce(
    (session, step) => launchFlowReducer(present(session, step), { type: 'dismissed', step }),
    fresh,
  );

const nothingDue: LaunchEnvironment = {
  blocked: false,
  atAppRoot: true,
  atMarkets: true,
  atPortfolio: false,
  profile: 'not-due',
  interests: 'not-due',
  firstPrediction: 'not-due',
  daily: 'not-due',
  whatsNew: 'not-due',
};
const allDue = {
  profile: 'eligible',
  interests: 'eligible',
  firstPrediction: 'eligible',
  daily: 'eligible',
  whatsNew: 'eligible',
} as const;
const atPortfolio = { atMarkets: false, atPortfolio: true };
const pushedScreen = { atAppRoot: false, atMarkets: false };

test.each<[string, Partial<LaunchEnvironment>, LaunchFlowSession, LaunchStep | null]>([
  ['nothing comes while the screen is taken', { ...allDue, blocked: true }, fresh, null],
  ['nothing comes beside an active step', allDue, present(fresh, 'daily'), null],
  ['the profile comes first, on any screen', { ...allDue, ...pushedScreen }, fresh, 'profile'],
  ['all wait for word on the profile', { ...allDue, profile: 'loading' }, fresh, null],
  ['other steps need a tab', { ...allDue, ...pushedScreen, profile: 'not-due' }, fresh, null],
  ['interests come at the markets', { ...allDue, profile: 'not-due' }, fresh, 'interests'],
  ['elsewhere, later steps wait for them', { ...allDue, ...atPortfolio, profile: 'not-due' }, fresh, null],
  ['so they do for word on them', { interests: 'loading', daily: 'eligible' }, fresh, null],
  [
    'an invitation follows interests',
    { ...allDue, profile: 'not-due' },
    after('interests'),
    'first-prediction',
  ],
  ['a welcome ends with them', { daily: 'eligible' }, after('profile', 'interests'), null],
  ['the reward comes on any tab', { daily: 'eligible', atMarkets: false }, fresh, 'daily'],
  ['news come at the portfolio', { whatsNew: 'eligible', ...atPortfolio }, fresh, 'whats-new'],
  ['and only there', { whatsNew: 'eligible' }, fresh, null],
  ['news wait for word on a reward', { daily: 'loading', whatsNew: 'eligible', ...atPortfolio }, fresh, null],
  ['one reward is enough', { whatsNew: 'eligible', ...atPortfolio }, after('daily'), null],
  ['an invitation may still follow it', { firstPrediction: 'eligible' }, after('daily'), 'first-prediction'],
])('%s', (_, environment, session, step) => {
  expect(getNextLaunchStep({ ...nothingDue, ...environment }, session)).toBe(step);
});

test('a new account sees neither rewards nor news, and can put its interests off', () => {
  const created = launchFlowReducer(fresh, { type: 'onboarding' });
  const deferred = launchFlowReducer(created, { type: 'defer-interests' });
  const due = { ...nothingDue, ...allDue, profile: 'not-due', firstPrediction: 'not-due' } as const;
  expect(getNextLaunchStep(due, created)).toBe('interests');
  expect(getNextLaunchStep(due, deferred)).toBeNull();
  expect(launchFlowReducer(created, { type: 'onboarding' })).toBe(created);
  expect(launchFlowReducer(deferred, { type: 'defer-interests' })).toBe(deferred);
});

test('a step is on the screen until its modal is gone, and no other one can touch it', () => {
  const shown = present(fresh, 'interests');
  expect(present(shown, 'daily')).toBe(shown);
  expect(launchFlowReducer(shown, { type: 'close', step: 'daily' })).toBe(shown);
  expect(launchFlowReducer(shown, { type: 'dismissed', step: 'daily' })).toBe(shown);
  const closing = launchFlowReducer(shown, { type: 'close', step: 'interests' });
  expect(closing).toEqual({ ...shown, closing: true });
  expect(launchFlowReducer(closing, { type: 'dismissed', step: 'interests' })).toEqual({
    ...shown,
    activeStep: null,
  });
});
