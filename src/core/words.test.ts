import { containsWords } from './words';

test('words count whole, without accents and signs', () => {
  expect(containsWords('Atlético de Madrid', 'atletico')).toBe(true);
  expect(containsWords('Total Goals', 'TOT')).toBe(false);
  expect(containsWords('anything', '')).toBe(false);
});
