#pragma once

#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/event.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

class RawImage;

// Explains something on several pages, its children. Each has a button that leads to the next one.
class GuideUIDescPages : public Component {
 public:
  std::string LocalizationPrefix;  // of the keys of the texts; the page's number follows
  Event<> OnFinish;                // after the last page; forgets its listeners when this is switched off

  void SwitchPage(int32_t pageIndex);
  void OnButtonNextPage();

  HIDDEN void OnDisable() override { OnFinish.Clear(); }

 private:
  int32_t m_pageIndex = 0;
};

// On a page: keeps its bubble between the left and the right edge of the screen.
class GuideUIWidgetTip : public Component {
 public:
  enum class BubbleDir : int32_t { LeftTop = 0, LeftBottom = 1, RightTop = 2, RightBottom = 3 };

  bool FitBubbleWithinScreen = true;
  Ptr<RawImage> Mask;
  Ptr<RectTransform> Box, Line, Bubble;  // without them, those of the usual names

  void AutoFitBubbleInScreen();
  void AlignBubble(BubbleDir) {}  // authors do it

 private:
  void ensureComponents();
  Ptr<RectTransform> FindScreen() const;
};

// Marks what guides point at.
class GuideUIFocus : public Component {
 public:
  std::string GuideTag;
};

// For the tool with which guides are made.
class GuideUIEditorConfig : public DataAsset {
 public:
  static constexpr const char* ASSET_PATH = "Assets/Editor/GuideUIEditorConfig.asset";

  float MaskImageSizeRef = 100, MaskImageMarginX = -15, MaskImageMarginY = -15;
  float LineBoxIntersect = 10;
  float BubbleLineOffsetY = 30, BubbleLineIntersectX = 5;
  Vector2 BubbleWidthDefault{550, 100};

  static Ref<GuideUIEditorConfig> GetConfigAsset();  // NotImplementedError: games have none
};

}  // namespace zarn
