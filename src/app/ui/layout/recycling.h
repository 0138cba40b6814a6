#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/core/delegate.h"
#include "engine/core/routine.h"
#include "engine/ui/controls/scroll_view.h"

namespace zarn::Moxa::UI {

// A list of any length with few children: each shows an item that is in view, and the next one when that has left.
class ILayoutGroupCycle {
 public:
  virtual ~ILayoutGroupCycle() = default;
  virtual void SetSize(uint32_t count) = 0;
  virtual void Populate() = 0;
  // Where an item stands in the list's space, also when no child shows it; nothing for items that don't exist.
  virtual std::optional<Rect> GetCellRect(int32_t index) const = 0;
};

using OnPopulateChild = Delegate<void(Ptr<GameObject> gameObject, int32_t index)>;
using OnJumpItemEnd = Delegate<void(int32_t dataIndex)>;

// The children of such a list. Item k is shown by slot k modulo their number. What changes is noted, and shown by
// Apply once in a frame.
class HIDDEN RecycledViews {
 public:
  using Children = std::vector<Ptr<RectTransform>>;

  void SetCount(size_t count);  // another number of children: all is forgotten
  void Forget();
  int First() const { return first; }  // the first item shown; -1: none

  // Shows the items from `start` on. `place(child, item)` puts those in their cells that show another item than
  // before, or else all of them.
  template <class F> void ShowFrom(int start, int size, const Children& children, bool onlyChanged, F&& place) {
    first = start;
    const int count = static_cast<int>(slots.size());
    for (int i = 0; i < count; ++i) {
      const int item = start + i;
      const auto index = static_cast<size_t>(item % count);
      Slot& slot = slots[index];
      if (item >= size) {
        if (slot.item < 0 || slot.item >= size) Note(slot.isShown, false);
        continue;
      }
      if (children[index] && !(onlyChanged && slot.item == item)) place(*children[index], item);
      if (slot.item != item) {
        slot.item = item;
        slot.isFilled = false;
        hasNews = true;
      }
      Note(slot.isShown, true);
    }
  }

  // Activates, deactivates and fills. The callback may change the list.
  void Apply(const Children& children, const OnPopulateChild& fill);

 private:
  struct Slot {
    int item = -1;
    bool isShown = false;
    bool isFilled = true;
  };
  void Note(bool& shown, bool value) {
    hasNews = hasNews || shown != value;
    shown = value;
  }

  std::vector<Slot> slots;
  int first = -1;
  bool hasNews = false;
};

// What the recycling lists do alike with the scroll view around them.
struct HIDDEN ListScroll {
  // The nearest one, for a list that names none. It hides the children: they come back with their items.
  static Ptr<ScrollView> Enter(const Component& list, Ptr<ScrollView> scroll, const std::string& className);
  static Ptr<RectTransform> ViewOf(const Ptr<ScrollView>& scroll);
  // How much of the list is out of view.
  static float Hidden(const RectTransform& list, const Ptr<ScrollView>& scroll, int axis);
  // Brings the far edge of an item to that of the view, unless everything is in view. Distances from the list's upper left.
  static void BringIntoView(const Ptr<ScrollView>& scroll, int axis, float itemEnd, float listEnd);
  // Jumps when the list is laid out, and reports a frame later.
  static Routine JumpLater(std::function<bool()> isReady, std::function<void()> jump, std::function<void()> report);
};

}  // namespace zarn::Moxa::UI
