/*
 * Creates bullets from config rows, keeps the running ones in a list and reuses their objects
 * after they end. CreateBulletFromConf evaluates the data of an action and passes plain values to
 * CreateBulletByParams, which picks the row, fills the settings, takes an object from the pool and
 * starts it. A bullet that has ended stays in BulletList until ValidateBullets moves it to the
 * waiting list, and ScanForRecyclableDestroyedBullet moves it on to the pool once the battle no
 * longer refers to it. Release(bool) ends the bullets first and then releases both lists.
 */
#include "app/battle/actor/bullet_mgr.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/items/spawn_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/player_skill.h"
#include "config/xlsx_fixed_point/bullet_config.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"
#include "framework/debug/log_tool.h"
#include "math/physics/b2_collider2d.h"

namespace zarn {
namespace {

using CorvexPhysics::Hybrid::B2Collider2D;

// A row made for this start action wins. Lacking one is normal and stays silent; the general row
// of the id is the fallback, and only its absence is reported as an error. The result can be null
// then.
Ref<BulletConfigFixedPointWrap> FindConfig(int32_t bulletId, const std::string& startAction) {
  const auto& table = XlsxFixedPoint::Xlsx::BulletConfigFixedPoint();
  const Ref<BulletConfigFixedPointWrap> own = table.Get(bulletId, startAction, XlsxReader::ErrType::Silent);
  return own ? own : table.Get(bulletId, std::string(), XlsxReader::ErrType::Error);
}

// The caster's own replacement comes first, and the root caster is asked just when that one had
// nothing for this id, so at most one of the two applies. A caster without a ReplaceMgr leaves the
// id as it is.
void ReplaceId(const ActorBase& caster, int32_t& bulletId) {
  if (!caster.ReplaceMgr || caster.ReplaceMgr->BulletIdReplace.TryReplace(bulletId)) return;
  const Ptr<ActorBase> rootCaster = caster.RootCaster();
  if (rootCaster->ReplaceMgr) rootCaster->ReplaceMgr->BulletIdReplace.TryReplace(bulletId);
}

// The skill that the caster's hits count for.
Ref<SkillActivateFixedPointWrap> SkillOf(ActorBase& caster) {
  if (const Ptr<PlayerObj> player = caster.AsPlayer()) {
    const Ptr<PlayerSkill> skill = player->LastSkill();
    return skill ? skill->SkillActivate : nullptr;
  }
  // A bullet hands on the skill it was started with, so bullets made by bullets still count for
  // the skill that began the chain.
  const Ptr<BulletObj> bullet = caster.AsBullet();
  return bullet ? bullet->Ssss.SkillActivate : nullptr;
}

// Gives null rather than an empty set when there are no parameters; CreateBulletByParams accepts
// that and uses a scale of 1.
Ref<ParamSet> EvaluateParams(const AddRoleData& addData) {
  if (addData.ExtParams.empty()) return {};
  auto params = MakeRef<ParamSet>();
  for (const Ref<AddRoleExtParam>& param : addData.ExtParams) params->Set(param->Name, param->Value.Evaluate());
  return params;
}

void ChangeFactionOf(BulletObj& bullet, AddRoleFactionChange change) {
  constexpr auto player = static_cast<int32_t>(ActorFaction::Player);
  constexpr auto monster = static_cast<int32_t>(ActorFaction::Monster);
  if (change == AddRoleFactionChange::Neutral) bullet.ChangeFaction(static_cast<int32_t>(ActorFaction::None));
  if (change != AddRoleFactionChange::Invert) return;
  // The else matters: as two separate checks, a monster's bullet would become the player's and
  // then turn straight back. A bullet of neither side keeps its faction.
  if (bullet.Faction == monster) bullet.ChangeFaction(player);
  else if (bullet.Faction == player) bullet.ChangeFaction(monster);
}

void FillSettings(ActorSettings& settings, const Ptr<ActorBase>& caster, const BulletConfigFixedPointWrap& conf) {
  const std::string& group = conf.LogicRes();
  settings.SetSkinInfo(conf.Skin(), caster);
  settings.Name = settings.Description = group;
  // Arenas have variants of bullets; these go by the plain names.
  if (group.starts_with("pvp_")) {
    std::string plain = group;
    // Takes out each occurrence, not just the one in front: pvp_fire_pvp_ball becomes fire_ball.
    // Name and Description keep the full group name.
    for (size_t at; (at = plain.find("pvp_")) != std::string::npos;) plain.erase(at, 4);
    settings.ScriptName = settings.ActionGroupName = plain;
  }
  settings.Faction = caster ? caster->Faction : 0;
  // Unscaled on purpose: BulletObj::Init multiplies the size by the bullet's scale.
  settings.SceneColliderSizeNoScale = {conf.Width(), conf.Height()};
  settings.Attr.Resistance = conf.Resistance();
  ActorAttrBaseSet& attr = settings.Attr.BaseAttr;
  if (caster) attr.CopyFrom(caster->Attr->OriAttr);
  // The ratio goes before the fixed value. With 1000 MaxHp copied from the caster and a ratio of
  // 0.2 the bullet gets 200, even if FixedHp is set too. If neither is above zero the copied MaxHp
  // stays, but Init then marks the bullet as one that can't be hit.
  if (conf.CasterHpRatio() > Fp::Zero) attr[EAttrType::MaxHp] *= conf.CasterHpRatio();
  else if (conf.FixedHp() > Fp::Zero) attr[EAttrType::MaxHp] = conf.FixedHp();
  auto layer = LayerHelper::ESortingLayer::MidActor;
  // Set again after a failed parse, so that whatever the parse may have left in layer doesn't
  // count.
  if (!LayerHelper::Layers::TryParseSortingLayer(conf.SortingLayer(), layer)) layer = LayerHelper::ESortingLayer::MidActor;
  settings.RenderLayer = static_cast<int32_t>(layer);
  settings.RenderOrder = conf.SortingOrder();
}

}  // namespace

// ---- New bullets

Ptr<BulletObj> BulletMgr::CreateBulletFromConf(Ptr<ActorBase> caster, Ptr<AddRoleData> addData) {
  FSP_TRACK(2611, addData->DrawOrder, addData->DestroyByParent, addData->DontHitSelf);
  Fp2 position, direction;
  GetBulletBornPosAndDir(caster, addData, position, direction);
  std::string startAction;
  if (!addData->StartActionEx.empty()) {
    // The number is used directly as an index, so this relies on the upper bound being excluded:
    // three entries give 0, 1 or 2. Without entries startAction stays empty and the general config
    // row is used.
    const int32_t chosen = BattleUtils::RandomRangeInt(0, addData->StartActionEx.Count());
    startAction = addData->StartActionEx[static_cast<size_t>(chosen)].Evaluate();
  }
  const Ref<SkillActivateFixedPointWrap> skill = caster ? SkillOf(*caster) : nullptr;
  const Ref<ParamSet> params = EvaluateParams(*addData);
  const int32_t bulletId = addData->RoleId.Evaluate();
  // An id that evaluates to 0 means that no bullet is wanted; this ends quietly, without a search
  // for a config row.
  if (bulletId == 0) return {};
  const Fp damageScale = addData->DamageScaleV.Evaluate();
  const Ptr<BulletObj> bullet =
      CreateBulletByParams(caster, bulletId, position, direction, damageScale, startAction, skill, params);
  if (!bullet) return {};
  // The bullet has already been started and has made its first step by now, so it was born with
  // the caster's faction and changes here.
  ChangeFactionOf(*bullet, addData->RemoveFaction);
  if (addData->DontHitSelf) bullet->ActorBlackList->HitBlackList.push_back(caster);
  if (const std::string tag = addData->TagV.Evaluate(); !tag.empty()) bullet->TagMgr->AppendTag(tag);
  return bullet;
}

void BulletMgr::GetBulletBornPosAndDir(Ptr<ActorBase> caster, Ptr<AddRoleData> addData, Fp2& position, Fp2& direction) {
  FSP_TRACK(2610);
  position = ActorUtil::ActorCalculateChangePosByConfig(caster, addData->Position);
  direction = ActorUtil::Angle2DeltaPos(addData->DirAngleV.Evaluate());
  Ptr<ActorBase> reference;
  if (addData->RefDir == ChangePosOffsetRef::Caster) reference = caster;
  if (addData->RefDir == ChangePosOffsetRef::Target) {
    reference = ActorUtil::GetChangePosRefActor(caster, addData->Position->RefCenter);
  }
  // The angle is read in the frame of the reference actor. Without one, direction remains as the
  // angle gave it, in global terms.
  if (reference) direction = reference->TransformDirToGlobal(direction);
}

// Returns null if the config row or its action group can't be found. Both are checked before an
// object is taken from the pool, so a failed call leaves the lists as they were.
Ptr<BulletObj> BulletMgr::CreateBulletByParams(Ptr<ActorBase> caster, int32_t bulletId, Fp2 position, Fp2 direction,
                                               Fp damageScale, const std::string& startAction,
                                               Ref<SkillActivateFixedPointWrap> skillActivate, Ref<ParamSet> paramSet) {
  FSP_TRACK(2609, bulletId, position, direction, damageScale);
  if (caster) ReplaceId(*caster, bulletId);
  const Ref<BulletConfigFixedPointWrap> conf = FindConfig(bulletId, startAction);
  Ptr<ActionLogicGroup> actions;
  if (!conf || !ActionLogicGroup::TryGet(conf->LogicRes(), actions)) return {};

  ActorSettings settings;
  settings.BaseID = conf->Id();
  FillSettings(settings, caster, *conf);
  settings.Scale = paramSet ? paramSet->GetFp("Scale", 1) : Fp(1);
  settings.Position = position;
  // Just the side, left or right. The full direction goes to StartBullet, which turns the bullet
  // to it after Init.
  settings.Dir = MathFp::sign(direction.x);
  // The bullet gets a set of its own, so the caller's set isn't shared with it.
  settings.ParamSet = MakeRef<ParamSet>();
  if (paramSet) settings.ParamSet->MergeFrom(paramSet);

  const Ref<BulletObj> bullet = GetFromPoolOrCreate(actions->IsSkelda());
  // Listed before Init and StartBullet, because those run scripts and a first logic step: what
  // they trigger can find the bullet already, and if it ends there ValidateBullets still collects
  // it.
  BulletList.push_back(bullet);
  bullet->DamageScale = damageScale;
  // A reused object gets a new id for each life, so an id remembered from an earlier bullet
  // doesn't lead FindByUniqueId to its successor.
  bullet->UniqueId = Owner ? Owner->GenActorUniqueId() : 0;
  bullet->Init(caster, actions, &settings, conf);
  bullet->SetAudioActive(!caster || caster->AudioActiveState());
  bullet->StartBullet(skillActivate, startAction, direction);
  if (caster && caster->Logger) {
    caster->Logger->Log("Shoot", Format("create shoot {0}, {1}, {2}, {3}", conf->Id(), startAction, position, direction));
  }
  return bullet;
}

// ---- Their objects. Views are for frames or for skeletons, and so are the bullets that have them.

Ref<BulletObj> BulletMgr::MakeBullet(bool isSkelda) {
  if (!m_bulletRoot) m_bulletRoot = GameObject::Create("BulletMgr");
  const Ref<BulletObj> bullet = MakeRef<BulletObj>();
  const Ptr<GameObject> view = ActorResourceManager::Instance()->CreateBulletObj(isSkelda);
  // A bullet without a view is still usable: it has no ActorModel, which is why BulletObj checks
  // for one before touching it.
  if (!view) return bullet;
  view->transform().SetParent(&m_bulletRoot->transform(), false);
  bullet->ActorModel = view->GetComponent<ActorModel>();
  bullet->ActorModel->Init(bullet);
  bullet->IsSkelda = isSkelda;
  return bullet;
}

Ref<BulletObj> BulletMgr::GetFromPoolOrCreate(bool isSkelda) {
  // Searches from the back, so the latest arrival of the right kind is used first. What remains
  // from its earlier life is reset by BulletObj::Init, not here.
  for (size_t i = m_DestroyedActorsRecycle.size(); i-- > 0;) {
    const Ref<BulletObj> bullet = m_DestroyedActorsRecycle[i];
    if (bullet->IsSkelda != isSkelda) continue;
    m_DestroyedActorsRecycle.RemoveAt(i);
    return bullet;
  }
  return MakeBullet(isSkelda);
}

void BulletMgr::PreCreateBullet(int32_t paletteCount, int32_t skeldaCount) {
  FSP_TRACK(2608, paletteCount, skeldaCount);
  for (int32_t i = 0; i < paletteCount + skeldaCount; ++i) {
    // The first paletteCount bullets are made for frames and the rest for skeletons: with 3 and 2,
    // indexes 0 to 2 are the former and 3 and 4 the latter. Nobody refers to them yet, so they go
    // straight to the pool.
    const Ref<BulletObj> bullet = MakeBullet(i >= paletteCount);
    if (bullet->gameObject()) bullet->gameObject()->SetActive(false);
    m_DestroyedActorsRecycle.push_back(bullet);
  }
}

// ---- Their end

bool BulletMgr::RecycleBullet(Ptr<BulletObj> bullet) {
  FSP_TRACK(2607, bullet->DamageScale, bullet->IsSkelda, bullet->CanBeHit);
  // Keeps a bullet from waiting twice. ValidateBullets uses the answer to decide about the view.
  if (m_DestroyedActorsWithRef.Contains(bullet)) return false;
  m_DestroyedActorsWithRef.push_back(Ref<BulletObj>(bullet));
  return true;
}

void BulletMgr::ValidateBullets(Fp deltaTime) {
  FSP_TRACK(2606, deltaTime);
  for (size_t i = BulletList.size(); i-- > 0;) {
    if (i >= BulletList.size()) continue;  // those who hear of the end may end others
    // This reference keeps the bullet alive after RemoveAt, while the owner is told about it.
    const Ref<BulletObj> bullet = BulletList[i];
    if (bullet->ActiveState != ActorActivity::WaitDestroy) continue;
    if (const auto smoothing = VisualManager::Instance()) smoothing->SetVisualObjectActive(bullet->SmoothObject, false);
    const Ptr<GameObject> view = bullet->gameObject();
    if (view) view->SetActive(false);
    const bool isNew = RecycleBullet(bullet);
    BulletList.RemoveAt(i);
    if (Owner) Owner->NotifyBulletDestroy(bullet);
    if (isNew) continue;
    // Reached just by a bullet that was in the waiting list already. Its view is destroyed, and
    // ActorModel is cleared so that it doesn't point to the old view.
    B2Collider2D::DestroyWithBoxes(view);
    bullet->ActorModel = nullptr;
  }
  m_lastRecycleCheckEllaps += deltaTime;
  // The scan runs when more than 1 has been gathered: steps of 0.4 give 0.4, 0.8 and 1.2, so the
  // third one scans. The surplus of 0.2 is dropped.
  if (m_lastRecycleCheckEllaps <= Fp::One) return;
  m_lastRecycleCheckEllaps = Fp::Zero;
  ScanForRecyclableDestroyedBullet();
}

// One that still stands for somebody's caster can't be somebody else yet.
void BulletMgr::ScanForRecyclableDestroyedBullet() {
  FSP_TRACK(2605);
  if (!Owner || m_DestroyedActorsWithRef.empty()) return;
  // Collected once for the whole scan. A bullet found in it stays in the waiting list and is
  // looked at again next time.
  const auto inUse = Owner->CollectActorRefsInBattle();
  for (size_t i = m_DestroyedActorsWithRef.size(); i-- > 0;) {
    const Ref<BulletObj> bullet = m_DestroyedActorsWithRef[i];
    if (inUse.Contains(bullet)) continue;
    m_DestroyedActorsWithRef.RemoveAt(i);
    if (!m_DestroyedActorsRecycle.Contains(bullet)) m_DestroyedActorsRecycle.push_back(bullet);
  }
}

void BulletMgr::RemoveAllBullets(bool keepNoStageClearTags) {
  FSP_TRACK(2604, keepNoStageClearTags);
  // The size is read anew in each round, so bullets that are added while others end are ended too.
  // Nothing is taken out of the list here; ValidateBullets does that.
  for (size_t i = 0; i < BulletList.size(); ++i) {
    const Ref<BulletObj> bullet = BulletList[i];
    // The presence of the key is enough, whatever its value.
    if (keepNoStageClearTags && bullet->ExtParams->FindIndexByKey("NoStageClear") >= 0) continue;
    if (bullet->EffectMgr()) bullet->EffectMgr()->StopAll(true);
    bullet->OnActionChangeToDestroy();
  }
  m_lastRecycleCheckEllaps = Fp::One;  // the next frame looks who can be used again
}

void BulletMgr::OnSceneClear() {
  FSP_TRACK(2603);
  RemoveAllBullets(true);
  // Bullets that RemoveAllBullets has just ended are still listed and hear of the finished stage
  // like those that were kept.
  for (size_t i = BulletList.size(); i-- > 0;) BulletList[i]->BuffMgr->NotifyFinishStage();
}

// Just lets go of the owner and the lists; unlike the other Release it neither ends bullets nor
// touches their views.
void BulletMgr::Release() {
  FSP_TRACK(2602);
  Owner = nullptr;
  BulletList.clear();
  m_DestroyedActorsWithRef.clear();
  m_DestroyedActorsRecycle.clear();
}

void BulletMgr::Release(bool destroyViews) {
  FSP_TRACK(2601, destroyViews);
  RemoveAllBullets(false);
  // Moves the ended bullets to the waiting list, where the loops below find them. With a step of
  // zero the gathered time stays at exactly 1, which isn't enough for a scan.
  ValidateBullets(Fp::Zero);
  const auto release = [destroyViews](BulletObj& bullet) {
    // Fetched before ReleaseFinal, so that the view is still at hand afterwards whatever that call
    // clears.
    const Ptr<GameObject> view = bullet.gameObject();
    bullet.ReleaseFinal();
    if (destroyViews) B2Collider2D::DestroyWithBoxes(view);
  };
  for (const Ref<BulletObj>& bullet : m_DestroyedActorsWithRef) release(*bullet);
  for (size_t i = m_DestroyedActorsRecycle.size(); i-- > 0;) release(*m_DestroyedActorsRecycle[i]);
  m_DestroyedActorsWithRef.clear();
  m_DestroyedActorsRecycle.clear();
}

// ---- Looking

const List<Ptr<BulletObj>>& BulletMgr::GetBulletsByCasterAndActionGroupAndTag(Ptr<ActorBase> caster,
                                                                              const std::string& actionGroup,
                                                                              const std::string& tag) {
  FSP_TRACK(2600);
  s_GetBulletsRet.clear();
  // An empty criterion matches all bullets. With all three empty the search would have no meaning,
  // so it logs an error and returns an empty list.
  if (!caster && actionGroup.empty() && tag.empty()) {
    Moxa::Debug::LogTool::LogError({}, "3个参数都为空?应该是错误的");
    return s_GetBulletsRet;
  }
  for (const Ref<BulletObj>& bullet : BulletList) {
    // Compared with the root caster, so a player also finds the bullets that were shot by his
    // bullets. Those that have ended but are still listed are left out.
    const bool isMeant = bullet->ActiveState != ActorActivity::WaitDestroy && (!caster || bullet->RootCaster() == caster) &&
                         (actionGroup.empty() || bullet->ActionGroupID() == actionGroup) &&
                         (tag.empty() || bullet->TagMgr->HasTag(tag));
    if (isMeant) s_GetBulletsRet.push_back(bullet);
  }
  return s_GetBulletsRet;
}

// Goes by the id alone, so unlike the search above it can also return a bullet that has ended and
// still waits for ValidateBullets.
Ptr<BulletObj> BulletMgr::FindByUniqueId(int32_t uniqueId) const {
  FSP_TRACK(2599, uniqueId);
  for (const Ref<BulletObj>& bullet : BulletList) {
    if (bullet->UniqueId == uniqueId) return bullet;
  }
  return {};
}

}  // namespace zarn
