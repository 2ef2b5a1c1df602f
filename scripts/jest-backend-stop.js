// Kills the shared backend and waits until it has really exited, after dropping the exit listeners
// set at its start.
module.exports = () =>
  new Promise((done) => {
    globalThis.__backend.removeAllListeners('exit').on('exit', done).kill();
  });
