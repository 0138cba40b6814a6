/*
 * Fills a parent with copies of template objects and reuses children before making more. One list
 * keeps its items in an array whose first m_ActiveCount entries are in use; growing shows the next
 * hidden entry or makes a copy, shrinking hides from the end. The other works on the children
 * themselves, found by name or by number. Both look for their template again before making copies,
 * so they can be used before their own Awake.
 */
#include "app/ui/layout/template_lists.h"

#include <algorithm>

#include "engine/core/format.h"

namespace zarn::Moxa::UI {

void UIList::Awake() {
  FindTemplate();
  // Without a template the authored items all count as in use. With one, the count is left alone,
  // as items may have been made before Awake.
  if (!DuplicateFrom) m_ActiveCount = ListObj.Count();
  if (DuplicateFrom) DuplicateFrom->SetActive(false);
}

void UIList::FindTemplate() {
  if (ListObj.empty() && !DuplicateFrom && transform().childCount() > 0)
    DuplicateFrom = &transform().GetChild(0)->gameObject();
}

Ptr<GameObject> UIList::Get(int32_t index) const {
  return index >= 0 && index < std::min(m_ActiveCount, ListObj.Count()) ? ListObj[index] : nullptr;
}

int32_t UIList::IndexOf(Ptr<SceneItem> item) const {
  const Ptr<GameObject> object = item ? &item->gameObject() : nullptr;
  for (int32_t i = 0; object && i < m_ActiveCount; ++i) {
    if (Get(i) == object) return i;
  }
  return -1;
}

bool UIList::ShowOneMore() {
  if (m_ActiveCount < ListObj.Count()) {
    if (const Ptr<GameObject> hidden = ListObj[m_ActiveCount]) hidden->SetActive(true);
    // Counts up even if the entry is null; otherwise the loop in Duplicate would never get past
    // it.
    ++m_ActiveCount;
    return true;
  }
  FindTemplate();  // whoever uses the list may wake before it
  if (!DuplicateFrom) return false;
  const Ptr<GameObject> item = NamedObject::Instantiate(DuplicateFrom, &transform());
  item->SetName(Format(GameObjectNameFormat, DuplicateFrom->name(), m_ActiveCount));
  item->SetActive(true);
  ListObj.push_back(item);
  m_ActiveCount = ListObj.Count();
  return true;
}

// With 5 items made and 3 in use, a count of 7 shows 2 and makes 2. Without a template it stops at
// what exists, so the count reached can be lower than asked.
void UIList::Duplicate(int32_t count) {
  count = std::max(count, 0);
  while (m_ActiveCount < count && ShowOneMore()) {
  }
  while (m_ActiveCount > count) {
    if (const Ptr<GameObject> last = Last()) last->SetActive(false);
    --m_ActiveCount;
  }
  if (TailObject) TailObject->transform().SetAsLastSibling();
}

Ptr<GameObject> UIList::DuplicateAppendOne() {
  Duplicate(m_ActiveCount + 1);
  return Last();
}

void UIList::DestroyAllHiddenChild() {
  // Goes backwards so that a removal doesn't shift entries still to be visited. It judges by
  // activeSelf, so an item in use that was hidden from outside goes too.
  for (int32_t i = ListObj.Count(); i-- > 0;) {
    const Ptr<GameObject> item = ListObj[i];
    if (item && item->activeSelf()) continue;
    ListObj.RemoveAt(static_cast<size_t>(i));
    if (item) NamedObject::Destroy(item);
  }
  m_ActiveCount = ListObj.Count();
}

// Whoever uses the list may wake before it.
void UIDynamicList::FindTemplates() {
  if (ListTemplate.empty() && transform().childCount() > 0) ListTemplate.push_back(&transform().GetChild(0)->gameObject());
  std::erase_if(ListTemplate, [](const Ptr<GameObject>& entry) { return !entry; });
}

Ptr<GameObject> UIDynamicList::FindTemplate(const std::string& name) const {
  for (const Ptr<GameObject>& entry : ListTemplate) {
    if (entry && (name.empty() || entry->name() == name)) return entry;
  }
  return nullptr;
}

Ptr<GameObject> UIDynamicList::Make(const Ptr<GameObject>& original) {
  const Ptr<GameObject> made = NamedObject::Instantiate(original, &transform());
  // The copy needs the template's exact name, since SetChildren and GetTransform find children by
  // it.
  made->SetName(original->name());
  return made;
}

void UIDynamicList::SetChildren(const List<std::string>& names) {
  if (names.empty()) return;
  FindTemplates();
  List<Ptr<GameObject>> present;
  for (int i = 0; i < transform().childCount(); ++i) {
    present.push_back(&transform().GetChild(i)->gameObject());
    present.back()->SetActive(false);
  }
  int place = 0;
  // Each child found leaves the list, so a name given twice needs a second child or a new copy.
  // Names with neither child nor template are skipped and use up no place.
  for (const std::string& name : names) {
    const auto found =
        std::find_if(present.begin(), present.end(), [&](auto& child) { return child && child->name() == name; });
    Ptr<GameObject> child;
    if (found != present.end()) {
      child = *found;
      present.erase(found);
    } else if (const Ptr<GameObject> original = name.empty() ? nullptr : FindTemplate(name)) {
      child = Make(original);
    } else {
      continue;
    }
    child->SetActive(true);
    child->transform().SetSiblingIndex(place++);
  }
}

// Counts all children, whatever their names: from 2, a count of 5 makes 3 and returns true; a
// count of 1 then hides 4 and returns false. Without a matching template nothing changes.
bool UIDynamicList::SetSize(int32_t count, const std::string& templateName) {
  FindTemplates();
  const Ptr<GameObject> original = FindTemplate(templateName);
  if (!original) return false;
  const int before = transform().childCount();
  for (int i = before; i < count; ++i) Make(original);
  for (int i = 0; i < transform().childCount(); ++i) transform().GetChild(i)->gameObject().SetActive(i < count);
  return before < count;
}

Ptr<Transform> UIDynamicList::GetTransform(const std::string& name, int32_t i) const {
  for (int index = 0; index < transform().childCount(); ++index) {
    const Ptr<Transform> child = transform().GetChild(index);
    // The countdown runs only on a matching name, and hidden children count too.
    if (child->name() == name && i-- == 0) return child;
  }
  return nullptr;
}

}  // namespace zarn::Moxa::UI
