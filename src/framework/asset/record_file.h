#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/marks.h"

namespace zarn::Moxa::Asset {

// What the player has to know about a file of theirs, by what it is:
//
//   full, locked   it can't be saved: there is no room, or the program may not write there. What it held is whole
//   unreadable     it can't be read just now, and is left alone
//   foreign        another machine has written it. It is left alone
//   damaged        neither it nor its copy can be read. It begins anew under its name, and is kept under this one
struct FileTrouble {
  std::string what, path;
};

// A JSON object in the keyed form that can't be had again: settings, keys, saves, accounts. It is written twice, so that
// one damaged file costs nothing, and several programs may change it at the same time. What can't be read is never written
// over.
struct RecordFile {
  // Of the player's files; see HostInfo::ReadDevice.
  HIDDEN static inline uint32_t playersKey = 0;

  // Nothing when there is none that can be read.
  static std::optional<std::string> Read(const std::string& path, uint32_t keyHash);

  // With a level, it changes what the file holds now by what is different in `text` from `known`, which it held when it was
  // last seen: member by member, in level 2 those of its members, too. When nothing is known, what it holds already stays.
  // What a version of another number has written is kept beside it, with ".old" behind its name.
  // Returns what the file holds then; nothing when it isn't saved.
  static std::optional<std::string> Write(const std::string& path, const std::string& text, uint32_t keyHash,
                                          const std::string& known = "", int32_t levels = 0);
  // Saves what couldn't be saved before.
  static void TryAgain();
  HIDDEN static void Follow(const std::string& from, const std::string& to);  // a folder that was renamed
  HIDDEN static void Close();  // for the last time

  // Whether another window of the game was open when this one began. Later ones see this one from the first call on.
  static bool AreShared();

  // Another one once somebody has written the file. Empty without it.
  static std::string Mark(const std::string& path);
  HIDDEN static std::string CopyOf(const std::string& path);
  // What two programs have saved, in one: `kept`, with everything that became different from `before` to `now`.
  HIDDEN static Json MergeSaved(const Json& kept, const Json& before, const Json& now, int levels);

  // Scripts tell the player. While one can't be saved or read, others of its kind are no news.
  HIDDEN static void Tell(const std::string& what, const std::string& path);
  HIDDEN static void TellUnsaved(const std::string& path, const std::exception& error);  // also to the log
  static inline Event<> Troubled;
  static std::vector<FileTrouble> TakeTroubles();
};

}  // namespace zarn::Moxa::Asset
