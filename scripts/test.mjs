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
  ['database types are current', 'npm', ['run', '-s', 'types', '--', '--check']],
  ['lint', 'npm', ['run', '-s', 'lint']],
  ['types', 'npm', ['run', '-s', 'typecheck']],
  ['unit tests', 'npx', ['jest']],
  ['database tests', 'npm', ['run', '-s', 'test:backend']],
  ['web build', 'npm', ['run', '-s', 'build:web']],
  ['browser tests', 'npm', ['run', '-s', 'test:browser']],
];

const total = { passed: 0, failed: 0 };
const broken = [];
for (const [name, command, args] of steps) {
  const start = Date.now();
  console.log(`\n## ${name}`);
  const { ok, output } = await run(command, args, { CHROMIUM: chromium });
  const { passed, failed } = counts(output);
  total.passed += passed;
  total.failed += failed;
  if (!ok) broken.push(name);
  console.log(`## ${name}: ${ok ? 'ok' : 'FAILED'} (${Math.round((Date.now() - start) / 1000)} s)`);
}

if (broken.length > 0) console.log(`\nFailed: ${broken.join(', ')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exitCode = broken.length > 0 ? 1 : 0;
