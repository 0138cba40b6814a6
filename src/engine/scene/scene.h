#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "engine/scene/game_object.h"

namespace zarn {

// A set of objects that come and go together. One scene is active; besides it there are only the objects
// that are kept from scene to scene.
class Scene final : public NamedObject {
 public:
  explicit Scene(std::string name) : NamedObject(std::move(name)) {}

  // There always is one: at first an empty scene without a name.
  static Ptr<Scene> Active();

  // Loads a scene and lets it take the place of the active one, in a later frame. Fails when there is none
  // of that name; the active one then stays.
  static Task<> Load(std::string name);
  // Finds the objects of a scene. The room that knows where scenes are stored sets it.
  HIDDEN static inline std::function<Task<>(std::string name, std::vector<Own<GameObject>>& objects)> source;
  // The same at once, with objects that are at hand.
  HIDDEN static void Replace(std::string name, std::vector<Own<GameObject>> objects);

  // Brings the object, with its whole tree, from those that are kept back into the active scene.
  static void MoveToActive(Ptr<GameObject> object) { Active()->TakeTree(*object); }

  // Raised by each change, in this order, with the names of the scenes. The new objects wake before `Loaded`.
  static inline Event<std::string> Unloaded;
  static inline Event<std::string, std::string> ActiveChanged;  // old, new
  static inline Event<std::string> Loaded;

  // The objects at the top, in their order.
  std::vector<Ptr<GameObject>> GetRootGameObjects() const;

  // Calls a callback on every component of every active object, disabled ones too.
  template <class... P, class... A> HIDDEN static void NotifyAll(void (Component::*callback)(P...), A&&... arguments) {
    for (const Ptr<Component>& component : ActiveComponents()) {
      if (component) component->Guarded([&] { ((*component).*callback)(arguments...); });
    }
  }

  // Ends all scenes and everything that is kept, and forgets the listeners. For the end of the program and
  // of a test.
  static void Clear();

 private:
  friend class GameObject;
  friend class NamedObject;
  friend class TemplateReader;

  using Visitor = std::function<bool(GameObject&)>;

  static Scene& Kept();
  static Ptr<GameObject> FindObject(std::string_view path);
  static bool Visit(const std::vector<Own<GameObject>>& objects, const Visitor& visit);
  // Shows all loaded objects, the active scene first, until `visit` answers true.
  static void VisitObjects(const Visitor& visit);
  static std::vector<Ptr<Component>> ActiveComponents();

  void Add(Own<GameObject> root);
  void TakeTree(GameObject& object);
  void Close();

  std::vector<Own<GameObject>> roots;
  bool isClosing = false;  // what is created meanwhile stays asleep and ends with it
};

}  // namespace zarn
