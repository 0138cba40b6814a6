/*
 * Checks how the window manager opens, stacks, hides, caches and closes windows. Tests write
 * templates with Add, call Open, and then compare three views of the same events: the notes of
 * NotingWindow for the order of calls, Seen for what is visible, and Locks for whether input is
 * blocked. Closing can take time, so many cases interrupt it halfway by opening, destroying or
 * navigating. Errors the manager is expected to log are taken from the bench.
 */
#include "app/ui/window_bench.h"

#include <gmock/gmock.h>

#include "app/render/animation/object_interpolators.h"
#include "app/ui/window/canvas_group_tinter.h"
#include "app/ui/window/window_specialization.h"
#include "engine/ui/canvas_group.h"
#include "framework/native/criteria.h"
#include "framework/time/clocks.h"

namespace zarn {
namespace {

using testing::HasSubstr;
using namespace Moxa::UI;

TEST_F(Windows, AreKeptAndUsedAgain) {
  Add("Bag");
  Add("Shop");
  Open();
  const auto bag = Acquire("Bag");
  EXPECT_EQ(Bench::TakeNotes(), "Bag+ Bag:open Bag:focus");
  EXPECT_EQ(Acquire("Bag"), bag);
  EXPECT_EQ(Bench::TakeNotes(), "") << "it is on top";
  const auto shop = Acquire("Shop");
  EXPECT_EQ(windows->TopWindow(), shop);
  const auto second = Acquire("Bag");
  EXPECT_NE(second, bag) << "the first one isn't on top";
  // With two windows of that name open, the lower one goes: the cache gets `bag`, and `second`
  // stays on top.
  windows->RecycleWindow("Bag");
  windows->RecycleWindow("Shop");
  EXPECT_EQ(windows->CachedWindowCount(), 2);
  EXPECT_EQ(windows->TopWindow(), second);
  Bench::TakeNotes();
  EXPECT_EQ(Acquire("Shop"), shop);
  EXPECT_EQ(Bench::TakeNotes(), "Shop:open Shop:focus") << "it was set up already";
  // This clears more than the cache: `second` and `shop` are still open here, and they go too.
  windows->ReleaseCache();
  EXPECT_FALSE(bag || second || shop);
  EXPECT_FALSE(windows->TopWindow());
  EXPECT_FALSE(Acquire(""));
}

TEST_F(Windows, AreFadedByEffects) {
  Add("Bag");
  Open();
  const auto bag = Acquire("Bag");
  // A window without a CanvasGroup counts as fully visible, since the group may be added only when
  // an effect needs it.
  const auto alphaOf = [](Component& shown) {
    const auto group = shown.GetComponent<CanvasGroup>();
    return group ? group->alpha() : 1;
  };
  const auto tinter = GameObject::Create("Effect")->AddComponent<Moxa::VFX::CanvasGroupTinter>();
  const auto fade = MakeRef<Moxa::VFXInterpolator::CanvasGroupAlphaInterpolator>();
  fade->endValue = 0.25f;
  fade->duration = 1;
  // With `restore`, Stop puts the old alpha back. Each case relies on that to start again from 1.
  fade->restore = true;
  tinter->CanvasInterpolators.push_back(fade);
  // A tinter fades either the named window or the whole canvas root. Shop isn't open, so the last
  // case must change nothing.
  const struct {
    const char* window;
    float bag, all;
  } cases[] = {{"Bag", 0.25f, 1}, {"", 1, 0.25f}, {"Shop", 1, 1}};
  for (const auto& [window, ofBag, ofAll] : cases) {
    tinter->WindowName = window;
    tinter->Restart(nullptr);
    Tweens::AdvanceManual(0.1f, 0.1f);
    EXPECT_EQ(alphaOf(*bag), ofBag) << window;
    EXPECT_EQ(alphaOf(*windows->CanvasRoot()), ofAll) << window;
    tinter->Stop();
  }
  EXPECT_EQ(alphaOf(*bag), 1);
}

// Whatever becomes of a window, whoever waits goes on, and input isn't locked any more.
TEST_F(Windows, NeverLeaveInputLocked) {
  Add("Good");
  Add("Closing", "", R"(, "whenOpened": "close")");
  Add("Failing", "", R"(, "whenOpened": "fail")");
  // Three ways for a template to fail: "{}" holds no window, "{" is malformed, and for Missing
  // nothing is written at all.
  Write("ui/prefab/window/plain/plain", "Template", "{}");
  Write("ui/prefab/window/broken/broken", "Template", "{");
  Open();
  const struct {
    const char* name;
    bool isOpen;
    const char* error;
  } cases[] = {{"Good", true, ""},     {"Closing", false, "Closing.Uninit() called before Init() finished. "},
               {"Failing", false, ""}, {"Plain", false, "Plain is no window"},
               {"Broken", false, ""},  {"Missing", false, ""}};
  for (const auto& c : cases) {
    const Task<Ptr<UIWindowBase>> opening = windows->AcquireWindowAsync(c.name);
    // Opening may already be finished when the call returns, and then the lock must be gone as
    // well. It may be held only while the task runs.
    EXPECT_EQ(Locks(), opening.IsCompleted() ? LockFlag::None : LockFlag::AsyncLoading) << c.name;
    while (!opening.IsCompleted()) MainLoop::Step(0.01);
    opening.Error();
    EXPECT_EQ(Locks(), LockFlag::None) << c.name;
    EXPECT_EQ(windows->TopWindow() && windows->TopWindow()->name() == c.name, c.isOpen) << c.name;
    // An empty substring matches any text, so cases with an empty error are judged only by the
    // lock and the window on top.
    EXPECT_THAT(bench.TakeErrors(), HasSubstr(c.error)) << c.name;
    // Clears the stage, so the next case can't find this one's window on top.
    windows->DestroyAllWindows(true);
  }
  // A window that closed itself opens like any other later.
  const auto closing = Acquire("Closing");
  // The window recycled itself in OnInit, so the caller gets an object that isn't open. It lies in
  // the cache, which is why the next call returns the same one.
  EXPECT_FALSE(closing->Inited());
  EXPECT_EQ(Acquire("Closing"), closing);
  bench.TakeErrors();
}

TEST_F(Windows, LoadOnceAtATime) {
  Add("Bag");
  Add("Shop");
  Open();
  int calls = 0;
  const auto first = windows->AcquireWindowAsync("Bag", [&](const Ptr<UIWindowBase>&) { ++calls; });
  const auto second = windows->AcquireWindowAsync("Bag", [&](const Ptr<UIWindowBase>&) { ++calls; });
  const auto other = windows->AcquireWindowAsync("Shop");
  // Only a second request for the same name is refused while the first loads. Shop may load at the
  // same time.
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Try to acquire window [Bag] which is loading asynchronously."));
  EXPECT_EQ(Locks(), LockFlag::AsyncLoading) << "the first goes on";
  while (!first.IsCompleted() || !other.IsCompleted()) MainLoop::Step(0.01);
  EXPECT_TRUE(first.Result());
  EXPECT_FALSE(second.Result());
  // The refused request ends with an empty result and never calls its callback.
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(Locks(), LockFlag::None);

  const auto lost = windows->AcquireWindowAsync("Bag");
  while (!lost.IsCompleted()) MainLoop::Step(0.01);
  windows->DestroyAllWindows(true);
  const auto orphan = windows->AcquireWindowAsync("Bag");
  // The manager goes while the loading is still under way. The task must end all the same and
  // release the lock, or input would stay blocked with nobody left to free it.
  NamedObject::DestroyImmediate(&windows->gameObject());
  while (!orphan.IsCompleted()) MainLoop::Step(0.01);
  EXPECT_FALSE(orphan.Result()) << "its manager has gone";
  EXPECT_EQ(Locks(), LockFlag::None);
}

TEST_F(Windows, OpenAnewWhileTheyClose) {
  Add("Slow", "", R"(, "isSlow": true)");
  Open();
  const auto window = Acquire("Slow");
  const Task<Any> closed = window->CloseAsync();
  // Set after CloseAsync was called, so the task has to read the result when the closing ends, not
  // when it is asked for.
  window->SetResult(7);
  windows->RecycleWindow("Slow");
  // Recycling a window that is already closing, by name or by object, must not start a second
  // closing.
  windows->RecycleWindow(&window->gameObject());
  EXPECT_TRUE(window->Recycling());
  Pass(0.5);
  EXPECT_EQ(windows->TopWindow(), window);
  Bench::TakeNotes();
  EXPECT_EQ(Acquire("Slow"), window);
  // Asking for a window that is still closing ends the old closing at once, with blur and close,
  // and then opens the same object again without a new setup.
  EXPECT_EQ(Bench::TakeNotes(), "Slow:blur Slow:close Slow:open Slow:focus");
  EXPECT_FALSE(closed.IsCompleted()) << "the caller might ask for the window again";
  // Goes past the point where the first closing would have ended. If its routine weren't dropped,
  // it would close the reopened window here.
  Pass(1.5);
  EXPECT_EQ(closed.Result().ToInt(), 7);
  EXPECT_TRUE(window->Inited()) << "the end of the first closing means nothing any more";

  windows->RecycleWindow("Slow");
  Moxa::GameTime::SetTimeScale(0);
  Pass(1.2);
  Moxa::GameTime::SetTimeScale(1);
  EXPECT_FALSE(windows->TopWindow()) << "it closes in real time";
  Acquire("Slow");
  windows->RecycleWindow("Slow");
  window->gameObject().SetActive(false);  // which ends its routines
  Pass(0.1);
  // The routine that would have finished the closing died with the deactivation. The manager must
  // notice and still move the window to the cache.
  EXPECT_EQ(windows->CachedWindowCount(), 1);
}

// Whoever is told of the closing may open the same window at once.
TEST_F(Windows, OpenFromTheirOwnEnd) {
  Add("Bag");
  Open();
  const auto first = Acquire("Bag");
  windows->OnWindowUninited.Add([&](const Ptr<UIWindowBase>&) {
    // Cleared first, so closing a window later doesn't open yet another one.
    windows->OnWindowUninited.Clear();
    Acquire("Bag");
  });
  windows->RecycleWindow("Bag");
  ASSERT_TRUE(windows->TopWindow());
  // While listeners are told, the first window isn't in the cache yet, so a new one is made. The
  // first is cached afterwards, hence the count of 1.
  EXPECT_NE(windows->TopWindow(), first);
  EXPECT_TRUE(windows->TopWindow()->Inited());
  EXPECT_EQ(windows->CachedWindowCount(), 1);
}

TEST_F(Windows, HideWhatTheyCover) {
  Add("A");
  Add("B");
  Add("Full", R"("FullScreen": true)");
  Add("Wide", R"("FullScreen": true)", R"(, "isSlow": true)");
  Open();
  Acquire("A");
  Acquire("B");
  Bench::TakeNotes();
  Acquire("Full");
  EXPECT_EQ(Seen(), "Full");
  // The new window is set up before those below lose focus, from the top down, and it opens only
  // after that.
  EXPECT_EQ(Bench::TakeNotes(), "Full+ B:blur A:blur Full:open Full:focus");
  Acquire("Wide");
  EXPECT_EQ(Seen(), "Wide");
  windows->RecycleWindow("Wide");
  EXPECT_EQ(Seen(), "Full Wide") << "it is seen below the one that fades";
  windows->RecycleWindow("Full");
  EXPECT_EQ(Seen(), "A B Wide") << "the fading one hides nothing";
  Acquire("Full");
  // Full covers A and B again, but Wide is left visible until its fade is over, although it now
  // lies below.
  EXPECT_EQ(Seen(), "Wide Full");
  Pass(1.2);
  EXPECT_EQ(Seen(), "Full");
  windows->DestroyWindow("Full");
  EXPECT_EQ(Seen(), "A B");
  windows->ToggleWindowNormal(false);
  EXPECT_EQ(Seen(), "");
}

TEST_F(Windows, AreNavigatedBack) {
  Add("A");
  Add("B");
  Add("Slow", "", R"(, "isSlow": true)");
  Add("Over", R"("SortingOrder": 5)");
  Open();
  windows->OnNavigation("");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Window stack is empty"));
  // Over has a sorting order of 5, so it would lie above the others even if it weren't opened
  // last.
  for (const char* name : {"A", "B", "Slow", "Over"}) Acquire(name);
  windows->OnNavigation("C");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Can not navigate to window [C]"));
  windows->OnNavigation("Over");
  EXPECT_EQ(Seen(), "A B Slow Over") << "it lies above all others";
  Bench::TakeNotes();
  // Plain navigation addresses Slow, the highest window of normal order, and passes over Over
  // although that lies above it.
  windows->OnNavigation("");
  windows->OnNavigation("");
  EXPECT_EQ(Bench::TakeNotes(), "Slow:back") << "twice in a hurry is once";
  windows->OnNavigation("A");
  EXPECT_EQ(Seen(), "A Over");
  // Back of NotingWindow only writes a note, so Slow was still open. It has had its back call and
  // is just closed now, while B gets both. Slow's long closing is cut short too.
  EXPECT_EQ(Bench::TakeNotes(), "Slow:blur Slow:close B:back B:blur B:close");
  Acquire("Slow");
  windows->RecycleWindow("Slow");
  // Over lies outside the stack that navigation works on, so it can't be a target.
  EXPECT_FALSE(windows->BackToWindow("Over"));
  EXPECT_TRUE(windows->BackToWindow("A"));
  EXPECT_EQ(Seen(), "A Over");
  for (const char* name : {"B", "A", "B"}) Acquire(name);
  // The normal windows are A B A B here. Only the topmost B has to close to reach the nearer A.
  EXPECT_TRUE(windows->BackToWindow("A"));
  EXPECT_EQ(Seen(), "A B A Over") << "to the higher one";
  windows->BackToWindow("B");
  windows->RecycleWindow("B");
  windows->RecycleWindow("B");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Failed to recycle window [B] since it's not on stage."));
}

TEST_F(Windows, LieInLayersOfTheirOwn) {
  Add("A");
  Add("Ten", R"("SortingOrder": 10)");
  Add("Five", R"("SortingOrder": 5)");
  for (int i = 0; i < 20; ++i) Add("W" + std::to_string(i));
  Open();
  // The declarators run from left to right, so A is opened last. It still ends up lowest, since
  // layers are given out again by sorting order, and by order of opening among equals.
  const auto ten = Acquire("Ten"), five = Acquire("Five"), other = Acquire("Ten"), a = Acquire("A");
  const auto layer = [](const Ptr<UIWindowBase>& window) { return window->GetComponent<Canvas>()->sortingLayerValue(); };
  EXPECT_EQ(layer(a), 1);
  EXPECT_EQ(layer(five), 2);
  EXPECT_EQ(layer(ten), 3);
  EXPECT_EQ(layer(other), 4);
  for (int i = 0; i < 20; ++i) Acquire("W" + std::to_string(i));
  // 24 windows share 20 layers. Counted up, W19 would get 21 and the second Ten 24, so both are
  // held at 20.
  EXPECT_EQ(layer(windows->TopWindow()), 20);
  EXPECT_EQ(layer(other), 20) << "there are no more";
}

TEST_F(Windows, PassTheSidePromptOn) {
  Add("A");
  Add("B");
  Add("Quiet", R"("BlockSidePrompt": true)");
  Open();
  const auto prompt = windows->PdaSidePrompt();
  // The prompt sits in the highest window that doesn't block it, so its parent's name tells which
  // one that is.
  const auto host = [&] { return prompt->parent()->name(); };
  Acquire("A");
  EXPECT_EQ(host(), "A");
  Acquire("B");
  Acquire("Quiet");
  EXPECT_EQ(host(), "B");
  windows->RecycleWindow("A");
  EXPECT_EQ(host(), "B");
  const Task<Any> closed = windows->FindWindow("B")->CloseAsync();
  // The prompt is a child of B at this moment and has to be moved out first, or it would be
  // destroyed along with it. Only Quiet is left, so it goes back to Root.
  windows->DestroyWindow("B");
  ASSERT_TRUE(prompt) << "it doesn't go with its window";
  EXPECT_EQ(host(), "Root");
  Pass(0.1);
  // Destroying the window must also end the task of whoever waits for its closing.
  EXPECT_TRUE(closed.IsDone());
}

TEST_F(Windows, FitNarrowScreens) {
  Add("A");
  Open();
  const auto rules = MakeRef<UIWindowAdaption>();
  // Two entries for the same window: the first one counts, as the results below fit only its
  // limits.
  rules->_windowAdaption = {{"A", 1.7f, 1.5f, 1.4f}, {"A", 9, 9, 9}};
  windows->windowAdaption = rules;
  const auto a = RectOf(*Acquire("A"));
  const struct {
    int width, height;
    // In pixels. At 1600 × 1000 the bottom is 1000 - 1600 / 1.7 = 58.82. At 1300 × 1000 it is
    // limited by the second ratio, 1300 / 1.5 - 1300 / 1.7 = 101.96, and the top is 1000 - 1300 /
    // 1.4 = 71.43. A ratio of 1.8 is above 1.7 and needs neither.
    float bottom, top;  // on a canvas of 1920 units in width
  } cases[] = {{1600, 1000, 58.82f, 0}, {1300, 1000, 101.96f, 71.43f}, {1800, 1000, 0, 0}};
  int told = 0;
  windows->OnCanvasRootRectTransformChanged.Add([&] { ++told; });
  for (const auto& c : cases) {
    SetScreen(c.width, c.height);
    MainLoop::Step(0.1);
    // Turns pixels into canvas units: at 1600 pixels one is 1.2 units, so 58.82 becomes 70.58.
    const float unit = 1920.0f / static_cast<float>(c.width);
    EXPECT_NEAR(a->offsetMin().y, c.bottom * unit, 0.02f) << c.width;
    EXPECT_NEAR(-a->offsetMax().y, c.top * unit, 0.02f) << c.width;
  }
  // The first case keeps the screen the fixture started with, so only the other two are sure to
  // change the root.
  EXPECT_GE(told, 2);
  SetScreen(1300, 1000);
  MainLoop::Step(0.1);
  Moxa::Criteria::UseMobileUI = false;
  windows->ResetResolution();
  EXPECT_NEAR(a->offsetMin().y, 0, 0.001f) << "only phones need it";
  Moxa::Criteria::UseMobileUI = true;
}

TEST_F(Windows, HaveTemplatesForPlatforms) {
  Add("Bag");
  // Writes a second template into Bag's folder. Shop gets none, so it has to fall back to the
  // plain one.
  Add("Bag", "", "", "", "Bag_M");
  Add("Shop");
  Open();
  const auto names = MakeRef<WindowSpecialization>();
  using Moxa::Platform;
  // A suffix for all windows of a platform. A window's own entry replaces the whole name instead,
  // as for Map.
  names->platformSpecializationEntries = {{Platform::Unknown, "_U"}, {Platform::Android, "_M"}};
  names->windowSpecializationEntries = {{"Map", {{Platform::Android, "MapPhone"}}},
                                        {"Mail", {{Platform::IOS, ""}, {Platform::Android, "X"}}}};
  windows->windowSpecialization = names;
  const std::pair<const char*, const char*> cases[] = {{"Bag", "Bag_M"}, {"Map", "MapPhone"}, {"Mail", "X"}};
  for (const auto& [plain, special] : cases) EXPECT_EQ(names->GetWindowSpecializedName(plain), special);
  Moxa::Criteria::RuntimePlatform = Platform::IOS;
  // iOS has no suffix of its own here and falls back to that of Android.
  EXPECT_EQ(names->GetWindowSpecializedName("Mail"), "Mail_M") << "its own empty name goes before that of phones";
  Moxa::Criteria::RuntimePlatform = Platform::Android;

  EXPECT_EQ(Acquire("Bag")->name(), "Bag_M");
  // The window carries the special name but is still looked up by the plain one, so callers
  // needn't know the platform.
  EXPECT_EQ(windows->TopWindow()->BaseName(), "Bag");
  EXPECT_EQ(windows->FindWindow("Bag"), windows->TopWindow());
  EXPECT_TRUE(windows->IsTopWindow("Bag"));
  EXPECT_EQ(Acquire("Shop")->name(), "Shop");
}

}  // namespace
}  // namespace zarn
