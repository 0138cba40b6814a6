/*
 * Connects actors with what the player sees: bones of their skeleton, effects of hits on armor,
 * and the icons of the display. For most icons AddIcons finds the trigger nodes of a source,
 * GetOneBlessIconForDisplay rejects those not to be shown, triggerToBuffSt copies the node into a
 * status, and HideShortCooldown then blanks cooldowns. Potentials take a shorter way of their own.
 * Fixed-point values are turned into floats on the way out, and nothing is written back to the
 * nodes.
 */
#include <algorithm>

#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/vfx/particle_tracker.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Source = PlayerTriggerNodeSource;
using ShowType = PlayerBattleTriggerUIShowType;

constexpr float strongHitHeight = 2, usualHitHeight = 1.4f;

// One after the other, not all at once.
bool HasJustBegun(ActorEffectMgr& effects, const std::string& name) {
  // An effect that has played for 0.2 seconds holds back a new one of the same name, and one at
  // 0.36 doesn't. Null entries are passed over.
  const List<Ptr<VFXEffectHub>>& playing = effects.FindEffectsByName(name);
  return std::any_of(playing.begin(), playing.end(),
                     [](const Ptr<VFXEffectHub>& effect) { return effect && effect->EffectPlayedTime() <= 0.35f; });
}

void ShowArmorHit(ActorBase& target, const std::string& name, const char* unlessBuff) {
  if (BattleDefine::GetPerformanceOccasionLevel() < 2 || !target.EffectMgr()) return;
  const float height = PvpDefine::GetFloatSafe(ActorUtil::BodyHeight(target));
  // Tall bodies get the variant with "a" at the end of its name. The name is settled before
  // HasJustBegun, which has to look for the effect that would really be started.
  const std::string effect = height > strongHitHeight ? name + "a" : name;
  if (HasJustBegun(*target.EffectMgr(), effect)) return;
  if (unlessBuff != nullptr && target.BuffMgr && target.BuffMgr->Find(unlessBuff)) return;
  // A body 2.8 high gives 2.8 / 1.4 = 2, and with a current scale of 2 it gives 1. The current
  // scale mustn't be zero.
  const float scale = height / usualHitHeight / PvpDefine::GetFloatSafe(target.m_currentScale);
  const Vector2 position = PvpDefine::GetVec2Safe(target.GetGlobalPosByBindPosType(ActorBindPos::BehitBoxCenter));
  target.EffectMgr()->StartEffect(effect, position, {scale, scale}, 0,
                                  static_cast<int32_t>(LayerHelper::ESortingLayer::Default), 0, true,
                                  ActorHitEffectCheck::InGroupCount | ActorHitEffectCheck::GlobalCount);
}

void HideShortCooldown(const PlayerTriggerNode& trigger, ActorBuffUIShowStatus& status) {
  const ShowType type = trigger.Conf->UIShowType;
  // Reads status.CDMax, so triggerToBuffSt has to run first. With CDLongerThan1 a maximum of
  // exactly 1 is hidden and 1.5 stays. The highlight times aren't touched.
  if (type == ShowType::HideCD || (type == ShowType::CDLongerThan1 && status.CDMax <= 1)) status.CDRemain = status.CDMax = 0;
}

int32_t AddIcons(PlayerObj& player, Source source, bool isSorted, List<ActorBuffUIShowStatus>& list) {
  auto triggers = player.TriggerMgr->FindTriggersBySource(source, true);
  if (isSorted) {
    // Stable, so triggers with an equal SortOrder keep the order in which they were found and the
    // icons don't change places among themselves.
    std::stable_sort(triggers.begin(), triggers.end(),
                     [](const auto& a, const auto& b) { return a->SortOrder < b->SortOrder; });
  }
  for (const auto& trigger : triggers) {
    ActorBuffUIShowStatus status;
    if (ActorUtil::GetOneBlessIconForDisplay(trigger, status)) list.push_back(status);
  }
  return list.Count();
}

}  // namespace

// A positive override wins over the collider: 3 given for a collider 1.8 high yields 3. Zero, a
// negative value or absent ExtParams fall back to the collider.
Fp ActorUtil::BodyHeight(const ActorBase& actor) {
  const Fp given = actor.ExtParams ? actor.ExtParams->GetFp("CollideSizeOverride") : Fp::Zero;
  return given > Fp::Zero ? given : actor.SceneCollideSize.y;
}

// ---- Bones

bool ActorUtil::GetBonePos(Ptr<ActorBase> actor, const std::string& boneName, float offsetX, float offsetY,
                           Vector2& position, float& rotation) {
  // Cleared before the first return, so a caller that gets false finds zeros here.
  position = {};
  rotation = 0;
  if (PvpDefine::PVPModeForbidden("PVP模式的GetBonePos 暂时不支持 Monster name:" + actor->ActorName() +
                                  " Bone name:" + boneName)) {
    return false;
  }
  const auto view = Cast<ActorVisualSkelda>(actor->Renderer());
  // Null is passed down the chain: another kind of renderer, an absent animation or skeleton and
  // an unknown bone all end in the one check of bone.
  const Ptr<Skeleton> skeleton = view && view->SkeletonAnim ? view->SkeletonAnim->skeleton() : nullptr;
  const Ptr<SkeletonBone> bone = skeleton ? skeleton->FindBone(boneName) : nullptr;
  if (!bone) return false;
  // The offset is added before the transformation, so it is measured in the view's own space and
  // follows its position, rotation and scale.
  position = view->transform().TransformPoint({offsetX + bone->worldX, offsetY + bone->worldY, 0}).XY();
  // Facing left mirrors the angle about the vertical: 30 becomes 150.
  rotation = actor->DirFp() < Fp::Zero ? 180 - bone->worldRotation() : bone->worldRotation();
  return true;
}

