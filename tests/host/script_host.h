/*
 * Gives script tests a JsManager whose modules come from memory. The modules' callbacks push their
 * names onto the global array notes, which modular.mjs creates, and a test drains it with
 * TakeNotes to compare the order of events. A test that needs other modules changes the loader's
 * files before it calls Start.
 */
#pragma once

#include "engine/bench.h"
#include "engine/script_bench.h"
#include "host/script/js_manager.h"

namespace zarn {

// The host's first modules have names that elsewhere mean another kind.
class HostLoader final : public MemoryLoader {
 public:
  // No name counts as an ES module, .mjs ones included; several modules here write to exports.
  bool IsESM(const std::string&) override { return false; }
};

// The script host with modules that the test brings along.
class ScriptHost : public testing::Test {
 protected:
  // A value above zero adds a mark, so an update that gets a positive number is noted as
  // "Update!". Broken fails when constructed, Mistyped already when parsed.
  ScriptHost() {
    loader->files = {
        {"cjsload.mjs", ""},
        {"modular.mjs", "globalThis.notes = []; globalThis.RebuildTags = () => {}"},
        {"macros", "exports.default = {ApplyMacros(names) { notes.push(names.join('+')); }}"},
        {"init", R"(exports.init = bridge => {
            bridge.CreateInstance = path => new (require(path).default)();
            bridge.BindJsBehaviour = (script, behaviour) => {
              for (const name of ['Awake', 'Start', 'Update', 'OnEnable', 'OnDisable', 'OnDestroy']) {
                behaviour['Js' + name] = value => notes.push(value > 0 ? name + '!' : name);
              }
            };
            bridge.BindJsUIWindow = (script, window) => {
              for (const name of ['Setup', 'Init', 'Uninit', 'Back', 'Update', 'FixedUpdate', 'LateUpdate', 'Destroy']) {
                window['Js' + name + 'Window'] = () => notes.push(name);
              }
              window.JsOnEnable = () => notes.push('OnEnable');
              window.JsFocus = on => notes.push('Focus' + on);
            };
          })"},
        {"Manager/TsManager", "exports.default = class {}"},
        {"Door", "exports.default = class { constructor() { notes.push('new'); } }"},
        {"Broken", "exports.default = class { constructor() { throw new Error('stuck'); } }"},
        {"Mistyped", "exports.default = class {\n  open( { }\n}"},
    };
  }

  // The loader has to be in place before Init, which loads the modules through it.
  Ptr<JsManager> Start() {
    const auto manager = GameObject::Create("Scripts")->AddComponent<JsManager>();
    manager->JsLoader = loader;
    manager->Init();
    return manager;
  }
  // splice(0) empties the array as it returns it, so a call gives only what is new. The manager's
  // environment must still be alive.
  static std::string TakeNotes() { return JsManager::Instance()->Env()->Eval<std::string>("notes.splice(0).join(' ')"); }

  Bench bench;
  std::shared_ptr<MemoryLoader> loader = std::make_shared<HostLoader>();
};

}  // namespace zarn
