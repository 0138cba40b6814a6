#pragma once

#include "app/ui/groups/input_action.h"
#include "engine/ui/controls/scroll_view.h"

// Let a stick scroll views, and show its prompt only while there is something to scroll.
namespace zarn {

class TriggleScrollBase : public Component {
 public:
  Ptr<ScrollView> Target;
  float MulSensitivity = 0;  // steps of a wheel for a whole move of the stick
  bool m_notTriggleInputShow = false;  // the prompt doesn't care about this one

  PROPERTY bool CanScroll() const { return canScroll; }
  void SetCanScroll(bool can) { canScroll = can; }
  PROPERTY bool NotTriggleInputShow() const { return m_notTriggleInputShow; }
  void SetNotTriggleInputShow(bool hides) { m_notTriggleInputShow = hides; }
  PROPERTY bool InputShow() const { return canScroll && !m_notTriggleInputShow; }
  void Scroll(float value);
  void checkCanScroll();

  HIDDEN void OnEnable() override { checkCanScroll(); }

 protected:
  virtual void EachFrame() { checkCanScroll(); }

 private:
  void Update() override { EachFrame(); }

  bool canScroll = false;
};

class TriggleScrollElem;

class TriggleScroll : public TriggleScrollBase {
 public:
  Ptr<AxisAction> Input;
  bool IsGroup = false;  // it scrolls the members too
  bool ShowButtonWhenCanScroll = true;

  void OnNavigationMove(float value) { m_moveVal = value; }
  void Register(Ptr<TriggleScrollElem> member);
  void Unregister(Ptr<TriggleScrollElem> member);
  void ResetInput(Ptr<AxisAction> input);

  HIDDEN void Awake() override;
  HIDDEN void OnDisable() override;

 protected:
  void EachFrame() override;

 private:
  void ShowPrompt() const;

  List<Ptr<TriggleScrollElem>> m_children;
  float m_moveVal = 0;
};

// Scrolls together with others, by the group above it.
class TriggleScrollElem : public TriggleScrollBase {
 public:
  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  Ptr<TriggleScroll> m_group;
};

}  // namespace zarn
