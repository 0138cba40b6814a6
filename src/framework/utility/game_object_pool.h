#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/ordered_map.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa {

// Keeps scene objects that are not needed for the moment, by the path or the object that they are copies of.
// Who takes one places it, and owns it until its release.
class GameObjectPool : public Core::SingletonBehaviour<GameObjectPool> {
 public:
  using Callback = Delegate<void(Ptr<GameObject>)>;

  Ptr<Transform> m_cacheRoot;  // inactive, so that nothing below it is seen

  Ptr<GameObject> Get(const std::string& path, Callback callback = nullptr);
  Ptr<GameObject> Get(Ptr<GameObject> commonGo, Callback callback = nullptr);
  // What doesn't come from here stays as it is.
  void Release(Ptr<GameObject> go, Callback callback = nullptr);
  bool IsFromPool(Ptr<GameObject> go) const;
  // Gives back those that come from here, and destroys the others.
  static void ClearChildren(Ptr<GameObject> go, bool immediate = false);
  // Those in use stay, but don't belong to the pool any more.
  void ReleaseCache() override;

 protected:
  void UninitSingleton() override;

 private:
  // Of one kind of templates.
  template <class K> class Pool {
   public:
    Ptr<GameObject> Get(const K& key, const std::function<Ptr<GameObject>()>& make);
    bool Take(const Ptr<GameObject>& go);  // false when it hasn't made it, or has it already
    bool HasMade(const GameObject& go) const { return keys.contains(go.InstanceId()); }
    void Clear();

   private:
    std::unordered_map<int32_t, K> keys;  // of each instance, by its id
    OrderedMap<K, std::vector<Ptr<GameObject>>> free;
  };

  Pool<std::string> m_prefabPool;
  Pool<int32_t> m_commonPool;  // by the id of the template
};

}  // namespace zarn::Moxa
