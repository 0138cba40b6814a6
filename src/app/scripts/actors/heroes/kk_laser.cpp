/*
 * Joins resting bullets of a hero into clusters of three or four and fires a laser along each line
 * between them. A linking call first forms clusters, then drops the broken ones and fires the
 * rest, and that order must stay because firing uses the bullets unchecked. A tag marks the
 * bullets still free to be linked. Lasers come from a pool in the script and stay with their
 * cluster, one for each line. The explosion swaps the lasers for a single wide hit along each line
 * and forgets all clusters.
 */
#include <span>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/heroes/kk.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "app/vfx/vfx_effect_hub.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// LeaveBullet sets this tag; a bullet without it is no longer a candidate.
constexpr const char* linkable = "kkbullet_yd";

struct Line {
  size_t from, to;
};

// The sides of a cluster, and of four bullets the diagonals.
std::span<const Line> LinesOf(const BulletCluster& cluster, bool withDiagonals) {
  static constexpr Line ofThree[] = {{0, 1}, {1, 2}, {2, 0}};
  // The sides stand before the diagonals, so taking the first four leaves just the diagonals out.
  // The place of a line here is also the place of its laser in the cluster, so reordering would
  // mix them up.
  static constexpr Line ofFour[] = {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {0, 2}, {1, 3}};
  if (cluster.Bullets.Count() == 3) return ofThree;
  return std::span(ofFour).first(withDiagonals ? 6 : 4);
}

// Twice the signed area of the triangle that a and b span, and zero when they are parallel.
Fp Cross(Fp2 a, Fp2 b) { return a.x * b.y - a.y * b.x; }

// The last one lies near enough to all others, and not on one line with them.
bool CanLink(const List<Ptr<BulletObj>>& group) {
  const Fp2 last = group.back()->PositionFp(), first = group.front()->PositionFp();
  bool isFlat = true;
  for (size_t i = 0; i + 1 < group.size(); ++i) {
    const Fp2 other = group[i]->PositionFp(), away = last - other;
    if (MathFp::abs(away.x) > 16 || MathFp::abs(away.y) > 10) return false;
    if (i > 0) isFlat = isFlat && MathFp::abs(Cross(last - first, other - first)) < Fp::One;
  }
  return !isFlat;
}

bool IsIntact(const BulletCluster& cluster) {
  return std::ranges::all_of(cluster.Bullets, [](const Held<BulletObj>& bullet) {
    // Being active isn't enough: a bullet that has gone on to another action group breaks its
    // cluster too.
    return bullet && bullet->ActiveState == ActorActivity::Active && bullet->ActionGroupID() == "kkbullet";
  });
}

void StopLasers(BulletCluster& cluster) {
  for (const auto& laser : cluster.Lasers) laser->Stop();
}

// What it waits for: "12041_end", or "12071_end".
Ptr<Buff> EndBuffOf(const Ptr<BulletObj>& bullet) {
  const Ptr<Buff> buff = FindBuff(bullet, "12041_end");
  return buff ? buff : FindBuff(bullet, "12071_end");
}

}  // namespace

// ---- Lasers

void ActorJs_kkbulletlaser::MakeLasers() {
  lasers.clear();
  for (BulletCluster& cluster : BulletClusters) cluster.Lasers.clear();  // they were another actor's
  // Eight cover the six lines of four bullets with diagonals; GetOneIdleLaser adds more if they
  // run out.
  for (int i = 0; i < 8; ++i) AddOneLaser(i);
}

Ref<ActorBattleModule_Laser> ActorJs_kkbulletlaser::AddOneLaser(int32_t laserIndex) {
  FSP_TRACK(4068, laserIndex);
  const Ref<ActorBattleModule_Laser> laser = MakeRef<ActorBattleModule_Laser>();
  Actor->BattleModuleManager->RefModule(laser);
  ParamSet params("HitboxWidth=0.6;RotateUpdateInterval=0.05");
  params.MergeFrom(Actor->ExtParams);
  // Each laser has a hit box index of its own, equal to its place in the pool.
  laser->HitboxIndex = laserIndex;
  laser->RotateAdd = 0;
  laser->UseGlobalRotate = true;
  laser->ParseParamSet(&params);
  lasers.push_back(laser);
  return laser;
}

