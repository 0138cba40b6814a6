/*
 * Checks helpers for hashes, text, enums, colours, callbacks, scene objects and UI rectangles
 * against fixed expected values. The fixture owns a bench and diverts the log into a string, so
 * that a test can look for a message that a helper wrote instead of throwing. Tests on objects
 * build small hierarchies, change them through the helpers and compare the result with the state
 * before. Destruction that is deferred needs a step of the main loop before it shows, and the
 * fixture clears the scene and the loop afterwards, so nothing leaks into the next test.
 */
#include "framework/extension/extension.h"

#include <gtest/gtest.h>

#include "engine/bench.h"
#include "engine/core/converters.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"
#include "framework/debug/log_tool.h"
#include "framework/extension/rect_ui_extension.h"
#include "framework/extension/safe_invoke.h"
#include "framework/extension/vector_extension.h"

namespace zarn::Moxa {
namespace {

using Core::Extension;

// Member order matters: the sink writes into log, so log must be constructed before the sink is
// set.
class Extensions : public testing::Test {
 protected:
  Bench bench;
  std::string log;
  LogSink before =
      SetLogSink([this](LogLevel, std::string_view, std::string_view text) { log += std::string(text) + "\n"; });

  // The old sink returns last, so text logged while the scene and loop go down still lands in log,
  // which outlives this body.
  ~Extensions() override {
    zarn::Scene::Clear();
    MainLoop::Shutdown();
    SetLogSink(before);
  }
  static Ptr<RectTransform> MakeRect(Ptr<Transform> parent = nullptr) {
    return GameObject::Create("Rect", parent)->AddComponent<RectTransform>();
  }
};

TEST_F(Extensions, TextsAndNumbers) {
  EXPECT_EQ(Extension::CalculateHashIgnoreSlash("a/b\\c"), Extension::CalculateHash("abc"));
  // The second letter is U+0161, whose low byte 0x61 is the code of "a".
  EXPECT_EQ(Extension::CalculateHash("a"), Extension::CalculateHash("š")) << "only the low byte counts";
  EXPECT_EQ(Extension::CalculateHash(u"abc", 3), Extension::CalculateHash("abc"));
  // A negative count hashes nothing, while a count beyond the span throws.
  EXPECT_EQ(Extension::CalculateHash(u"abc", -1), Extension::CalculateHash(""));
  EXPECT_THROW(Extension::CalculateHash(std::span(u"a", 1), 2), IndexError);
  // The bytes run alpha, red, green, blue. Half of 255 is 127.5, which is cut to 0x7F and not
  // rounded up.
  EXPECT_EQ(Extension::ToInt({1, 0.5f, 0, 1}), static_cast<int32_t>(0xFFFF7F00));
  // Channels are clamped first: -0.2 gives 0 and 1.7 gives 0xFF.
  EXPECT_EQ(Extension::ToInt({-0.2f, 1.7f, 0, 0}), 0xFF00);
  EXPECT_TRUE(Extension::ContainsIgnoreCase("Big Sword", "SWO"));
  EXPECT_TRUE(Extension::StartsWithIgnoreCase("Élan vital", "éLAN"));
  EXPECT_TRUE(Extension::EndsWithIgnoreCase("слово ДРУЖБА", "дружба"));
  EXPECT_FALSE(Extension::EqualsIgnoreCase("剑", "剣"));
  // A missing text equals another missing one, but differs from an empty one.
  EXPECT_TRUE(Extension::EqualsIgnoreCase({}, {}));
  EXPECT_FALSE(Extension::EqualsIgnoreCase({}, ""));
  // An index outside the list, on either side, gives the type's default value.
  EXPECT_EQ(Extension::GetOrDefault<int>({1, 2}, 1), 2);
  EXPECT_EQ(Extension::GetOrDefault<int>({1, 2}, 2), 0);
  EXPECT_EQ(Extension::GetOrDefault<int>({1, 2}, -1), 0);
  using Debug::LogLevel;
  EXPECT_EQ(Extension::GetArrayOrListElementType(valueType<std::vector<int>>), &valueType<int>);
  // A string is not treated as a list of characters.
  EXPECT_EQ(Extension::GetArrayOrListElementType(valueType<std::string>), nullptr);
  // Names match in any case, digits are taken as the number behind the value, and an empty text
  // yields the fallback.
  EXPECT_EQ(Extension::ToEnum("warning", LogLevel::Debug), LogLevel::Warning);
  EXPECT_EQ(Extension::ToEnum("3", LogLevel::Debug), LogLevel::Error);
  EXPECT_EQ(Extension::ToEnum("", LogLevel::Info), LogLevel::Info);
  // A zero divisor leaves its component alone: 4/2 = 2, 6 stays 6, 8/4 = 2.
  EXPECT_EQ(VectorExtension::Divide({4, 6, 8}, {2, 0, 4}), Vector3(2, 6, 2));
}

TEST_F(Extensions, CallbacksKeepTheirErrors) {
  const Delegate<int(int)> fails = [](int) -> int { throw Error("broken"); };
  const Delegate<int(int)> doubles = [](int number) { return number * 2; };
  // The exception ends in the log and the caller gets 0, the same as from an empty delegate.
  EXPECT_EQ(Core::ExtensionNoGen::SafeInvoke(fails, 1), 0);
  EXPECT_NE(log.find("broken"), log.npos);
  EXPECT_EQ(Core::ExtensionNoGen::SafeInvoke(doubles, 4), 8);
  EXPECT_EQ(Core::ExtensionNoGen::SafeInvoke(Delegate<int(int)>(), 4), 0);
}

TEST_F(Extensions, ObjectsAndTheirParents) {
  const auto top = GameObject::Create("Top");
  Ptr<Transform> lowest = &top->transform();
  // The lowest object is now 98 steps below the top, the longest distance at which the ancestor is
  // still found. One level more and the search gives up. A transform also counts as its own
  // parent.
  for (int i = 0; i < 98; ++i) lowest = &GameObject::Create("Level", lowest)->transform();
  EXPECT_TRUE(Extension::IsParentOf(*lowest, lowest));
  EXPECT_TRUE(Extension::IsParentOf(*lowest, &top->transform()));
  lowest = &GameObject::Create("Level", lowest)->transform();
  EXPECT_FALSE(Extension::IsParentOf(*lowest, &top->transform()));

  const auto canvas = top->AddComponent<Canvas>();
  // The search begins above the object, so its own canvas is not found.
  EXPECT_FALSE(Extension::GetFirstComponentInParent<Canvas>(*top));
  EXPECT_EQ(Extension::GetFirstComponentInParent<Canvas>(lowest->gameObject()), canvas);
  // Removing a component works at once: the pointer is null without a step of the loop, unlike the
  // children cleared below.
  Extension::RemoveComponent<Canvas>(*top);
  EXPECT_FALSE(canvas);

  const auto copy = Extension::AddChild(*top, &lowest->gameObject(), "Copy");
  EXPECT_EQ(copy->name(), "Copy");
  // Children are detached immediately, so the count is 0, but the objects live on until the loop
  // steps.
  Extension::ClearChildren(*top);
  EXPECT_EQ(top->transform().childCount(), 0);
  EXPECT_TRUE(copy) << "until the frame ends";
  MainLoop::Step(0.1);
  EXPECT_FALSE(copy);
}

TEST_F(Extensions, RectanglesStayWhereTheyAre) {
  const auto rect = MakeRect();
  rect->SetSizeDelta({100, 50});
  RectUIExtension::SetPivot(*rect, {0, 0});
  // The pivot moves from the centre to the corner, half of 100 by 50, and the position follows so
  // that the rectangle stays put.
  EXPECT_EQ(rect->anchoredPosition(), Vector2(-50, -25));
  // The margins come as left, right, top, bottom. The right and top ones turn negative, as
  // offsetMax is measured from the upper right anchor.
  RectUIExtension::SetMargin(*rect, 10, 20, 30, 40);
  EXPECT_EQ(rect->offsetMin(), Vector2(10, 40));
  EXPECT_EQ(rect->offsetMax(), Vector2(-20, -30));

  const auto parent = MakeRect();
  parent->SetSizeDelta({1000, 1000});
  const auto child = MakeRect(parent);
  // Taken before the anchors and pivot change; the smart setters must compensate so that these
  // corners do not move.
  const auto corners = child->GetWorldCorners();
  RectUIExtension::SetAnchorMinSmart(*child, {0.1f, 0.2f});
  RectUIExtension::SetAnchorMaxSmart(*child, {0.9f, 0.7f});
  RectUIExtension::SetPivotSmart(*child, 0.25f, 0);
  EXPECT_EQ(child->anchorMax(), Vector2(0.9f, 0.7f));
  for (size_t i = 0; i < corners.size(); ++i) {
    EXPECT_NEAR((child->GetWorldCorners()[i] - corners[i]).Magnitude(), 0, 0.001f);
  }
  RectUIExtension::SetAnchorSmart(*child, 0.95f, 0, false, true, true, true);
  EXPECT_EQ(child->anchorMin().x, 0.9f) << "no farther than the other one";
  // The axis is 0 or 1; others are refused.
  EXPECT_THROW(RectUIExtension::SetAnchorSmart(*child, 0, 2, false), IndexError);
  EXPECT_THROW(RectUIExtension::SetPivotSmart(*child, 0, -1), IndexError);
  EXPECT_EQ(Extension::GetRectRelative(*child, *parent).height, 100);
  EXPECT_EQ(Extension::GetBounds(*child).extents.y, 50);
}

TEST_F(Extensions, AnchorsSnapToPixelsOnACanvas) {
  const auto canvas = MakeRect();
  canvas->gameObject().AddComponent<Canvas>();
  const auto parent = MakeRect(canvas);
  parent->SetSizeDelta({1000, 1000});
  const auto child = MakeRect(parent);
  child->SetAnchorMin({0.1f, 0});
  const Vector2 size = child->sizeDelta();
  // The parent is 1000 wide, so 0.1004 means 100.4 pixels, which snaps to 100 and gives 0.1.
  RectUIExtension::SetAnchorSmart(*child, 0.1004f, 0, false, true, false);
  EXPECT_NEAR(child->anchorMin().x, 0.1f, 1e-6f);
  // Here the exact value stands, yet the 0.4 pixel of difference does not show up in sizeDelta.
  RectUIExtension::SetAnchorSmart(*child, 0.1004f, 0, false);
  EXPECT_NEAR(child->anchorMin().x, 0.1004f, 1e-6f);
  EXPECT_NEAR(child->sizeDelta().x, size.x, 0.001f);
}

TEST_F(Extensions, ColoursOfGraphics) {
  const auto image = MakeRect()->gameObject().AddComponent<Image>();
  // Red comes first and alpha last here, unlike the order ToInt returns: 0x80 is green.
  RectUIExtension::SetColor32(*image, 0xFF8000FF);
  EXPECT_NEAR(image->color().g, 128 / 255.0f, 1e-5f);
  RectUIExtension::SetAlpha(*image, 0.5f);
  RectUIExtension::SetRGBKeepA(*image, {0, 0, 1});
  EXPECT_EQ(image->color(), Color(0, 0, 1, 0.5f));
  // Inactive objects are coloured too, and so is the root itself, not just what lies below it.
  image->gameObject().SetActive(false);
  RectUIExtension::SetChildrenColor(image->rectTransform(), "#FF0000");
  EXPECT_EQ(image->color(), Color(1, 0, 0));
  // A text that is no colour gives white and a log entry instead of an exception.
  RectUIExtension::SetHTMLColor(*image, "reddish");
  EXPECT_EQ(image->color(), Color::White());
  EXPECT_NE(log.find("can not parse color string:reddish"), log.npos);
}

}  // namespace
}  // namespace zarn::Moxa
