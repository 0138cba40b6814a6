/*
 * Undoes the MP changes of a skill in the frame in which they were made, and starts two effects by
 * watching the hero's state. RecordMpDec files each change under the last skill, Revert pays back
 * those of one skill, and DoUpdate drops the records, so Revert has to run before it. Both effects
 * work by comparison: armor is checked against what is playing now, MP against its value at the
 * previous update.
 */
#include "app/battle/player/player_mp_revert.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/map/vfx_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "engine/gfx/renderer.h"
#include "framework/asset/asset_manager.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr const char* armorEffect = "Common/superArmor_03";
constexpr const char* mpEffect = "Common/mp_enough";
constexpr int32_t shownArmor = 7;

}  // namespace

// ---- MP

void PlayerMpRevert::RecordMpDec(Fp change, int32_t slot) {
  FSP_TRACK(407, change, slot);
  // Without a last skill there is nothing to file the change under, so it can't be undone later.
  if (!m_owner || !m_owner->LastSkill()) return;
  const auto source = SkillStartSrcState::CreateFromPlayer(m_owner, m_owner->LastSkill()->SkillActivate);
  m_list.push_back({.MpSlot = slot, .DeltaMp = change, .Time = {}, .Ssss = source});
}

// So a record lives until the first update behind it.
void PlayerMpRevert::DoUpdate(Fp dt) {
  for (MpRevertRec& record : m_list) {
    if (record.Time >= Fp::Zero) record.Time -= dt;
  }
  std::erase_if(m_list, [](const MpRevertRec& record) { return record.Time <= Fp::Zero; });
}

// What is undone is recorded itself, at the end.
void PlayerMpRevert::Revert(Ptr<PlayerSkill> skill) {
  // Backwards, because the records made by ChangeMPBy go to the end. With records 0 to 2, undoing
  // 1 removes it and appends a new one, and the loop goes on at 0 without meeting it.
  for (size_t i = m_list.size(); i-- > 0;) {
    // A copy, as the element is gone from the list before its values are used.
    const MpRevertRec record = m_list[i];
    if (record.Ssss.SkillActivate != skill->SkillActivate) continue;
    m_list.RemoveAt(i);
    m_owner->Attr->ChangeMPBy(-record.DeltaMp, record.MpSlot);
  }
}

// ---- What is seen of it

void PlayerArmorFX::DoUpdate() {
  const Ptr<ActorEffectMgr> effects = EnableUpdate && Owner ? Owner->EffectMgr() : nullptr;
  if (!effects) return;
  // Only a value that casts to exactly 7 counts; higher armor hides the effect just as lower armor
  // does.
  const bool isShown = static_cast<int32_t>(Owner->GetArmorType()) == shownArmor;
  // An effect that has ended by itself counts as not running, so it is started again while the
  // armor lasts.
  const bool isRunning = effect && effect->gameObject().activeSelf();
  if (isShown && !isRunning) {
    effect = effects->StartEffectSimple(armorEffect, Owner->PositionFp(), ActorHitEffectCheck::All);
  } else if (!isShown && effect) {
    effects->StopEffect(armorEffect, false);
    if (isRunning) effect->Stop();
    effect = nullptr;
  }
}

void PlayerMpFX::DoUpdate() {
  if (!EnableUpdate || !Owner) return;
  const Ptr<PlayerSkillChain> chain = (*Owner->SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Skill1)];
  const Ref<PlayerSkill> skill = chain ? chain->FirstSkill() : Ref<PlayerSkill>();
  if (!skill || !skill->SkillActivate) return;
  const int32_t slot = PlayerSkillUtility::GetSkillFirstMpSlot(skill->SkillActivate);
  const Fp full = Owner->Attr->GetMPMax(slot), mp = Owner->Attr->GetMP(slot);
  // Plays only on the step up to full: with a maximum of 100, 80 followed by 100 plays once, 100
  // followed by 100 doesn't. The large starting value of m_lastMp2 keeps a hero who begins with
  // full MP from setting it off.
  if (m_lastMp2 < full && mp >= full) playEffect(skill->SkillActivate);
  m_lastMp2 = mp;
}

void PlayerMpFX::playEffect(const Ref<SkillActivateFixedPointWrap>& conf) {
  const Ptr<ActorEffectMgr> effects = Owner->EffectMgr();
  if (!effects) return;
  const auto effect = effects->StartEffectSimple(mpEffect, Owner->PositionFp(), ActorHitEffectCheck::All);
  // The effect is already playing here; a skill without an icon only goes without the picture on
  // the mesh.
  if (!effect || conf->Icon().Count() == 0) return;
  const auto icon = conf->Icon()[0];
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const auto shape = effect->GetComponentInChildren<MeshRenderer>();
  if (!assets || !shape) return;
  VFXUtils::SetSpriteToMeshMaterial(assets->LoadSubAsset<Sprite>(icon->Atlas(), icon->Sprite(), effect), shape->material());
}

}  // namespace zarn
