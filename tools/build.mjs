// `npm run build`: the Android bundle (Hermes bytecode) and the web app, into dist/.
import { spawnSync } from 'node:child_process';

for (const platform of ['android', 'web']) {
  const { status } = spawnSync(
    process.execPath,
    ['node_modules/expo/bin/cli', 'export', '--platform', platform, '--output-dir', `dist/${platform}`],
    { stdio: 'inherit', env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' } },
  );
  if (status !== 0) process.exit(status ?? 1);
}
