/*
 * Runs the callbacks of components in the phases of the main loop. Each phase first starts what
 * hasn't started yet, then runs its own list. Enter and Leave put a component on the lists and
 * take it off, guided by its flags, and the base versions of the callbacks clear those flags.
 */
#include "engine/scene/scene_frame.h"

#include <utility>

#include "engine/core/error.h"
#include "engine/scene/callback_list.h"
#include "engine/scene/destruction.h"
#include "engine/scene/scene.h"

namespace zarn {

struct SceneFrame::Lists {
  CallbackList<&Component::StartOnce> start;
  CallbackList<&Component::FixedUpdate> fixedUpdate;
  CallbackList<&Component::Update> update;
  CallbackList<&Component::LateUpdate> lateUpdate;
  CallbackList<&Component::OnGUI> gui;
};
// Initialized at compile time, so the lists are ready before any constructor of a static object
// runs.
constinit SceneFrame::Lists SceneFrame::lists;

static constexpr int afterDrawing = 1000;

static bool isThere = false;

SceneFrame::SceneFrame() {
  // The throwing constructor runs no destructor, so the flag stays set for the first one.
  if (std::exchange(isThere, true)) throw InvalidOperationError("With two of them, each frame would run twice.");
  hooks.push_back(MainLoop::AddHook(FramePhase::FixedUpdate, 0, &FixedUpdate));
  hooks.push_back(MainLoop::AddHook(FramePhase::Update, 0, &Update));
  hooks.push_back(MainLoop::AddHook(FramePhase::LateUpdate, 0, &LateUpdate));
  hooks.push_back(MainLoop::AddHook(FramePhase::Render, afterDrawing, &Gui));
  hooks.push_back(MainLoop::AddHook(FramePhase::Destruction, 0, &Destruction::EndFrame));
}

SceneFrame::~SceneFrame() {
  // The hooks are still held here, since members end after the body.
  Scene::Clear();
  isThere = false;
}

// Repeated because a Start may bring in further components, which must start before the phase runs
// its list.
void SceneFrame::Start() {
  while (lists.start.HasAdded()) lists.start.Run();
}

void SceneFrame::FixedUpdate() {
  Start();
  lists.fixedUpdate.Run();
}

void SceneFrame::Update() {
  Start();
  lists.update.Run();
}

void SceneFrame::LateUpdate() {
  Start();
  lists.lateUpdate.Run();
}

void SceneFrame::Gui() {
  Start();
  lists.gui.Run();
}

void SceneFrame::Enter(Component& component) {
  if (!component.isStarted) lists.start.Add(component);
  if (component.hasFixedUpdate) lists.fixedUpdate.Add(component);
  if (component.hasUpdate) lists.update.Add(component);
  if (component.hasLateUpdate) lists.lateUpdate.Add(component);
  if (component.hasGui) lists.gui.Add(component);
}

// Mirrors Enter. Each flag changes only together with a removal from its list, so the two agree on
// where a component stands.
void SceneFrame::Leave(Component& component) {
  if (!component.isStarted) lists.start.Remove(component);
  if (component.hasFixedUpdate) lists.fixedUpdate.Remove(component);
  if (component.hasUpdate) lists.update.Remove(component);
  if (component.hasLateUpdate) lists.lateUpdate.Remove(component);
  if (component.hasGui) lists.gui.Remove(component);
}

void Component::StartOnce() {
  // Done before Start runs: if that disables the component, Leave finds it started and doesn't
  // remove it again, and a Start that throws isn't repeated.
  SceneFrame::lists.start.Remove(*this);
  isStarted = true;
  Start();
}

// A call that arrives in one of these says that the type has no such callback.
void Component::FixedUpdate() {
  SceneFrame::lists.fixedUpdate.Remove(*this);
  // Without this, the next Enter would list the component again.
  hasFixedUpdate = false;
}
void Component::Update() {
  SceneFrame::lists.update.Remove(*this);
  hasUpdate = false;
}
void Component::LateUpdate() {
  SceneFrame::lists.lateUpdate.Remove(*this);
  hasLateUpdate = false;
}
void Component::OnGUI() {
  SceneFrame::lists.gui.Remove(*this);
  hasGui = false;
}

}  // namespace zarn
