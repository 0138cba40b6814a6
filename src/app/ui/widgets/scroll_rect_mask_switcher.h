#pragma once

#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/mask.h"

namespace zarn::Moxa::UI {

// Fades the edge of a scroll view only while there is more to see behind it.
class ScrollRectMaskSwitcher : public Component {
 public:
  Ptr<ScrollView> m_target;

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void Update() override { FindMask(); }
  void FindMask();
  void OnScrolled(Vector2 position);
  void ShowMask(bool on) const;
  bool IsLonger(int axis) const;

  Ptr<SoftMask> mask;
  Ref<Sprite> maskSprite;
  Ref<Texture> maskTexture;
};

}  // namespace zarn::Moxa::UI
