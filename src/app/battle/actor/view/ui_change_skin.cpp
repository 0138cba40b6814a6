/*
 * Steps through the skins of a group and sends the chosen names of the groups together to the
 * visual found by SetData. Without such a visual the choice still changes, but nobody is dressed.
 */
#include "app/battle/actor/view/ui_change_skin.h"

#include <algorithm>

#include "app/battle/actor/view/actor_visual_skelda.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::UI {

void UIChangeSkin::SetData(const std::string& name) {
  const Ptr<GameObject> player = GameObject::Find("Player:" + name + ";" + name);
  actorVisualSkelda = player ? player->GetComponentInChildren<ActorVisualSkelda>() : nullptr;
}

std::string UIChangeSkin::GetCurentSkinName(int32_t group) const { return skinGroup[group][skinIndex[group]]; }

void UIChangeSkin::ChangeSkin(int32_t group, int32_t step) {
  const int32_t count = skinGroup[group].Count();
  if (count == 0) return;
  const int64_t next = static_cast<int64_t>(skinIndex[group]) + step;
  // With 3 skins, 2 + 1 gives 0 and 0 - 1 gives 2; each negative sum lands on the last skin,
  // however large the step.
  skinIndex[group] = next < 0 ? count - 1 : static_cast<int32_t>(next % count);
  if (!actorVisualSkelda) return;
  List<std::string> names;
  for (int32_t i = 0; i < std::min(SkinGroupCount, skinGroup.Count()); ++i) {
    if (skinGroup[i].empty()) continue;
    std::string name = GetCurentSkinName(i);
    if (name != "None") names.push_back(std::move(name));
  }
  actorVisualSkelda->UISetMixSkin(names);
}

}  // namespace zarn::Moxa::UI
