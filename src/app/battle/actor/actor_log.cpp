/*
 * Collects timed lines of text about one actor in a list of bounded length and prints them on
 * request. Log and LogMove both store through Add, LogMove only while its switch is on; Log also
 * passes its line on while reasons are told.
 */
#include "app/battle/actor/actor_log.h"

#include "app/battle/actor/actor_base.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "framework/debug/reasons.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using Moxa::Debug::Reasons;

namespace {

constexpr size_t droppedAtOnce = 200;

void Add(List<ActorLog::Line>& lines, int32_t cate, const std::string& header, const std::string& text) {
  lines.push_back({static_cast<float>(FrameTime::realtimeSinceStartup), cate, header, text});
  if (lines.size() > ActorLog::MaxCount + droppedAtOnce) lines.erase(lines.begin(), lines.begin() + droppedAtOnce);
}

}  // namespace

Own<ActorLog> ActorLog::New(Ptr<ActorBase> owner) { return Reasons::AreTold ? MakeOwn<ActorLog>(owner) : nullptr; }

ActorLog* ActorLog::Of(const Ptr<ActorBase>& actor) {
  if (!actor) return nullptr;
  if (!actor->Logger && Reasons::AreTold) actor->Logger = MakeOwn<ActorLog>(actor);
  // The actor owns the logger. One that is already attached is returned even while reasons are not
  // told.
  return actor->Logger.Get();
}

std::string ActorLog::NameOf(const Ptr<ActorBase>& actor) {
  if (!actor) return "nobody";
  const std::string name = actor->ToString();
  return name.empty() ? std::to_string(actor->BaseID()) : name;
}

void ActorLog::Log(const std::string& header, const std::string& text) {
  FSP_TRACK(237);
  Add(Lines, 0, header, text);
  if (Reasons::AreTold) Reasons::Tell(header.empty() ? "Battle" : header, "{0}: {1}", NameOf(owner), text);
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
