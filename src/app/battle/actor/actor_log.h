#pragma once

#include <span>
#include <string>

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "fixed/marks.h"

namespace zarn {

// What one actor did, for those who look for a fault. Only attached on request.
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

  void Log(const std::string& header, const std::string& text);
  void LogMove(const std::string& text);
  std::string DumpToString(const List<int32_t>& cates) const;  // of all categories when none is told
};

}  // namespace zarn
