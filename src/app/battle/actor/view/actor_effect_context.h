#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/vfx/effect_context.h"
#include "engine/core/list.h"

namespace zarn {

// Leads the effects that play on an actor to its parts. It stands below what turns and grows with the actor.
class ActorEffectContext : public Moxa::VFX::IEffectContext {
 public:
  bool m_isActorContext = true;  // others have no tinters and trails of their own
  Ptr<zarn::Renderer> m_meshRenderer;
  Ptr<ActorVisualBase> m_visualBase;
  Ptr<Moxa::VFX::TransformMotor> m_motor;
  Ptr<Moxa::VFX::ActorTrail> m_defaultTrail;
  Ptr<Moxa::Sonavox::SonavoxAudioAssist> m_audioAssist;

  PROPERTY Ptr<ActorVisualBase> Visual() const override { return m_visualBase; }
  Ptr<Moxa::VFX::ActorTrail> GetTrail(const std::string& tag) override;
  Ptr<Moxa::VFX::ActorTrail> GetOrAddTrail(const std::string& tag);
  Ptr<Moxa::VFX::MaterialTinter> GetMaterialTinter(const std::string& tag) override;
  Ptr<zarn::Renderer> GetRenderer() override { return m_meshRenderer; }
  Ptr<Moxa::VFX::TransformMotor> GetMotor() override { return m_motor; }
  Ptr<Transform> GetTransform() override { return &transform(); }
  Ptr<Moxa::Sonavox::SonavoxAudioAssist> GetAudioAssist() override { return m_audioAssist; }

  HIDDEN void OnDestroy() override;

 private:
  template <class T> Ptr<T> GetOrAddComponent(List<Ptr<T>>& known, const std::string& tag);
  void FindParts();

  List<Ptr<Moxa::VFX::MaterialTinter>> m_tinters;
  List<Ptr<Moxa::VFX::ActorTrail>> m_trails;
  bool areFound = false;
};

}  // namespace zarn
