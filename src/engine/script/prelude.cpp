/*
 * Holds, as one text, the script code that each environment runs at its start. Evaluating it
 * yields a function; called with the native services, that function sets `require`, `console` and
 * the timer functions as globals and returns the helpers that native code looks up by name.
 * Modules and timers live in maps inside the closure, so each environment has its own. Timers run
 * only when native code calls `runTimers`. Lists and maps of messages are shown as views that read
 * from and write to the message, while those of table rows refuse changes.
 */
#include "engine/script/prelude.h"

namespace zarn {

// `resolve` works on steps: '../b' from folder 'x/y' drops 'y' and gives 'x/b', while a name
// without a leading dot stays as it is. `load` enters a module before running it, so a circular
// `require` gets the exports made so far, and removes it again on failure, so that a later
// `require` retries. A repeating timer is next due at now plus its pause, so missed rounds aren't
// made up for. `List` reads an index or the length directly, but `sort` or `splice` fetch the
// whole list, change it and set it back.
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

function refuse() { throw new TypeError("lists and maps of table rows can't be changed"); }
const fixed = {set: refuse, deleteProperty: refuse, defineProperty: refuse};
function fix(all) {
  return all instanceof Map ? Object.assign(all, {set: refuse, delete: refuse, clear: refuse}) : new Proxy(all, fixed);
}

// A list of a message, as the traps of its proxy: what scripts do to it, they do to the message.
class List {
  constructor(message, field) {
    this.message = message;
    this.field = field;
  }
  all() { return this.field.get.call(this.message); }
  change(list, act) {
    const all = this.all(), result = act(all);
    this.field.set.call(this.message, all);
    return result === all ? list : result;
  }

  get(target, key, list) {
    const {message, field: {number, read, put}} = this;
    if (isIndex(key)) return read(message, number, key);
    if (key === 'length') return read(message, number);
    if (key === 'push') return (...values) => { put(message, number, ...values); return read(message, number); };
    if (changers.has(key)) return (...values) => this.change(list, all => all[key](...values));
    const all = this.all(), member = all[key];
    return typeof member === 'function' && key !== 'constructor' ? member.bind(all) : member;
  }
  set(target, key, value, list) {
    if (key !== 'length' && !isIndex(key)) throw new TypeError(`a list of a message has no ${String(key)}`);
    this.change(list, all => { all[key] = value; });
    return true;
  }
  has(target, key) { return key in this.all(); }
  ownKeys() { return Reflect.ownKeys(this.all()); }
  getOwnPropertyDescriptor(target, key) { return Reflect.getOwnPropertyDescriptor(this.all(), key); }
  defineProperty() { throw new TypeError('a list of a message takes values only'); }
  deleteProperty() { throw new TypeError('a list of a message has no gaps: splice takes elements out'); }
}
const changers = new Set(['copyWithin', 'fill', 'pop', 'reverse', 'shift', 'sort', 'splice', 'unshift']);
const isIndex = key => typeof key === 'string' && key >= '0' && key < ':';  // what begins with a digit

class MessageMap extends Map {
  #message; #field;
  constructor(message, field) {
    super();
    this.#message = message;
    this.#field = field;
  }
  #all() { return this.#field.get.call(this.#message); }
  get size() { return this.#field.read(this.#message, this.#field.number); }
  get(key) { return this.#all().get(key); }
  has(key) { return this.#all().has(key); }
  keys() { return this.#all().keys(); }
  values() { return this.#all().values(); }
  entries() { return this.#all().entries(); }
  [Symbol.iterator]() { return this.entries(); }
  forEach(act, self) { for (const [key, value] of this) act.call(self, value, key, this); }
  set(key, value) {
    this.#field.put(this.#message, this.#field.number, key, value);
    return this;
  }
  delete(key) {
    const isThere = this.has(key);
    if (isThere) this.#field.put(this.#message, this.#field.number, key);
    return isThere;
  }
  clear() { this.#field.set.call(this.#message, []); }
}

function exposeElements(target, name, number, isMap, isFixed, read, put) {
  const {get, set} = Object.getOwnPropertyDescriptor(target, name), field = {number, get, set, read, put};
  const show = isMap ? message => new MessageMap(message, field) : message => new Proxy([], new List(message, field));
  function showFixed() {
    const value = fix(get.call(this));
    Object.defineProperty(this, name, {value, enumerable: true});  // rows never change
    return value;
  }
  Object.defineProperty(target, name, {get: isFixed ? showFixed : function () { return show(this); }, set});
}

// Of rows that native code may still change, so they are read each time.
function exposeCopies(target, name) {
  const {get, set} = Object.getOwnPropertyDescriptor(target, name);
  Object.defineProperty(target, name, {get() { return fix(get.call(this)); }, set});
}

function exposeItems(target) {
  target[Symbol.iterator] = function* () { for (let i = 0; i < this.Count; ++i) yield this.get_Item(i); };
}

function elements(value) {
  if (Array.isArray(value)) return [...value];  // lists of messages: others need no help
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

return {load, runTimers, exposeFields, exposeElements, exposeCopies, exposeItems, elements, makeMap, nextStep};
}))js";

}  // namespace zarn