bool ActorUtil::SetBonePos(Ptr<ActorBase> actor, const std::string& boneName, float x, float y) {
  if (PvpDefine::PVPModeForbidden("PVP模式的SetBonePos 暂时不支持")) return false;
  const auto view = Cast<ActorVisualSkelda>(actor->Renderer());
  // False also stands for a renderer of another kind, not just for a bone that couldn't be set.
  return view && view->SetBonePos(boneName, {x, y});
}

// ---- Effects

void ActorUtil::BindSubParticleTracker(Ptr<VFXEffectHub> effect, Ptr<Transform> target) {
  for (const auto& tracker : effect->GetComponentsInChildren<Moxa::VFX::ParticleTracker>())
    tracker->m_targetTransform = target;
}

void ActorUtil::MonsterArmorBehitFx(Ptr<ActorBase> target) {
  // A monster that has this buff shows no hit effect; heroes pass null below and skip that check.
  ShowArmorHit(*target, "Hit/Common_hit_Ptk_001", "mi_Behit_nohiteffect");
}

void ActorUtil::HeroArmorBehitFx(Ptr<ActorBase> target) { ShowArmorHit(*target, "Common/Common_hit_Ptk_001", nullptr); }

void ActorUtil::MonsterArmorBreakFx(Ptr<ActorBase> attacker, Ptr<ActorBase>) {
  if (BattleDefine::GetPerformanceOccasionLevel() <= 1 || !attacker) return;
  ActorCountDown& countDown = *attacker->ActionCountDown;
  // The countdown belongs to the attacker, so targets broken by the same attacker share it. It is
  // set again only once it has run out, and calls in between don't prolong it.
  if (countDown.GetCountDown("ArmorBreakFx") <= Fp::Zero) countDown.SetCountDown("ArmorBreakFx", Fp::Point5);
}

// ---- Icons of the player's display

int32_t ActorUtil::GetBlessIconsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list) {
  // Blesses alone are sorted by SortOrder here; talents and the AttrToResDevice source keep the
  // order in which their triggers are found.
  return AddIcons(*player, Source::Bless, true, list);
}

int32_t ActorUtil::GetTalentIconsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list) {
  return AddIcons(*player, Source::Talent, false, list);
}

int32_t ActorUtil::GetAttrToResIconsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list) {
  return AddIcons(*player, Source::AttrToResDevice, false, list);
}

int32_t ActorUtil::GetPotentialsForDisplay(Ptr<PlayerObj> player, List<ActorBuffUIShowStatus>& list) {
  for (const auto& trigger : player->TriggerMgr->FindTriggersBySource(Source::Potential, false)) {
    // The icon is checked before emplace_back, which would otherwise leave a blank entry in the
    // list. UIShowType isn't asked here, and cooldowns are shown as they are, unlike in
    // GetOnePotentialForDisplay.
    if (!trigger->Icon.empty()) triggerToBuffSt(trigger, list.emplace_back());
  }
  return list.Count();
}

bool ActorUtil::GetOnePotentialForDisplay(Ptr<PlayerObj> player, int32_t triggerIdx, ActorBuffUIShowStatus& status) {
  const Ref<PlayerTriggerNode> trigger = player->TriggerMgr->FindTrigger(triggerIdx, true);
  // Checked before anything is copied, so status is unchanged when false is returned.
  if (!trigger || trigger->Conf->UIShowType == ShowType::None || trigger->Icon.empty()) return false;
  triggerToBuffSt(trigger, status);
  HideShortCooldown(*trigger, status);
  return true;
}

bool ActorUtil::GetOneBlessIconForDisplay(Ptr<PlayerTriggerNode> trigger, ActorBuffUIShowStatus& status) {
  // Talents and AttrToResDevice triggers pass through here too, so their nodes also need a BlessID
  // other than zero to be shown.
  if (trigger->Icon.empty() || trigger->Conf->UIShowType == ShowType::None || trigger->BlessID == 0) return false;
  triggerToBuffSt(trigger, status);
  HideShortCooldown(*trigger, status);
  // Has to follow triggerToBuffSt, which may just have set this flag from the node's parameters.
  status.OverrideMpCostFromStrategy = false;
  return true;
}

void ActorUtil::triggerToBuffSt(Ptr<PlayerTriggerNode> trigger, ActorBuffUIShowStatus& status) {
  const PlayerTriggerNode& node = *trigger;
  status.Id = node.Id();
  status.Source = node.Source;
  status.Icon = node.Icon;
  status.HilightCDMax = PvpDefine::GetFloatSafe(node.LastHilightCDMax);
  status.HilightCDRemain = PvpDefine::GetFloatSafe(node.HilightCDRemain);
  status.CDMax = PvpDefine::GetFloatSafe(node.LastCDMax);
  status.CDRemain = PvpDefine::GetFloatSafe(node.CDRemain);
  status.Disabled = node.Inactive;
  status.DisplayCount = node.DisplayCount;
  status.CurrentEffect = node.CurrentEffect;
  status.BlessID = node.BlessID;
  status.Quality = node.Quality;
  status.DisplayQuality = node.DisplayQuality;
  status.PlaceIndex = node.TriggerGroup;
  // A costslot other than zero in either set is enough, and both sets may be null.
  status.OverrideMpCostFromStrategy =
      (node.ParamSet && node.ParamSet->GetI("costslot") != 0) || (node.ExtData && node.ExtData->GetI("costslot") != 0);
}

}  // namespace zarn
