/*
 * Runs a window whose script writes a note for each call it gets, and compares the notes with the
 * expected order from setup to destruction. It also covers a window without a script and one that
 * outlives the script manager; those parts check nothing beyond getting through.
 */
#include <gtest/gtest.h>

#include "app/ui/groups/input_group.h"
#include "app/ui/window/js_ui_window.h"
#include "host/script/js_behaviour.h"
#include "host/script_host.h"

namespace zarn {

TEST_F(ScriptHost, WindowsAreDrivenByScripts) {
  const Ptr<JsManager> manager = Start();
  // The manager may have injectors of its own, so the end of the test compares with this count and
  // not with zero.
  const int32_t others = JSObjHolder::TotalJsInjectorCount;
  const auto open = [](const char* script) {
    const Ptr<GameObject> object = GameObject::Create("Shop");
    object->AddComponent<InputGroupRoot>();
    if (script != nullptr) object->AddComponent<JsInjector>()->UpdateScript(script);
    const auto window = object->AddComponent<JsUIWindow>();
    window->OnSetup();
    return window;
  };
  manager->GetComponent<JsBehaviour>()->SetEnabled(false);  // it would leave notes too
  TakeNotes();
  const auto shop = open("Door");
  bench.Step();
  shop->gameObject().SetActive(false);
  shop->gameObject().SetActive(true);
  // Before Init, neither the frame nor the switching off and on adds any Update or OnDisable note.
  EXPECT_EQ(TakeNotes(), "new Setup OnEnable") << "it isn't shown yet";
  shop->Init();
  shop->Focus(true);
  bench.Step();
  shop->Back();
  shop->Focus(false);
  shop->Uninit();
  bench.Step();
  EXPECT_EQ(TakeNotes(), "Init Focustrue FixedUpdate Update LateUpdate Back Focusfalse Uninit");
  NamedObject::DestroyImmediate(&shop->gameObject());
  EXPECT_EQ(TakeNotes(), "Destroy");
  EXPECT_EQ(JSObjHolder::TotalJsInjectorCount, others);

  const auto plain = open(nullptr);
  plain->Init();
  bench.Step();
  NamedObject::DestroyImmediate(&plain->gameObject());
  const auto late = open("Door");
  manager->Uninit();
  NamedObject::DestroyImmediate(&late->gameObject());  // its script is gone already
}

}  // namespace zarn
