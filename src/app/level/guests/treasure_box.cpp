/*
 * Lets a box be used once its countdown has run out, and hands over to the actor that shows it
 * when the box closes.
 */
#include "app/level/guests/treasure_box.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/cinema/aside/aside_manager.h"
#include "framework/time/clocks.h"

namespace zarn {

void GuestTreasureBox::FixedUpdate() {
  // Awake clears this flag, so the countdown runs once; a Timer of 0 ends it on the first step.
  if (CanInteract) return;
  Timer -= Moxa::GameTime::deltaTime();
  if (Timer > 0) return;
  CanInteract = true;
  SetAutoTrigger(IsAutoTrigger);  // somebody may have been waiting beside it
}

void GuestTreasureBox::Close() {
  gameObject().SetActive(false);
  if (!BattleBase::Cur) return;
  const PlayerObjMgr::Actors& shown = BattleBase::Cur->PlayerObjMgr->FindPlayersByTag(treasureTag);
  // Only the first actor with the tag plays the opening.
  if (!shown.empty()) shown.front()->ActionMgr->ChangeAction("open");
}

void GuestTreasureBox::TryPlayAside() {
  const auto narrator = playAside && !asideName.empty() ? AsideManager::Instance() : nullptr;
  if (narrator) narrator->StartAside(asideName, -1);
}

}  // namespace zarn
