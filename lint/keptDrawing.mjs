// Of what is drawn, only what has changed is drawn anew: a compiler keeps the rest. It gives up in silence on a component
// or hook that it can't read, and then everything in it is drawn at every change. Where a press on a market or a price
// leads, people would feel that, so this names such functions there.
//   node lint/keptDrawing.mjs            looks at the cards, the markets and the trade screens
//   node lint/keptDrawing.mjs <folder>   looks at another folder
import { transformFileSync } from '@babel/core';
import { findFiles } from '../tools/findFiles.mjs';

const FOLDERS = 'src/{core/trading/purchases,features/{cards,market,trade}}';

const [folder = FOLDERS] = process.argv.slice(2);
const faults = [];
for (const file of findFiles(`${folder}/**/*.{ts,tsx}`)) {
  if (/\.(?:test|fixture|d)\.tsx?$/.test(file)) continue;
  const logEvent = (_path, { kind, detail }) => {
    if (kind !== 'CompileError') return;
    faults.push(`${file}:${detail.primaryLocation().start.line}: ${detail.reason}`);
  };
  transformFileSync(file, {
    babelrc: false,
    configFile: false,
    code: false,
    parserOpts: { plugins: file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'] },
    plugins: [['babel-plugin-react-compiler', { logger: { logEvent } }]],
  });
}
if (faults.length > 0) {
  console.error(
    `The compiler can't read these lines, so all that the component or hook around them draws is drawn at every change. Say it more plainly:\n${faults.join('\n')}`,
  );
  process.exit(1);
}
