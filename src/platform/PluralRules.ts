/** The forms in which languages count. Others do as English does. */
const FORMS: Partial<Record<string, string[]>> = {
  es: ['one', 'many', 'other'],
  fr: ['one', 'many', 'other'],
  it: ['one', 'many', 'other'],
  pt: ['one', 'many', 'other'],
  id: ['other'],
  ko: ['other'],
  yue: ['other'],
  zh: ['other'],
};

/** "0 ordre", "1,5 ordre": what is less than two is one. */
const COUNTS_BELOW_TWO_AS_ONE = ['fr', 'pt'];

const MILLION = 1_000_000;

/** `Intl.PluralRules` for the app's languages. The phone's engine has none. */
export class PluralRules {
  private readonly language: string;

  constructor(locale: string) {
    this.language = locale.split('-')[0] ?? '';
  }

  resolvedOptions() {
    return { pluralCategories: [...(FORMS[this.language] ?? ['one', 'other'])] };
  }

  select(count: number): string {
    const { pluralCategories: forms } = this.resolvedOptions();
    const size = Math.abs(count);
    const isOne = COUNTS_BELOW_TWO_AS_ONE.includes(this.language) ? size < 2 : size === 1;
    if (isOne && forms.includes('one')) return 'one';
    return size > 0 && size % MILLION === 0 && forms.includes('many') ? 'many' : 'other';
  }
}
