#pragma once

#include "engine/core/list.h"
#include "engine/gfx/sprite.h"
#include "engine/scene/game_object.h"

namespace zarn {

class Image;
class RectMask;
namespace Moxa::VFX {
class VFXEffectPlayer;
}

// Each control on the touch screen has several looks, among which the player chooses.
class StyleController : public Component {
 public:
  PROPERTY virtual int32_t StyleIndex() const = 0;
  virtual void SetStyleIndex(int32_t index) = 0;
  virtual void SetAllHighlight(bool on) = 0;
};

template <class T> class StylesOf : public StyleController {
 public:
  List<Ptr<T>> styles;

  PROPERTY int32_t StyleIndex() const override { return styleIndex; }
  void SetStyleIndex(int32_t index) override {
    styleIndex = index;
    for (int32_t i = 0; i < styles.Count(); ++i) {
      if (styles[i]) styles[i]->gameObject().SetActive(i == index);
    }
  }
  void SetAllHighlight(bool on) override {
    if constexpr (requires(T& look) { look.SetHighlight(on); }) {
      for (const Ptr<T>& style : styles) {
        if (style) style->SetHighlight(on);
      }
    }
  }
  PROPERTY Ptr<T> CurrentStyle() const {
    return styleIndex >= 0 && styleIndex < styles.Count() ? styles[styleIndex] : nullptr;
  }
  PROPERTY const List<Ptr<T>>& Styles() const { return styles; }

 private:
  int32_t styleIndex = 0;
};

// A look of a button that fights: its skill, whether that is ready, how far it is, and where it goes.
class VirtualButtonStyleBase : public Component {
 public:
  Ptr<Image> icon, highlight;
  Ptr<GameObject> ProgressRoot;
  Ptr<RectMask> ProgressMask1, ProgressMask2;
  Ptr<Image> Progress1, Progress2;
  Ptr<Moxa::VFX::VFXEffectPlayer> effectReady;
  Ptr<Image> arrow;

  void SetHighlight(bool on);
  void SetIcon(Ref<Sprite> sprite);
  void UpdateIcon(bool isReady);
  void PlayReadyEffect();
  void UpdateProgress(const List<float>& progress);  // one, or two side by side; hidden when all are full
  virtual void UpdateDirection(Vector2 /*direction*/, bool /*isReady*/) {}

 protected:
  void ShowArrow(bool isReady);
};

class VirtualButtonStyleCircle : public VirtualButtonStyleBase {
 public:
  void UpdateDirection(Vector2 direction, bool isReady) override;
};

// Its arrow stands at one of the six sides.
class VirtualButtonStyleHexagon : public VirtualButtonStyleBase {
 public:
  Ptr<Transform> arrowMask;
  void UpdateDirection(Vector2 direction, bool isReady) override;
};

// In the window where the player arranges the controls
class CustomizeButtonStyle : public Component {
 public:
  Ptr<Image> highlight;
  void SetHighlight(bool on);
};

// Of buttons that scripts use
class TouchButtonStyle : public Component {
 public:
  Ptr<Image> highlight, icon;
  void SetHighlight(bool on);
  void SetReady(bool isReady);
};

class VirtualButtonStyleController : public StylesOf<VirtualButtonStyleBase> {};
class VirtualDirectionStyleController : public StylesOf<Transform> {};  // the stick, the d-pad
class CustomizeButtonStyleController : public StylesOf<CustomizeButtonStyle> {};

class CustomizeDirectionStyleController : public StylesOf<Transform> {
 public:
  Ptr<Image> highlight;
  void SetAllHighlight(bool on) override;
};

class TouchButtonStyleController : public StylesOf<TouchButtonStyle> {
 public:
  void SetAllReady(bool isReady);
};

}  // namespace zarn
