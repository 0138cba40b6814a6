/*
 * Holds the bullets of a battle in three lists that mark the stages of an object's life: running,
 * ended but perhaps still referred to, and free for reuse. ValidateBullets has to be called
 * regularly, as it moves ended bullets on and starts the scan that frees them.
 */
#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn {

// All bullets of a battle. They keep their memory until it ends: others may still refer to them.
class BulletMgr : public Object {
 public:
  // Null after Release(). Without an owner new bullets get the id 0, and the scan for reusable
  // ones does nothing.
  Ptr<BattleBase> Owner;
  List<Ref<BulletObj>> BulletList;
  // The first list waits until nobody in the battle refers to its bullets; the second is the pool.
  List<Ref<BulletObj>> m_DestroyedActorsWithRef, m_DestroyedActorsRecycle;
  Ptr<GameObject> m_bulletRoot;
  Fp m_lastRecycleCheckEllaps;
  // Static, so all managers share this one result list.
  static inline List<Ptr<BulletObj>> s_GetBulletsRet;

  explicit BulletMgr(Ptr<BattleBase> owner) : Owner(owner) {}
  Ptr<BulletObj> CreateBulletFromConf(Ptr<ActorBase> caster, Ptr<AddRoleData> addData);
  Ptr<BulletObj> CreateBulletByParams(Ptr<ActorBase> caster, int32_t bulletId, Fp2 position, Fp2 direction, Fp damageScale,
                                      const std::string& startAction, Ref<SkillActivateFixedPointWrap> skillActivate,
                                      Ref<ParamSet> paramSet);
  void GetBulletBornPosAndDir(Ptr<ActorBase> caster, Ptr<AddRoleData> addData, Fp2& position, Fp2& direction);
  void PreCreateBullet(int32_t paletteCount, int32_t skeldaCount);
  bool RecycleBullet(Ptr<BulletObj> bullet);
  void ValidateBullets(Fp deltaTime);
  void ScanForRecyclableDestroyedBullet();
  void RemoveAllBullets(bool keepNoStageClearTags);
  void OnSceneClear();
  // Valid until the next call.
  const List<Ptr<BulletObj>>& GetBulletsByCasterAndActionGroupAndTag(Ptr<ActorBase> caster, const std::string& actionGroup,
                                                                     const std::string& tag);
  Ptr<BulletObj> FindByUniqueId(int32_t uniqueId) const;
  void Release();
  HIDDEN void Release(bool destroyViews);

 private:
  Ref<BulletObj> MakeBullet(bool isSkelda);
  Ref<BulletObj> GetFromPoolOrCreate(bool isSkelda);
};

}  // namespace zarn
