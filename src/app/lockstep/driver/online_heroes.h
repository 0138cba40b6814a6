#pragma once

#include <cstdint>
#include <string>

#include "app/battle/core/online_mode.h"
#include "engine/core/list.h"

namespace zarn {

class PvpNetPlayerInfo;

// What all online modes do with the heroes of a room, in fights and while the players wait for one.
class OnlineHeroes : public OnlineMode {
 public:
  int32_t HeroRenderOrder = 0;  // heroes made so far

  // Who plays the same hero as somebody before wears another coat, as long as there is one: the same on all devices.
  static void DressApart(const List<Ref<PvpNetPlayerInfo>>& members);

 protected:
  static constexpr int32_t usualHero = 102901;

  // All but its attributes
  void FillSettings(ActorSettings& settings, int32_t heroId, Fp2 bornPos, const std::string& bornAction,
                    const std::string& skin);
  static void InitSkills(PlayerObj& hero, int32_t teacher = 0, int32_t taught = 0);  // its own, and what it was taught
  static void BeginFight(PlayerObj& hero);  // its triggers and its script
  static void Place(PlayerObj& hero, Fp2 position, Fp dir);
  static void LetCameraFollow(const Ptr<PlayerObj>& hero, bool atOnce);
  void DrawInFront(const Ptr<PlayerObj>& hero) const;  // of all others made so far
  static void ShowHealthAbove(PlayerObj& hero);  // where it is seen, not where the logic has it
};

}  // namespace zarn
