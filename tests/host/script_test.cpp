#include <gmock/gmock.h>

#include "host/host_hooks.h"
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
  std::string counted;
  hostHooks.countScriptObject = [&](const std::string& name, bool isNew, int64_t) { counted += (isNew ? "+" : "-") + name; };
  const Ptr<JsManager> manager = Start();
  EXPECT_EQ(TakeNotes(), "PLATFORM_ANDROID+USING_GL Awake OnEnable");
  const int32_t others = JSObjHolder::TotalJsInjectorCount;

  const Ptr<GameObject> door = GameObject::Create("Door");
  Js::JsUtil::AddJsBehaviourWithScript(door, "Door");
  Js::JsUtil::AddJsBehaviourWithScript(door, "Door");
  EXPECT_EQ(TakeNotes(), "new Awake OnEnable");
  EXPECT_TRUE(Js::JsExtension::IsValid(door->GetComponent<JsInjector>()));
  bench.Step();
  EXPECT_THAT(TakeNotes(), HasSubstr("Start Update!"));
  NamedObject::DestroyImmediate(door);
  EXPECT_EQ(TakeNotes(), "OnDisable OnDestroy");
  bench.Step();
  EXPECT_EQ(counted, "+Scripts+Door-Door");
  EXPECT_EQ(JSObjHolder::TotalJsInjectorCount, others);

  for (const auto& [module, reason] : {std::pair("Broken", "stuck"), std::pair("Mistyped", "Data/Mistyped:3"), std::pair("Missing", "no script module")}) {
    Js::JsUtil::AddJsBehaviourWithScript(GameObject::Create(module), module);
    EXPECT_THAT(bench.TakeErrors(), testing::AllOf(HasSubstr(std::string("Injector Init Error with path ") + module), HasSubstr(reason)));
  }
  const Ptr<GameObject> late = GameObject::Create("Late");
  Js::JsUtil::AddJsBehaviourWithScript(late, "Door");
  manager->Uninit();
  NamedObject::DestroyImmediate(late);  // its script is gone already
  EXPECT_FALSE(manager->Env());
  hostHooks = {};
}

TEST_F(ScriptHost, BridgeWaitsForItsScripts) {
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
  manager->Env()->Eval("CS.JsManager.Instance.Uninit()");
  EXPECT_TRUE(manager->Env());
  for (int i = 0; i < 60; ++i) bench.Step();
  EXPECT_FALSE(manager->Env());
  EXPECT_EQ(failures, 1);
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
  const auto root = Bench::Make(R"({name: "Root", components: [{$type: "JsBinding", args: [{value: "@Far"}]}],
    children: [{name: "A", children: [{name: "Hand"}]}, {name: "Hand", tag: "near"}, {name: "B", children: [{name: "Far"}]}]})");
  Ptr<Transform> transform = &root->transform();
  EXPECT_EQ(TransQuery::QueryTransform(transform, "Hand")->gameObject().tag, "near");
  EXPECT_TRUE(TransQuery::QueryTransform(transform, "A/Hand"));
  EXPECT_FALSE(TransQuery::QueryTransform(transform, "Root"));
  EXPECT_TRUE(TransQuery::QueryIncludeRoot<JsBinding>(transform, "Root"));
  EXPECT_EQ(TransQuery::Query(transform, "Far")->name(), "Far");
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
