/*
 * Ties canvases, events, fades and layout to phases of the main loop and keeps the returned hooks
 * as a member.
 */
#include "engine/ui/ui_frame.h"

#include "engine/text/glyph_atlas.h"
#include "engine/ui/canvas_item.h"
#include "engine/ui/layout/layout.h"

namespace zarn {

UIFrame::UIFrame() {
  const auto add = [&](FramePhase phase, std::function<void()> call) {
    hooks.push_back(MainLoop::AddHook(phase, 0, std::move(call)));
  };
  // Captures this, so the frame must stay at its address while the hook can run.
  add(FramePhase::UiEvents, [this] {
    Canvas::FitAll();  // the screen may have changed
    events.Process();
  });
  add(FramePhase::Tweens, &CanvasItem::AdvanceFades);
  add(FramePhase::Layout, [] {
    GlyphAtlas::Get().StartFrame();
    Canvas::FitAll();
    Layout::Flush();
    Canvas::ArrangeAll();
  });
}

}  // namespace zarn
