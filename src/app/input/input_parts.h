#pragma once

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"
#include "engine/scene/vectors.h"
#include "host/commands/input_cmd.h"

// Parts of the interface that the input manager works with. They are components or windows.
namespace zarn {

// A piece of the interface that takes input while it is the current one.
class IInputGroup {
 public:
  virtual ~IInputGroup() = default;

  // By player, then by action. With `updateStatusOnly` nothing happens but that states are kept up to date.
  virtual void HandleButtonAction(int32_t playerId, int32_t actionId, bool isPressed, bool updateStatusOnly) = 0;
  virtual void HandleAxisAction(const OrderedMap<int32_t, float>& player1, const OrderedMap<int32_t, float>& player2,
                                bool updateStatusOnly) = 0;
  virtual void ProcessNavigation(bool updateStatusOnly) = 0;  // after these, once a frame
  virtual void ResetActionStatus() = 0;                       // when another group takes its place
  virtual int32_t CompareTo(const IInputGroup& other) const = 0;  // the last one in this order is the current one
};

// The controls on the touch screen.
class ITouchInput {
 public:
  struct Press {
    InputCmd command = InputCmd::None;
    bool isPressed = false;
  };
  struct Presses {
    List<Press> changes;      // since they were taken last, in their order
    bool isAnyHeld = false;
  };

  virtual ~ITouchInput() = default;

  HIDDEN virtual bool IsOpen() const = 0;
  virtual bool TrySyncDirection(Vector2 direction) = 0;  // of the device's stick; false while a finger gives one
  PROPERTY virtual Vector2 Direction() const = 0;
  HIDDEN virtual Presses TakePresses() = 0;
};

// The bar that shows what the controls do.
class IInstructions {
 public:
  virtual ~IInstructions() = default;

  virtual void UpdateInputGroup(Ptr<IInputGroup> group) = 0;  // null: nobody takes input
  virtual void SetVisible(bool isVisible) = 0;
  virtual void SetExclusivePlayer(int32_t playerId) = 0;
  virtual void ResetExclusivePlayer() = 0;
};

// Marks what is selected.
class IVirtualPointer {
 public:
  virtual ~IVirtualPointer() = default;

  virtual void AttachTo(Ptr<IInputGroup> group) = 0;
  virtual void DetachFrom(Ptr<IInputGroup> group) = 0;
  virtual void PlayClickEffect(Ptr<IInputGroup> group) = 0;
  virtual void SetVisible(bool isVisible) = 0;
};

}  // namespace zarn
