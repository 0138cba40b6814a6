/*
 * Drives the script host from both sides: native objects get script companions, and scripts call
 * native components, helpers and events. Tests of the ScriptHost fixture evaluate JavaScript in
 * the manager's environment and compare results as strings or as the notes that callbacks leave.
 * Start itself leaves notes, so tests drain them before comparing their own. The remaining tests
 * cover module names, source listing, tree queries and the shared component list without a script
 * environment.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "host/script/js_behaviour.h"
#include "host/script/js_binding.h"
#include "host/script/js_util.h"
#include "host/script_host.h"
#include "host/utility/no_alloc_helper.h"
#include "host/utility/trans_query.h"

namespace zarn {
namespace {

using testing::HasSubstr;

TEST_F(ScriptHost, CompanionsLiveWithTheirObjects) {
  // The counts are static, so they would otherwise include what earlier tests in the process made.
  JSObjHolder::CountAnew(0);
  const auto counted = [](const char* name) { return JSObjHolder::JsObjNameMap[name]; };
  const Ptr<JsManager> manager = Start();
  EXPECT_EQ(TakeNotes(), "PLATFORM_ANDROID+USING_GL Awake OnEnable");
  const int32_t others = JSObjHolder::TotalJsInjectorCount;

  const Ptr<GameObject> door = GameObject::Create("Door");
  Js::JsUtil::AddJsBehaviourWithScript(door, "Door");
  // The second call for the same script adds nothing: only one construction is noted.
  Js::JsUtil::AddJsBehaviourWithScript(door, "Door");
  EXPECT_EQ(TakeNotes(), "new Awake OnEnable");
  EXPECT_TRUE(counted("Scripts") == 1 && counted("Door") == 1);
  EXPECT_TRUE(Js::JsExtension::IsValid(door->GetComponent<JsInjector>()));
  bench.Step();
  EXPECT_THAT(TakeNotes(), HasSubstr("Start Update!"));
  NamedObject::DestroyImmediate(door);
  EXPECT_EQ(TakeNotes(), "OnDisable OnDestroy");
  bench.Step();
  EXPECT_TRUE(counted("Scripts") == 1 && counted("Door") == 0);
  EXPECT_EQ(JSObjHolder::TotalJsInjectorCount, others);

  for (const auto& [module, reason] :
       {std::pair("Broken", "stuck"), std::pair("Mistyped", "Data/Mistyped:3"), std::pair("Missing", "no script module")}) {
    Js::JsUtil::AddJsBehaviourWithScript(GameObject::Create(module), module);
    EXPECT_THAT(bench.TakeErrors(),
                testing::AllOf(HasSubstr(std::string("Injector Init Error with path ") + module), HasSubstr(reason)));
  }
  const Ptr<GameObject> late = GameObject::Create("Late");
  Js::JsUtil::AddJsBehaviourWithScript(late, "Door");
  manager->Uninit();
  NamedObject::DestroyImmediate(late);  // its script is gone already
  EXPECT_FALSE(manager->Env());
}

TEST_F(ScriptHost, BridgeWaitsForItsScripts) {
  // Before scripts have filled in its functions the bridge refuses to encode, while a tick does no
  // harm and a release is finished at once.
  const auto bridge = MakeRef<Js::JsBridgeEx>();
  EXPECT_THROW(bridge->JsonEncode(nullptr), NotImplementedError);
  bridge->Tick();
  EXPECT_TRUE(bridge->Release().IsDone());
  loader->files.erase("macros");
  EXPECT_THROW(Start(), ScriptError);
}

// A script that is running keeps its environment; the end is tried again a second later.
TEST_F(ScriptHost, EndsAfterTheScriptThatAskedForIt) {
  const Ptr<JsManager> manager = Start();
  int failures = 0;
  manager->Bridge()->OnReleaseFailed.Add([&] { ++failures; });
  // Uninit is called from inside a running Eval, so the first release fails and the environment is
  // still there when Eval returns. Sixty steps give the retry time to succeed, which leaves one
  // failure.
  manager->Env()->Eval("CS.JsManager.Instance.Uninit()");
  EXPECT_TRUE(manager->Env());
  for (int i = 0; i < 60; ++i) bench.Step();
  EXPECT_FALSE(manager->Env());
  EXPECT_EQ(failures, 1);
}

TEST_F(ScriptHost, StopsTryingToEndAnEnvironmentThatRuns) {
  const Ptr<JsManager> manager = Start();
  int failures = 0;
  manager->Bridge()->OnReleaseFailed.Add([&] { ++failures; });
  Task<> release = FinishedTask();
  // The steps run inside this callback, which a script has called, so the environment is busy
  // during each attempt. After the third failure the release ends with an error and the
  // environment stays.
  const AnyFunction wait = [&](std::span<const Any>) -> Any {
    release = manager->Bridge()->Release();
    for (double end = FrameTime::realtimeSinceStartup + 5; FrameTime::realtimeSinceStartup < end;) bench.Step();
    return {};
  };
  manager->Env()->Eval<AnyFunction>("wait => { wait() }")(AnyList{wait});
  EXPECT_EQ(failures, 3);
  EXPECT_THAT(Describe(release.Error()), HasSubstr("can't be disposed of"));
  EXPECT_TRUE(manager->Env());
}

TEST_F(ScriptHost, HelpersTakeWhatScriptsHave) {
  const Ref<ScriptEnv> env = Start()->Env();
  // Constants declared at the top level stay visible to later evaluations, so the cases can use
  // pad.
  env->Eval("const {JsUtil, JsExtension} = CS.Js; const pad = CS.GameObject.Create('Pad')");
  // Results pass through String, which joins arrays with commas. 2n ** 60n must come back as a big
  // integer, since a plain number would print as 1152921504606847000. A key with a null value
  // still counts as found. The order matters: pad must have no JsInjector when it is looked for,
  // and gets one only later.
  const std::pair<const char*, const char*> cases[] = {
      {"JsUtil.GetDictionaryKeys(new Map([['b', 1], ['a', 2]]))", "b,a"},
      {"JsUtil.GetDictionaryKeys({x: 1})", "x"},
      {"JsUtil.ToLongArray([1, 2n ** 60n])", "1,1152921504606846976"},
      {"new Uint8Array(JsUtil.ToBytes(JsUtil.ToArrayBuffer(new Uint8Array([1, 255]))))", "1,255"},
      {"[JsUtil.IsNull(null), JsUtil.IsNull(pad), JsUtil.IsNull(0), JsUtil.IsNull('')]", "true,false,false,false"},
      {"JsUtil.GetComponent(pad, CS.Transform) === JsUtil.GetComponent(pad.transform, CS.Transform)", "true"},
      {"JsUtil.GetComponent(pad, CS.JsInjector)", "null"},
      {"JsExtension.IsValid(CS.JsManager.Instance.gameObject.GetComponent(CS.JsInjector))", "true"},
      {"JsExtension.IsValid(pad.AddComponent(CS.JsInjector))", "false"},
      {"JsExtension.IsValid(null)", "false"},
      {"CS.Extensions.TryGetValue(new Map([['a', null]]), 'a')[0]", "true"},
      {"CS.Extensions.TryGetValue({a: 1}, 'b')[0]", "false"},
      {"CS.JsManager.GetMacros()", "PLATFORM_ANDROID,USING_GL"},
  };
  for (const auto& [script, result] : cases)
    EXPECT_EQ(env->Eval<std::string>("String(" + std::string(script) + ")"), result) << script;
}

TEST(ScriptLoaders, NameModules) {
  using Js::DevLoader, Js::RuntimeLoader;
  // Only the last extension of the last path segment is cut: ui/list.view.js keeps .view, the dot
  // in dir.beta stays, and so does a dot with nothing after it.
  const std::pair<const char*, const char*> paths[] = {{"foo", "Data/Js/foo"},
                                                       {"cjsload.mjs", "Data/Js/cjsload"},
                                                       {"ui/list.view.js", "Data/Js/ui/list.view"},
                                                       {"foo.", "Data/Js/foo."},
                                                       {"dir.beta/mod", "Data/Js/dir.beta/mod"}};
  for (const auto& [module, path] : paths) EXPECT_EQ(RuntimeLoader::GetPath(module), path);
  // An extension that is there is kept, as in a.ts. The leading dot of .eslintrc begins a name and
  // not an extension, so .js is added.
  const std::pair<const char*, const char*> names[] = {
      {"init", "init.js"}, {".eslintrc", ".eslintrc.js"}, {"a.ts", "a.ts"}, {"", ".js"}};
  for (const auto& [name, fixed] : names) EXPECT_EQ(DevLoader::FixExtension(name, ".js"), fixed);
  std::string debugPath;
  EXPECT_FALSE(RuntimeLoader().ReadFile("foo", debugPath)) << "without assets";
}

TEST(JsUtil, ListsScriptSources) {
  namespace fs = std::filesystem;
  const fs::path before = fs::current_path(), folder = fs::temp_directory_path() / ("sources_" + std::to_string(getpid()));
  fs::create_directories(folder / "Zarn_TS/src/ui");
  // The search begins at the working directory, which belongs to the whole process and so is put
  // back below.
  fs::current_path(folder);
  // Opening a file for writing creates it empty. Of the three only main.ts may be listed, without
  // its source folder and extension.
  for (const char* file : {"Zarn_TS/src/ui/main.ts", "Zarn_TS/src/ui/main.d.ts", "Zarn_TS/src/notes.txt"})
    std::ofstream{file};
  EXPECT_THAT(Js::JsUtil::Cadidates(), testing::ElementsAre("ui/main"));
  fs::current_path(before);
  fs::remove_all(folder);
}

TEST_F(ScriptHost, EventsReachScripts) {
  const Ptr<JsManager> manager = Start();
  TakeNotes();
  JsManager::Broadcast("nobody", "listens");
  manager->Env()->Eval("CS.JsManager.Instance.OnCsEvent.add((name, payload) => notes.push(name + '=' + payload))");
  JsManager::Broadcast("Patch/Error", "7");
  EXPECT_EQ(TakeNotes(), "Patch/Error=7");
}

TEST(TransQuery, LooksAtTheNearestFirst) {
  Bench bench;
  // A depth-first search would meet the Hand under A first; the tagged one is a direct child and
  // has to win. Root itself is found only by the query that includes it.
  const auto root = Bench::Make(R"({name: "Root", components: [{$type: "JsBinding", args: [{value: "@Far"}]}],
    children: [{name: "A", children: [{name: "Hand"}]}, {name: "Hand", tag: "near"}, {name: "B", children: [{name: "Far"}]}]})");
  Ptr<Transform> transform = &root->transform();
  EXPECT_EQ(TransQuery::QueryTransform(transform, "Hand")->gameObject().tag, "near");
  EXPECT_TRUE(TransQuery::QueryTransform(transform, "A/Hand"));
  EXPECT_FALSE(TransQuery::QueryTransform(transform, "Root"));
  EXPECT_TRUE(TransQuery::QueryIncludeRoot<JsBinding>(transform, "Root"));
  EXPECT_EQ(TransQuery::Query(transform, "Far")->name(), "Far");
}

TEST_F(ScriptHost, BoundComponentsHaveTheNamesOfTheirObjects) {
  const Ref<ScriptEnv> env = Start()->Env();
  // B is bound twice, so setting the item B must replace both entries. Their names follow the new
  // object, and B can then no longer be found.
  const auto root =
      Bench::Make(R"({name: "Root", components: [{$type: "JsBinding", args: [{value: "@A"}, {value: "@B"}, {value: "@B"}]}],
    children: [{name: "A"}, {name: "B"}, {name: "C"}]})");
  const auto binding = root->GetComponent<JsBinding>();
  env->Eval<AnyFunction>("given => { globalThis.binding = given }")(AnyList{binding});
  EXPECT_EQ(env->Eval<std::string>("binding.get_Item('B').name"), "B");
  env->Eval("binding.set_Item('B', binding.transform.Find('C'))");
  EXPECT_EQ(binding->args[1].name() + binding->args[2].name(), "CC");
  EXPECT_FALSE((*binding)["B"]);
  EXPECT_FALSE(binding->FindByKeyAndType("C", &TypeOf<JsBinding>()));
  // A destroyed object leaves an entry with an empty name, which a search for the empty name must
  // not return.
  NamedObject::DestroyImmediate(&root->transform().Find("A")->gameObject());
  EXPECT_EQ(binding->args[0].name(), "");
  EXPECT_FALSE(binding->FindByKeyAndType("", &TypeOf<Component>()));
}

TEST(NoAllocHelper, LendsItsListToOneLoop) {
  Bench bench;
  const auto root = Bench::Make(R"({name: "Root", components: [{$type: "JsBinding"}],
    children: [{name: "A", components: [{$type: "JsBinding"}]}, {name: "B", active: false, components: [{$type: "JsBinding"}]}]})");
  const auto names = [](const auto& components) {
    std::string found;
    for (const Ptr<JsBinding> binding : components) found += binding->name() + " ";
    return found;
  };
  const GameObject& below = root->transform().Find("A")->gameObject();
  EXPECT_EQ(names(NoAllocHelper::GetComponents<JsBinding>(*root)), "Root ");
  EXPECT_EQ(names(NoAllocHelper::GetComponentsInChildren<JsBinding>(*root)), "Root A ");
  EXPECT_EQ(names(NoAllocHelper::GetComponentsInParent<JsBinding>(below)), "A Root ");
  const auto all = NoAllocHelper::GetComponentsInChildren<JsBinding>(*root, true);
  int count = 0;
  for (const Ptr<JsBinding> binding : all) {
    EXPECT_TRUE(binding);
    // A loop inside the loop finds the list taken: it gets nothing and logs an error, while the
    // outer one still reaches its three components. Once that ends, the same result can be looped
    // over again.
    if (++count == 1) EXPECT_EQ(names(all), "");
  }
  EXPECT_EQ(count, 3);
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Temp Component List is in using"));
  EXPECT_EQ(names(all), "Root A B ");
}

// What a script can do with a component, up to its end and beyond.
TEST_F(ScriptHost, ScriptsUseNativeComponents) {
  const Ref<ScriptEnv> env = Start()->Env();
  TakeNotes();
  // hear is removed as the same function object that was added, so the second attack leaves no
  // note. After the destruction the script still holds pad: it counts as null, and calling it
  // throws an error that the script can catch.
  env->Eval(R"(
    const pad = CS.GameObject.Create('Pad').AddComponent(CS.CommandManager);
    pad.Init();
    const hear = (command, isDown) => notes.push(CS.InputCmd[command] + isDown);
    const attack = isDown => pad.ResolveInput(CS.InputCmd.Attack, isDown, new CS.Vector2(0, 0));
    pad.InputPressStateChanged.add(hear);
    attack(true);
    pad.InputPressStateChanged.remove(hear);
    attack(false);
    CS.NamedObject.DestroyImmediate(pad.gameObject);
    notes.push(CS.Js.JsUtil.IsNull(pad));
    try { attack(true) } catch (error) { notes.push(error.name) })");
  EXPECT_EQ(TakeNotes(), "Attacktrue true NullReferenceError");
}

}  // namespace
}  // namespace zarn
