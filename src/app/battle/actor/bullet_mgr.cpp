#include "app/battle/actor/bullet_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<BulletObj> BulletMgr::CreateBulletFromConf(Ptr<ActorBase>, Ptr<AddRoleData>) {
  ThrowNotBuilt("BulletMgr.CreateBulletFromConf");
}
Ptr<BulletObj> BulletMgr::CreateBulletByParams(Ptr<ActorBase>, int32_t, Fp2, Fp2, Fp, const std::string&,
                                               Ref<SkillActivateFixedPointWrap>, Ref<ParamSet>) {
  ThrowNotBuilt("BulletMgr.CreateBulletByParams");
}
void BulletMgr::GetBulletBornPosAndDir(Ptr<ActorBase>, Ptr<AddRoleData>, Fp2&, Fp2&) {
  NOT_BUILT("BulletMgr.GetBulletBornPosAndDir");
}
void BulletMgr::PreCreateBullet(int32_t, int32_t) { ThrowNotBuilt("BulletMgr.PreCreateBullet"); }
bool BulletMgr::RecycleBullet(Ptr<BulletObj>) { ThrowNotBuilt("BulletMgr.RecycleBullet"); }
void BulletMgr::ValidateBullets(Fp) { NOT_BUILT("BulletMgr.ValidateBullets"); }
void BulletMgr::ScanForRecyclableDestroyedBullet() { NOT_BUILT("BulletMgr.ScanForRecyclableDestroyedBullet"); }
void BulletMgr::RemoveAllBullets(bool) { ThrowNotBuilt("BulletMgr.RemoveAllBullets"); }
void BulletMgr::OnSceneClear() { NOT_BUILT("BulletMgr.OnSceneClear"); }
const List<Ptr<BulletObj>>& BulletMgr::GetBulletsByCasterAndActionGroupAndTag(Ptr<ActorBase>, const std::string&,
                                                                              const std::string&) {
  ThrowNotBuilt("BulletMgr.GetBulletsByCasterAndActionGroupAndTag");
}
Ptr<BulletObj> BulletMgr::FindByUniqueId(int32_t) const {
  NOT_BUILT("BulletMgr.FindByUniqueId");
  return {};
}
void BulletMgr::Release() { NOT_BUILT("BulletMgr.Release"); }
void BulletMgr::Release(bool) { NOT_BUILT("BulletMgr.Release"); }

}  // namespace zarn
