/*
 * Callbacks for one hero's layered bullets, thrown-back objects, side-dependent buffs and damage
 * that grows with distance and speed. Layers are taken off one at a time by LoseLayers until a
 * floor is reached, and then the buff ends. ThrowBack replaces what enemies threw with the hero's
 * own bullets, and ReleaseOrb sends out a bullet whose target is the player who shot it.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// With a last of 8, a buff of 10 layers goes to 9, then 8, and ends on the third call.
void LoseLayers(const BuffCall& c, int last) {
  if (c.Stack() > last) SetStack(c.buff, c.Stack() - 1);
  else EndSoon(c.buff);
}

// What enemies have thrown flies back.
void ThrowBack(BuffCall& c) {
  const bool isBomb = static_cast<bool>(Trigger(c.owner, 6336));
  for (const auto& thrown : ThrownNear(c)) {
    const Fp dir = thrown->DirFp();
    // A bomb starts half a unit further along the old flight path; the other kind starts right
    // where the object was. Both fly the opposite way.
    const Fp2 place = thrown->PositionFp() + Fp2{isBomb ? dir * Fp::Point5 : Fp::Zero, 0};
    Shoot(c.actor, {10050101, isBomb ? "zhadan" : "gutou", place, {-dir, 0}, 1, LastSkill(c.owner)});
    // An object is removed only if it can't return as a boomerang.
    if (!ReturnBoomerang(thrown)) thrown->DeactivateOnDeadEnd();
  }
}

void StayOnSide(BuffCall& c) {
  const bool isLeft = c.actor->DirFp() < Fp::Zero;
  // Swaps the two buffs only when the one for the other side is on. An actor with neither gets
  // neither from here.
  if (!FindBuff(c.actor, isLeft ? "TapBuffR" : "TapBuffL")) return;
  RemoveBuff(c.actor, "TapBuffL", "TapBuffR");
  AddBuff(c.actor, {isLeft ? "TapBuffL" : "TapBuffR", 99999, 1, c.actor});
}

void ReleaseOrb(BuffCall& c) {
  if (!c.player) return;
  const Fp strength = c.Str(), scale = Fp::Point5 + .25_fp;
  const Fp2 place = Center(c.by);
  PlayEffectTowards(
      c.player, "Common/buff_643",
      {.at = place, .scale = {scale, scale}, .layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectBack)});
  if (const Ptr<BulletObj> orb = Shoot(c.player, {1006, "fly", place, {}, 0})) {
    orb->TargetMgr->SetTarget(c.player);
    ParamSet& params = ParamsOf(orb);
    // The orb carries the name, duration and strength of a buff as parameters; the strength is
    // that of the buff that released it.
    params.Set("buff", "1112");
    params.Set("dur", Fp::Point1);
    params.Set("str", strength);
  }
  EndSoon(c.buff);
}

}  // namespace

void AddHeroesTk(BuffFuncs& f) {
  f["Repeat_1204tkbullet"] = [](BuffCall& c) {
    // Nothing is lost during the first 1; from then on each repeat costs a layer.
    if (c.buff->TimeEllapsed >= Fp::One) LoseLayers(c, 1);
  };
  f["Repeat_1204tkbullet2"] = [](BuffCall& c) { LoseLayers(c, 8); };
  f("Repeat_tk_rebound_bullet", "bullet 10050101") = ThrowBack;
  f["Hit_tk_balldam"] = [](BuffCall& c) {
    const Fp away = MathFp::abs(c.actor->PositionFp().x - c.owner->PositionFp().x);
    const Fp speed = MathFp::maxabscomponent(c.actor->ActorPosition->m_gravitySpeed);
    // Both parts run from 0 to 1 and are multiplied. At a distance of 7.5 and a speed of 35 the
    // share is 0.5, so a strength of 1 gives 1.5 times the damage; with either at zero nothing is
    // added.
    const Fp share = MathFp::min(away, 15) / 15 * (MathFp::min(speed, 35) / 35);
    ScaleDamage(c.hit, Fp::One + share * c.Str());
  };
  f["Repeat_tk_3024"] = [](BuffCall& c) {
    const bool isDry = c.player->Attr->GetMP(2) <= Fp::Point02;
    // Out of MP alone isn't enough: the skill goes on while one of its bullets is still out.
    if (isDry && OwnBullets(c.actor, "tkbullet", "rolla").empty()) ActorFuncUtils::ChangeSkill(c.player, "skillend");
  };
  f("Repeat_TapBuffCheck", "buff TapBuffL, buff TapBuffR") = StayOnSide;
  f("Stage5MpRecoverCallback", "bullet 1006") = ReleaseOrb;
}

}  // namespace zarn
