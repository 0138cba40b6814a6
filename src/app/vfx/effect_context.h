#pragma once

#include <string>

#include "engine/scene/component.h"

namespace zarn {
class ActorVisualBase;
class Renderer;
namespace Moxa::Sonavox {
class SonavoxAudioAssist;
}
}  // namespace zarn

namespace zarn::Moxa::VFX {

class ActorTrail;
class MaterialTinter;
class TransformMotor;

// Leads the elements of an effect to what it plays on. Actors have one that knows their parts.
class IEffectContext : public Component {
 public:
  PROPERTY virtual Ptr<ActorVisualBase> Visual() const { return visual; }
  PROPERTY virtual std::string ActorName() const { return {}; }  // for cues that differ from actor to actor
  virtual Ptr<ActorTrail> GetTrail(const std::string&) { return {}; }
  virtual Ptr<MaterialTinter> GetMaterialTinter(const std::string&) { return {}; }
  virtual Ptr<Renderer> GetRenderer() { return {}; }
  virtual Ptr<TransformMotor> GetMotor() { return {}; }
  virtual Ptr<Transform> GetTransform() { return {}; }  // which effects follow
  virtual Ptr<Sonavox::SonavoxAudioAssist> GetAudioAssist() { return {}; }

 protected:
  Ptr<ActorVisualBase> visual;
};

}  // namespace zarn::Moxa::VFX
