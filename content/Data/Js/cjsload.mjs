// Runs before all other modules: what every one of them may use.

// Makes an object of the class that a module exports.
globalThis.instantiate = (path, ...args) => {
  const Class = require(path).default;
  return new Class(...args);
};
