#pragma once

#include "app/battle/actor/modules/laser_module.h"
#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

class ActorJs_kk : public ActorJs_kind {
 public:
  HIDDEN List<Held<BulletObj>> m_bulletObjSwitch;  // that a repeated call sets off, two at a time
};

class ActorJs_kkbullet : public ActorJs_kind {
 public:
  HIDDEN List<Ref<ActorBattleModule_Laser>> lasers;  // one at most

  void Renew() override { lasers.clear(); }
};

// Bullets that lasers link.
struct BulletCluster {
  Fp CreateTimeStamp;
  HIDDEN List<Held<BulletObj>> Bullets;               // three or four
  HIDDEN List<Ref<ActorBattleModule_Laser>> Lasers;  // by line
};

// The bullet that links those of its hero. Clusters, and what the hero may link, outlive it: the next one goes on with
// them.
class ActorJs_kkbulletlaser : public ActorJs_kind {
 public:
  HIDDEN List<Ref<ActorBattleModule_Laser>> lasers;
  HIDDEN List<BulletCluster> BulletClusters;
  bool m_Link4 = false, m_Link4_pro = false;  // four bullets; and their diagonals

  void MakeLasers();
  void LinkBullets();
  void LaserExplode();

 private:
  using Bullets = List<Ptr<BulletObj>>;

  Ref<ActorBattleModule_Laser> AddOneLaser(int32_t laserIndex);
  Ref<ActorBattleModule_Laser> GetOneIdleLaser();
  Bullets FindCandidates() const;
  void TryCreateLaserClusterByTargets();
  void LinkFour(const Bullets& group);
  void createCluster(const Bullets& bullets);
  void CheckClustersDestroy();
  void FireCluster(BulletCluster& cluster);
  void laserExplodeOneLine(Fp2 from, Fp2 to, int32_t index);
};

}  // namespace zarn
