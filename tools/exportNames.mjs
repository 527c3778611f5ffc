// One name for one thing: an editor imports by name, and takes either of two. This names every two modules that export
// something of the same name.
import { readFileSync } from 'node:fs';
import { findFiles } from './findFiles.mjs';

/** Names that may stand in several modules, each with its reason. */
const SHARED = {
  unstable_settings: 'the router looks for it in every layout',
};

const modules = new Map();
// Tests take the fixtures that stand beside them.
for (const file of findFiles('src/**/*.{ts,tsx}')) {
  if (/\.(test|test-d|fixture|d)\.tsx?$/.test(file)) continue;
  for (const name of listExports(readFileSync(file, 'utf8'))) {
    modules.set(name, [...(modules.get(name) ?? []), file]);
  }
}

/** What is only handed on is one thing still. */
function listExports(code) {
  const declared = [...code.matchAll(/^(export )?(?:async )?(?:function\*?|const|let|class|enum) (\w+)/gm)];
  const own = new Set(declared.map(([, , name]) => name));
  const lists = [...code.matchAll(/^export \{([^}]*)\};/gm)].flatMap(([, list]) => list.split(','));
  const renamed = lists.map((item) => item.trim().split(' as ')).filter(([name]) => own.has(name));
  return new Set([
    ...declared.flatMap(([, isExported, name]) => (isExported ? name : [])),
    ...renamed.map((names) => names.at(-1)),
  ]);
}

// A file and its twins for other platforms are one.
const withoutEnding = (file) => file.replace(/(\.(web|native|android|ios))?\.tsx?$/, '');
const twice = [...modules].filter(([, files]) => new Set(files.map(withoutEnding)).size > 1);
const faults = [
  ...twice.filter(([name]) => !(name in SHARED)).map(([name, files]) => `${name}: ${files.join(', ')}`),
  ...Object.keys(SHARED)
    .filter((name) => !twice.some(([one]) => one === name))
    .map((name) => `${name} stands in one module only: take it off the list in tools/exportNames.mjs`),
];
if (faults.length > 0) {
  console.error(
    `Two modules export the same name. Use one of the two in both places, or say in the names what sets them apart:\n${faults.join('\n')}`,
  );
  process.exit(1);
}
