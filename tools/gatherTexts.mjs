// Gathers the English text of every `t('area.key', 'English text')` into the English table.
//   node tools/gatherTexts.mjs            writes the table
//   node tools/gatherTexts.mjs --check    only says whether it is up to date
// Two more arguments name another source folder and another table.
import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parse } from '@babel/parser';

const root = fileURLToPath(new URL('..', import.meta.url));
const options = process.argv.slice(2);
const check = options.includes('--check');
const [source = join(root, 'src'), table = join(root, 'assets/translations/en.json')] = options.filter(
  (option) => !option.startsWith('--'),
);

const texts = new Map();
const faults = [];
const notes = [];

for (const file of globSync('**/*.{ts,tsx}', { cwd: source }).sort()) {
  if (/\.test\.tsx?$/.test(file)) continue;
  const code = readFileSync(join(source, file), 'utf8');
  const plugins = file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'];
  visit(parse(code, { sourceType: 'module', plugins }).program, (node) => {
    if (node.type === 'CallExpression' && isTranslate(node.callee)) gather(file, node);
  });
}

if (faults.length > 0) {
  console.error(faults.join('\n'));
  process.exit(1);
}
for (const note of notes) console.warn(note);

const sorted = Object.fromEntries(
  [...texts].map(([key, { text }]) => [key, text]).sort(([a], [b]) => (a < b ? -1 : 1)),
);
const written = `${JSON.stringify(sorted, null, 2)}\n`;
if (!check) {
  writeFileSync(table, written);
  console.log(`${texts.size} English texts`);
} else if (readFileSync(table, 'utf8') !== written) {
  console.error('The English table is out of date: run `npm run gather-texts`.');
  process.exit(1);
}

function gather(file, { arguments: [keyNode, english], loc }) {
  const place = `${file}:${loc.start.line}`;
  const key = plainText(keyNode);
  if (key === undefined) {
    notes.push(`${place}: the key is made at run time, so its text stays out of the tables`);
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
    notes.push(`${place}: "${key}" has no fixed English text`);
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
  return callee.name === 't' || (callee.type === 'MemberExpression' && callee.property.name === 't');
}

function visit(node, look) {
  look(node);
  for (const value of Object.values(node)) {
    for (const child of Array.isArray(value) ? value : [value]) {
      if (child && typeof child.type === 'string') visit(child, look);
    }
  }
}
