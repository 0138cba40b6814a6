/*
 * Holds the active scene and the one for kept objects, and exchanges the active one. Load fetches
 * the new objects and hands them to Replace in a later frame; Replace closes the old scene, puts a
 * new one in its place and wakes the objects in it. Searches go through the trees of both scenes.
 */
#include "engine/scene/scene.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "engine/scene/destruction.h"

namespace zarn {
namespace {

Own<Scene>& ActiveScene() {
  static Own<Scene> scene(new Scene(""));
  return scene;
}

// A listener that fails doesn't keep a scene from coming.
template <class... A> void Raise(const Event<A...>& notice, const A&... names) {
  try {
    notice.Raise(names...);
  } catch (...) {
    Log(LogLevel::Error, "Scene", "a listener to scene changes failed: " + DescribeCurrentError());
  }
}

}  // namespace

Ptr<Scene> Scene::Active() { return ActiveScene(); }

Scene& Scene::Kept() {
  static Own<Scene> kept(new Scene("DontDestroyOnLoad"));
  return *kept;
}

Task<> Scene::Load(std::string name) {
  if (!source) throw InvalidOperationError("nobody knows where scenes are stored: " + name);
  std::vector<Own<GameObject>> objects;
  co_await source(name, objects);
  co_await WaitNextFrame();  // the caller may be a component that ends with its scene
  Replace(std::move(name), std::move(objects));
}

void Scene::Replace(std::string name, std::vector<Own<GameObject>> objects) {
  const std::string before = Active()->name();
  // Closed before the exchange, so code that runs while the objects end still finds their scene
  // active.
  Active()->Close();
  Own<Scene> old = std::exchange(ActiveScene(), Own<Scene>(new Scene(name)));
  old->End();
  Destruction::Bury(std::move(old));
  Raise(Unloaded, before);
  Raise(ActiveChanged, before, name);

  const Ptr<Scene> scene = Active();
  std::vector<Ptr<GameObject>> entering;
  // All objects are added before the first one wakes, so that one can find the others while
  // waking. The check in the second loop skips those destroyed in the meantime.
  for (Own<GameObject>& object : objects) {
    entering.push_back(object);
    scene->Add(std::move(object));
  }
  for (const Ptr<GameObject>& object : entering) {
    if (object) object->RefreshActivity();
  }
  Raise(Loaded, name);
}

void Scene::Add(Own<GameObject> root) {
  root->ownScene = this;
  roots.push_back(std::move(root));
}

void Scene::Close() {
  isClosing = true;
  auto isLeft = [](const Own<GameObject>& root) { return !root->isDying; };
  // Ending a root can change `roots`, so each round searches from the front again. Roots that are
  // already dying are passed over, or the loop might not end.
  for (auto next = roots.begin(); next != roots.end(); next = std::find_if(roots.begin(), roots.end(), isLeft)) {
    (*next)->DestroyNow();
  }
}

void Scene::Clear() {
  Unloaded.Clear();
  ActiveChanged.Clear();
  Loaded.Clear();
  Replace("", {});
  Kept().Close();
  // Replace makes a new active scene, but this one is used again and must be open for later
  // objects.
  Kept().isClosing = false;
  Destruction::EndFrame();
}

std::vector<Ptr<GameObject>> Scene::GetRootGameObjects() const { return {roots.begin(), roots.end()}; }

void Scene::TakeTree(GameObject& object) {
  GameObject& root = object.transform().root()->gameObject();
  if (root.ownScene != this) Add(root.TakeOut());
}

// An object comes before its children. True ends the walk at every level, and VisitObjects then
// leaves out the kept scene.
bool Scene::Visit(const std::vector<Own<GameObject>>& objects, const Visitor& visit) {
  return std::any_of(objects.begin(), objects.end(),
                     [&](auto& object) { return visit(*object) || Visit(object->children, visit); });
}

void Scene::VisitObjects(const Visitor& visit) { Visit(Active()->roots, visit) || Visit(Kept().roots, visit); }

Ptr<GameObject> Scene::FindObject(std::string_view path) {
  Ptr<GameObject> found;
  VisitObjects([&](GameObject& object) {
    // An inactive match is remembered while the walk goes on; after that only an active one
    // counts, which takes its place and ends the walk.
    if ((found && !object.isActive) || !object.IsCalled(path)) return false;
    found = &object;
    return object.isActive;
  });
  return found;
}

// The result is a list of its own, so callbacks may change the trees while NotifyAll goes through
// it.
std::vector<Ptr<Component>> Scene::ActiveComponents() {
  std::vector<Ptr<Component>> active;
  VisitObjects([&](GameObject& object) {
    if (object.isActive) active.insert(active.end(), object.components.begin(), object.components.end());
    return false;
  });
  return active;
}

}  // namespace zarn
