/*
 * Keeps a cutscene's parts in order and answers questions about them. Validate flattens the tree
 * of groups, tracks and clips into _directables, which the calls to all parts and the event names
 * rely on. Sections belong to the first DirectorGroup, and the section methods turn them into
 * times for Play or SetCurrentTime. The static methods find cutscenes by name, among those that
 * have woken or as loaded templates, and RenderCutscene steps through the whole length taking
 * pictures.
 */
#include <algorithm>

#include "app/cutscene/cutscene.h"
#include "app/cutscene/groups.h"
#include "app/cutscene/time_pointers.h"
#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "engine/gfx/graphics.h"
#include "engine/scene/scene.h"
#include "framework/asset/asset_manager.h"

// What a cutscene consists of, how others find it, and what they can ask.
namespace zarn::Vantor {
namespace {

void Complain(LogLevel level, const std::string& text) { Log(level, "Cutscene", text); }

bool Exists(const Ref<Section>& section) {
  if (!section) Complain(LogLevel::Error, "Null Section Provided");
  return static_cast<bool>(section);
}

}  // namespace

// ---- Parts

List<Ref<IDirectable>> Cutscene::children() const { return {groups.begin(), groups.end()}; }

// Rebuilds the flat list from nothing, with each parent before its children and siblings from last
// to first. Groups A and B, where B has tracks 1 and 2, give B, 2, 1, A.
void Cutscene::Validate() {
  if (_groupsRoot && _groupsRoot->transform().parent() != &transform()) _groupsRoot->transform().SetParent(&transform());
  _directables.clear();
  for (size_t i = groups.size(); i-- > 0;) Add(groups[i], nullptr);
}

void Cutscene::Add(const Ref<IDirectable>& directable, Ptr<IDirectable> parent) {
  if (!directable) return;
  _directables.push_back(directable);
  try {
    directable->Validate(this, parent);
  } catch (...) {
    Complain(LogLevel::Error, DescribeCurrentError());
  }
  // Read only after Validate, so that changes it makes to the children count. A part whose
  // Validate throws stays on the list, and its children are still added.
  const List<Ref<IDirectable>> children = directable->children();
  for (size_t i = children.size(); i-- > 0;) Add(children[i], directable);
}

Ptr<GameObject> Cutscene::groupsRoot() {
  constexpr const char* rootName = "__GroupsRoot__";
  if (_groupsRoot) return _groupsRoot;
  const Ptr<Transform> present = transform().Find(rootName);
  _groupsRoot = present ? Ptr<GameObject>(&present->gameObject()) : GameObject::Create(rootName, &transform());
  // Objects below an inactive parent are inactive in the hierarchy too, whatever their own state.
  _groupsRoot->SetActive(false);
  return _groupsRoot;
}

Ref<DirectorGroup> Cutscene::directorGroup() const {
  for (const Ref<CutsceneGroup>& group : groups) {
    if (const auto director = Cast<DirectorGroup>(group)) return Ref<DirectorGroup>(director);
  }
  return nullptr;
}

Ref<CameraTrack> Cutscene::cameraTrack() const {
  const Ref<DirectorGroup> director = directorGroup();
  if (!director) return nullptr;
  for (const Ref<CutsceneTrack>& track : director->tracks) {
    if (const auto camera = Cast<CameraTrack>(track)) return Ref<CameraTrack>(camera);
  }
  return nullptr;
}

List<Ptr<GameObject>> Cutscene::GetAffectedActors() const {
  List<Ptr<GameObject>> actors;
  for (const Ref<CutsceneGroup>& group : groups) {
    if (Cast<ActorGroup>(group)) actors.push_back(group->actor());
  }
  return actors;
}

List<float> Cutscene::GetPointerTimes() {
  if (!pointers) BuildPointers();
  List<float> times;
  for (const auto& pointer : pointers->inOrder) times.push_back(pointer->time());
  return times;
}

List<std::string> Cutscene::GetDefinedEventNames() const {
  List<std::string> names;
  // The list is filled by Validate, so before that there are no names. They come in its order,
  // last parts first, and duplicates stay.
  for (const Ref<IDirectable>& part : _directables) {
    if (const auto* event = dynamic_cast<const IEvent*>(part.Get())) names.push_back(event->EventName());
  }
  return names;
}

void Cutscene::SetGroupActorOfName(const std::string& groupName, Ptr<GameObject> newActor) {
  if (_currentTime > 0) {
    return Complain(LogLevel::Error,
                    "Setting a Group Actor is only allowed when the Cutscene is not active and is rewinded");
  }
  for (const Ref<CutsceneGroup>& group : groups) {
    const auto actors = Cast<ActorGroup>(group);
    // Only the first actor group of that name gets the new actor.
    if (!actors || actors->name() != groupName) continue;
    actors->SetActor(newActor);
    pointers = nullptr;  // without an actor its clips were left out
    return;
  }
  Complain(LogLevel::Error, Format("Actor Group with name '{0}' doesn't exist in cutscene", groupName));
}

Ref<IDirectable> Cutscene::FindElement(const std::string& path) const {
  List<Ref<IDirectable>> among = children();
  Ref<IDirectable> found;
  // Each piece of the path is looked up among the children of the element found before it. The
  // first of several equal names wins, and an element with a slash in its own name can't be
  // reached.
  for (const std::string_view part : Split(path, "/")) {
    const auto element = std::find_if(among.begin(), among.end(), [&](const auto& child) { return child->name() == part; });
    if (element == among.end()) {
      Complain(LogLevel::Warning, Format("Cutscene element path to '{0}', was not found", path));
      return nullptr;
    }
    found = *element;
    among = found->children();
  }
  return found;
}

std::string Cutscene::ToString() const { return Format("'{0}' Cutscene", name()); }

// Those that ask for nothing special also reach listeners of this cutscene.
void Cutscene::SendGlobalMessage(const std::string& message, const Any& value) {
  SendMessage(message, value);
  // An actor shared by several groups gets the message once for each of them.
  for (const Ptr<GameObject>& actor : GetAffectedActors()) {
    if (actor) actor->SendMessage(message, value);
  }
  OnGlobalMessageSend.Raise(message, value);
}

// ---- Sections

Ref<Section> Cutscene::GetSectionByName(const std::string& name) const {
  const Ref<DirectorGroup> director = directorGroup();
  return director ? director->GetSectionByName(name) : nullptr;
}

Ref<Section> Cutscene::GetSectionByUID(const std::string& UID) const {
  const Ref<DirectorGroup> director = directorGroup();
  return director ? director->GetSectionByUID(UID) : nullptr;
}

List<Ref<Section>> Cutscene::GetSections() const {
  const Ref<DirectorGroup> director = directorGroup();
  return director ? director->sections : List<Ref<Section>>();
}

List<std::string> Cutscene::GetSectionNames() const {
  List<std::string> names;
  for (const Ref<Section>& section : GetSections()) names.push_back(section->_name);
  return names;
}

Vector2 Cutscene::GetSectionStartEnd(const std::string& name) const {
  const Ref<Section> section = GetSectionByName(name);
  if (!section) return {};
  // The section came from the director group, so that group exists here. With sections at 0, 2 and
  // 5 and a length of 8, the second spans 2 to 5 and the last 5 to 8.
  const Ref<Section> next = directorGroup()->GetSectionAfter(section->_time);
  return {section->_time, next ? next->_time : _length};
}

float Cutscene::GetSectionLength(const std::string& name) const {
  const Vector2 times = GetSectionStartEnd(name);
  // A missing section gives a zero vector, so it is looked up again to tell that case from a real
  // length.
  return GetSectionByName(name) ? times.y - times.x : -1;
}

// True means that the section exists, not that it started: Play may still refuse, or only resume a
// paused run.
bool Cutscene::PlaySection(Ref<Section> section, WrapMode wrap, Callback callback) {
  if (!Exists(section)) return false;
  const Ref<Section> next = directorGroup() ? directorGroup()->GetSectionAfter(section->_time) : nullptr;
  Play(section->_time, next ? next->_time : _length, wrap, std::move(callback), PlayingDirection::Forwards);
  return true;
}

bool Cutscene::ForcePlaySection(const std::string& name) {
  // Stop also clears the pause; otherwise Play would resume the old run instead of starting the
  // section.
  if (_isActive) Stop(StopMode::Skip);
  return PlaySection(name);
}

bool Cutscene::PlayFromSection(Ref<Section> section, WrapMode wrap, Callback callback) {
  if (!Exists(section)) return false;
  Play(section->_time, _length, wrap, std::move(callback), PlayingDirection::Forwards);
  return true;
}

bool Cutscene::JumpToSection(Ref<Section> section) {
  if (!Exists(section)) return false;
  // Only the time changes; the next Sample shows it. The play window stays as it was, so a run
  // with WrapMode::Once that jumps past its end stops at the next update.
  SetCurrentTime(section->_time);
  return true;
}

void Cutscene::SkipCurrentSection() {
  const Ref<DirectorGroup> director = directorGroup();
  if (playingDirection == PlayingDirection::Forwards) {
    const Ref<Section> next = director ? director->GetSectionAfter(_currentTime) : nullptr;
    SetCurrentTime(next ? next->_time : _length);
  } else {
    // Backwards, the skip leads to the start of a section, or to 0 when none lies before.
    const Ref<Section> before = director ? director->GetSectionBefore(_currentTime) : nullptr;
    SetCurrentTime(before ? before->_time : 0);
  }
}

void Cutscene::BreakSectionLoop(bool alsoSkip) {
  const Ref<DirectorGroup> director = directorGroup();
  const Ref<Section> current = director ? director->GetSectionBefore(_currentTime) : nullptr;
  if (!current) return;
  current->BreakLoop();
  if (alsoSkip) SkipCurrentSection();
}

// Called while Sample passes the start of a section, and decides whether the one before it
// repeats. Say sections begin at 2 and 5 and the first loops: on reaching 5, if TryUpdateLoop
// agrees, the head goes back to 2 and the section at 5 isn't announced. The outer Sample then
// stores the new time as _previousTime, so playing goes on from there.
void Cutscene::HandleSection(Ref<Section> section) {
  if (!_isActive) return;
  const Ref<Section> before = directorGroup()->GetSectionBefore(section->_time);
  if (before && before->_exitMode == Section::ExitMode::Loop && before->TryUpdateLoop()) return Sample(before->_time);
  SendGlobalMessage("OnSectionReached", Any(section.Get()));
  OnSectionReached.Raise(section);
}

// ---- Finding and copying

Ptr<Cutscene> Cutscene::Find(const std::string& name) {
  const Ptr<Cutscene>* known = allSceneCutscenes.Find(name);
  // The entry may outlive its object, so the pointer is tested as well. Cutscenes that haven't
  // woken are not in the map.
  if (known != nullptr && *known) return *known;
  Complain(LogLevel::Error, Format("Cutscene of name '{0}' does not exists in the scene", name));
  return nullptr;
}

Ptr<Cutscene> Cutscene::FindFromResources(const std::string& name) {
  using namespace Moxa::Asset;
  const Ptr<GameObject> found = AssetHelper::LoadAsset<GameObject>(name, nullptr, nullptr, AssetLogType::None);
  const Ptr<Cutscene> cutscene = found ? found->GetComponent<Cutscene>() : nullptr;
  if (!cutscene) Complain(LogLevel::Warning, Format("Cutscene of name '{0}' does not exists in the Resources folder", name));
  return cutscene;
}

Ptr<Cutscene> Cutscene::Play(const std::string& name, Callback callback) {
  if (const Ptr<Cutscene> original = FindFromResources(name)) {
    const Ptr<GameObject> copy = Instantiate(&original->gameObject());
    Complain(LogLevel::Info, "Instantiating cutscene from Resources");
    // The copy lives until it stops, so one that loops stays until somebody stops it. Stop has
    // cleared _isActive by then, so OnDestroy doesn't stop it a second time. The caller gets the
    // loaded template, not this copy.
    copy->GetComponent<Cutscene>()->Play([copy, callback] {
      Destroy(copy);
      Complain(LogLevel::Info, "Instantiated Cutscene Destroyed");
      callback();
    });
    return original;
  }
  const Ptr<Cutscene> present = Find(name);
  if (present) present->Play(std::move(callback));
  return present;
}

void Cutscene::StopAllCutscenes() {
  // Stop removes the cutscene from running, and its callback may start another, so the loop walks
  // a copy.
  for (const Ptr<Cutscene>& cutscene : std::vector(running)) {
    if (cutscene && cutscene->gameObject().activeInHierarchy()) cutscene->Stop();
  }
}

// ---- Pictures of all of it

void Cutscene::RenderCutscene(int32_t width, int32_t height, int32_t frameRate, FramesCallback callback) {
  if (_isActive) {
    Complain(LogLevel::Warning, "You called RenderCutscene to an actively playing Cutscene. The cutscene will now Stop.");
    Stop();
  }
  // Without a positive rate nothing is rendered and the callback isn't called. A rate of 25 gives
  // a step of 0.04 seconds.
  if (frameRate > 0) StartCoroutine(RenderFrames(width, height, 1.0f / static_cast<float>(frameRate), std::move(callback)));
}

Routine Cutscene::RenderFrames(int32_t width, int32_t height, float step, FramesCallback callback) {
  List<Ref<Texture2D>> pictures;
  // Begins one step in, not at 0: a length of 1 with a step of 0.25 samples 0.25, 0.5, 0.75 and 1.
  // The cutscene isn't active meanwhile, so looping sections don't send it back.
  for (float time = step; time <= _length; time += step) {
    Sample(time);
    // The picture is copied only once the frame with the sampled time is finished. Without
    // graphics the list stays empty, but the callback still comes.
    co_await WaitEndOfFrame();
    Graphics* graphics = Graphics::Current();
    if (graphics != nullptr) pictures.push_back(graphics->CopyPicture(width, height));
  }
  callback(pictures);
}

}  // namespace zarn::Vantor
