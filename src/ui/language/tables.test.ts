import { supportedLanguages } from './supportedLanguages';
import { tables } from './tables';

const placeholdersOf = (text = '') => (text.match(/\{\{\w+\}\}/g) ?? []).sort();

test.each(supportedLanguages.map(({ code }) => code))(
  '%s fills in what the English texts fill in',
  async (code) => {
    const english = await tables.en();
    const faults = Object.entries(await tables[code]()).filter(
      ([key, text]) => !text.trim() || String(placeholdersOf(text)) !== String(placeholdersOf(english[key])),
    );
    expect(faults).toEqual([]);
  },
);
