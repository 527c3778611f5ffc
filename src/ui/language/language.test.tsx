import { act, render, screen } from '@testing-library/react';
import { getString, setString } from '@/platform/storage';
import { i18next, resolveSupportedLanguage, setAppLanguage, t, useTranslation } from '@/ui/language';

describe('resolveSupportedLanguage', () => {
  it.each([
    ['pt-BR', 'pt', undefined, 'pt-BR'],
    ['pt-PT', 'pt', undefined, 'en'],
    ['es-MX', 'es', undefined, 'es'],
    ['zh-Hant-TW', 'zh', undefined, 'zh-Hans'],
    ['zh-Hant-HK', 'zh', undefined, 'yue-Hant'],
    ['zh_HK', 'zh', undefined, 'yue-Hant'],
    ['en-US', 'en', 'fr', 'fr'],
    ['ko-KR', 'ko', 'EN', 'ko'],
    [undefined, undefined, undefined, 'en'],
  ])(
    'device %s (%s), stored %s gives %s',
    (localeLanguageTag, localeLanguageCode, storedLanguage, expected) => {
      expect(resolveSupportedLanguage({ storedLanguage, localeLanguageTag, localeLanguageCode })).toBe(
        expected,
      );
    },
  );
});

function Label() {
  const { t: translate } = useTranslation();
  return `${translate('test.send', 'Send')} / ${translate('test.close', 'Close')}`;
}

describe('texts', () => {
  afterEach(() => act(() => setAppLanguage('en')));

  it('fills the English text of the call, unescaped, and chooses the plural', () => {
    const count = (n: number) =>
      t('test.orders', {
        count: n,
        defaultValue_one: '{{count}} order',
        defaultValue_other: '{{count}} orders',
      });
    expect(t('test.buy', 'Buy: {{name}}', { name: '<Yes> & "No"' })).toBe('Buy: <Yes> & "No"');
    expect([1, 0, 12].map(count)).toEqual(['1 order', '0 orders', '12 orders']);
  });

  it('redraws a mounted component in the chosen language and keeps English where a table has no text', async () => {
    i18next.addResourceBundle('es', 'translation', { 'test.send': 'Enviar' }, true, true);
    render(<Label />);
    expect(screen.getByText('Send / Close')).toBeInTheDocument();
    await act(() => setAppLanguage('es'));
    expect(screen.getByText('Enviar / Close')).toBeInTheDocument();
  });

  it('stores a supported choice only', async () => {
    await setAppLanguage('ZH-CN');
    expect([getString('app_language'), i18next.language]).toEqual(['zh-Hans', 'zh-Hans']);
    await setAppLanguage('de');
    expect([getString('app_language'), i18next.language]).toEqual(['zh-Hans', 'zh-Hans']);
    setString('app_language', 'en');
  });
});
