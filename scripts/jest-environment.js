const ReactNativeEnvironment = require('jest-expo/src/preset/nativeEnvironment.js');

/** The phone's stand-ins replace `fetch`; tests against the real backend take Node's own again. */
module.exports = class extends ReactNativeEnvironment {
  constructor(config, context) {
    super(config, context);
    this.global.nodeFetch = fetch;
  }
};
