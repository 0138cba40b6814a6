/*
 * Limits how often dash attacks may be used, by counting uses as layers of a buff. When the count
 * reaches the limit, the start callback puts countdowns on the dash actions, and the buff's end
 * sets them back to zero. A voice callback uses the same kind of layer count to pick its line.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// Actions can't be entered while their countdown runs.
void BlockDashAttacks(const Ptr<ActorBase>& hero, Fp time) {
  for (const char* action : {"atkdash2", "atkdash3", "atkdash6", "atkdash9", "atkdash8"}) {
    hero->ActionCountDown->SetCountDown(action, time);
  }
}

void CountForTk(BuffCall& c) {
  if (HasAll(c.player, {6300, 6315, 6319, 6326})) return;
  // With 6300 and 6319 the third use blocks, otherwise the first. The 99 only has to outlast the
  // buff, whose end lifts the block.
  if (c.Stack() >= (HasAll(c.player, {6300, 6319}) ? 3 : 1)) BlockDashAttacks(c.actor, 99);
}

void CountForSelka(BuffCall& c) {
  const int free = Trigger(c.player, 6519) ? 5 : Trigger(c.player, 6520) ? 2 : 1;
  const bool canPay = HasAll(c.player, {6519, 6526});
  const Fp mp = c.player->Attr->GetMP(2);
  // With five free uses and the right to pay, the sixth layer costs 10 MP and blocks nothing. If
  // the MP is short, 6 >= 5 + 1 holds below and the dashes are blocked.
  if (canPay && c.Stack() > free && mp >= 10) return c.player->Attr->SetMP(mp - 10, 2);
  if (c.Stack() >= free + canPay) BlockDashAttacks(c.actor, c.Dur());
}

// Each n-th layer brings the next voice.
void SpeakInTurn(BuffCall& c) {
  const int interval = c.p.GetI("interval"), layer = c.Stack() - 1;
  // Also keeps the remainder from being taken by zero. With an interval of 3, layers 1, 4 and 7
  // speak, with voices 1, 2 and 3, and after the last voice the first comes again.
  if (interval < 1 || layer % interval != 0) return;
  std::vector<std::string> voices;
  for (int i = 1; i <= 98; ++i) {
    voices.push_back(c.p.GetS("vo" + std::to_string(i)));
    // The list ends at the first gap, so voices numbered after a missing one aren't used.
    if (voices.back().empty()) {
      voices.pop_back();
      break;
    }
  }
  if (!voices.empty()) c.root->PlayAudio(voices[layer / interval % voices.size()]);
}

}  // namespace

void AddHeroesUseLimits(BuffFuncs& f) {
  f["Start_tk_skill_times"] = CountForTk;
  f["Start_tk_rush_vo"] = SpeakInTurn;
  f("Start_selka_skill_times", "buff selka_skilltimes_reset") = CountForSelka;
  for (const char* name : {"End_tk_skill_times", "End_selka_skill_times"}) {
    f[name] = [](BuffCall& c) { BlockDashAttacks(c.actor, 0); };
  }
  // The end of the reset buff ends the counting buff too, whose own end callback then frees the
  // dashes.
  f["End_selka_skilltimes_reset"] = [](BuffCall& c) { EndSoon(FindBuff(c.actor, "selka_skill_times")); };
  f["End_selka_gravity"] = [](BuffCall& c) {
    const std::string from = c.actor->ActionMgr->FromAction;
    if (from == "prepare_loopAir") c.actor->ActionMgr->ChangeAction("prepare_endAir");
    if (from == "Sheathe_loopAir") c.actor->ActionMgr->ChangeAction("Sheathe_endAir");
  };
}

}  // namespace zarn
