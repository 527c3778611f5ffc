import { supportedLanguages } from './supportedLanguages';
import { tables } from './tables';

const placeholdersOf = (text = '') => String((text.match(/\{\{\w+\}\}/g) ?? []).sort());

/** Some languages count millions in a form of their own, which English has not. */
const asInEnglish = (key: string) => key.replace(/_many$/, '_other');

/** Every English text, and of a text for a number each form that the language has. */
function getNeededKeys(english: Record<string, string>, code: string): string[] {
  const hasMany = new Intl.PluralRules(code).resolvedOptions().pluralCategories.includes('many');
  return Object.keys(english).flatMap((key) => {
    const isPlural = key.endsWith('_other') && key.replace(/_other$/, '_one') in english;
    return hasMany && isPlural ? [key, key.replace(/_other$/, '_many')] : [key];
  });
}

test.each(supportedLanguages.map(({ code }) => code))(
  '%s says everything, and fills in what the English texts fill in',
  async (code) => {
    const [english, table] = [await tables.en(), await tables[code]()];
    expect(Object.keys(table).sort()).toEqual(getNeededKeys(english, code).sort());
    const faults = Object.entries(table).filter(
      ([key, text]) => !text.trim() || placeholdersOf(text) !== placeholdersOf(english[asInEnglish(key)]),
    );
    expect(faults).toEqual([]);
  },
);
