#pragma once

#include <optional>
#include <string>

#include "app/input/virtual_control_configs.h"
#include "engine/core/event.h"
#include "engine/ui/events/event_handlers.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

// Counter-clockwise from the right, above -180 and up to 180.
float DegreesOf(Vector2 direction);

// What gives the direction on the touch screen.
class IDirectionProvider {
 public:
  virtual ~IDirectionProvider() = default;
  PROPERTY virtual Vector2 Value() const = 0;
  virtual bool TrySyncDirection(Vector2 direction) = 0;  // shows that of another device; false while it is touched
};

class VirtualStick : public Component,
                     public IDirectionProvider,
                     public IPointerDownHandler,
                     public IPointerUpHandler,
                     public IDragHandler {
 public:
  using ConfigEntry = ActorVirtualStickConfig::ConfigEntry;

  bool analog = true;       // otherwise each axis is -1, 0 or 1
  bool fixedOrigin = true;  // otherwise it comes to the finger
  bool enableAxisX = true, enableAxisY = true;
  Vector2 deadZone;
  Ptr<RectTransform> pointer;
  Ptr<GameObject> arrow;
  float pointerRange = 50;
  HIDDEN std::optional<ConfigEntry> configEntry;  // of a hero, in place of its own dead zone
  Event<> OnPositionChanged, OnPositionRestored;  // to the finger, and back

  PROPERTY bool FixedOrigin() const { return fixedOrigin; }
  void SetFixedOrigin(bool isFixed) { fixedOrigin = isFixed; }
  PROPERTY Vector2 DeadZone() const { return configEntry ? configEntry->deadZone : deadZone; }
  void SetDeadZone(Vector2 zone);
  PROPERTY Vector2 Value() const override { return value; }
  bool TrySyncDirection(Vector2 direction) override;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;

  HIDDEN void Awake() override;
  HIDDEN void OnDisable() override;

 private:
  void Show(Vector2 direction, Vector2 knob);

  Ptr<RectTransform> rectTransform;
  Vector2 initialPosition;
  bool pressed = false;
  Vector2 value;
};

// One look of the d-pad: marks for the ways it is pushed.
class VirtualDPadPattern : public Component {
 public:
  Ptr<GameObject> highlightHorizontal, highlightVertical, highlightDiagonal;
  List<Ptr<Transform>> skins;  // by their names

  void UpdateUI(Vector2 direction);
  void SetSkin(const std::string& name);
};

class VirtualDPad : public Component,
                    public IDirectionProvider,
                    public IPointerDownHandler,
                    public IPointerUpHandler,
                    public IDragHandler {
 public:
  using OutputMode = ActorVirtualDPadConfig::OutputMode;

  OutputMode mode = OutputMode::EightWay;
  float deadZoneRange = 50;  // where a dead zone of 1 ends
  Vector2 deadZone;
  List<Ptr<VirtualDPadPattern>> patterns;  // "Default", and "Skinned"

  PROPERTY OutputMode Mode() const { return mode; }
  void SetMode(OutputMode next);
  PROPERTY Vector2 DeadZone() const { return deadZone; }
  void SetDeadZone(Vector2 zone);
  PROPERTY Vector2 Value() const override { return value; }
  bool TrySyncDirection(Vector2 direction) override;
  void SetSkin(const std::string& name);

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;

  HIDDEN void Awake() override;
  HIDDEN void OnDisable() override;

 private:
  void Show(Vector2 direction);
  Vector2 Allowed(Vector2 direction) const;

  Ptr<RectTransform> rectTransform;
  bool pressed = false;
  Vector2 value;
};

}  // namespace zarn
