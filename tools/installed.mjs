// Loaded before what people start: npm leaves out the script that installs the packages where it is to run no scripts.
import { areInstalled } from './packages.mjs';

if (!areInstalled()) {
  const event = process.env.npm_lifecycle_event ?? 'start';
  const command = event === 'start' || event === 'test' ? `npm ${event}` : `npm run ${event}`;
  const once =
    process.platform === 'win32'
      ? `${command} --ignore-scripts=false`
      : `npm_config_ignore_scripts=false ${command}`;
  console.error(
    `\n  The packages are not installed yet, or not the latest ones, and your npm runs no scripts (ignore-scripts).` +
      `\n  Let it run this project’s own once; those of the packages still don’t run:\n\n    ${once}\n`,
  );
  process.exit(1);
}
