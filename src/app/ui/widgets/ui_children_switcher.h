#pragma once

#include <array>
#include <string>

#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace zarn::Moxa::UI {

// Gives the objects below it the look of one of several states.
class UIChildrenSwitcher : public Component {
 public:
  static constexpr int32_t MaxStateNum = 16;
  enum class SwitchType : int32_t {
    active = 0,
    color = 1,
    scale = 2,
    pos = 3,
    rectSizeDelta = 4,
    textAlignment = 5,
    height = 6,
    width = 7,
    locale = 9,
    alpha = 10,
  };
  struct StateType {
    std::array<std::string, MaxStateNum> Types;  // the states' names
  };
  struct ChildState {
    std::string Path;
    UIChildrenSwitcher::SwitchType SwitchType = UIChildrenSwitcher::SwitchType::active;
    std::array<std::string, MaxStateNum> SData;  // the value in each state
    UNSAVED Ptr<Transform> ChildCached;
  };

  List<ChildState> StateList;
  StateType MyStateType;
  int32_t StateCount = 2;
  bool AutoProcToggleEvent = true;  // follows a toggle beside it
  bool SetStateOnlyDifferentWithLastState = false;
  std::string Desc;

  PROPERTY int32_t LastState() const { return m_LastState; }
  void SetState(const std::string& name);
  void SetState(int32_t index);
  void OnCheck();  // the toggle beside it: on is state 1
  int32_t ActiveTargetIndex(const std::string& name) const;  // the first state in which that child is seen; -1: none
  void SetDefaultChildState(ChildState& state) const;

  static std::string Color2String(Color color);
  static Color String2Color(const std::string& text);  // white when it is no colour
  static int32_t String2TextAligment(const std::string& text);

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void OnToggle(bool) { OnCheck(); }
  void Apply(ChildState& state, const std::string& value) const;

  int32_t m_LastState = -1;
};

}  // namespace zarn::Moxa::UI
