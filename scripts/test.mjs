import { availableParallelism, totalmem } from 'node:os';

import { install, needChromium, run } from './setup.mjs';

process.env.CI = '1';
install();
const chromium = needChromium();

/** What each runner says of its tests in its closing lines. */
const counts = (output) => {
  const plain = output.replace(/\u001b\[\d+m/g, '');
  const sum = (pattern) =>
    [...plain.matchAll(pattern)].reduce((total, match) => total + Number(match[1]), 0);
  return {
    passed: sum(/^Tests:.*?(\d+) passed/gm) + sum(/^. pass (\d+)$/gm),
    failed: sum(/^Tests:.*?(\d+) failed/gm) + sum(/^. fail (\d+)$/gm),
  };
};

const steps = [
  ['web build', 'node', ['--run', 'build:web']],
  ['unit tests', 'jest', []],
  ['browser tests', 'node', ['--run', 'test:browser'], 'web build'],
  ['lint', 'node', ['--run', 'lint']],
  ['database tests', 'node', ['--run', 'test:backend']],
  ['types', 'node', ['--run', 'typecheck']],
  ['database types are current', 'node', ['--run', 'types', '--', '--check']],
];

const total = { passed: 0, failed: 0 };
const broken = [];
/** Each step prints when it ends, so that none talks into another. */
async function take([name, command, args]) {
  const start = Date.now();
  const { ok, output } = await run(command, args, { quiet: true, CHROMIUM: chromium });
  const { passed, failed } = counts(output);
  total.passed += passed;
  total.failed += failed;
  if (!ok) broken.push(name);
  const seconds = Math.round((Date.now() - start) / 1000);
  console.log(`\n## ${name}\n${output}## ${name}: ${ok ? 'ok' : 'FAILED'} (${seconds} s)`);
}

// More at once would only stand in each other's way; and some need 4 GB.
const lanes = Math.max(1, Math.floor(Math.min(availableParallelism() / 2.5, totalmem() / 4e9)));
const taken = {};
await Promise.all(
  Array.from({ length: lanes }, async () => {
    for (let step; (step = steps.shift());) {
      const [name, , , after] = step;
      // Known at once: the lanes begin together.
      await (taken[name] = Promise.resolve(taken[after]).then(() => take(step)));
    }
  }),
);

if (broken.length > 0) console.log(`\nFailed: ${broken.join(', ')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exitCode = broken.length > 0 ? 1 : 0;