Ref<ActorBattleModule_Laser> ActorJs_kkbulletlaser::GetOneIdleLaser() {
  FSP_TRACK(4070);
  const auto idle = std::ranges::find_if(lasers, [](const auto& laser) { return !laser->Enabled(); });
  // The size of the pool is the next free index: with 0 to 7 all busy, the new laser gets 8.
  return idle != lasers.end() ? *idle : AddOneLaser(lasers.Count());
}

void ActorJs_kkbulletlaser::FireCluster(BulletCluster& cluster) {
  FSP_TRACK(4073, cluster.CreateTimeStamp);
  size_t index = 0;
  for (const Line& line : LinesOf(cluster, m_Link4_pro)) {
    // Lasers are taken when a line first needs one and are then kept. A cluster of four that gains
    // its diagonals later takes two more here.
    if (index >= cluster.Lasers.size()) {
      cluster.Lasers.push_back(GetOneIdleLaser());
      cluster.Lasers.back()->UpdateEffect();
    }
    cluster.Lasers[index++]->FireOnce(Actor, cluster.Bullets[line.from]->PositionFp(),
                                      cluster.Bullets[line.to]->PositionFp());
  }
}

// ---- Clusters

void ActorJs_kkbulletlaser::LinkBullets() {
  // A new cluster is also checked before it fires. In turn, a broken cluster of four still holds
  // back new links during the call that removes it.
  TryCreateLaserClusterByTargets();
  CheckClustersDestroy();
  for (BulletCluster& cluster : BulletClusters) FireCluster(cluster);
}

// The newest first: those that have come to rest.
ActorJs_kkbulletlaser::Bullets ActorJs_kkbulletlaser::FindCandidates() const {
  Bullets found = OwnBullets(RootOf(Actor), "kkbullet", linkable);
  std::erase_if(found, [](const Ptr<BulletObj>& bullet) {
    const Ptr<GameActionLogic> action = bullet->ActionMgr->CurrentAction;
    const bool floats = action && (action->Flyin == FlyinType::NoGNoDropEnd || action->Flyin == FlyinType::NoGWithDropEnd);
    // The limit is on the squared speed, so .25 stands for .5: a speed of .6 gives .36 and is too
    // fast. Floating actions pass at any speed, but must be .1 old like the others.
    return bullet->Time < .1_fp || (!floats && MathFp::lengthsq(bullet->ActorPosition->RealVelocityByDeltaPos()) > .25_fp);
  });
  std::ranges::reverse(found);
  return found;
}

void ActorJs_kkbulletlaser::TryCreateLaserClusterByTargets() {
  FSP_TRACK(4078);
  const Ptr<PlayerObj> hero = AsPlayer(RootOf(Actor));
  // The flags are only switched on here, and a cluster that already stands gains its diagonals
  // with the second one.
  if (HasAll(hero, {5826, 5830})) m_Link4 = true;
  if (HasAll(hero, {5826, 5829, 5830})) m_Link4_pro = true;
  Bullets found = FindCandidates();
  const auto clusterOf = [&](int count) {
    return std::ranges::find_if(BulletClusters,
                                [=](const BulletCluster& cluster) { return cluster.Bullets.Count() == count; });
  };
  // While a cluster of four exists, nothing else is linked.
  if (clusterOf(4) != BulletClusters.end()) return;
  // The newest comes first, so the oldest of the four is the last, the one that CanLink measures
  // from and that loses its tag if the group fails.
  if (m_Link4 && found.Count() >= 4) return LinkFour({found[0], found[1], found[2], found[3]});
  if (const auto triangle = clusterOf(3); m_Link4 && triangle != BulletClusters.end()) {
    if (found.empty() || !IsIntact(*triangle)) return;
    // The bullets are copied out before the erase, which ends the triangle and the iterator to it.
    // The newest free bullet goes last, so it is the one measured against the three.
    Bullets group(triangle->Bullets.begin(), triangle->Bullets.end());
    group.push_back(found[0]);
    StopLasers(*triangle);
    BulletClusters.erase(triangle);
    return LinkFour(group);
  }
  if (found.Count() < 3) return;
  found.resize(3);
  if (CanLink(found)) createCluster(found);
  else found.back()->TagMgr->RemoveTag(linkable);
}

void ActorJs_kkbulletlaser::LinkFour(const Bullets& group) {
  if (CanLink(group)) createCluster(group);
  else group.back()->TagMgr->RemoveTag(linkable);
}

