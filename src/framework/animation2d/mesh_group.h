#pragma once

#include "framework/asset/asset_reference.h"

namespace zarn::Moxa::Animation2DEditor {

// The meshes of an animation's frames lie together under one of these.
class MeshGroup : public Core::AssetSet<MeshGroup> {};

}  // namespace zarn::Moxa::Animation2DEditor
