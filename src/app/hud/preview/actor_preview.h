#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/delegate.h"
#include "engine/scene/component.h"
#include "engine/scene/vectors.h"
#include "math/physics/layer_helper.h"

namespace zarn {

class BulletConfigRow;
class Camera;
class HeroConfigRow;
class MonsterConfigRow;
namespace Moxa::UI {
class UIBridge;
}

// Which animation of which actor is shown.
class ActorAnimationPreview : public Object {
 public:
  std::string LogicName;  // the actor's group of actions
  std::string AnimName;

  void Init(const std::string& logicName);  // with the animation of its first action
};

// How an actor looks outside of battles.
class ActorPreviewData : public Object {
 public:
  Ref<ActorAnimationPreview> ActorAnim = MakeRef<ActorAnimationPreview>();
  int32_t MaterialOverrideID = 0;  // the actor whose skins count
  std::string Skin = "1";
  ActorLitType LitType = ActorLitType::Role;
  bool CastShadow = false;
  bool SkeldaFlipX = true;
  Vector3 InitPosOffset;
  float Scale = 1;
  float Width = 1, Height = 1;
  LayerHelper::ESortingLayer Layer = LayerHelper::ESortingLayer::MidActor;

  HIDDEN Ptr<ActorPreviewData> CopyFrom(const HeroConfigRow& row);
  HIDDEN Ptr<ActorPreviewData> CopyFrom(const BulletConfigRow& row);
  HIDDEN Ptr<ActorPreviewData> CopyFrom(const MonsterConfigRow& row);
  HIDDEN Ptr<ActorPreviewData> CopyFrom(Ptr<ActorBase> actor);
  Ptr<ActorPreviewData> CopyFromAny(const Any& source) NAMED("CopyFrom");  // scripts hand over any of these
  void InitForHero(int32_t heroId);
  void InitForMonster(int32_t monsterId);
  // For authors
  void SelectFromXlsx(const Delegate<void()>&) {}
  void SelectFromHeroConfig(const Delegate<void()>&) {}
  void SelectFromBulletConfig(const Delegate<void()>&) {}
  void SelectFromMonsterConfig(const Delegate<void()>&) {}

 private:
  void TakeLook(const std::string& logic, float scale, uint32_t id);
};

// On the template of previews: an actor's view, and nothing else of it.
class ActorPreviewBase : public Component {
 public:
  Ptr<ActorVisualBase> _visual;

  PROPERTY Ptr<ActorVisualBase> Visual() const { return _visual; }
  virtual void Init(Ptr<ActorPreviewData> data, Ptr<ActionLogicGroup> group);
  std::string GetValidateAnimation(const ActorPreviewData& data, const ActionLogicGroup& group) const;
};

class SkeldaPreview : public ActorPreviewBase {
 public:
  PROPERTY Ptr<ActorVisualSkelda> MyVisual() const;
  void Init(Ptr<ActorPreviewData> data, Ptr<ActionLogicGroup> group) override;
};

class PalettePreview : public ActorPreviewBase {
 public:
  PROPERTY Ptr<PaletteFrameVisual> MyVisual() const;
};

// Shows an actor in a menu.
class ActorPreviewControl : public Component {
 public:
  enum class HitBoxIndex : int32_t { First = 0, Second = 1, Third = 2 };

  bool AutoUpdate = false;  // its animation runs
  Ref<ActorPreviewData> PreviewData = MakeRef<ActorPreviewData>();
  UNSAVED Ptr<ActorPreviewBase> PreviewInstance;
  bool IsUIMesh = false;  // it stands on a canvas
  HitBoxIndex DebugDrawHitBox = HitBoxIndex::First;  // for authors

  PROPERTY Ptr<ActorVisualBase> Visual() const;
  PROPERTY Ptr<GameActionLogic> GuessedActionLogic() const { return {}; }
  void ManualSetTime(float seconds);
  // Null when there is no such actor. The flags are for editors.
  static Ptr<ActorPreviewBase> CreatePreview(Ptr<ActorPreviewData> data, Ptr<Transform> parent, int32_t flags = 0);
  virtual void Rebuild();
  virtual void DestroyInstance();

  HIDDEN void OnDestroy() override { DestroyInstance(); }

 protected:
  bool dirty = true;

 private:
  void Update() override;
  void PlaceOnCanvas();
};

// The same for stories, with what floats above heads.
class ActorPreviewControlForTimeline : public ActorPreviewControl {
 public:
  Ptr<Moxa::UI::UIBridge> UIBridge;
  int32_t OrderInLayer = 99;
  bool AutoInit = false;

  void SetActorInfo(int32_t id, bool isActor);
  void InitActorUI(Ptr<Camera> uiCamera, Ptr<Camera> worldCamera);
  void Rebuild() override;
  void Clean() { DestroyInstance(); }
  void Refresh();

  HIDDEN void Awake() override { dirty = AutoInit; }
};

}  // namespace zarn
