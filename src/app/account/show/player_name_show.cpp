/*
 * Shows the player's name in a font that can draw it, and plays a film while the interface's
 * camera has a different far plane. Awake must come first, as it fetches the camera and the name
 * and looks for the font; PrepareAndPlay then sets the plane and starts the film. GiveBackCamera
 * sets the noted plane again on disabling and destruction.
 */
#include "app/account/show/player_name_show.h"

#include <algorithm>

#include "app/account/sdk_manager.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/gfx/camera.h"

namespace zarn {

using Moxa::UI::UIExtensions;
using Moxa::UI::UIManager;
using Moxa::UI::UIUtility;

void PlayerNameShow::Awake() {
  if (const auto windows = UIManager::Instance()) m_uiCamera = windows->MainCamera();
  if (const auto player = SdkManager::Instance()) PlayerName = player->GetPlayerName();
  UIExtensions::TextAuto(TextSelfName, UIUtility::PlainText(PlayerName));
  FindFont();
}

// Players may be called anything, and the game's font has only what the game says.
void PlayerNameShow::FindFont() const {
  // In UTF-32 each element is a whole code point, so an emoji is looked up once and not as two
  // halves.
  const std::u32string characters = ToUtf32(PlayerName);
  const auto canShowAll = [&](const Ref<Font>& font) {
    return font && std::ranges::all_of(characters,
                                       [&](char32_t character) { return font->HasCharacter(static_cast<int>(character)); });
  };
  const Ref<Font> own = TextSelfName->font() ? TextSelfName->font() : Font::Default();
  if (canShowAll(own) || Font::DeviceFonts().empty()) return;
  const double start = FrameTime::RealTime();
  // One font has to cover the whole name. Files are loaded until one does, and if none does the
  // text keeps the font it had.
  for (const std::string& path : Font::DeviceFonts()) {
    const Ref<Font> font = Font::FromFile(path);
    if (!canShowAll(font)) continue;
    TextSelfName->SetFont(font);
    break;
  }
  // Ticks are ten-millionths of a second. A search of 1.5 s makes 15000000 ticks, thus 1 second
  // and a rest of 5000000, and is logged as 00:00:01.5000000; a rest of 0 is left out.
  const auto ticks = static_cast<int64_t>((FrameTime::RealTime() - start) * 10'000'000);
  const int64_t seconds = ticks / 10'000'000;
  const std::string fraction = ticks % 10'000'000 == 0 ? "" : Format(".{0:D7}", ticks % 10'000'000);
  Log(LogLevel::Warning, "UI",
      Format("Find font {0:D2}:{1:D2}:{2:D2}{3}", seconds / 3600, seconds / 60 % 60, seconds % 60, fraction));
}

void PlayerNameShow::OnEnable() {
  if (AutoPlay) PrepareAndPlay();
}

void PlayerNameShow::PrepareAndPlay() {
  if (m_uiCamera) {
    m_cameraFarPanel = m_uiCamera->farClipPlane;
    m_uiCamera->farClipPlane = SpaceR;
  }
  Color color = TextSelfName->color();
  // The name starts out transparent, and nothing in this class makes it visible again, so that is
  // left to the film.
  color.a = 0;
  TextSelfName->SetColor(color);
  Show->ForcePlay();
}

// A negative value means that no plane was noted yet, and the camera is then left alone.
void PlayerNameShow::GiveBackCamera() const {
  if (m_uiCamera && m_cameraFarPanel >= 0) m_uiCamera->farClipPlane = m_cameraFarPanel;
}

}  // namespace zarn
