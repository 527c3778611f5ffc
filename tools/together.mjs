// Runs Node scripts side by side, and says which. Each one's output is printed when it has ended, so that no two mix.
import { spawn } from 'node:child_process';

/** Ends with the names of those that failed. `steps` are names with what Node gets, and what it finds around it. */
export async function runTogether(steps) {
  console.log(`${steps.map(([name]) => name).join(', ')} …`);
  const failed = [];
  await Promise.all(
    steps.map(async ([name, args, env]) => {
      const running = spawn(process.execPath, args, { env: { ...process.env, ...env } });
      const output = [];
      for (const stream of [running.stdout, running.stderr]) stream.on('data', (part) => output.push(part));
      const status = await new Promise((resolve) => running.once('close', resolve));
      console.log(`${status === 0 ? '✓' : '✗'} ${name}`);
      process.stdout.write(Buffer.concat(output));
      if (status !== 0) failed.push(name);
    }),
  );
  return failed;
}
