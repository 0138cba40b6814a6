#pragma once

#include "engine/ui/rect_transform.h"

// Layout finds sizes from content: elements say how much room they want, controllers hand it out.
//
// A rebuild asks for widths (children first), hands them out (parents first), then does the same with heights.
// It covers an object and what is below it as far as there are elements and controllers without a gap.
namespace zarn {

// What an object wants on one axis. `flexible` is its share of the room that is left over.
struct LayoutExtent {
  float min = 0;
  float preferred = 0;
  float flexible = 0;
};

class ILayoutElement {
 public:
  virtual ~ILayoutElement() = default;
  virtual void CalculateLayoutInputHorizontal() {}  // computes what the others answer
  virtual void CalculateLayoutInputVertical() {}
  // Negative: no opinion.
  virtual float MinSize(int /*axis*/) const { return -1; }
  virtual float PreferredSize(int /*axis*/) const { return -1; }
  virtual float FlexibleSize(int /*axis*/) const { return -1; }
  virtual int LayoutPriority() const { return 0; }
};

class ILayoutController {
 public:
  virtual ~ILayoutController() = default;
  virtual void SetLayoutHorizontal() = 0;
  virtual void SetLayoutVertical() = 0;
};
class ILayoutSelfController : public ILayoutController {};  // of its own size; has its turn before the others
class ILayoutGroup : public ILayoutController {};           // of its children

class ILayoutIgnorer {
 public:
  virtual ~ILayoutIgnorer() = default;
  virtual bool IgnoresLayout() const = 0;
};

class Layout {
 public:
  // What the enabled elements of an object want, all together. The highest priority with an opinion decides,
  // among equal ones the largest value; without any it is 0. The preferred size is at least the minimum.
  static LayoutExtent Measure(const RectTransform& node, int axis);
  static float Min(const RectTransform& node, int axis) { return Measure(node, axis).min; }
  static float Preferred(const RectTransform& node, int axis) { return Measure(node, axis).preferred; }
  static float Flexible(const RectTransform& node, int axis) { return Measure(node, axis).flexible; }
  // The preferred size without regard to the minimum, for elements that derive their minimum from it.
  static float PreferredAlone(const RectTransform& node, int axis);

  // Something has changed: the topmost group that depends on it is rebuilt in this frame's layout, once.
  static void MarkForRebuild(const RectTransform& node);
  static void RebuildImmediate(RectTransform& node);
  HIDDEN static void OnChildToggled(const RectTransform& child);  // it was activated or deactivated

  // Rebuilds what is marked, from top to bottom. What is marked meanwhile has its turn too, but nothing has
  // a second one before the next call.
  HIDDEN static void Flush();
  // Whether a running rebuild has yet to place what is in the node on this axis: then its new size needs no
  // other rebuild.
  HIDDEN static bool IsStillToCome(const RectTransform& node, int axis);
};

}  // namespace zarn
