/*
 * Speaks the comments during one boss fight and gives the hero a last rescue. The handlers choose
 * a line from who struck whom, which action is running, how much HP is left and how many kills
 * there were. SayOnce checks a line against the shared set heard, while CommentAction and the
 * rescue speak without it. That set and killCount live at file scope and so outlast a single buff
 * or actor.
 */
#include <set>

#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/level_script/bll_instruction.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/scripts/buff_funcs/guests/narration.h"

namespace zarn {
namespace {

// The last fight of the guest selka, against two bosses. Most lines are heard once, however often the fight is tried.

std::set<std::string> heard;
// Goes on counting from one try to the next. Only the first and second kill have a line.
int killCount = 0;

// Returns true only if the line was new. CommentWound relies on this to move on to its next
// candidate when a line is already used up.
bool SayOnce(const std::string& line) {
  if (!heard.insert(line).second) return false;
  Say(line);
  return true;
}

void BeginFight(BuffCall& c) {
  if (!c.player) return;
  c.actor->Attr->SetExtraRebornCount(99);
  const Ref<PlayerTriggerNode> revival = PlayerTriggerMgr::NewTriggerNode(11361, 1);
  if (!revival) return;
  revival->Source = PlayerTriggerNodeSource::Persistant;
  c.player->TriggerMgr->AddTriggerNode(revival);
  c.player->TriggerMgr->TriggerNodeStartOnInstantAdded(revival);
}

// Before the hero dies for good it gets a last chance, in slow motion.
void RescueOnce(BuffCall& c) {
  constexpr const char* line = "SELKA_LEVEL31_44";
  // A dead count of one or more rules the rescue out.
  if (!c.player || WholeNumber(BLLScriptManager::Call({}, "GetDeadCount", "")) >= 1) return;
  // The name of the line doubles as the key of a flag on the actor. It is set at the end of the
  // rescue, so the same actor is not rescued again on the next repeat.
  if (c.actor->Attr->RebornRemain() != 0 || ParamsOf(c.actor).GetI(line) != 0) return;
  Say(line);
  BattleBase::Cur->BattleTimeControl->SetSlowMotion(25, .1_fp, .1_fp, true);
  AddBuff(c.actor, {"2103", 2});
  ParamsOf(c.actor).Set(line, 1);
}

void CommentHit(BuffCall& c) {
  if (!c.player || !c.hit || !IsQuiet()) return;
  const std::string target = c.target->ActorName();
  const bool isWeak = static_cast<bool>(FindBuff(c.target, "weak_boss"));
  // These tests do not exclude one another: a first hit on ore while it is weak sends both 24 and
  // 29.
  if (IsIn(c.actor, "sp3")) SayOnce("SELKA_LEVEL31_14");
  if (target == "nan_new") SayOnce("SELKA_LEVEL31_08");
  if (target == "ore") SayOnce("SELKA_LEVEL31_24");
  if (target == "ore" && isWeak) SayOnce("SELKA_LEVEL31_29");
  if (target == "nan_new" && isWeak) SayOnce("SELKA_LEVEL31_09");
  const int level = c.player->Statistics->ActionPointLevel();
  if (level >= 1 && level <= 6) SayOnce("SELKA_LEVEL31_" + std::to_string(15 + level));
}

// One line for each hit: by whom the hero fell, then how weak it is, then how often it has fallen.
void CommentWound(BuffCall& c) {
  if (!c.hit || !c.attacker) return;
  const std::string attacker = c.attacker->ActorName();
  const bool isByOre = attacker == "ore" || c.attacker->ActionScriptName() == "orebullet";
  // One hit point or less already counts as fallen, so the test does not wait for exactly zero.
  const bool hasFallen = c.actor->Attr->HP() <= Fp::One;
  const Fp share = c.actor->Attr->HPR();
  if (hasFallen && attacker == "nan_new" && SayOnce("SELKA_LEVEL31_33")) return;
  if (hasFallen && isByOre && SayOnce("SELKA_LEVEL31_34")) return;
  // At a share of 0.15 both this test and the next hold. The first such hit says 36, and a later
  // one says 37, because 36 is then refused.
  if (share <= .5_fp && SayOnce("SELKA_LEVEL31_36")) return;
  if (share <= .2_fp && SayOnce("SELKA_LEVEL31_37")) return;
  // Each fall takes the lowest line from 38 to 42 that is still unheard. Once all five are used,
  // further falls stay silent.
  for (int line = 38; hasFallen && line <= 42; ++line) {
    if (SayOnce("SELKA_LEVEL31_" + std::to_string(line))) return;
  }
}

// Whenever a boss does this.
using LinesByAction = std::vector<std::pair<const char*, const char*>>;

void CommentAction(const BuffCall& c, const LinesByAction& lines) {
  if (!IsQuiet()) return;
  for (const auto& [action, line] : lines) {
    // The first entry that matches ends the search, so one call says at most one line and the
    // order of the list matters.
    if (IsIn(c.actor, action)) return Say(line);
  }
}

}  // namespace

void AddGuestsLastStory(BuffFuncs& f) {
  f["Start_level31_aside"] = BeginFight;
  f("Repeat_level31_aside", "buff 2103") = RescueOnce;
  f["Hit_level31_aside"] = CommentHit;
  f["Kill_level31_aside"] = [](BuffCall&) { SayFor(++killCount, {{1, "SELKA_LEVEL31_31"}, {2, "SELKA_LEVEL31_32"}}); };
  f["Behit_level31_aside"] = CommentWound;
  f["Repeat_level31_aside_nan"] = [](BuffCall& c) {
    CommentAction(c, {{"new_attack3", "SELKA_LEVEL31_09"},
                      {"new_attack1", "SELKA_LEVEL31_10"},
                      {"fly", "SELKA_LEVEL31_11"},
                      {"fly_m", "SELKA_LEVEL31_11"},
                      {"new_down_end", "SELKA_LEVEL31_12"},
                      {"rush_attack4", "SELKA_LEVEL31_13"}});
  };
  f["Repeat_level31_aside_ore"] = [](BuffCall& c) {
    CommentAction(c, {{"attack_fall", "SELKA_LEVEL31_25"},
                      {"m_attackmax", "SELKA_LEVEL31_26"},
                      {"m_attackleft", "SELKA_LEVEL31_27"},
                      {"m_attackright", "SELKA_LEVEL31_28"}});
  };
}

}  // namespace zarn
