/*
 * Builds row parts for actors that show where a shot will go before it comes. A born step hangs an
 * aim module on the actor and leaves it in the script, where the functions of the part find it, so
 * they need that step to have run. The warnings of Arcs and ParabBullet share a single module, and
 * each warning overwrites the settings of the one before.
 */
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/kind_families.h"

namespace zarn {
namespace {

// Where a throw lands: at the target, but neither too near nor too far.
Fp2 LandingPlace(const Ptr<ActorBase>& actor, Fp2 start, Fp reach) {
  const Ptr<ActorBase> target = actor->TargetMgr->GetDefaultTarget();
  const Fp2 aim = target ? target->PositionFp() : actor->TransformPointToGlobal({4, 0});
  const Fp way = actor->DirFp() > 0 ? 1 : -1;
  // Counted towards the front. From x 10, facing left with a reach of 6, a target at 3 is 7 ahead,
  // cut to 6, which gives 4. One behind the actor at 12 is -2 ahead, raised to 2.5, which gives
  // 7.5.
  const Fp ahead = MathFp::clamp((aim.x - start.x) * way, 2.5_fp, reach);
  return BattleUtils::SnapToGroundSimple({start.x + ahead * way, aim.y}, 1);
}

}  // namespace

Ref<ActorBattleModule_ReflectAim> AddAim(ActorJs_aiming& script, const AimRow& row) {
  const auto aim = MakeRef<ActorBattleModule_ReflectAim>();
  aim->CollisionFilterUp = row.up;
  aim->CollisionFilterDown = row.down;
  aim->MaxSegment = row.segments;
  aim->MaxDistance = row.length;
  aim->VfxLayer = static_cast<int32_t>(row.layer);
  script.Actor->BattleModuleManager->RefModule(aim);
  script.parabAims.push_back(aim);
  return aim;
}

ScriptKind AimLine(Fp2 from, const AimRow& row, bool staysLevel) {
  ScriptKind part;
  part.born = {[row](ActorJs_base& script) {
    AddAim(*Cast<ActorJs_aiming>(&script), row);
    return true;
  }};
  part.functions["ShowAim"] = [=](ActorCall& c) {
    const Fp angle = c.p.GetFp("angle");
    // Facing left, 30 degrees becomes 150. Without an angle the line turns to 180, unless
    // staysLevel keeps it to the right whichever way the actor faces.
    const bool isMirrored = c.actor->DirFp() < 0 && (c.p.Has("angle") || !staysLevel);
    const Ptr<ActorJs_aiming> self = c.As<ActorJs_aiming>();
    if (!self) return;
    self->parabAims.at(0)->Start(c.actor->TransformPointToGlobal(from), isMirrored ? Fp(180) - angle : angle, true);
  };
  return part;
}

ScriptKind Arcs(int bullet, std::initializer_list<ArcRow> arcs) {
  ScriptKind part;
  part.born = {[bullet](ActorJs_base& script) {
    const auto arc = MakeRef<ActorBattleModule_ParabAim>();
    arc->BulletId = bullet;
    arc->StartAction = "aimfly";
    arc->CollisionFilterUp = CollisionFilter::Solid | CollisionFilter::AirWall;
    script.Actor->BattleModuleManager->RefModule(arc);
    Cast<ActorJs_aiming>(&script)->parabAim = arc;
    return true;
  }};
  for (const ArcRow& row : arcs) {
    // The row is copied, since the list behind arcs is gone by the time the function runs.
    part.functions[row.warning] = [row](ActorCall& c) {
      const Fp2 start = c.actor->TransformPointToGlobal(row.from);
      const Ref<ActorBattleModule_ParabAim> arc = c.As<ActorJs_aiming>()->parabAim;
      arc->ParabFlyTime = row.time;
      arc->Start(start, LandingPlace(c.actor, start, row.reach) - start, {0, row.height});
    };
  }
  part.functions["ParabBullet"] = [](ActorCall& c) {
    const Fp scale = c.p.GetFp("scale");
    const Ref<ActorBattleModule_ParabAim> arc = c.As<ActorJs_aiming>()->parabAim;
    const Ptr<BulletObj> thrown = arc->CreateBulletAndAddMotion();
    if (thrown && c.p.Has("scale")) thrown->SetScale(scale);
    arc->Stop();
  };
  return part;
}

}  // namespace zarn
