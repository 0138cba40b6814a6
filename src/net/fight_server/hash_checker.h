#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace zarn::FightServer {

// What a fighter's state of one frame comes to
struct HashCheckEntry {
  std::string fighterId;
  std::string checkByte;
};

// Compares what the clients of a room send of their states.
class HashChecker {
 public:
  using OnHashErrCB = std::function<void(uint32_t frameSeq, const std::vector<HashCheckEntry>& all)>;

  HashChecker(int32_t playerNum, OnHashErrCB onError) : m_hashErrCB(std::move(onError)), PlayerNum(playerNum) {}

  void AddToCheck(const std::string& fighterId);  // at its first login
  void PutCheck(uint32_t frameSeq, const std::string& fighterId, std::string checkByte);
  bool NeedCheck() const { return PlayerNum > 1; }
  void OnDestroy();

 private:
  // Frames that wait for a fighter who never answers would otherwise gather without end.
  static constexpr size_t mostFrames = 1000;
  using Slots = std::vector<std::optional<std::string>>;

  bool AreDifferent(const Slots& slots) const;
  std::vector<HashCheckEntry> Describe(const Slots& slots) const;

  const OnHashErrCB m_hashErrCB;
  const int32_t PlayerNum;
  std::map<uint32_t, Slots> CheckCache;  // by frame
  std::unordered_map<std::string, size_t> UserId2Idx;
};

}  // namespace zarn::FightServer
