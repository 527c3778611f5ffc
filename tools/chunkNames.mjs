// Every `import()` writes into the page's script the addresses of all scripts that it needs, and the same shared ones
// stand there dozens of times. This writes each address once, and a short reference wherever it is used.
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const FOLDER = '/_expo/static/js/web/';
const ADDRESS = /"\/_expo\/static\/js\/web\/([\w.$+-]+)\.js"/g;

/** The script with its addresses shared. No line is added or removed, so source maps still name the right files. */
function shareChunkNames(script) {
  const names = [...new Set([...script.matchAll(ADDRESS)].map(([, name]) => name))];
  if (names.length === 0) return script;
  const list = `var $u=${JSON.stringify(names.join())}.split(",").map(function(n){return"${FOLDER}"+n+".js"});`;
  const places = new Map(names.map((name, index) => [name, index]));
  return list + script.replace(ADDRESS, (_, name) => `$u[${places.get(name)}]`);
}

/** What the first presses open; its file imports each by its path. */
const FIRST_PRESSES = 'src/shell/start/firstPresses.ts';

/**
 * Has the browser compile what the first presses need as soon as it is fetched, long before anybody presses. It would
 * otherwise compile each function when it is first called.
 */
function compileAhead(build, script) {
  const imported = [...readFileSync(FIRST_PRESSES, 'utf8').matchAll(/import\('[^']*\/(\w+)'\)/g)];
  const isWanted = (list) => imported.some(([, name]) => list.includes(`/${name}-`));
  const lists = [...script.matchAll(/\["\/_expo[^\]]*\]/g)].map(([list]) => list).filter(isWanted);
  for (const address of new Set(lists.flatMap((list) => JSON.parse(list)))) {
    const file = join(build, address);
    writeFileSync(file, `//# allFunctionsCalledOnLoad\n${readFileSync(file, 'utf8')}`);
  }
}

/** Shortens the scripts that a built page loads by itself, and prepares those that come next. */
export function shortenStart(build) {
  const page = readFileSync(join(build, 'index.html'), 'utf8');
  for (const [, address] of page.matchAll(/<script[^>]* src="([^"]+)"/g)) {
    const file = join(build, address);
    const script = readFileSync(file, 'utf8');
    compileAhead(build, script);
    writeFileSync(file, shareChunkNames(script));
  }
}
