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

// Names the actor to whom it and all below it belong: cues may differ from actor to actor.
class IActorNamer {
 public:
  virtual ~IActorNamer() = default;
  virtual std::string ActorName() const = 0;
};

// Leads the elements of an effect to what it plays on. Actors have one that knows their parts.
class IEffectContext : public Component {
 public:
  PROPERTY virtual Ptr<ActorVisualBase> Visual() const { return visual; }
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
