#include "engine/script/prelude.h"

namespace zarn {

const char* const scriptPrelude = R"js((function (native) {
'use strict';

// ---- Modules

const modules = new Map();  // by path without ending

function resolve(path, folder) {
  if (!/^\.\.?(\/|$)/.test(path)) return path;
  const steps = folder === '' ? [] : folder.split('/');
  for (const step of path.split('/')) {
    if (step === '..') steps.pop();
    else if (step !== '.' && step !== '') steps.push(step);
  }
  return steps.join('/');
}

function requireFrom(path) {
  const folder = path.split('/').slice(0, -1).join('/');
  return name => load(resolve(String(name), folder));
}

// What a module exports as a whole is also its default, whichever way it was written.
function addDefault(exports) {
  const canHold = exports !== null && (typeof exports === 'object' || typeof exports === 'function');
  if (!canHold || 'default' in exports || !Object.isExtensible(exports)) return;
  Object.defineProperty(exports, 'default', {value: exports, configurable: true, writable: true});
}

function load(path) {
  const key = path.replace(/\.[cm]?js$/, '');
  const present = modules.get(key);
  if (present !== undefined) return present.exports;
  const module = {id: path, exports: {}, loaded: false};
  modules.set(key, module);  // already, for modules that need each other
  try {
    if (path.endsWith('.json')) module.exports = native.readJson(path);
    else native.compile(path).call(module.exports, module.exports, requireFrom(path), module);
  } catch (error) {
    modules.delete(key);
    throw error;
  }
  module.loaded = true;
  addDefault(module.exports);
  return module.exports;
}

globalThis.require = requireFrom('');

// ---- Console

function show(value) {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return native.describe(value);
  try {
    const isPlain = Array.isArray(value) || String(value) === '[object Object]';
    return isPlain ? JSON.stringify(value) : String(value);
  } catch (error) {
    return Object.prototype.toString.call(value);
  }
}

const writer = level => (...values) => native.log(level, values.map(show).join(' '));
globalThis.console = {debug: writer(0), trace: writer(0), log: writer(1), info: writer(1), warn: writer(2), error: writer(3)};

// ---- Timers

const timers = new Map();
let lastTimer = 0;

function start(call, delay, values, repeats) {
  const pause = Math.max(Number(delay) || 0, 0);
  timers.set(++lastTimer, {call, values, pause, repeats, due: native.now() + pause});
  return lastTimer;
}

globalThis.setTimeout = (call, delay, ...values) => start(call, delay, values, false);
globalThis.setInterval = (call, delay, ...values) => start(call, delay, values, true);
globalThis.clearTimeout = globalThis.clearInterval = id => { timers.delete(id); };

function runTimers() {
  if (timers.size === 0) return;
  const now = native.now();
  const due = [...timers].filter(([, timer]) => timer.due <= now).sort(([, a], [, b]) => a.due - b.due);
  for (const [id, timer] of due) {
    if (timers.get(id) !== timer) continue;  // cleared by one before it
    if (timer.repeats) timer.due = now + timer.pause;
    else timers.delete(id);
    try {
      timer.call(...timer.values);
    } catch (error) {
      native.logError(error);
    }
  }
}

// ---- For native code

function exposeFields(target, names, access) {
  names.forEach((name, index) => Object.defineProperty(target, name, {
    get() { return access(this, index); },
    set(value) { access(this, index, value); },
    configurable: true, enumerable: true,
  }));
}

function elements(value) {
  if (Array.isArray(value)) return value;
  const isTypedArray = ArrayBuffer.isView(value) && !(value instanceof DataView);
  if (isTypedArray || value instanceof Map || value instanceof Set) return Array.from(value);
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null ? Object.entries(value) : undefined;
}

const makeMap = pairs => new Map(pairs);

function nextStep(generator) {
  const {done, value} = generator.next();
  return done ? undefined : [value];
}

return {load, runTimers, exposeFields, elements, makeMap, nextStep};
}))js";

}  // namespace zarn
