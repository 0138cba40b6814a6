/*
 * Creates copies of monsters, steers bullets that accompany an owner, and destroys carriers.
 * SplitOff takes c.by as its model, lets FindBirth choose a place from the model's action, and
 * then frees the copy from the model. FaceLikeOwner depends on the owner that RootOf finds for the
 * bullet.
 */
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/world/world_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

// ---- A monster splits

struct Birth {
  Fp2 place;
  Ref<ParamSet> params = {};
};

// It floats there, and counts as a copy.
Birth AfloatBeside(Fp2 model, Fp away) {
  // The copy starts level with the model or up to 1 below it.
  const Fp up = BattleUtils::RandomRange(-1, 0);
  return {model + Fp2{away, up}, MakeParams({{"Tag", "IsCopy"}})};
}

Birth FindBirth(Fp2 model, bool isInAir) {
  if (isInAir) return AfloatBeside(model, BattleUtils::RandomRange(-2, 2));
  const Fp rise = BattleUtils::RandomRange(1, 2);
  const Fp side = BattleUtils::Random01() < Fp::Point5 ? -1 : 1;
  // The ray starts 1 to 2 above the model and runs diagonally down to a random side. Only ground
  // lower than the model is used; otherwise the copy floats 2 away on that same side.
  const RaycastHit2DWarp ground = BattleUtils::RayCastGround(model + Fp2{0, rise}, {side, -1}, 4, 0, false);
  return ground && ground.point.y < model.y ? Birth{ground.point} : AfloatBeside(model, 2 * side);
}

void SplitOff(BuffCall& c) {
  const Ptr<PlayerObj> model = AsPlayer(c.by);
  if (!model) return;
  const std::string action = ActionOf(model);
  // The name is lowered first, so "Air" and "air" both count as being in the air.
  const Birth birth = FindBirth(model->PositionFp(), ToLower(action).find("air") != std::string::npos);
  const Ptr<PlayerObj> copy = BattleUtils::SpawnMonster(model->BaseID(), birth.place, model->DirFp(), 0, model, nullptr,
                                                        birth.params, action, model->AI ? model->AI->AIName() : "", true);
  if (!copy) return;
  copy->SetCaster(nullptr);
  // As its own root the copy no longer leads back to the model when its root is looked up.
  copy->SetRootCaster(copy);
  copy->GroupID = 0;
  if (!BattleBase::Cur->WorldMgr) return;
  // With a world manager the copy is worth no score and joins the model's group; without one it
  // stays in group 0.
  copy->MonsterScore = 0;
  copy->GroupID = model->GroupID;
}

// ---- A bullet that floats beside its owner faces the same way. Its left side has pictures of its own.

void FaceLikeOwner(BuffCall& c) {
  const Ptr<ActorBase> owner = RootOf(c.actor);
  // While the owner is in this action the bullet keeps its own facing and picture.
  if (IsIn(owner, "4BC_success")) return;
  if (c.actor->DirFp() != owner->DirFp()) c.actor->SetDirFp(owner->DirFp());
  if (!c.actor->Renderer() || !IsIn(c.actor, "stand", "stand_dash")) return;
  // A bullet in "stand" that faces left shows "mibullet1_stand_mirror", and "mibullet1_stand" when
  // it faces right.
  const std::string side = c.actor->DirFp() < Fp::Zero ? "_mirror" : "";
  c.actor->Renderer()->SetCurrentAnimation("mibullet1_" + ActionOf(c.actor) + side, true);
}

void DestroyCarrier(BuffCall& c) {
  // The carrier goes through its death at zero HP before it is destroyed; for a bullet, the buff
  // manager is told of it separately.
  c.actor->OnHPZero(true, true, nullptr);
  if (c.actor->AsBullet()) c.actor->BuffMgr->OnHPZero();
  c.actor->OnActionChangeToDestroy();
}

}  // namespace

void AddGenericSpawns(BuffFuncs& f) {
  f["8060_SpawnMonster"] = SplitOff;
  f["DestroySelf"] = DestroyCarrier;
  f["DestroySelf_Totem"] = DestroyCarrier;
  f["Start_80751"] = [](BuffCall& c) { c.player->SetAISurfixByBuff("_hot"); };
  f["Repeat_mibullet_updatedir"] = FaceLikeOwner;
  f["SetExtParams"] = [](BuffCall& c) {
    // The value is handed on as it stands, without being read as a number or text.
    if (c.owner) ParamsOf(c.owner).SetObj(c.p.GetS("key"), c.p.Get("value"));
  };
}

}  // namespace zarn
