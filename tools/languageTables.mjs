import { existsSync, globSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, dirname, join, relative } from 'node:path';

export const readTable = (path) => (existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : {});

export const writeTable = (path, texts) => writeFileSync(path, `${JSON.stringify(texts, null, 2)}\n`);

/** The tables beside the English one, each with the keys that it should have. */
function getOtherTables(englishTable, english) {
  const folder = dirname(englishTable);
  return globSync('*.json', { cwd: folder })
    .filter((file) => file !== basename(englishTable))
    .sort()
    .map((file) => ({ path: join(folder, file), keys: getNeededKeys(english, basename(file, '.json')) }));
}

/** Every English text, and of a text for a number each form that the language has. */
function getNeededKeys(english, language) {
  const hasMany = new Intl.PluralRules(language).resolvedOptions().pluralCategories.includes('many');
  return Object.keys(english).flatMap((key) => {
    const isPlural = key.endsWith('_other') && key.replace(/_other$/, '_one') in english;
    return hasMany && isPlural ? [key, key.replace(/_other$/, '_many')] : [key];
  });
}

/** What is in English no more goes from the other languages, too. */
export function removeLeftovers(englishTable, english) {
  for (const { path, keys } of getOtherTables(englishTable, english)) {
    const translated = readTable(path);
    const kept = keys.filter((key) => key in translated).sort();
    if (kept.length === Object.keys(translated).length) continue;
    writeTable(path, Object.fromEntries(kept.map((key) => [key, translated[key]])));
  }
}

/** What the other languages don't say yet, or say without what the English text fills in: a line for each such list. */
export function findUntranslated(englishTable, english) {
  const files = new Map();
  for (const { path, keys } of getOtherTables(englishTable, english)) {
    const translated = readTable(path);
    const lacking = keys.filter((key) => {
      const text = translated[key]?.trim();
      return !text || placeholdersOf(text) !== placeholdersOf(english[asInEnglish(key)]);
    });
    const list = lacking.join(', ');
    if (list) files.set(list, [...(files.get(list) ?? []), basename(path)]);
  }
  return [...files].map(
    ([list, names]) =>
      `To be written in ${names.join(', ')} in ${relative('.', dirname(englishTable))}, with the same {{placeholders}}: ${list}`,
  );
}

const placeholdersOf = (text) => String((text.match(/\{\{\w+\}\}/g) ?? []).sort());

/** Some languages count millions in a form of their own, which English has not. */
const asInEnglish = (key) => key.replace(/_many$/, '_other');
