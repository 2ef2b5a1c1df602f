const { spawn } = require('node:child_process');

const PhoneEnvironment = require('jest-expo/src/preset/nativeEnvironment.js');

const readyOn = (backend) =>
  new Promise((ready, failed) => {
    let output = '';
    backend.on('exit', () => failed(new Error('The backend did not start')));
    backend.stdout.on('data', (part) => {
      output += part;
      const url = /^ready (\S+)$/m.exec(output)?.[1];
      if (url) ready(url);
    });
  });

/** A phone that reaches a real backend: each test file has one of its own, with the demo schools. */
module.exports = class extends PhoneEnvironment {
  constructor(config, context) {
    super(config, context);
    // The phone's stand-ins replace `fetch`; jest-fetch.js puts Node's own back.
    this.global.nodeFetch = fetch;
    // The client's connection for changed rows leaves a timer of ten seconds behind.
    this.timers = new Set();
    this.global.setTimeout = (...asked) => {
      const timer = setTimeout(...asked);
      this.timers.add(timer);
      return timer;
    };
  }

  async setup() {
    await super.setup();
    this.backend = spawn('node', ['local/main.ts', '--memory', '--port', '0'], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    this.global.process.env.SUPABASE_ANON_KEY = 'norvela-local';
    this.global.process.env.SUPABASE_URL = await readyOn(this.backend);
  }

  async teardown() {
    this.timers.forEach(clearTimeout);
    const { exitCode, signalCode } = this.backend;
    // One that has ended by itself tells so no more.
    if (exitCode === null && signalCode === null) {
      await new Promise((done) => this.backend.removeAllListeners('exit').on('exit', done).kill());
    }
    await super.teardown();
  }
};
