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
