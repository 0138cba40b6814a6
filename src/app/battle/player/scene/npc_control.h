#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "config/row.h"
#include "engine/scene/component.h"

namespace zarn {

class BLLInstructionComp;
class Follow;
class StageNpcConfRow;

// Stands in a stage for somebody to talk to.
class NpcControl : public Component {
 public:
  std::string NpcTag;
  bool CheckFace = false;  // who talks must face it
  UNSAVED Ptr<PlayerObj> NpcObj;
  Ptr<zarn::InteractableObj> InteractableObj;
  Ptr<BLLInstructionComp> EnterBLL, LeaveBLL;
  Ptr<Follow> FollowCtrl;
  bool m_inited = false;
  HIDDEN XlsxReader::Row m_conf;
  UNSAVED bool m_npcFaceLeft = false;
  UNSAVED float m_interactHeight = 0;  // 0: the table's

  HIDDEN void Awake() override;
  void UpdateControlNode();
  void ToggleFunc(bool on);
  void Init(const std::string& stageName);
  PROPERTY float InteractHeight() const;
  void SetInteractHeight(float height);
  void UpdateInteractTrans(bool force);
  void BindNpc(Ptr<PlayerObj> npc);

 private:
  void Update() override { UpdateInteractTrans(false); }
  float Read(float (StageNpcConfRow::*value)() const) const;  // 0 without a row
};

}  // namespace zarn
