#pragma once

#include <functional>
#include <string>

#include "engine/scene/game_object.h"

// What the managers' frame needs of the asset manager, which is one of them. Filled when that starts;
// until then there are no assets.
namespace zarn::Moxa::Core {

inline std::function<Ptr<GameObject>(const std::string& path)> instantiatePrefab;
inline std::function<void(const std::string& path)> preloadPrefab;

}  // namespace zarn::Moxa::Core
