import { setAppLanguage, t } from '@/ui/language';

// The phone's engine doesn't know how languages count.
test.each([
  ['fr', '0 ordre ouvert'],
  ['pt-BR', '0 ordem aberta'],
  ['es', '0 órdenes abiertas'],
])('in %s nothing reads "%s"', async (language, text) => {
  await setAppLanguage(language);
  const count = {
    count: 0,
    defaultValue_one: '{{count}} open order',
    defaultValue_other: '{{count}} open orders',
  };
  expect(t('positions.order.openCount', count)).toBe(text);
});
