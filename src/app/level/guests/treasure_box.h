#pragma once

#include <string>

#include "app/battle/map/interactable_obj.h"

namespace zarn {

// What a treasure box holds. The scripts hand it out.
template <class RewardType> class GuestReward {
 public:
  RewardType type = RewardType::None;
  int32_t id = 0, count = 0;
  float value = 0;
  int32_t level = 0, qality = 0;

  PROPERTY bool IsAddTriggerOrAddBlessOrPotential() const {
    return type == RewardType::AddTrigger || type == RewardType::AddBless || type == RewardType::AddPotential;
  }
  PROPERTY bool IsAddMpMaxOrAddHpMax() const { return type == RewardType::AddHpMax || type == RewardType::AddMpMax; }
};

// A box in the stages of guests. It can't be opened right away.
class GuestTreasureBox : public InteractableObj {
 public:
  int32_t id = 0;
  bool playAside = false;
  std::string asideName, treasureTag;  // the tag of the actor that shows it
  float Timer = 0;

  void Close();
  void TryPlayAside();

  HIDDEN void Awake() override { CanInteract = false; }

 private:
  void FixedUpdate() override;
};

namespace GamePlay::BattleSelka {
enum class RewardType : int32_t {
  None = 0,
  AddHpMax = 1,
  AddMpMax = 2,
  AddHealthFlask = 4,
  AddTrigger = 8,
  AddBless = 16,
  AddPotential = 32,
};
struct Reward : GuestReward<RewardType> {};
class SelkaTreasureBox : public GuestTreasureBox {
 public:
  List<Reward> rewardList;
};
}  // namespace GamePlay::BattleSelka

namespace GamePlay::BattleGrimhold {
enum class RewardType : int32_t {
  None = 0,
  AddHpMax = 1,
  AddMpMax = 2,
  AddHealthFlask = 4,
  AddTrigger = 8,
  AddBless = 16,
  AddPotential = 32,
};
struct Reward : GuestReward<RewardType> {};
class MorveTreasureBox : public GuestTreasureBox {
 public:
  List<Reward> rewardList;
};
}  // namespace GamePlay::BattleGrimhold

}  // namespace zarn
