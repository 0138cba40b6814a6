#include "app/battle/actor/actor_log.h"

#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr size_t droppedAtOnce = 200;

void Add(List<ActorLog::Line>& lines, int32_t cate, const std::string& header, const std::string& text) {
  lines.push_back({static_cast<float>(FrameTime::realtimeSinceStartup), cate, header, text});
  if (lines.size() > ActorLog::MaxCount + droppedAtOnce) lines.erase(lines.begin(), lines.begin() + droppedAtOnce);
}

}  // namespace

void ActorLog::Log(const std::string& header, const std::string& text) {
  FSP_TRACK(237);
  Add(Lines, 0, header, text);
}

void ActorLog::LogMove(const std::string& text) {
  FSP_TRACK(238);
  if (LogMoveEnable) Add(Lines, 1, {}, text);
}

std::string ActorLog::DumpToString(const List<int32_t>& cates) const {
  FSP_TRACK(239);
  std::string text;
  for (const Line& line : Lines) {
    if (cates.empty() || cates.Contains(line.Cate)) {
      text += Format("{0:F2}: {1}, {2}\n", line.Time, line.Header, line.Content);
    }
  }
  return text;
}

}  // namespace zarn
