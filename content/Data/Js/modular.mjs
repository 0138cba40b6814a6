// What this client was built for, by name; see macros.js.
globalThis.macros = new Set();
