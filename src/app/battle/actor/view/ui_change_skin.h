#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/scene/component.h"

namespace zarn {
class ActorVisualSkelda;
}

namespace zarn::Moxa::UI {

// Dresses a player for a look: one skin of each group, all together. "None" adds nothing.
class UIChangeSkin : public Component {
 public:
  List<List<std::string>> skinGroup;
  List<int32_t> skinIndex;  // the chosen one of each group
  UNSAVED Ptr<ActorVisualSkelda> actorVisualSkelda;
  int32_t SkinGroupCount = 3;

  void SetData(const std::string& name);  // whom it dresses
  void ChangeSkin(int32_t group, int32_t step);  // before the first comes the last
  std::string GetCurentSkinName(int32_t group) const;
};

}  // namespace zarn::Moxa::UI
