// Gives tests a global `fetch` taken from `global.nodeFetch`, and an XMLHttpRequest built on it
// that answers through its `on…` callbacks.
Object.defineProperty(global, 'fetch', { value: global.nodeFetch, writable: true });

// Node has none; the app sends files with it.
global.XMLHttpRequest = class {
  upload = {};
  headers = {};

  open(method, address) {
    Object.assign(this, { method, address });
  }

  setRequestHeader(name, value) {
    this.headers[name] = value;
  }

  async send(body) {
    const { method, headers } = this;
    try {
      // A 404 still resolves, so it ends in `onload` with that status.
      const reply = await fetch(this.address, { method, headers, body });
      this.status = reply.status;
      this.responseText = await reply.text();
      this.onload();
    } catch {
      this.onerror();
    }
    this.onloadend();
  }
};
