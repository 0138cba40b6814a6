#pragma once

#include <span>
#include <string>

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "engine/core/pointers.h"
#include "fixed/marks.h"

namespace zarn {

class ActorBase;

// What one actor did and what was refused, for those who look for a fault. Scripts attach it, and every actor has one while
// reasons are told; its lines then stand in the game's log too.
class ActorLog : public Object {
 public:
  struct Line {
    float Time = 0;
    int32_t Cate = 0;  // 1: movement
    std::string Header, Content;
  };

  static constexpr int32_t MaxCount = 1000;
  static inline bool LogMoveEnable = false;

  List<Line> Lines;

  ActorLog() = default;
  HIDDEN explicit ActorLog(Ptr<ActorBase> owner) : owner(owner) {}
  HIDDEN static Own<ActorLog> New(Ptr<ActorBase> owner);  // for a new life: none, unless reasons are told
  HIDDEN static std::string NameOf(const Ptr<ActorBase>& actor);  // heroes have none of their own: their number
  HIDDEN static ActorLog* Of(const Ptr<ActorBase>& actor);  // attached when it is missing; null while nobody reads

  void Log(const std::string& header, const std::string& text);
  void LogMove(const std::string& text);
  std::string DumpToString(const List<int32_t>& cates) const;  // of all categories when none is told

 private:
  Ptr<ActorBase> owner;
};

}  // namespace zarn
