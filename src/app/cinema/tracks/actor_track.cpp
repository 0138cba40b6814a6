/*
 * Plays actions and animations on an actor while a film runs, be it one that the film brought or
 * one of the battle. On each pass the mixer starts, updates and stops the clips. A clip hands
 * itself to TLActorData through SetData and then reports its time, which Update turns into the
 * pose to draw. Init comes first and UnInit last: between them an actor of the battle is held,
 * marked by takenId, until HandBack returns it.
 */
#include "app/cinema/tracks/actor_track.h"

#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/hud/preview/actor_preview.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "framework/extension/util.h"
#include "math/support/pvp_define.h"

namespace zarn::CustomTimeline {

namespace {

class TLActorMixBehaviour : public TLMixBehaviour<TLActorBehaviour> {
 public:
  using TLMixBehaviour::TLMixBehaviour;
  const CustomTimeline::Guid Guid = TimelineUtil::NewGuid();

  void Process(const Ptr<Object>& bound, std::span<const TimelineInput> inputs) override {
    const auto data = Cast<TLActorData>(bound);
    if (!data) return;
    // This stamp tells HandBack that a track has really shown the actor. Without it the film
    // counts as never having moved it.
    data->TrackGuid = Guid;
    ForClips(inputs, [&](TLActorBehaviour& clip, TimelineClip& timing, double localTime, bool isInside) {
      clip.SetTarget(data, &timing);
      // A clip that starts gets its local time in the same pass, so a film entered in the middle
      // of a clip does not begin at the clip's first picture.
      if (isInside && !clip.played) clip.DoStart();
      if (isInside && clip.played) clip.DoUpdate(localTime);
      if (!isInside && clip.played) clip.DoStop();
    });
  }
};

}  // namespace

const Type* TLActorTrack::outputKind() const { return &TypeOf<TLActorData>(); }

Ref<TimelineMixer> TLActorTrack::CreateMixer(TimelineDirector& director) {
  for (const Ref<TimelineClip>& clip : clips) {
    const auto actor = Cast<TLActorClip>(clip);
    if (!actor) continue;
    actor->displayName = actor->clipTemplate->name;
    actor->clipTemplate->Guid = TimelineUtil::NewGuid();
  }
  return MakeRef<TLActorMixBehaviour>(*this, director);
}

void TLActorBehaviour::DoStart() {
  m_target->SetData(Ref<TLActorBehaviour>(this), m_clip ? static_cast<float>(m_clip->timeScale) : 1);
  played = true;
}

void TLActorBehaviour::DoUpdate(double clipTime) { m_target->SetTimelineTime(static_cast<float>(clipTime)); }

void TLActorBehaviour::DoStop() {
  played = false;
  if (m_target) m_target->Stop(Guid);
}

// ---- Who it is

Ptr<ActorVisualBase> TLActorData::Renderer() const {
  if (Actor) return Actor->Renderer();
  return FixedActor ? FixedActor->Visual() : nullptr;
}

Ptr<SonavoxAudioAssist> TLActorData::Audio() {
  if (!m_audio) m_audio = GetComponentInChildren<SonavoxAudioAssist>();
  return m_audio;
}

// The group is looked up once and kept, so both ways of Init clear it: the component may serve
// another actor by then. An actor of the battle goes before the one the film brought.
Ptr<ActionLogicGroup> TLActorData::LogicGroup() {
  if (m_logicGroup) return m_logicGroup;
  if (Actor) m_logicGroup = Actor->ActionMgr ? Actor->ActionMgr->ActionGroup() : nullptr;
  else if (FixedActor && FixedActor->PreviewData)
    ActionLogicGroup::TryGet(FixedActor->PreviewData->ActorAnim->LogicName, m_logicGroup);
  return m_logicGroup;
}

Ptr<GameActionLogic> TLActorData::FindAction(const std::string& name) {
  const Ptr<ActionLogicGroup> group = LogicGroup();
  return group ? group->FindAction(name) : nullptr;
}

void TLActorData::SetActorInfo(int32_t id, bool isActor) {
  if (id >= 0 && FixedActor) FixedActor->SetActorInfo(id, isActor);
}

// ---- Taking it, and giving it back

void TLActorData::Init(bool dynamic, Ptr<TimelineTrack>) {
  // The owner has to be known before the calls below, because Renderer, and with it the forced
  // update, depends on Actor.
  const auto model = GetComponent<ActorModel>();
  if (model && model->Owner()) Actor = model->Owner();
  if (!dynamic) InitFixedActor();
  else if (Actor) InitDynamicActor();
  ToggleForceUpdate(true);
}

void TLActorData::InitFixedActor() {
  m_logicGroup = nullptr;
  if (FixedActor) FixedActor->Rebuild();
}

// Online everybody has to compute the same, and films run at their own pace: there they only draw the actor.
void TLActorData::InitDynamicActor() {
  m_logicGroup = nullptr;
  if (PvpDefine::IsOnlineMode()) return;
  // A second track on the same actor finds it already held. Reading the direction again would then
  // save the One set below instead of where the actor looked before the film.
  if (!HoldsActor()) {  // another track of the film may have it
    takenDir = Actor->DirFp();
    TrackGuid = {};
  }
  takenId = Actor->UniqueId;
  // The actor faces the positive side from here on, so a mirrored model at the end can be read as
  // a turn of the actor.
  Actor->SetDirFp(Fp::One);
  m_cacheAction = Actor->ActionMgr ? Actor->ActionMgr->CurrentActionName() : "";
  Actor->CinemaControl = true;
  if (Actor->ActionMgr) Actor->ActionMgr->ExternalStopAudioAndEffect(true);
}

// It may have died, and its object may belong to another by now.
bool TLActorData::HoldsActor() const {
  return Actor && takenId != 0 && Actor->UniqueId == takenId && Actor->ActiveState == ActorActivity::Active;
}

void TLActorData::UnInit() {
  ToggleForceUpdate(false);
  // Everything that goes through Renderer must happen before Actor is cleared at the end. Likewise
  // HandBack needs takenId, which is 0 if the actor was never taken, as in online modes.
  if (const Ptr<ActorVisualBase> renderer = Renderer()) renderer->SetLoop(false);
  m_curData = nullptr;
  DialoguePause = false;  // the next film moves the actor again
  if (HoldsActor()) HandBack();
  takenId = 0;
  Actor = nullptr;
}

void TLActorData::HandBack() {
  // TrackGuid is still empty if no track has been processed since the actor was taken. Then only
  // the old direction is restored; otherwise the actor stays where the film has left its model.
  const bool wasShown = TrackGuid != Guid();
  if (!wasShown) {
    Actor->SetDirFp(takenDir);
  } else if (Actor->ActorModel) {
    Transform& model = Actor->ActorModel->transform();
    // A film can turn the model by a negative scale. The battle keeps that in the direction
    // instead: scale.x of -1 becomes 1, and a direction of One becomes -One, so the actor looks
    // the same way as before.
    if (Vector3 scale = model.localScale(); scale.x < 0) {
      scale.x = -scale.x;
      model.SetLocalScale(scale);
      Actor->SetDirFp(-Actor->DirFp());
    }
    const Vector2 place{model.position().x, model.position().y};
    if (place != Actor->Position()) Actor->SetPosition(place);  // not by the rounding of floats
  }
  Actor->CinemaControl = false;
  if (Actor->ActionMgr) Actor->ActionMgr->ChangeAction(m_cacheAction.empty() ? "stand" : m_cacheAction);
}

void TLActorData::ToggleForceUpdate(bool on) {
  const auto skeleton = Cast<ActorVisualSkelda>(Renderer());
  if (!skeleton) return;
  // The former override is given up before a new one is made, so that at most one is held however
  // often this is called.
  m_updateHandle.Cancel();
  m_updateHandle =
      on ? skeleton->OverwriteUpdateMode(SkeletonUpdateMode::FullUpdate) : ActorVisualSkelda::UpdateOverrideHandle();
}

// ---- What it plays

void TLActorData::SetData(Ref<TLActorBehaviour> behaviour, float speed) {
  m_curData = behaviour;
  m_speed = speed;
  // Both film times begin at 0, so the first time reported counts as movement: a clip entered at
  // 0.5 seconds moves the animation to 0.5.
  m_actualTime = m_lastSetTimeFromTL = m_curSetTimeFromTL = 0;
  m_isLoop = behaviour->Loop();
  m_action = behaviour->isAction ? FindAction(behaviour->name) : nullptr;
  if (behaviour->isAction && !m_action)
    Log(LogLevel::Error, "Cinema", Format("{0} has no action {1}", gameObject().Path(), behaviour->name));
  SetAnimation();
  Show(true);
}

void TLActorData::SetTimelineTime(float time) {
  m_lastSetTimeFromTL = m_curSetTimeFromTL;
  m_curSetTimeFromTL = time;
}

// Only the sound ends here. m_curData stays, so Update goes on drawing the last clip until another
// takes over or UnInit clears it.
void TLActorData::Stop(const Guid&) {
  if (const Ptr<SonavoxAudioAssist> audio = Audio()) audio->StopSoundNormal();
}

std::string TLActorData::AnimationName() {
  if (m_curData->isAction) return m_action ? m_action->Animate : "";
  const Ptr<ActionLogicGroup> group = LogicGroup();
  // Skeletons know the animation by its plain name. Other renderers get the role's name in front:
  // role "hero" and "walk" give "hero_walk".
  if (m_curData->name.empty() || !group || Cast<ActorVisualSkelda>(Renderer())) return m_curData->name;
  return ActorResourceManager::Instance()->GetAnimationRoleName(group) + "_" + m_curData->name;
}

void TLActorData::SetAnimation() {
  const Ptr<ActorVisualBase> renderer = Renderer();
  if (!renderer) return;
  const std::string name = AnimationName();
  // Without a name, as for an action that was not found, the actor is hidden rather than left in
  // its former animation.
  renderer->SetRendererVisible(!name.empty());
  m_animTime = 0;
  if (name.empty()) return;
  renderer->SetCurrentAnimation(name, m_isLoop);
  m_animTime = renderer->GetCurrentAnimationDuration();
}

void TLActorData::Update() {
  if (m_curData && !DialoguePause) Show(RecomputeTime());
}

// Whether it has begun again: the animation, or the film went back.
bool TLActorData::RecomputeTime() {
  if (m_animTime < 0) return false;
  const float before = m_actualTime, moved = m_curSetTimeFromTL - m_lastSetTimeFromTL;
  // While the film's time moves, the animation follows it, backwards too. Only when it stands
  // still may a clip with playWhenPause go on by frame time and its own speed.
  if (moved != 0) {
    m_actualTime += moved;
    m_lastSetTimeFromTL = m_curSetTimeFromTL;
  } else if (m_curData->playWhenPause) {
    m_actualTime += FrameTime::deltaTime * m_speed;
  }
  // An animation of no length stays at 0 instead of being looped over nothing. A result below the
  // time before, by looping or by the film going back, makes Show start the sounds again.
  if (m_isLoop) m_actualTime = m_animTime > 0 ? Moxa::Util::LoopNumberClamp(m_actualTime, m_animTime) : 0;
  return before > m_actualTime;
}

void TLActorData::Show(bool hasRestarted) {
  const Ptr<ActorVisualBase> renderer = Renderer();
  if (!renderer) return;
  renderer->SetAnimationTime(m_actualTime);
  const bool isHeard = hasRestarted && m_action && m_curData->playDefaultAudio && gameObject().activeInHierarchy();
  if (isHeard) StartCoroutine(PlayDefaultAudio(m_curData, m_action));
}

// Each sound waits for the one before it.
Routine TLActorData::PlayDefaultAudio(Ref<TLActorBehaviour> clip, Ptr<GameActionLogic> action) {
  // The list is copied because the routine sleeps between sounds. Times add up: 0.5 and then 0.3
  // are heard after 0.5 and 0.8 seconds.
  for (const Ref<SonavoxAudio>& sound : List<Ref<SonavoxAudio>>(action->Audios)) {
    if (sound->Time > 0) co_await WaitSeconds(static_cast<float>(sound->Time));
    // During the wait another clip may have taken over, or the film may have ended; the remaining
    // sounds are then dropped.
    if (m_curData != clip) co_return;
    if (const Ptr<SonavoxAudioAssist> audio = Audio()) audio->PlaySound3D(sound->Cue);
  }
}

}  // namespace zarn::CustomTimeline
