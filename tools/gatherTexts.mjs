// Gathers the English text of every `t('area.key', 'English text')` into the English table, and says what is still to
// be written in the other languages.
//   node tools/gatherTexts.mjs            writes the tables
//   node tools/gatherTexts.mjs --check    only says what they lack
// Two more arguments name another source folder and another English table.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parse } from '@babel/parser';
import { findBareText, isEnglishOnPurpose } from './englishOnPurpose.mjs';
import { findFiles } from './findFiles.mjs';
import { findUntranslated, readTable, removeLeftovers, writeTable } from './languageTables.mjs';

const root = fileURLToPath(new URL('..', import.meta.url));
const options = process.argv.slice(2);
const check = options.includes('--check');
const [source = join(root, 'src'), table = join(root, 'assets/translations/en.json')] = options.filter(
  (option) => !option.startsWith('--'),
);

const texts = new Map();
const faults = [];

for (const file of findFiles('**/*.{ts,tsx}', { cwd: source })) {
  if (/\.test\.tsx?$/.test(file)) continue;
  const code = readFileSync(join(source, file), 'utf8');
  const plugins = file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'];
  const mayBeEnglish = isEnglishOnPurpose(file);
  visit(parse(code, { sourceType: 'module', plugins }).program, (node) => {
    if (node.type === 'CallExpression' && isTranslate(node.callee)) gather(file, node);
    const bare = mayBeEnglish ? undefined : findBareText(node);
    if (bare) {
      faults.push(
        `${file}:${node.loc.start.line}: "${bare}" has no translation. Write t('area.key', '${bare}'), ` +
          'or add the file to ENGLISH_ON_PURPOSE in tools/englishOnPurpose.mjs.',
      );
    }
  });
}

if (faults.length > 0) {
  console.error(faults.join('\n'));
  process.exit(1);
}

const english = Object.fromEntries(
  [...texts].map(([key, { text }]) => [key, text]).sort(([a], [b]) => (a < b ? -1 : 1)),
);
const old = readTable(table);
const changed = Object.keys(english).filter((key) => old[key] !== english[key]);
if (check) {
  const gone = Object.keys(old).filter((key) => !(key in english));
  const untaken = [
    ...changed.map((key) => `${texts.get(key).place}: "${key}" is new or has changed`),
    ...gone.map((key) => `"${key}" is in no source file any more`),
  ];
  if (untaken.length > 0) {
    untaken.push('Run `npm run gather-texts`: it takes them over, and says what is to be translated.');
  }
  const open = [...untaken, ...findUntranslated(table, english)];
  if (open.length > 0) {
    console.error(open.join('\n'));
    process.exit(1);
  }
} else {
  writeTable(table, english);
  removeLeftovers(table, english);
  console.log(`${texts.size} English texts`);
  const reworded = changed.filter((key) => key in old);
  if (reworded.length > 0) {
    console.log(`Reworded: see whether the translations still say the same.\n  ${reworded.join('\n  ')}`);
  }
  for (const line of findUntranslated(table, english)) console.log(line);
}

function gather(file, { arguments: [keyNode, english], loc }) {
  const place = `${file}:${loc.start.line}`;
  const key = plainText(keyNode);
  if (key === undefined) {
    faults.push(`${place}: the key is made at run time, so no table can have its text`);
    return;
  }
  if (english?.type !== 'ObjectExpression') {
    keep(key, english, place);
    return;
  }
  for (const property of english.properties) {
    const name = property.key?.name ?? property.key?.value;
    const plural = /^defaultValue(_\w+)?$/.exec(name ?? '');
    if (plural) keep(key + (plural[1] ?? ''), property.value, place);
  }
}

function keep(key, node, place) {
  const text = plainText(node);
  if (text === undefined) {
    faults.push(`${place}: "${key}" has no fixed English text. What varies is a {{placeholder}} in it`);
    return;
  }
  const known = texts.get(key);
  if (known && known.text !== text) {
    faults.push(`"${key}" has two English texts:\n  ${known.place}: ${known.text}\n  ${place}: ${text}`);
  } else if (!known) {
    texts.set(key, { text, place });
  }
}

/** The text that an expression always has, or undefined. */
function plainText(node) {
  if (node?.type === 'StringLiteral') return node.value;
  if (node?.type === 'TemplateLiteral' && node.expressions.length === 0) return node.quasis[0].value.cooked;
  if (node?.type === 'BinaryExpression' && node.operator === '+') {
    const [left, right] = [plainText(node.left), plainText(node.right)];
    return left === undefined || right === undefined ? undefined : left + right;
  }
  return undefined;
}

function isTranslate(callee) {
  const name = callee.type === 'MemberExpression' ? callee.property.name : callee.name;
  return name === 't' || name === 'translate';
}

function visit(node, look) {
  look(node);
  for (const value of Object.values(node)) {
    for (const child of Array.isArray(value) ? value : [value]) {
      if (child && typeof child.type === 'string') visit(child, look);
    }
  }
}
