/*
 * Runs the lines of one record against a clock of its own. Play looks the record up, gives the run
 * a new mark and starts at 0; Update adds the frame's time, and Refresh finds the line for it and
 * sets the text. The text is set when another line begins or none is due. A time below 0 keeps
 * Update from doing anything.
 */
#include "app/audio/movie/subtitle_show.h"

#include <algorithm>
#include <chrono>

#include "app/audio/movie/sonavox_movie_manager.h"
#include "app/audio/movie/subtitle_collection.h"
#include "engine/core/format.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/locale/localization_manager.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Sonavox {

namespace {

// The time in ticks of 100 ns, but always later than the last mark: clocks may be set back.
int64_t NewMark() {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  static int64_t last = 0;
  const auto now = std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
  // Two marks made within one tick still differ: if last is 500 and the clock says 500 or 480, the
  // result is 501.
  return last = std::max(now, last + 1);
}

}  // namespace

void SubtitleShow::Awake() {
  if (TextComponent) UpdateText("");
}

int64_t SubtitleShow::Prepare(const std::string& name) {
  const auto movies = SonavoxMovieManager::Instance();
  Name = name;
  m_subtitle = movies ? movies->GetSubtitleData(name) : nullptr;
  m_index = -1;
  return m_mark = NewMark();
}

int64_t SubtitleShow::Play(const std::string& name) {
  Prepare(name);
  PlayImmediate();
  return m_mark;
}

void SubtitleShow::PlayImmediate() {
  m_pause = false;  // that was the last run
  Jump(0);
}

void SubtitleShow::Jump(float time) {
  m_passTime = time;
  // Without this, a jump within the line whose index was kept would not set its text again, though
  // Stop had cleared it.
  m_index = -1;
  Refresh(time);
}

void SubtitleShow::Stop(int64_t mark) {
  if (mark != anyRun && mark != m_mark) return;
  m_passTime = -1;
  UpdateText("");
}

void SubtitleShow::Refresh(float time) {
  if (!m_subtitle || m_subtitle->List.empty()) return;
  // The end is left out: a line from 2 s lasting 3 s shows at 2 but not at 5, where the next may
  // begin.
  const auto isShown = [&](const SubtitleTimeInfo& line) { return line.Start <= time && time < line.Start + line.Duation; };
  const auto line = std::ranges::find_if(m_subtitle->List, isShown);
  if (line == m_subtitle->List.end()) return UpdateText("");
  const auto index = static_cast<int32_t>(line - m_subtitle->List.begin());
  if (index == m_index) return;
  m_index = index;
  const std::string key =
      line->AdditionalLocale.empty() ? Format("Subtitle_{0}_{1}", Name, index + 1) : line->AdditionalLocale;
  const auto texts = Localization::LocalizationManager::Instance();
  UpdateText(texts ? texts->GetString(key) : key);
}

void SubtitleShow::UpdateText(const std::string& text) {
  if (TextComponent) TextComponent->SetText(text);
  for (const Ptr<GameObject>& part : HideIfEmpty) {
    if (part) part->SetActive(!text.empty());
  }
}

void SubtitleShow::Update() {
  if (m_pause || m_passTime < 0) return;
  m_passTime += GameTime::deltaTime();
  Refresh(m_passTime);
}

}  // namespace zarn::Moxa::Sonavox
