// What is seen and heard of a buff.
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/player/player_obj.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/format.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

Fp2 EffectPosition(const BuffAddEffectConf& conf, ActorBase& actor) {
  return actor.GetGlobalPosByBindPosType(conf.BindPos) + actor.TransformDirToGlobal(PvpDefine::GetFp2Safe(conf.Offset));
}

// LockStartDir reads the actor's direction once, at the moment the effect starts. Without a lock
// the result is 0.
Fp LockedDir(const BuffAddEffectConf& conf, const ActorBase& actor) {
  switch (conf.BindDirType) {
    case ActorEffectDirType::LockDirLeft: return -1;
    case ActorEffectDirType::LockDirRight: return 1;
    case ActorEffectDirType::LockStartDir: return actor.DirFp();
    case ActorEffectDirType::None: break;
  }
  return {};
}

// Effects that fit are made for an actor of this height.
constexpr Fp usualHeight = Fp::FastAdd(Fp::FastAdd(Fp::One, Fp::Point5), Fp::Point1);

Ptr<VFXEffectHub> Play(const std::string& res, const BuffAddEffectConf& conf, ActorBase& actor, Fp scale) {
  return actor.EffectMgr()->StartEffect(res, EffectPosition(conf, actor), Fp2(scale, scale), Fp(),
                                        static_cast<int32_t>(conf.Layer), LockedDir(conf, actor), true,
                                        ActorHitEffectCheck::All);
}

}  // namespace

void Buff::StartEffects() {
  if (Destroyed || Config->AddEffects.empty() || !Actor->EffectMgr()) return;
  const int32_t count = StackOrCoexistLayerCount();
  for (const Ref<BuffAddEffectConf>& conf : Config->AddEffects) {
    // The stack range includes both ends and is tested with the count at this moment. After a
    // change of stack, ForceRestartEffect makes the choice anew.
    const bool isMeant = conf->StartTimeType == BuffEffectPlayTime::Start && count >= conf->ValidBuffStackMin &&
                         count <= conf->ValidBuffStackMax;
    if (!isMeant || conf->Res.empty()) continue;
    Fp scale(conf->Scale);
    // With a configured scale of 1, a body height of 3.2 and an actor scale of 2, this gives 1 *
    // (3.2 / 1.6) / 2 = 1.
    if (conf->FitRole) scale = scale * (ActorUtil::BodyHeight(*Actor) / usualHeight) / Actor->Scale();
    // The config is shared by all buffs of its kind, so the caster's replacement works on a copy
    // of the name.
    std::string res = conf->Res;
    const Ptr<PlayerObj> caster = Config->SkinReplaceEffect ? RootCaster() : Ptr<PlayerObj>();
    if (caster && caster->EffectMgr()) caster->EffectMgr()->TryEffectReplace(res);
    const Ptr<VFXEffectHub> effect = Play(res, *conf, *Actor, scale);
    // Only effects in this list are reached later by StopEffects and MoveEffects.
    if (effect) m_effList.push_back({effect, conf});
  }
}

// Plays the effects meant for the end of the buff. They don't enter m_effList, so StopEffects
// doesn't cut them short and MoveEffects doesn't move them. The stack range isn't asked here.
void Buff::StartFinishEffects() {
  if (!Config || !Actor->EffectMgr()) return;
  for (const Ref<BuffAddEffectConf>& conf : Config->AddEffects) {
    if (conf->StartTimeType != BuffEffectPlayTime::End || conf->Res.empty()) continue;
    Fp scale(conf->Scale);
    if (conf->FitRole) scale = scale * (Actor->SceneCollideSize.y / usualHeight);
    Play(conf->Res, *conf, *Actor, scale);
  }
}

void Buff::StopEffects() {
  // The member list is emptied before the first Stop, so a call that comes back here meanwhile
  // finds nothing left to stop.
  const List<EffectAndConfig> stopped = std::exchange(m_effList, {});
  for (const EffectAndConfig& effect : stopped) {
    if (const Ptr<VFXEffectHub> playing = effect.VFX()) playing->Stop();
  }
}

void Buff::MoveEffects() {
  for (const EffectAndConfig& effect : m_effList) {
    // Only effects that ask for it are moved; the others keep the position they started with.
    const Ptr<VFXEffectHub> playing = effect.Conf->BindPosEveryFrame ? effect.VFX() : nullptr;
    if (!playing || !playing->isActiveAndEnabled()) continue;
    playing->transform().SetPosition(PvpDefine::GetVec2Safe(EffectPosition(*effect.Conf, *Actor)));
  }
}

void Buff::ForceRestartEffect() {
  // Stopping comes first because StartEffects appends to the same list; the other way round, the
  // new effects would be stopped too.
  StopEffects();
  StartEffects();
}

void Buff::PlayCues() {
  for (const std::string& cue : Config->AudioCue) {
    // A cue with a brace is a pattern for the actor's name, so it is played for players only:
    // "Hit_{0}" becomes "Hit_Ann" for an actor named Ann.
    if (cue.find('{') == std::string::npos) Actor->PlayAudio(cue);
    else if (Actor->AsPlayer()) Actor->PlayAudio(Format(cue, Actor->ActorName()));
  }
}

}  // namespace zarn
