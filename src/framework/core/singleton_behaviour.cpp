#include "framework/core/singleton_behaviour.h"

#include "framework/core/core_hooks.h"

namespace zarn::Moxa {

Ptr<GameObject> Core::PersistentGameObject::Instance() {
  static Ptr<GameObject> persistent;
  if (!persistent) {
    persistent = GameObject::Create("PersistentGameObject");
    NamedObject::DontDestroyOnLoad(persistent);
  }
  return persistent;
}

Ptr<GameObject> MakeShortTermObject(const std::string& className) {
  const Ptr<GameObject> made = Core::instantiatePrefab ? Core::instantiatePrefab("Singleton/ShortTerm/" + className) : nullptr;
  if (!made) return GameObject::Create(className);
  made->SetName(className + "(STS)");
  return made;
}

}  // namespace zarn::Moxa
