Object.defineProperty(global, 'fetch', { value: global.nodeFetch, writable: true });
