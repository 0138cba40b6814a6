// The game's shared data: values by path ("player.name"), with listeners; and events by name.

const root = {};
const bindings = new Map();   // by number
const listeners = new Map();
let lastNumber = 0;

function holder(path, creates) {
  const names = path.split('.');
  const last = names.pop();
  let object = root;
  for (const name of names) {
    if (object[name] === undefined && creates) object[name] = {};
    object = object[name];
    if (object === undefined || object === null) return {object: undefined, last};
  }
  return {object, last};
}

function get(path) {
  const {object, last} = holder(path, false);
  return object === undefined ? undefined : object[last];
}

function set(path, value) {
  const {object, last} = holder(path, true);
  object[last] = value;
  trigger(path);
}

// Whoever is bound to a path also hears of changes below and above it.
const concerns = (bound, path) => bound === path || bound.startsWith(path + '.') || path.startsWith(bound + '.');

function trigger(path) {
  for (const {key, call} of [...bindings.values()]) {
    if (concerns(key, path)) call(get(key));
  }
}

function bind(key, call, tellsNow = true) {
  bindings.set(++lastNumber, {key, call});
  if (tellsNow) call(get(key));
  return lastNumber;
}

function listen(name, call) {
  listeners.set(++lastNumber, {name, call});
  return lastNumber;
}

function raise(name, values) {
  for (const listener of [...listeners.values()]) {
    if (listener.name === name) listener.call(...values);
  }
}

const unbind = number => { bindings.delete(number); };
const stopListening = number => { listeners.delete(number); };

function installHooks() {
  const files = require('lib/files');
  const {DataBinding, ConfigDataProxy} = CS.Moxa.Core;
  DataBinding.GetData = get;
  DataBinding.SetData = set;
  DataBinding.Bind = bind;
  DataBinding.Unbind = unbind;
  DataBinding.TriggerData = trigger;
  DataBinding.RegisterEvent = listen;
  DataBinding.TriggerEvent = raise;
  DataBinding.UnregisterEvent = stopListening;
  ConfigDataProxy.GetGameData = key => files.game().get(key);
  ConfigDataProxy.SetGameData = (key, value) => files.game().set(key, value);
  ConfigDataProxy.GetPlayerData = key => files.player().get(key);
  ConfigDataProxy.SetPlayerData = (key, value) => files.player().set(key, value);
}

module.exports = {get, set, trigger, bind, unbind, listen, stopListening, raise, installHooks};
