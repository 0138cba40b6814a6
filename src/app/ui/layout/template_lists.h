#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::UI {

// Items made from one template. Those that are too many are hidden, and come back before new ones are made.
class UIList : public Component {
 public:
  Ptr<GameObject> DuplicateFrom;  // by default the first child
  List<Ptr<GameObject>> ListObj;  // those in use come first
  std::string GameObjectNameFormat = "{0}{1:D3}";  // of the template's name and the item's number
  Ptr<GameObject> TailObject;     // stays behind the items

  PROPERTY int32_t Count() const { return m_ActiveCount; }
  PROPERTY Ptr<GameObject> Last() const { return Get(m_ActiveCount - 1); }
  Ptr<GameObject> Get(int32_t index) const;  // null beyond those in use
  int32_t IndexOf(Ptr<SceneItem> item) const;  // -1 for what isn't in use; a component stands for its object

  void Duplicate(int32_t count);
  Ptr<GameObject> DuplicateAppendOne();
  void DestroyAllHiddenChild();
  void OnHierarchyBtnClick() {}  // for authors

  HIDDEN void Awake() override;

 private:
  void FindTemplate();
  bool ShowOneMore();

  int32_t m_ActiveCount = 0;
};

// Children by name, each made from the template of that name.
class UIDynamicList : public Component {
 public:
  List<Ptr<GameObject>> ListTemplate;  // by default the first child

  void SetChildren(const List<std::string>& names);
  // Shows so many children; whether some had to be made. Without a name, they are made from the first template.
  bool SetSize(int32_t count, const std::string& templateName = "");
  Ptr<Transform> GetTransform(const std::string& name, int32_t i) const;  // the one after i others of that name

  HIDDEN void Awake() override { FindTemplates(); }

 private:
  void FindTemplates();
  Ptr<GameObject> FindTemplate(const std::string& name) const;
  Ptr<GameObject> Make(const Ptr<GameObject>& original);
};

}  // namespace zarn::Moxa::UI
