/*
 * Lets tests play effects that are written as text and read back what happened to them. Add turns
 * a text into a template and gives it to the manager as a named group, and Play asks the manager
 * for an instance of it, so Add comes first. Elements in the effect write their label with + or -
 * into the notes that Bench keeps, where the test picks them up.
 */
#pragma once

#include "app/vfx/tinter/material_tinter.h"
#include "app/vfx/trail/actor_trail.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "engine/bench.h"

namespace zarn::Moxa::VFX {

// Notes what its effect tells it.
class NotingElement : public VFXEffectBase {
 public:
  std::string label;
  float length = 0;

  float Duration() const override { return length; }
  void Restart(Ptr<IEffectContext>) override { Bench::Note(label + "+"); }
  void Stop() override { Bench::Note(label + "-"); }
};

// A target with one tinter and one trail.
class TestContext : public IEffectContext {
 public:
  Ptr<MaterialTinter> GetMaterialTinter(const std::string&) override {
    // Both getters return the component that is already there, so two effects on one target share
    // a tinter and compete in it.
    return gameObject().GetOrAddComponent<MaterialTinter>();
  }
  Ptr<ActorTrail> GetTrail(const std::string&) override { return gameObject().GetOrAddComponent<ActorTrail>(); }
};

}  // namespace zarn::Moxa::VFX

namespace zarn {

class HIDDEN EffectWorld : public Bench {
 public:
  using Hub = Moxa::VFX::VFXEffectHub;

  EffectWorld() { manager->m_recycleRoot = &manager->transform(); }
  // Runs before the members are destroyed, so the templates still exist while the manager winds
  // down.
  ~EffectWorld() { manager->Uninit(); }

  void Add(const std::string& name, std::string_view text) {
    templates.push_back(ReadText(text));
    manager->AppendGroup({{name, Ptr<GameObject>(templates.back())}});
  }
  Ptr<Hub> Play(const std::string& name, Ptr<Transform> target = nullptr, bool bind = false, float timeScale = 1) {
    Moxa::VFX::EffectPlayParam param;
    param.name = name;
    param.target = target;
    param.bind = bind;
    return manager->PlayEffect(param, timeScale);
  }
  const Moxa::VFX::EffectGroup& Group(const std::string& name) const { return *manager->Groups().at(name); }

  const Ptr<Moxa::VFX::VFXManager> manager = GameObject::Create("Effects")->AddComponent<Moxa::VFX::VFXManager>();

 private:
  // Owns the templates. The groups only get a Ptr to them.
  std::vector<Own<GameObject>> templates;
};

}  // namespace zarn
