/*
 * Makes the lasting object for hidden helpers on first use, and copies templates for managers that
 * live with a scene.
 */
#include "framework/core/singleton_behaviour.h"

#include "framework/asset/asset_manager.h"

namespace zarn::Moxa {

Ptr<GameObject> Core::PersistentGameObject::Instance() {
  static Ptr<GameObject> persistent;
  if (!persistent) {
    persistent = GameObject::Create("PersistentGameObject");
    NamedObject::DontDestroyOnLoad(persistent);
  }
  return persistent;
}

Ptr<GameObject> MakeShortTermObject(const std::string& path, const std::string& name) {
  // A missing template is no error: ShortTermSingleton then makes a plain object instead.
  const Ptr<GameObject> made = Asset::AssetHelper::InstantiatePrefab(path, nullptr, nullptr, Asset::AssetLogType::None);
  if (made) made->SetName(name);
  return made;
}

}  // namespace zarn::Moxa
