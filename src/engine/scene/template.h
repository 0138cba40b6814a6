#pragma once

#include <vector>

#include "engine/core/data_reader.h"
#include "engine/scene/game_object.h"

namespace zarn {

// Reads objects from authored text. What comes back wakes only when it, or a copy of it, enters a scene.
//
//   {"name": "Hero", "layer": 15, "tag": "Player", "active": false,
//    "transform": {"localPosition": [0, 1.5, 0]},              or {"$type": "RectTransform", …}
//    "components": [{"$type": "Mover", "speed": 2, "target": "@Foot"}],
//    "children": [{"name": "Foot"}, {"template": "Actor/Shadow", "name": "Shadow"}]}
//
// All of it may be left out. "@Foot" is the object of that name in the same text, or its component, as the
// field wants; "@Leg/Foot" is a Foot directly below a Leg. `template` begins with a copy of another
// template, which the reader's findAsset finds.
//
// Mistakes are left in the reader; what is wrong is left out.
Own<GameObject> ReadTemplate(const Json& data, DataReader& reader);
// The objects at the top of a scene: a list of the same. References reach through all of them.
std::vector<Own<GameObject>> ReadSceneObjects(const Json& data, DataReader& reader);

}  // namespace zarn
