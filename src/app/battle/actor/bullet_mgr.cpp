#include "app/battle/actor/bullet_mgr.h"

#include "app/battle/actor/bullet_obj.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/items/spawn_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_replace_mgr.h"
#include "config/xlsx_fixed_point/bullet_config.h"
#include "config/xlsx_fixed_point/skill_activate.h"

namespace zarn {

Ptr<BulletObj> BulletMgr::CreateBulletFromConf(Ptr<ActorBase> caster, Ptr<AddRoleData> addData) {
  std::string startAction;
  if (!addData->StartActionEx.empty()) {
    const int32_t chosen = BattleUtils::RandomRangeInt(0, addData->StartActionEx.Count());
    startAction = addData->StartActionEx[static_cast<size_t>(chosen)].Evaluate();
  }
  Fp2 position, direction;
  GetBulletBornPosAndDir(caster, addData, position, direction);
  const Ptr<BulletObj> bullet = CreateBulletByParams(caster, addData->RoleId.Evaluate(), position, direction,
                                                     addData->DamageScaleV.Evaluate(), startAction, {}, {});
  if (!bullet) return {};
  const std::string tag = addData->TagV.Evaluate();
  if (!tag.empty()) bullet->TagMgr->AppendTag(tag);
  if (addData->DontHitSelf) bullet->ActorBlackList->HitBlackList.push_back(caster);
  if (addData->RemoveFaction == AddRoleFactionChange::Neutral) {
    bullet->ChangeFaction(static_cast<int32_t>(ActorFaction::None));
  } else if (addData->RemoveFaction == AddRoleFactionChange::Invert) {
    const bool isPlayers = caster->Faction == static_cast<int32_t>(ActorFaction::Player);
    bullet->ChangeFaction(static_cast<int32_t>(isPlayers ? ActorFaction::Monster : ActorFaction::Player));
  }
  return bullet;
}

Ptr<BulletObj> BulletMgr::CreateBulletByParams(Ptr<ActorBase> caster, int32_t bulletId, Fp2 position, Fp2 direction,
                                               Fp damageScale, const std::string& startAction,
                                               Ref<SkillActivateFixedPointWrap> skillActivate,
                                               Ref<ParamSet> paramSet) {
  if (caster->ReplaceMgr) caster->ReplaceMgr->BulletIdReplace.TryReplace(bulletId);
  const Ref<BulletConfigFixedPointWrap> conf =
      XlsxFixedPoint::Xlsx::BulletConfigFixedPoint().Get(bulletId, startAction, XlsxReader::ErrType::Error);
  Ptr<ActionLogicGroup> actions;
  if (!conf || !ActorResourceManager::TryGetActionLogicGroup(conf->LogicRes(), actions)) return {};

  ActorSettings settings;
  settings.BaseID = bulletId;
  settings.ActionGroupName = conf->LogicRes();
  settings.Faction = caster->Faction;
  settings.Position = position;
  settings.Scale = conf->Scale();
  settings.HitboxSizeNoScale = settings.SceneColliderSizeNoScale = {conf->Width(), conf->Height()};
  settings.Attr.BaseAttr.CopyFrom(caster->Attr->OriAttr);
  settings.Attr.BaseAttr[EAttrType::MaxHp] = conf->FixedHp() + caster->Attr->MaxHp() * conf->CasterHpRatio();
  settings.Attr.BaseAttr[EAttrType::Hp] = Fp::One;
  settings.Attr.Resistance = conf->Resistance();
  settings.ParamSet = paramSet;

  const Ref<BulletObj> bullet = TakeBullet(false);
  bullet->UniqueId = Owner ? Owner->GenActorUniqueId() : 0;
  bullet->DamageScale = damageScale;
  bullet->Init(caster, actions, &settings, conf);
  BulletList.push_back(bullet);
  bullet->StartBullet(skillActivate, startAction, direction);
  return bullet;
}

void BulletMgr::GetBulletBornPosAndDir(Ptr<ActorBase> caster, Ptr<AddRoleData> addData, Fp2& position,
                                       Fp2& direction) {
  position = addData->Position ? ActorUtil::ActorCalculateChangePosByConfig(caster, addData->Position)
                               : caster->GetGlobalPosByBindPosType(ActorBindPos::Center);
  const Fp2 aim = ActorUtil::Angle2DeltaPos(addData->DirAngleV.Evaluate());
  direction = {aim.x * caster->DirFp(), aim.y};
}

void BulletMgr::PreCreateBullet(int32_t paletteCount, int32_t skeldaCount) {
  for (int32_t i = 0; i < paletteCount; ++i) m_DestroyedActorsRecycle.push_back(MakeBullet(false));
  for (int32_t i = 0; i < skeldaCount; ++i) m_DestroyedActorsRecycle.push_back(MakeBullet(true));
}

Ref<BulletObj> BulletMgr::MakeBullet(bool isSkelda) {
  if (!m_bulletRoot) m_bulletRoot = GameObject::Create("Bullets");
  const Ref<BulletObj> bullet = MakeRef<BulletObj>();
  const Ptr<GameObject> view = ActorResourceManager::Instance()->CreateBulletObj(isSkelda);
  view->transform().SetParent(&m_bulletRoot->transform(), false);
  view->SetActive(false);
  bullet->IsSkelda = isSkelda;
  bullet->ActorModel = view->GetComponent<ActorModel>();
  bullet->ActiveState = ActorActivity::Inactive;
  return bullet;
}

Ref<BulletObj> BulletMgr::TakeBullet(bool isSkelda) {
  for (size_t i = m_DestroyedActorsRecycle.size(); i-- > 0;) {
    const Ref<BulletObj> bullet = m_DestroyedActorsRecycle[i];
    if (bullet->IsSkelda != isSkelda) continue;
    m_DestroyedActorsRecycle.RemoveAt(i);
    return bullet;
  }
  return MakeBullet(isSkelda);
}

bool BulletMgr::RecycleBullet(Ptr<BulletObj> bullet) {
  const Ref<BulletObj> held(bullet);
  if (!m_DestroyedActorsWithRef.Remove(held)) return false;
  m_DestroyedActorsRecycle.push_back(held);
  return true;
}

// One that still stands for somebody's caster can't be somebody else yet.
void BulletMgr::ScanForRecyclableDestroyedBullet() {
  if (!Owner || m_DestroyedActorsWithRef.empty()) return;
  const auto inUse = Owner->CollectActorRefsInBattle();
  for (const Ref<BulletObj>& bullet : List<Ref<BulletObj>>(m_DestroyedActorsWithRef)) {
    if (!inUse.Contains(bullet)) RecycleBullet(bullet);
  }
}

void BulletMgr::RemoveAllBullets(bool keepNoStageClearTags) {
  for (const Ref<BulletObj>& bullet : List<Ref<BulletObj>>(BulletList)) {
    if (!keepNoStageClearTags || !bullet->TagMgr->HasTag("NoStageClear")) bullet->DeactivateOnDeadEndOnForce();
  }
}

void BulletMgr::ValidateBullets(Fp deltaTime) {
  for (size_t i = BulletList.size(); i-- > 0;) {
    const Ref<BulletObj> bullet = BulletList[i];
    if (bullet && bullet->ActiveState != ActorActivity::WaitDestroy) continue;
    BulletList.RemoveAt(i);
    if (bullet) m_DestroyedActorsWithRef.push_back(bullet);
  }
  m_lastRecycleCheckEllaps += deltaTime;
  if (m_lastRecycleCheckEllaps < Fp::One) return;
  m_lastRecycleCheckEllaps = Fp::Zero;
  ScanForRecyclableDestroyedBullet();
}
void BulletMgr::OnSceneClear() {
  for (const Ref<BulletObj>& bullet : List<Ref<BulletObj>>(BulletList)) bullet->DeactivateOnDeadEndOnForce();
  ValidateBullets(Fp::Zero);
}
const List<Ptr<BulletObj>>& BulletMgr::GetBulletsByCasterAndActionGroupAndTag(Ptr<ActorBase> caster,
                                                                              const std::string& actionGroup,
                                                                              const std::string& tag) {
  found.clear();
  for (const Ref<BulletObj>& bullet : BulletList) {
    const bool isMeant = bullet->Caster() == caster && (actionGroup.empty() || bullet->ActionGroupID() == actionGroup) &&
                         (tag.empty() || bullet->TagMgr->HasTag(tag));
    if (isMeant) found.push_back(bullet);
  }
  return found;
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
