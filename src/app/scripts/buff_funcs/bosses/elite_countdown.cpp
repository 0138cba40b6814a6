/*
 * Calls elite monsters for a boss and calls them again after a set time. BeginCountdowns makes the
 * first calls and stores one countdown for each in the boss's parameters, beside the reset time
 * and a call counter; then it gives the boss the buff 80691 or 80691_1 and ends its own. CountDown
 * lowers the stored times tick by tick and calls anew when they run out. It stands still while the
 * boss is weak or rests, or while an object tagged EliteGen is found.
 */
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_ai.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "config/xlsx/elite_monster_boss_id_belong_conf.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

// One countdown for each elite monster that a boss has called.
class EliteCountdowns : public Object {
 public:
  List<Fp> Times;
};

constexpr int finalBoss = 503301;

bool IsHard(const BuffCall& c) { return c.buff->Idx().find("_1") != std::string::npos; }

bool HasRow(const BuffCall& c) {
  EliteMonsterBossIdBelongConfRow row;
  return Xlsx::EliteMonsterBossIdBelongConf().TryGet(c.actor->BaseID(), row, XlsxReader::ErrType::Info);
}

bool IsThinking(const Ptr<PlayerObj>& boss) { return boss->AI && boss->AI->AIStarted() && boss->AI->AIName() != "0"; }

// An even counter calls on the left and an odd one on the right. The caller has to store the
// raised counter, or the sides stop alternating.
Fp CallElite(const BuffCall& c, int& counter) {
  const bool isLeft = counter++ % 2 == 0;
  return BattleUtilsJs::GenerateBossEliteMonsterOnce(c.player, c.actor->BaseID(), isLeft, c.actor->BaseID() == finalBoss,
                                                     IsHard(c));
}

void BeginCountdowns(BuffCall& c) {
  if (!HasRow(c) || !IsThinking(c.player)) return;
  const Fp again = IsHard(c) ? 12 : 16, wanted = MathFp::round(c.Str());
  ParamSet& params = ParamsOf(c.actor);
  params.Set("GenEliteCountDownResetTime", again);
  Ref<EliteCountdowns> countdowns(ObjectIn<EliteCountdowns>(params.Get("GenEliteCountDown")));
  if (!countdowns) countdowns = MakeRef<EliteCountdowns>();
  int counter = params.GetI("GenEliteCounter");
  // With 3 wanted and a score of 2 for each call, two elites come, since the sum goes to 2 and
  // then to 4. If nothing is wanted, nobody is called and the list stays as it was.
  for (Fp sum; sum < wanted;) {
    const Fp score = CallElite(c, counter);
    countdowns->Times.push_back(again);
    if (score <= Fp::Zero) break;  // it would never end
    sum += score;
  }
  ParamsOf(c.actor).Set("GenEliteCounter", counter);
  ParamsOf(c.actor).SetObj("GenEliteCountDown", countdowns);
  AddBuff(c.actor, {IsHard(c) ? "80691_1" : "80691", 999, 1, c.actor});
  EndSoon(c.buff, Fp::Point0001);
}

// Whether the boss is in a phase that calls nobody.
bool Rests(const BuffCall& c) {
  const std::string action = ActionOf(c.actor), ai = c.player->AI ? c.player->AI->AIName() : "";
  const bool isFinal = c.actor->BaseID() == finalBoss, isLastChange = action.find("2t3") != action.npos;
  if (isFinal && (isLastChange || action.find("1t2") != action.npos)) {
    if (isLastChange) {
      BattleUtilsJs::DeleteEliteGenMonsters();
      EndSoon(c.buff, Fp::Point0001);
    }
    return true;
  }
  // The test for an empty name has to come before ai.back(), which is undefined on an empty
  // string.
  if (!IsThinking(c.player) || ai.empty() || (isFinal && ai.back() == '3')) return true;
  const std::string lower = ToLower(action);
  return c.actor->BaseID() == 356801 && (lower.starts_with("zhanji") || lower.starts_with("fly"));
}

void CountDown(BuffCall& c) {
  if (FindBuff(c.actor, "weak_boss") || !HasRow(c) || Rests(c)) return;
  const Ref<EliteCountdowns> countdowns(ObjectIn<EliteCountdowns>(ParamsOf(c.actor).Get("GenEliteCountDown")));
  if (!countdowns || countdowns->Times.empty() || !BattleBase::Cur->PlayerObjMgr->FindPlayersByTag("EliteGen").empty())
    return;
  int counter = ParamsOf(c.actor).GetI("GenEliteCounter"), called = 0;
  for (Fp& time : countdowns->Times) {
    // A time of 12 falls to zero in twelve counted ticks, and the thirteenth calls.
    if (time > Fp::Zero) time -= 1;
    else {
      CallElite(c, counter);
      ++called;
    }
  }
  const Fp again = ParamsOf(c.actor).GetFp("GenEliteCountDownResetTime", 12);
  // Entries join at the back with the full time, so the expired ones stand in front. The list is
  // changed only after the loop above, because erasing inside it would break its iterators.
  for (; called > 0; --called) {
    countdowns->Times.erase(countdowns->Times.begin());
    countdowns->Times.push_back(again);
  }
  ParamsOf(c.actor).Set("GenEliteCounter", counter);
}

}  // namespace

void AddBossesEliteCountdown(BuffFuncs& f) {
  f["80691_Start"] = BeginCountdowns;
  f["80691_Tick"] = CountDown;
}

}  // namespace zarn