void ActorJs_kkbulletlaser::createCluster(const Bullets& bullets) {
  FSP_TRACK(4083);
  // The cluster starts without lasers, and FireCluster supplies them later in the same linking
  // call.
  BulletCluster cluster{.CreateTimeStamp = Actor->Time};
  cluster.Bullets.assign(bullets.begin(), bullets.end());
  BulletClusters.push_back(cluster);
  bullets.front()->PlayAudio("sfx_kk_bulletlaser_jump_loop");
  for (const auto& bullet : bullets) {
    // A linked bullet must not be offered to a second cluster.
    bullet->TagMgr->RemoveTag(linkable);
    if (const Ptr<Buff> end = EndBuffOf(bullet)) AddBuff(bullet, {end->Idx(), end->Duration(), 1, end->Caster()});
  }
}

// When one has lost a bullet, its others end as well. Actions may call for lasers again, so they come last.
void ActorJs_kkbulletlaser::CheckClustersDestroy() {
  FSP_TRACK(4084);
  List<BulletCluster> broken;
  for (const BulletCluster& cluster : BulletClusters) {
    // Inserting in front turns the order around, so the cluster made last is ended first.
    if (!IsIntact(cluster)) broken.insert(broken.begin(), cluster);
  }
  // Broken clusters are out of the list before any action changes, so a call for lasers from
  // within finds only the intact ones.
  std::erase_if(BulletClusters, [](const BulletCluster& cluster) { return !IsIntact(cluster); });
  for (BulletCluster& cluster : broken) {
    StopLasers(cluster);
    for (const auto& bullet : cluster.Bullets) {
      if (const Ptr<Buff> end = EndBuffOf(bullet)) {
        bullet->ActionMgr->ChangeAction(end->Idx() == "12041_end" ? "daojudis" : "boom");
      }
    }
  }
}

// ---- All of them explode along their lines

void ActorJs_kkbulletlaser::LaserExplode() {
  FSP_TRACK(4085);
  int index = 0;
  for (auto cluster = BulletClusters.rbegin(); cluster != BulletClusters.rend(); ++cluster) {
    StopLasers(*cluster);
    for (const Line& line : LinesOf(*cluster, m_Link4_pro)) {
      const Ptr<BulletObj> from = cluster->Bullets[line.from], to = cluster->Bullets[line.to];
      if (from && to) laserExplodeOneLine(from->PositionFp(), to->PositionFp(), index);
      // The index runs on across clusters, also past a line that lacks a bullet, so no two lines
      // share a hit box: a triangle takes 0 to 2 and the next one 3 to 5.
      ++index;
    }
  }
  BulletClusters.clear();
}

void ActorJs_kkbulletlaser::laserExplodeOneLine(Fp2 from, Fp2 to, int32_t index) {
  FSP_TRACK(4087, from, to, index);
  const Fp2 way = to - from;
  const std::string name = Skinned(RootOf(Actor), "Role/Kk/kk_laser_03_once");
  // Hiding concerns the picture alone; the hit box below is set either way.
  if (!ActorBattleModule_Laser::IsHidden(*Actor, name)) {
    const Fp angle = ActorUtil::DeltaPos2Angle(way.x, way.y);
    if (const Ptr<VFXEffectHub> line = SceneEffect(name, from, {1, 1}, angle)) {
      // Scaled by a tenth of the length: a way of 15 gives 1.5.
      line->transform().SetLocalScale({PvpDefine::GetFloatSafe(MathFp::length(way) / 10), 2, 1});
    }
  }
  Actor->AttackBoxMgr->SetCustomHitBoxByStartEndPos(index, "laserkkwide", from, to, 2, .3_fp, true);
}

void AddHeroesKkLaser(ScriptKinds& k) {
  k["kkbulletlaser"] = {.trace = {.born = 4089}, .born = {[](ActorJs_base& script) {
                                                   Cast<ActorJs_kkbulletlaser>(&script)->MakeLasers();
                                                   return true;
                                                 }}};
  k["kkbulletlaser"].functions["LaserLinkBullet"] = [](ActorCall& c) {
    const int every = 3;  // calls; each hits as hard as all of them
    // Indexes 0, 3 and 6 go on, while 1, 2, 4 and 5 return.
    if (FiringIndex(c) % every != 0) return;
    // This must come before the linking, which already fires the lasers.
    c.actor->AsBullet()->DamageScale = every;
    c.As<ActorJs_kkbulletlaser>()->LinkBullets();
  };
}

}  // namespace zarn
