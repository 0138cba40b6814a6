#pragma once

#include <string>

#include "app/battle/map/map_element.h"
#include "engine/core/event.h"
#include "engine/core/list.h"
#include "math/support/game_utility.h"
#include "math/support/param_set.h"

namespace zarn::Moxa::UI {
class UIChildrenSwitcher;
}

namespace zarn {

// Something that a player can use who stands near it.
class InteractableObj : public MapElement {
 public:
  bool IsAutoTrigger = false;     // used as soon as a player comes near
  Event<int32_t> OnFocusStateChanged;  // 1 or 0
  bool StopPlayerAction = false;
  std::string NameTag;
  Event<Ptr<InteractableObj>> OnInteractEvent;
  float PickExtendX = 1, PickExtendY = 1;
  int32_t DeviceId = 0;
  Ptr<Moxa::UI::UIChildrenSwitcher> Switcher;  // its prompt: 0 for nobody near, 1 in focus
  Ptr<Transform> m_tipsAnchor;
  bool DestroyOnDisable = false;
  float InteractInterval = 0;     // of the fight's clock, between two uses
  UNSAVED int32_t InteractTimes = 0;
  UNSAVED float LastInteractTimeStamp = 0;
  bool CheckFace = false;
  GameUtility::SpecialTargetType CheckTargetType = GameUtility::SpecialTargetType::None;
  std::string CheckTargetName;
  bool HideInteractableChange = false;  // it takes the focus, but is never reported
  int32_t Order = 0;              // in arenas
  float HoldTime = 0;
  UNSAVED Ref<zarn::ParamSet> ParamSet = MakeRef<zarn::ParamSet>();
  bool CanInteract = true;

  PROPERTY MapElementType Type() const override { return MapElementType::InteractObj; }
  void SetType(MapElementType) override {}
  PROPERTY Ptr<Transform> TipsAnchor() const { return m_tipsAnchor; }
  void SetTipsAnchor(Ptr<Transform> anchor) { m_tipsAnchor = anchor; }

  void OnPlayerFocus();
  void OnPlayerUnfocus();
  virtual void OnInteract(Ptr<PlayerObj> player);
  bool IsBlockedByInteractInterval() const;
  void SetAutoTrigger(bool autoTrigger);
  Ptr<ActorBase> GetCheckTarget() const;

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override;

 private:
  void Show(int32_t state);
};

// Belongs to a trigger region, which hears who uses it.
class InteractableObjInTriggerRegion : public InteractableObj {
 public:
  PROPERTY MapElementType Type() const override { return MapElementType::None; }
  void OnInteract(Ptr<PlayerObj> player) override;
};

class InteractableObjMgr : public Object {
 public:
  List<Ptr<InteractableObj>> ObjList;
  Ptr<InteractableObj> m_focusObj;
  List<Ptr<InteractableObj>> m_tempDisactiveObj;  // hidden for a while
  List<Ptr<InteractableObj>> nearList;            // of the last search

  void RegObj(Ptr<InteractableObj> obj);
  void UnregObj(Ptr<InteractableObj> obj);
  PROPERTY Ptr<InteractableObj> CurFocusObj() const { return m_focusObj; }
  void setFocus(Ptr<InteractableObj> obj);
  Ptr<InteractableObj> GetNearestObj(Ptr<PlayerObj> player, bool notify);
  Ptr<InteractableObj> Find(const std::string& name, bool checkActive) const;
  Ptr<InteractableObj> ActivateInteract(const std::string& name) { return Switch(name, true); }
  Ptr<InteractableObj> DeactivateInteract(const std::string& name) { return Switch(name, false); }
  void DeactivateAllInteractables();
  void ActivateAllInteractables();
  void Release();

 private:
  Ptr<InteractableObj> Switch(const std::string& name, bool active);
};

}  // namespace zarn
