/*
 * Picks the object whose CanvasGroup an effect fades: the set target first, then the named window,
 * or the root canvas if no name is given.
 */
#include "app/ui/window/canvas_group_tinter.h"

#include "app/render/animation/object_interpolators.h"
#include "app/ui/window/ui_manager.h"
#include "engine/ui/canvas_group.h"

namespace zarn::Moxa::VFX {

Ptr<NamedObject> CanvasGroupTinter::FindTarget() {
  Ptr<GameObject> faded = Target;
  const auto windows = UI::UIManager::Instance();
  if (!faded && windows) {
    const Ptr<Component> found =
        WindowName.empty() ? Ptr<Component>(windows->CanvasRoot()) : windows->FindWindow(WindowName);
    if (found) faded = &found->gameObject();
  }
  // Adds the group if the object has none; null if no object was found.
  return faded ? faded->GetOrAddComponent<CanvasGroup>() : nullptr;
}

Ref<VFXInterpolator::InterpolatorBase> CanvasGroupTinter::CustomAddFunction() {
  return MakeRef<VFXInterpolator::CanvasGroupAlphaInterpolator>();
}

}  // namespace zarn::Moxa::VFX
