const codec = require('lib/codec');
const data = require('lib/data');
const {bindBehaviour, bindWindow} = require('lib/binder');

// Puts our functions into the places where native code looks for them.
exports.init = bridge => {
  bridge.JsonEncode = codec.toJson;
  bridge.JsonDecode = codec.fromJson;
  bridge.PBEncode = codec.encode;
  bridge.PBDecode = codec.decode;
  bridge.CreateInstance = path => instantiate(path);
  bridge.New = Class => new Class();
  bridge.Setter = (target, property, value) => { target[property] = value; };

  bridge.BindJsBehaviour = bindBehaviour;
  bridge.BindJsUIWindow = bindWindow;
  bridge.BindActorScriptMgr = (script, actorScripts) => { script.actor = actorScripts; };

  bridge.GetData = data.get;
  bridge.SetData = data.set;
  bridge.NotifyEvent = (name, value) => data.raise(name, [value]);
  bridge.RegisterEvent = (name, handler) => { data.listen(name, handler); };

  data.installHooks();
};

require('lib/log').install();
