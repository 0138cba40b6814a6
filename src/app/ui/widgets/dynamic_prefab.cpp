/*
 * Creates the child on enabling, from the template or else the path, and by default removes it on
 * disabling.
 */
#include "app/ui/widgets/dynamic_prefab.h"

#include "engine/ui/rect_transform.h"
#include "framework/extension/extension.h"
#include "host/utility/extension.h"

namespace zarn::Moxa::UI {

void DynamicPrefab::OnEnable() {
  // A path of a single character counts as none; from longer ones the slash is cut off.
  if (m_prefab) m_instance = Core::Extension::AddChild(gameObject(), m_prefab);
  else if (m_prefabPath.size() > 1) m_instance = zarn::Extension::AddChild(&transform(), m_prefabPath.substr(1), nullptr);
  const Ptr<RectTransform> rect = m_instance && ShadowTransform ? RectOf(*m_instance) : nullptr;
  if (rect) rect->SetPlace({0, 0}, {1, 1}, rect->anchoredPosition(), {0, 0});
}

void DynamicPrefab::OnDisable() {
  if (m_instance && DestroyWhenDisabled) NamedObject::DestroyImmediate(std::exchange(m_instance, nullptr));
}

}  // namespace zarn::Moxa::UI
