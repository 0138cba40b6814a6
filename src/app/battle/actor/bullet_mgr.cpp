#include "app/battle/actor/bullet_mgr.h"

#include "app/battle/actor/bullet_obj.h"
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
void BulletMgr::ValidateBullets(Fp) {
  for (size_t i = BulletList.size(); i-- > 0;) {
    const Ref<BulletObj> bullet = BulletList[i];
    if (bullet && bullet->ActiveState != ActorActivity::WaitDestroy) continue;
    BulletList.RemoveAt(i);
    if (bullet) m_DestroyedActorsWithRef.push_back(bullet);
  }
}
void BulletMgr::ScanForRecyclableDestroyedBullet() { NOT_BUILT("BulletMgr.ScanForRecyclableDestroyedBullet"); }
void BulletMgr::RemoveAllBullets(bool) { ThrowNotBuilt("BulletMgr.RemoveAllBullets"); }
void BulletMgr::OnSceneClear() {
  for (const Ref<BulletObj>& bullet : List<Ref<BulletObj>>(BulletList)) bullet->DeactivateOnDeadEndOnForce();
  ValidateBullets(Fp::Zero);
}
const List<Ptr<BulletObj>>& BulletMgr::GetBulletsByCasterAndActionGroupAndTag(Ptr<ActorBase>, const std::string&,
                                                                              const std::string&) {
  ThrowNotBuilt("BulletMgr.GetBulletsByCasterAndActionGroupAndTag");
}
Ptr<BulletObj> BulletMgr::FindByUniqueId(int32_t uniqueId) const {
  for (const Ref<BulletObj>& bullet : BulletList) {
    if (bullet->UniqueId == uniqueId) return bullet;
  }
  return {};
}
void BulletMgr::Release() { Release(true); }
void BulletMgr::Release(bool destroyViews) {
  for (const List<Ref<BulletObj>>* bullets : {&BulletList, &m_DestroyedActorsWithRef, &m_DestroyedActorsRecycle}) {
    for (const Ref<BulletObj>& bullet : *bullets) {
      const Ptr<GameObject> view = bullet->gameObject();
      bullet->ReleaseFinal();
      if (destroyViews && view) NamedObject::Destroy(view);
    }
  }
  BulletList.clear();
  m_DestroyedActorsWithRef.clear();
  m_DestroyedActorsRecycle.clear();
  if (destroyViews && m_bulletRoot) NamedObject::Destroy(m_bulletRoot);
}

}  // namespace zarn
