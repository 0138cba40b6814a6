/*
 * Serves the "teacher_selkabullet" kind, with which another hero borrows Selka's help in two
 * separate ways: a random boon with a spoken line, or a copy of the hero turned into her for a
 * short while. Both take numbers from the hero's last skill. The copy reuses Landing and carries a
 * buff that HitForExecution looks for.
 */
#include "app/battle/actor/actor_settings.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_skill.h"
#include "app/cinema/aside/aside_manager.h"
#include "app/scripts/actors/guests/selka_tools.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/held.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/render_config.h"

namespace zarn {
namespace {

constexpr int selkaId = 103701, talkative = 100301;  // for one hero she has lines of her own

// Drawn as a pair, so that the line spoken fits the buff given.
struct Boon {
  BuffGrant buff;
  std::string line;
};

// Both draws are always made.
Boon DrawBoon(const Ptr<PlayerObj>& hero) {
  const Ptr<PlayerSkill> skill = hero->LastSkill();
  // Without a last skill the second argument stands in, so a boon can be given all the same.
  const auto value = [&](int i, Fp missing) { return skill ? skill->AttrValue(i) : missing; };
  // Drawn before any branch, so the random sequence moves on by two whichever boon comes out.
  const Fp which = BattleUtils::Random01(), line = BattleUtils::Random01();
  const auto either = [&](const char* first, const char* second) { return line < Fp::Point5 ? first : second; };
  const bool isTalkative = hero->BaseID() == talkative;
  const BuffGrant damage{"selka_teacher_dam", 8, value(1, Fp::Point2), hero};
  // The limits are 0.32, 0.64 and 0.96: three boons at 32% each and 4% for the rest. A draw of 0.7
  // passes the first two and gives the shield.
  if (which < Fp::Point3 + Fp::Point02) {
    return {{"selka_teacher_mp", 5, value(0, Fp::Point2), hero}, either("SELKA_TEACHER5", "SELKA_TEACHER1")};
  }
  if (which < Fp::Point5 + Fp::Point1 + Fp::Point04) return {damage, isTalkative ? "SELKA_TEACHER6" : "SELKA_TEACHER2"};
  if (which < Fp::Point3 * 3 + Fp::Point02 * 3) {
    return {{"selka_shield_once", value(2, 5), 1, hero}, either("SELKA_TEACHER7", "SELKA_TEACHER3")};
  }
  // Within the last 4% this hero in this skin gets the damage boon instead of 2108.
  if (isTalkative && hero->ActorSettings->SkinReplaceInfo.SkinName == "08") return {damage, "SELKA_TEACHER6"};
  return {{"2108", value(3, 5), 1, hero}, either("SELKA_TEACHER8", "SELKA_TEACHER4")};
}

void GiveBoon(ActorCall& c) {
  if (!c.root) return;
  const Boon boon = DrawBoon(c.root);
  AddBuff(c.root, boon.buff);
  const Ptr<AsideManager> narrator = AsideManager::Instance();
  // The buff goes to whichever hero called, but the line is started only if that hero is
  // PlayerSelf.
  if (narrator && BattleBase::Cur && c.root == BattleBase::Cur->PlayerSelf) narrator->StartAside(boon.line, -180);
}

void CallSelka(ActorCall& c) {
  if (!c.root || ParamsOf(c.actor).GetI("mark") == 1) return;
  const Ref<HeroConfigFixedPointWrap> row = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(selkaId);
  if (!row) return;
  const Fp attack = ActorUtil::BaseAttackByActorBaseId(selkaId);
  const Landing landing(c.actor, "attack1", "attackAir1");
  // Turns the hero's settings into Selka's, including her own base attack in place of the hero's.
  // It holds row and attack by reference, so it must not be kept beyond this call.
  const auto change = [&](ActorSettings& settings) {
    settings.Name = settings.LogicRes = "selka";
    settings.BaseID = selkaId;
    settings.SkeldaFlipX = !row->RenderConf()->DontTurnOver();
    settings.SkinReplaceInfo = SkinReplaceInfo::ResolveFrom("", selkaId, {});
    settings.Attr.BaseAttr[EAttrType::AtkBase] = attack;
  };
  const Ptr<PlayerObj> copy =
      CopyHero(c.root, {.at = landing.place, .action = landing.action, .noSkills = true, .order = 99, .change = change});
  if (!copy) return;
  // Besides timing the copy, this buff makes HitForExecution treat its executions as the stronger
  // kind.
  AddBuff(copy, {"shadow_player_5051", 5, 1, c.root});
  if (const Ptr<PlayerSkill> skill = c.root->LastSkill()) AddBuff(copy, {"tk_fenshendam", 99, skill->AttrValue(0), c.root});
  // Set once the copy exists, so the bullet does not call a second one, while a failed attempt may
  // be repeated.
  ParamsOf(c.actor).Set("mark", 1);
  c.actor->OnActionChangeToDestroy();
}

}  // namespace

void AddGuestsSelkaLent(ScriptKinds& k) {
  ScriptKind& kind = k["teacher_selkabullet"];
  kind = {.trace = {.map = 3280}};
  kind.functions("RandomTalk", "buff 2108, buff selka_shield_once, buff selka_teacher_dam, buff selka_teacher_mp") =
      GiveBoon;
  kind.functions("CreateRoleAndAction_selka", "buff shadow_player_5051, buff tk_fenshendam") = CallSelka;
}

}  // namespace zarn
