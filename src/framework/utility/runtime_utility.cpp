/*
 * Takes screenshots of the next presented frame and turns sizes into readable text. TakeScreenShot
 * returns its picture at once, before it is filled, and leaves a ScreenShot waiting, which hides
 * the excluded objects before layout, copies the frame once it is presented and then calls back.
 * That waiting object is kept alive by its own delegate until Finish lets go of it.
 */
#include "framework/utility/runtime_utility.h"

#include <array>
#include <cmath>

#include "engine/core/format.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"
#include "engine/ui/canvas.h"
#include "framework/extension/extension.h"
#include "framework/native/host_info.h"

namespace zarn::Moxa::Utility {

namespace {

// Waits for one frame, then ends itself.
class ScreenShot : public Object {
 public:
  ScreenShot(Ref<RenderTexture> picture, RuntimeUtilitly::SreenShotParam param, std::vector<Ptr<GameObject>> excluded)
      : picture(std::move(picture)), param(std::move(param)), excluded(std::move(excluded)) {
    // After everything that may switch them on again.
    beforeLayout = MainLoop::AddHook(FramePhase::Layout, INT32_MIN, [this] { Hide(); });
    // The delegate holds a reference to its own object, which outlives the one that TakeScreenShot
    // drops. Finish has to clear it, or the object would never be freed.
    presented = {this, [self = Ref<ScreenShot>(this)] { self->Finish(); }};
    Graphics::Current()->Presented.Add(presented);
  }

 private:
  void Hide() {
    // If layout runs again before the frame is presented, the parts are off already.
    if (!hidden.empty()) return;
    for (const Ptr<GameObject>& object : excluded) {
      if (!object) continue;
      for (const Ptr<Component>& part : object->GetComponentsInChildren<Component>(true)) {
        // Parts that are off already are left out, so that Finish doesn't switch on what was off
        // before.
        if (!part->enabled() || !(Cast<Renderer>(part) || Cast<Canvas>(part))) continue;
        part->SetEnabled(false);
        hidden.push_back(part);
      }
    }
  }

  void Finish() {
    // Clearing the delegates below drops their references; this one keeps the object alive to the
    // end of the method.
    const Ref<ScreenShot> self(this);
    Graphics& graphics = *Graphics::Current();
    graphics.Presented.Remove(presented);
    beforeLayout = nullptr;
    CommandBuffer copy("screenshot");
    if (param.stack) param.stack->Render(copy, graphics.Picture(), picture, picture->width(), picture->height());
    else copy.Copy(graphics.Picture(), picture);
    graphics.Context().Execute(copy);
    for (const Ptr<Component>& part : hidden) {
      if (part) part->SetEnabled(true);
    }
    if (param.callback) param.callback(picture);
    presented = nullptr;
  }

  const Ref<RenderTexture> picture;
  const RuntimeUtilitly::SreenShotParam param;
  const std::vector<Ptr<GameObject>> excluded;
  std::vector<Ptr<Component>> hidden;  // those that were on
  MainLoop::Hook beforeLayout;
  Delegate<void()> presented;
};

}  // namespace

Ref<RenderTexture> RuntimeUtilitly::TakeScreenShot(const SreenShotParam& param, bool,
                                                   std::vector<Ptr<GameObject>> excludeObjects) {
  if (Graphics::Current() == nullptr) throw InvalidOperationError("Nothing is drawn here.");
  const auto picture = MakeRef<RenderTexture>(Screen::width(), Screen::height(), 0, param.format);
  MakeRef<ScreenShot>(picture, param, std::move(excludeObjects));
  return picture;
}

std::string RuntimeUtilitly::ToHumanreadable(int64_t i) {
  constexpr std::array units{"KB", "MB", "GB", "TB", "PB", "EB"};
  // Negated as unsigned, since the magnitude of INT64_MIN doesn't fit int64_t.
  const uint64_t size = i < 0 ? 0 - static_cast<uint64_t>(i) : static_cast<uint64_t>(i);
  if (size < 1024) return Format("{0} B", i);
  size_t unit = 0;
  // Counts the steps of 1024 beyond KB. For 5242880, size >> 20 is 5, so unit becomes 1; i >> 10
  // is 5120, and the last division, in double to keep the fraction, gives "5.00 MB".
  for (uint64_t rest = size >> 20; rest > 0; rest >>= 10) ++unit;
  return Format("{0:0.00} {1}", static_cast<double>(i >> unit * 10) / 1024, units[unit]);
}

std::string RuntimeUtilitly::SizeString(int64_t value) {
  constexpr std::array units{"Bytes", "KB", "MB", "GB", "TB"};
  if (value < 0) return "unknown";
  if (value == 0) return "0 Bytes";
  float size = static_cast<float>(value);
  size_t unit = 0;
  // Exactly 1000 stays in its unit. 1500000 goes through 1500 to 1.5 with unit 2, MB; 2e15 is
  // divided five times, runs past TB and gives "<error>".
  for (; size > 1000 && unit < units.size(); ++unit) size /= 1000;
  return unit == units.size() ? "<error>" : Format("{0:#.###} {1}", size, units[unit]);
}

std::string RuntimeUtilitly::GetSystemLanguage() { return Native::HostInfo::systemLanguage; }

void RuntimeUtilitly::SetParent(Ptr<Transform> trans, Ptr<Transform> parent) {
  trans->SetParent(parent);
  Core::Extension::SetDefault(*trans);
}

}  // namespace zarn::Moxa::Utility
