/*
 * Gives the paths of shared battle effects a constant each, so that callers need not repeat the
 * strings.
 */
#pragma once

namespace zarn::GamePlay::BattleConsts {

// Effects that any battle may show: all of them are loaded before it.
struct EFFECTS {
  // These are plain character pointers: `==` between them compares addresses, not the paths.
  static constexpr const char *SPBall = "Common/buff_657", *SPBall1 = "Common/buff_657_1";
  static constexpr const char *SPBall2 = "Common/buff_657_2", *SPBall3 = "Common/buff_657_3", *SPBallMobile = "";
  static constexpr const char *MPBall = "Common/buff_643", *MPBall1 = "Common/buff_643_1";
  static constexpr const char *MPBall2 = "Common/buff_643_2", *MPBall3 = "Common/buff_643_3", *MPBallMobile = "";
  // The strong shake is the path without the `_gai` ending, so the two are easily swapped.
  static constexpr const char *CamShake = "Hit/hit_612_gai", *CamShakeStrong = "Hit/hit_612";
  static constexpr const char *effect_red = "Hit/hit_red_001";
  static constexpr const char *effect_blur = "Monster/Bigtree/bigtree_anger_01a";
  static constexpr const char *effect_blur2 = "Monster/Bigtree/bigtree_anger_01b";
};

}  // namespace zarn::GamePlay::BattleConsts
