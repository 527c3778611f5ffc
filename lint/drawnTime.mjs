// Phones keep what a component has worked out until something changes that went into it. A clock that is read while it
// is drawn would stand still, so this names each such reading, through whatever functions it goes.
//   node lint/drawnTime.mjs            looks at the app
//   node lint/drawnTime.mjs <folder>   looks at another folder
import { readFileSync } from 'node:fs';
import { posix } from 'node:path';
import { parse } from '@babel/parser';
import { findFiles } from '../tools/findFiles.mjs';

/** Functions that may read a clock while something is drawn, each with its reason. */
const ACCEPTED = {
  timestampToIso: 'dates what has come without a time',
  readAsk: 'looks again at each tick of the clock that it is given',
};

const CLOCKS = ['serverNow', 'signingNow', 'readServerSeconds'];
/** These run at once what they are given. Anything else runs it after the drawing. */
const RUN_AT_ONCE =
  /^(?:every|filter|find|findIndex|findLast|flatMap|forEach|from|map|reduce|some|sort|toSorted|useMemo)$/;

const isDrawn = ({ name }) => /^(?:use)?[A-Z][a-z]/.test(name);
const isFunction = ({ type }) => /^(?!TS).*(?:Function|Method)/.test(type);

/** Each named function, by its file and name, with the calls that it makes while it runs. */
const functions = new Map();
const [folder = 'src'] = process.argv.slice(2);
for (const file of findFiles(`${folder}/**/*.{ts,tsx}`)) {
  if (!/\.(?:test|fixture|d)\.tsx?$/.test(file)) readFunctions(file);
}

function readFunctions(file) {
  const plugins = file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'];
  const { program } = parse(readFileSync(file, 'utf8'), { sourceType: 'module', plugins });
  const path = file.replace(/\.tsx?$/, '');
  const imported = readImported(program, path);

  function visit(node, parent, owner) {
    if (isFunction(node)) return visitFunction(node, parent, owner);
    // Whoever hands over a record may have put the time into it.
    if (node.type === 'ObjectPattern' && owner && !isDrawn(owner)) return;
    if (isClock(node, parent)) owner?.calls.push({ ...placeOf(node, owner) });
    else if (node.type === 'CallExpression' && node.callee.name) {
      const { name } = node.callee;
      const id = imported.get(name) ?? `${path}#${name}`;
      owner?.calls.push({ ...placeOf(node, owner), id, name, given: node.arguments.length });
    }
    visitInside(node, owner);
  }
  function visitInside(node, owner) {
    for (const child of Object.values(node).flat()) {
      if (typeof child?.type === 'string') visit(child, node, owner);
    }
  }
  function visitFunction(node, parent, owner) {
    const name = node.id?.name ?? (parent.type === 'VariableDeclarator' && parent.id.name);
    if (!name) {
      const { callee } = parent;
      const runsAtOnce = callee === node || RUN_AT_ONCE.test(callee?.property?.name ?? callee?.name);
      return visitInside(node, runsAtOnce ? owner : undefined);
    }
    const isKept = !node.body.directives?.some(({ value }) => value.value === 'use no memo');
    if (node.async || !isKept) return;
    const own = { name, calls: [] };
    functions.set(`${path}#${name}`, own);
    for (const [index, parameter] of node.params.entries()) {
      visit(parameter, node, { ...own, parameter: index });
    }
    visit(node.body, node, own);
  }
  const placeOf = ({ loc }, { parameter }) => ({ place: `${file}:${loc.start.line}`, parameter });
  visitInside(program);
}

/** Where the functions stand that a file takes from others. */
function readImported({ body }, path) {
  const imports = body.filter(({ type }) => type === 'ImportDeclaration');
  return new Map(
    imports.flatMap(({ source: { value }, specifiers }) => {
      const home = value.startsWith('.')
        ? posix.join(posix.dirname(path), value)
        : value.replace(/^@\//, 'src/');
      return specifiers.map(({ local, imported }) => [local.name, `${home}#${imported?.name}`]);
    }),
  );
}

function isClock({ type, callee, arguments: given }, parent) {
  if (type === 'CallExpression') {
    const isPhones = callee.object?.name === 'Date' && callee.property.name === 'now';
    return isPhones || CLOCKS.includes(callee.name);
  }
  // No screen stays open from one year to the next.
  const isYear = parent.property?.name === 'getFullYear';
  return type === 'NewExpression' && callee.name === 'Date' && given.length === 0 && !isYear;
}

/** How many arguments a function must be given so that it reads no clock. */
const needed = new Map();
const readsClock = ({ id, given }) => id === undefined || given < (needed.get(id) ?? 0);
const passers = [...functions].filter(([, one]) => !isDrawn(one) && !Object.hasOwn(ACCEPTED, one.name));
let isSettled = false;
while (!isSettled) {
  isSettled = true;
  for (const [id, { calls }] of passers) {
    const readings = calls.filter(readsClock);
    const least = Math.max(0, ...readings.map(({ parameter = Number.POSITIVE_INFINITY }) => parameter + 1));
    if (least === (needed.get(id) ?? 0)) continue;
    needed.set(id, least);
    isSettled = false;
  }
}

const faults = [...functions.values()]
  .filter(isDrawn)
  .flatMap(({ calls }) => calls.filter(readsClock))
  .map(({ place, name }) => (name ? `${place}: ${name} is not given the time` : place));
if (faults.length > 0) {
  console.error(
    `A clock that is read while something is drawn stands still on phones. Take the time from a hook, such as \`useMinute\`, and hand it on:\n${faults.join('\n')}`,
  );
  process.exit(1);
}
