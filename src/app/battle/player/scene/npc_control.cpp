/*
 * Keeps the spot where an NPC is talked to on the side that the NPC faces. Awake spreads NpcTag to
 * the object names, the target check and the enter and leave scripts, then switches the children
 * off. Init looks up the table row by tag and stage, and BindNpc supplies the actor whose
 * direction counts. From then on each Update compares that direction with the last one and moves
 * the spot when it has changed.
 */
#include "app/battle/player/scene/npc_control.h"

#include "app/battle/actor/view/actor_model.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/map/follow.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/player/player_obj.h"
#include "config/xlsx/stage_npc_conf.h"

namespace zarn {

namespace {

// What the list tells the scripts, if it begins with that.
void SetEvent(const Ptr<BLLInstructionComp>& list, const std::string& event) {
  if (!list || list->InstructionList.empty()) return;
  BLLInstruction& first = *list->InstructionList[0];
  if (first.FuncType != BLLInstructionFunc::BroadEvent) return;
  // There is no break: each entry with this key gets the event, and a list without one stays as it
  // is.
  for (auto& entry : first.ParamSet.ParamList) {
    if (entry.Key == "Value") entry.Value = event;
  }
}

}  // namespace

// The getter comes as a member pointer, so one test for a missing row serves all the columns.
float NpcControl::Read(float (StageNpcConfRow::*value)() const) const {
  return m_conf ? (StageNpcConfRow(m_conf.Message()).*value)() : 0;
}

void NpcControl::Awake() {
  UpdateControlNode();
  ToggleFunc(false);
}

void NpcControl::UpdateControlNode() {
  // Without a tag the names and scripts stay as the scene has them.
  if (NpcTag.empty()) return;
  gameObject().SetName("NpcCtrl" + NpcTag);
  if (InteractableObj) {
    InteractableObj->gameObject().SetName("I" + NpcTag);
    InteractableObj->CheckTargetType = GameUtility::SpecialTargetType::Npc;
    InteractableObj->CheckFace = CheckFace;
    InteractableObj->CheckTargetName = NpcTag;
  }
  // With the tag "Smith" entering sends "RegionNpc Smith 1" and leaving sends "RegionNpc Smith 0".
  SetEvent(EnterBLL, "RegionNpc " + NpcTag + " 1");
  SetEvent(LeaveBLL, "RegionNpc " + NpcTag + " 0");
}

void NpcControl::ToggleFunc(bool on) {
  for (int i = 0; i < transform().childCount(); ++i) transform().GetChild(i)->gameObject().SetActive(on);
}

void NpcControl::Init(const std::string& stageName) {
  if (m_inited) return;
  m_conf = Xlsx::StageNpcConf().Get(NpcTag, stageName);
  if (!InteractableObj) return;
  InteractableObj->PickExtendX = Read(&StageNpcConfRow::InteractWidth);
  InteractableObj->PickExtendY = Read(&StageNpcConfRow::InteractHeight);
}

// ---- Where it is talked to

float NpcControl::InteractHeight() const {
  // As 0 stands for no height of its own, SetInteractHeight(0) goes back to the table.
  return m_interactHeight != 0 ? m_interactHeight : Read(&StageNpcConfRow::InteractHeight);
}

void NpcControl::SetInteractHeight(float height) {
  m_interactHeight = height;
  if (InteractableObj) InteractableObj->PickExtendY = InteractHeight();
  // Forced, because the height also moves the spot although the NPC has not turned.
  UpdateInteractTrans(true);
}

// On the side that the other one faces.
void NpcControl::UpdateInteractTrans(bool force) {
  if (!NpcObj) return;
  const bool facesLeft = NpcObj->Dir() < 0;
  // Update comes here every time, so without a turn there is nothing to do.
  if (!force && facesLeft == m_npcFaceLeft) return;
  m_npcFaceLeft = facesLeft;
  if (InteractableObj) {
    Transform& place = InteractableObj->transform();
    const float x = Read(&StageNpcConfRow::InteractX), y = Read(&StageNpcConfRow::InteractY) + InteractHeight();
    // The offset is mirrored with the NPC: an x of 1.5 becomes -1.5 when Dir() is -1.
    place.SetLocalPosition({NpcObj->Dir() * x, y, 0});
    // The scale follows the side where the spot ends up, not the facing alone: a negative x with
    // the NPC facing left lands on the right and keeps 1.
    place.SetLocalScale({facesLeft == (x < 0) ? 1.0f : -1.0f, 1, 1});
  }
  const Ptr<zarn::ActorModel> model = NpcObj->ActorModel;
  if (FollowCtrl) FollowCtrl->SetTarget(model ? &model->transform() : nullptr);
}

void NpcControl::BindNpc(Ptr<PlayerObj> npc) {
  NpcObj = npc;
  // Forced, since the new NPC may face the same way as the last one.
  UpdateInteractTrans(true);
}

}  // namespace zarn
