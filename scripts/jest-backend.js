const { spawn } = require('node:child_process');

/** One embedded backend with the demo schools for all tests that need it. */
module.exports = async () => {
  const backend = spawn('node', ['local/main.ts', '--memory', '--port', '0'], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  globalThis.__backend = backend;
  process.env.SUPABASE_ANON_KEY = 'norvela-local';
  process.env.SUPABASE_URL = await new Promise((ready, failed) => {
    let output = '';
    backend.on('exit', () => failed(new Error('The backend did not start')));
    backend.stdout.on('data', (part) => {
      output += part;
      const url = /^ready (\S+)$/m.exec(output)?.[1];
      if (url) ready(url);
    });
  });
};
