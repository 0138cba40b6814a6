/*
 * Leads one film from its timeline asset to bound, placed participants and back. InitBase fills
 * the maps of tracks and targets that nearly everything else looks names up in, so it has to come
 * first; InitTrack then binds, and InitPos relies on these bindings. Names tie the two together: a
 * track belongs to the target whose UniqueName it begins with. Uninit releases the components and
 * empties the maps.
 */
#include "app/cinema/cinema_control.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/cinema/cinema_camera.h"
#include "app/cinema/cinema_manager.h"
#include "app/cinema/tracks/actor_track.h"
#include "app/cinema/tracks/dialog_track.h"
#include "engine/anim/timeline/stock_tracks.h"
#include "engine/anim/timeline/timeline_director.h"
#include "engine/core/format.h"
#include "engine/core/log.h"

namespace zarn::CustomTimeline {

using TargetType = GameUtility::SpecialTargetType;

namespace {

// Null for a track without a binding, and also for a bound object that does not implement the
// interface, so callers need one test for both.
ICustomTLTrack* AsTrackData(const Ptr<Object>& bound) { return dynamic_cast<ICustomTLTrack*>(bound.Get()); }

Ptr<Transform> TransformOf(const Ptr<Object>& bound) {
  const auto item = Cast<SceneItem>(bound);
  return item ? item->GetComponent<Transform>() : nullptr;
}

}  // namespace

void CinemaControl::InitBase() {
  m_listOrderedTrack.clear();
  m_track2Info.clear();
  m_tag2Target.clear();
  // The maps are emptied before this, so nothing of an earlier call is left when there is no
  // timeline.
  if (!Director || !Director->asset) return;
  for (const Ref<TimelineTrack>& track : Director->asset->tracks) m_track2Info[track->name] = {track, track->outputKind()};
  for (const Ref<DynamicTargetInfo>& target : DynamicTargets) {
    // Every track name begins with an empty string, so an empty UniqueName would claim all tracks.
    // Of equal names the first one counts.
    if (target->UniqueName.empty() || m_tag2Target.contains(target->UniqueName)) continue;
    // A target that is not found is entered too, as null. TagOf thus still knows its tracks as
    // dynamic ones, and BindDynamic leaves them unbound.
    const Ptr<GameObject> found = m_tag2Target[target->UniqueName] =
        GameUtility::GetSpecialTarget(target->Type, target->Name, true);
    if (!found) Log(LogLevel::Warning, "Cinema", Format("{0} plays without {1}", gameObject().Path(), target->UniqueName));
  }
  // What is said depends on the others, so these come last.
  for (const auto& [name, info] : m_track2Info) m_listOrderedTrack.push_back(name);
  // Going backwards, a removal moves only entries that have been visited. The dialogue tracks end
  // up in reverse: x_dialog_dynamic, a, y_dialog_dynamic becomes a, y_dialog_dynamic,
  // x_dialog_dynamic.
  for (int32_t i = m_listOrderedTrack.Count() - 1; i >= 0; --i) {
    // Has to be a copy, as the entry is erased before its name is appended.
    const std::string name = m_listOrderedTrack[static_cast<size_t>(i)];
    if (!name.ends_with("_dialog_dynamic")) continue;
    m_listOrderedTrack.erase(m_listOrderedTrack.begin() + i);
    m_listOrderedTrack.push_back(name);
  }
}

void CinemaControl::InitTrack() {
  // A copy, so an Init that changes the list does not disturb the loop.
  const List<std::string> names = m_listOrderedTrack;
  for (const std::string& name : names) {
    if (const std::string* tag = TagOf(name)) {
      initDynamicTrack(name, std::string(*tag));
    } else if (ICustomTLTrack* data = AsTrackData(GetTrackTarget(name))) {
      // False says that the binding is the timeline's own and no target was put in.
      data->Init(false, GetTrackAssetByName(name));
    }
  }
}

// Unlike InitTrack this unbinds nothing first, so tracks that still have a target stay as they are
// and are not initialised again. The argument has no effect.
void CinemaControl::UpdateTrack(bool) {
  const List<std::string> names = m_listOrderedTrack;
  for (const std::string& name : names) {
    if (const std::string* tag = TagOf(name)) BindDynamic(name, std::string(*tag));
  }
}

// The first tag that fits wins, so no UniqueName may begin another one: with "npc" and "npc2", the
// track "npc2_anim" fits both.
const std::string* CinemaControl::TagOf(const std::string& trackName) const {
  for (const auto& [tag, target] : m_tag2Target) {
    if (trackName.starts_with(tag)) return &tag;
  }
  return nullptr;
}

void CinemaControl::initDynamicTrack(const std::string& trackName, const std::string& tag) {
  // A binding that is already there has to go first, or BindDynamic would take the track for done
  // and return.
  UnbindTrack(trackName);
  BindDynamic(trackName, tag);
}

void CinemaControl::BindDynamic(const std::string& trackName, const std::string& tag) {
  if (GetTrackTarget(trackName)) return;
  const Ptr<GameObject>* target = m_tag2Target.Find(tag);
  if (target == nullptr || !*target) return;
  BindTrack(trackName, *target);
  // The binding is read back from the director, because a track may act on a component of the
  // target and not on the object that was handed in.
  if (ICustomTLTrack* data = AsTrackData(GetTrackTarget(trackName))) data->Init(true, GetTrackAssetByName(trackName));
}

void CinemaControl::BindTrack(const std::string& trackName, Ptr<GameObject> target) {
  const TrackRelatedInfo* info = m_track2Info.Find(trackName);
  if (info == nullptr || !Director || !target) return;
  const Type* kind = info->Binding;
  // A track that acts on a component gets one added if the target has none, so that there is
  // something to bind.
  if (kind != nullptr && kind->Is(TypeOf<Component>()) && !target->GetComponent(kind)) target->AddComponent(kind);
  Director->Bind(*info->TrackAsset, target);
}

void CinemaControl::UnbindTrack(const std::string& trackName) {
  const TrackRelatedInfo* info = m_track2Info.Find(trackName);
  if (info != nullptr && Director) Director->Unbind(*info->TrackAsset);
}

const Type* CinemaControl::GetBindTargetType(const std::string& trackName) const {
  const TrackRelatedInfo* info = m_track2Info.Find(trackName);
  return info == nullptr ? nullptr : info->Binding;
}

Ptr<TimelineTrack> CinemaControl::GetTrackAssetByName(const std::string& trackName) const {
  const TrackRelatedInfo* info = m_track2Info.Find(trackName);
  return info == nullptr ? nullptr : Ptr<TimelineTrack>(info->TrackAsset);
}

Ptr<Object> CinemaControl::GetTrackTarget(const std::string& trackName) const {
  const Ptr<TimelineTrack> track = GetTrackAssetByName(trackName);
  return track && Director ? Director->Binding(*track) : nullptr;
}

void CinemaControl::SetDialogClipContent(const std::string& trackName, int32_t index, const std::string& content) {
  const Ptr<TimelineTrack> track = GetTrackAssetByName(trackName);
  // Counted from 1: index 1 is clips[0]. Anything below 1 or beyond the last clip is ignored.
  if (!track || index < 1 || index > track->clips.Count()) return;
  const auto clip = Cast<TLDialogClip>(track->clips[static_cast<size_t>(index - 1)]);
  if (clip) clip->clipTemplate->strScriptSet = content;
}

void CinemaControl::ToggleTLActorUpdatePause(bool pause) {
  for (const auto& [name, info] : m_track2Info) {
    const auto data = Cast<TLActorData>(GetTrackTarget(name));
    if (!data) continue;
    data->DialoguePause = pause;
    // The two flags are opposites: while the dialogue pauses the film's hold, the actor is not
    // under the film's control. Data that holds no actor only gets its own flag.
    if (data->HoldsActor()) data->Actor->CinemaControl = !pause;
  }
}

double CinemaControl::Play() {
  if (!Director) return 0;
  Director->Play();
  // The director counts in seconds: 2.5 becomes 2500.
  return Director->duration() * 1000;
}

void CinemaControl::Uninit() {
  for (const auto& [name, info] : m_track2Info) {
    // Guarded one by one, so a component that fails does not keep the others from being released.
    // The maps are cleared only afterwards, since finding the targets needs them.
    if (ICustomTLTrack* data = AsTrackData(GetTrackTarget(name))) Guarded([&] { data->UnInit(); });
  }
  m_listOrderedTrack.clear();
  m_track2Info.clear();
  m_tag2Target.clear();
}

void CinemaControl::OnDestroy() {
  const auto films = CinemaManager::Instance();
  // CinemaManager::End clears isPrepared before it destroys a film, so that destruction does not
  // end the film a second time.
  if (films && isPrepared) films->EndDestroyed(this);
}

// ---- Places

void CinemaControl::InitPos() {
  // Comes before initAnimTrack, which takes the places of the objects as the start of their
  // animations.
  initNodeStartPos();
  initAnimTrack();
  InitCameraRelative();
}

void CinemaControl::InitCameraRelative() {
  if (CinemaCam) CinemaCam->Init(GetTrackAssetByName(CinemaCamera::TrackName));
}

void CinemaControl::initNodeStartPos() {
  if (!CinemaPosBaseOnHero) return;
  const Vector3 player = GetPlayerPos();
  if (ContentContainer) ContentContainer->SetPosition(player);
  const Ptr<DynamicTargetInfo> hero = FirstTarget(TargetType::Player);
  if (!hero) return;
  for (const Ref<DynamicTargetInfo>& target : DynamicTargets) {
    const Ptr<GameObject>* object = m_tag2Target.Find(target->UniqueName);
    if (target->Type == TargetType::FightCameraMotor || object == nullptr || !*object) continue;
    (*object)->transform().SetPosition(player + target->EditorPrePos - hero->EditorPrePos);
  }
}

void CinemaControl::initAnimTrack() {
  for (const Ref<DynamicTargetInfo>& target : DynamicTargets) {
    if (target->Type == TargetType::FightCameraMotor) continue;
    const Ptr<Transform> start = DynamicNodeBaseTrans ? DynamicNodeBaseTrans : AnimatedBy(*target);
    if (start) SetAnimationStart(*target, start->position());
  }
}

// Does for bound tracks what InitPos did at the start, but moves what the animation acts on. The
// battle camera is not moved; its animation starts from the camera's final place instead.
void CinemaControl::UpdateCinemaPos() {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  // Without a player nothing is moved, and only the animation starts are renewed.
  const bool basedOnHero = CinemaPosBaseOnHero && battle && battle->PlayerSelf;
  Vector3 base;
  if (basedOnHero) {
    const Vector2 position = battle->PlayerSelf->Position();
    base = {position.x, position.y, 0};
    if (ContentContainer) ContentContainer->SetPosition(base);
  }
  const Ptr<DynamicTargetInfo> hero = FirstTarget(TargetType::Player);
  for (const Ref<DynamicTargetInfo>& target : DynamicTargets) {
    const Ptr<Transform> moved = target->Type == TargetType::FightCameraMotor ? nullptr : AnimatedBy(*target);
    if (!moved) continue;
    const bool isCamera = target->Type == TargetType::FightCamera;
    if (basedOnHero && hero && !isCamera) moved->SetPosition(base + target->EditorPrePos - hero->EditorPrePos);
    const Ptr<CameraDirector> camera = CameraDirector::Cur;
    SetAnimationStart(*target, isCamera && camera ? camera->FinalPos() : moved->position());
  }
}

Ptr<Transform> CinemaControl::AnimatedBy(const DynamicTargetInfo& target) const {
  return TransformOf(GetTrackTarget(target.UniqueName + "_anim"));
}

void CinemaControl::SetAnimationStart(const DynamicTargetInfo& target, Vector3 otherwise) const {
  const auto track = Cast<AnimationTrack>(GetTrackAssetByName(target.UniqueName + "_anim"));
  // Only relative animations are shifted; the others keep the position their track has.
  // DynamicNodeBaseTrans goes before the place that was passed in.
  if (track && target.AnimRelative) track->position = DynamicNodeBaseTrans ? DynamicNodeBaseTrans->position() : otherwise;
}

Ptr<DynamicTargetInfo> CinemaControl::FirstTarget(TargetType type) const {
  for (const Ref<DynamicTargetInfo>& target : DynamicTargets) {
    if (target->Type == type) return target;
  }
  return nullptr;
}

// Without such a target this is the origin, which a caller cannot tell from a target authored
// there.
Vector3 CinemaControl::GetPreCameraPosition() const {
  const Ptr<DynamicTargetInfo> camera = FirstTarget(TargetType::FightCamera);
  return camera ? camera->EditorPrePos : Vector3();
}

Vector3 CinemaControl::GetPrePlayerPosition() const {
  const Ptr<DynamicTargetInfo> player = FirstTarget(TargetType::Player);
  return player ? player->EditorPrePos : Vector3();
}

Vector3 CinemaControl::GetPlayerPos() const {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  return player && player->gameObject() ? player->gameObject()->transform().position() : Vector3();
}

Vector3 CinemaControl::GetPlayer2Pos() const {
  if (!BattleBase::Cur) return {};
  const List<Ptr<PlayerObj>>& players = BattleBase::Cur->GetAllMainPlayersForDualMode(true);
  // The origin too when there is only one player or the second has no object yet.
  return players.size() > 1 && players[1]->gameObject() ? players[1]->gameObject()->transform().position() : Vector3();
}

List<std::string> CinemaControl::GetDynamicNpcTags() const {
  List<std::string> tags;
  for (const Ref<DynamicTargetInfo>& target : DynamicTargets) {
    if (target->Type == TargetType::Npc) tags.push_back(target->Name);
  }
  return tags;
}

// Any state but Playing is resumed, not only a paused one. The director must not be null.
int32_t TimelineExtension::ToggleState(Ptr<TimelineDirector> director) {
  if (director->state() == TimelineState::Playing) director->Pause();
  else director->Resume();
  return static_cast<int32_t>(director->state());
}

}  // namespace zarn::CustomTimeline
