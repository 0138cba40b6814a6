/*
 * Lends scene objects and takes them back for reuse, in one pool keyed by prefab path and one
 * keyed by the template's instance id. Each pool records under which key it made an instance, and
 * at release that record decides whether the object is its own and in which list it waits. Release
 * asks the pools in turn and then parks the object under m_cacheRoot; a later Get hands it out
 * still parented there.
 */
#include "framework/utility/game_object_pool.h"

#include <algorithm>

#include "engine/core/log.h"
#include "framework/asset/asset_manager.h"
#include "framework/extension/extension.h"

namespace zarn::Moxa {

template <class K> Ptr<GameObject> GameObjectPool::Pool<K>::Get(const K& key, const std::function<Ptr<GameObject>()>& make) {
  std::vector<Ptr<GameObject>>& waiting = free[key];
  if (!waiting.empty()) {
    const Ptr<GameObject> last = waiting.back();
    waiting.pop_back();
    // The object may have been destroyed while it waited; its entry is dropped then and a new one
    // is made.
    if (last) return last;
  }
  const Ptr<GameObject> made = make();
  if (made) keys.emplace(made->InstanceId(), key);
  return made;
}

template <class K> bool GameObjectPool::Pool<K>::Take(const Ptr<GameObject>& go) {
  const auto key = keys.find(go->InstanceId());
  if (key == keys.end()) return false;
  std::vector<Ptr<GameObject>>& waiting = free[key->second];
  if (std::find(waiting.begin(), waiting.end(), go) != waiting.end()) {  // two users would share it
    Log(LogLevel::Error, "GameObjectPool", go->name() + " was released already.");
    return false;
  }
  waiting.push_back(go);
  return true;
}

template <class K> void GameObjectPool::Pool<K>::Clear() {
  for (const auto& [key, waiting] : free) {
    for (const Ptr<GameObject>& go : waiting) NamedObject::Destroy(go);
  }
  free.clear();
  keys.clear();
}

Ptr<GameObject> GameObjectPool::Get(const std::string& path, Callback callback) {
  const Ptr<GameObject> go = m_prefabPool.Get(path, [&] { return Asset::AssetHelper::InstantiatePrefab(path, this); });
  // Also called with null when the prefab couldn't be made.
  callback(go);
  return go;
}

Ptr<GameObject> GameObjectPool::Get(Ptr<GameObject> commonGo, Callback callback) {
  const Ptr<GameObject> go = m_commonPool.Get(commonGo->InstanceId(), [&] {
    const Ptr<GameObject> copy = Instantiate(commonGo);
    if (copy) copy->SetName(commonGo->name());
    return copy;
  });
  callback(go);
  return go;
}

void GameObjectPool::Release(Ptr<GameObject> go, Callback callback) {
  if (!go || !(m_prefabPool.Take(go) || m_commonPool.Take(go))) return;
  callback(go);
  // The callback may have destroyed the object.
  if (go) go->transform().SetParent(m_cacheRoot, false);
}

bool GameObjectPool::IsFromPool(Ptr<GameObject> go) const {
  return go && (m_prefabPool.HasMade(*go) || m_commonPool.HasMade(*go));
}

void GameObjectPool::ClearChildren(Ptr<GameObject> go, bool immediate) {
  const Ptr<GameObjectPool> pool = Instance();
  Transform& parent = go->transform();
  // Backwards, since a released child moves away to m_cacheRoot: of three children, releasing
  // number 2 leaves 0 and 1 in place.
  for (int i = parent.childCount() - 1; i >= 0 && pool; --i) pool->Release(&parent.GetChild(i)->gameObject());
  Core::Extension::ClearChildren(*go, immediate);
}

void GameObjectPool::ReleaseCache() {
  m_prefabPool.Clear();
  m_commonPool.Clear();
}

void GameObjectPool::UninitSingleton() { ReleaseCache(); }

}  // namespace zarn::Moxa
