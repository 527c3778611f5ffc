import { getPredictionScreenOptions, getRootScreenOptions } from './rootScreenOptions';

test('the search for traders comes up from below, and the posts beside it come in from the side', () => {
  const animationsOf = (page: string[]) => {
    const route = { name: 'social/[...page]', params: { page } };
    const stack = { name: 'prediction', params: { screen: route.name, params: route.params } };
    return [getPredictionScreenOptions(route), getRootScreenOptions(stack)].map((options) =>
      'animation' in options ? options.animation : undefined,
    );
  };
  expect(animationsOf(['search'])).toEqual(['slide_from_bottom', 'slide_from_bottom']);
  expect(animationsOf(['post', 'search'])).toEqual(['slide_from_right', 'slide_from_right']);
});

test('on iPhones nothing opens below a modal, and no swipe back competes with a slide', () => {
  const ofIPhones = () => {
    jest.doMock('./coveringScreens', () => jest.requireActual('./coveringScreens.ios'));
    return jest.requireActual<typeof import('./rootScreenOptions')>('./rootScreenOptions');
  };
  let options = getRootScreenOptions;
  jest.isolateModules(() => {
    options = ofIPhones().getRootScreenOptions;
  });
  const trades = ['input-action/[modalId]', 'input-action/combo-review', 'transfer-action', 'send'];
  const others = ['funding/deposit', 'guides/up-or-down', 'settings/[...page]', 'prediction', 'up-or-down'];
  const search = { name: 'prediction', params: { screen: 'search' } };
  for (const route of [...[...trades, ...others].map((name) => ({ name })), search]) {
    // What has none of its own becomes a modal above one.
    expect(options(route)).toMatchObject({ fullScreenGestureEnabled: false });
    expect({ presentation: 'card', ...options(route) }).toMatchObject({ presentation: 'card' });
  }
  for (const name of trades) expect(options({ name })).toMatchObject({ gestureEnabled: false });
});
