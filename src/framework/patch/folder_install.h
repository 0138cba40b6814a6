#pragma once

#include <optional>
#include <string>

#include "engine/core/marks.h"

namespace zarn::Moxa::Asset {

// Adds many files to a folder as one step. They are gathered beside it and moved in when all are there. If the
// program ends meanwhile, the next `Finish` completes a move that had begun, and drops what was incomplete. Of
// several programs that install into one folder, each waits for its turn.
class HIDDEN FolderInstall {
 public:
  explicit FolderInstall(std::string folder);  // finishes an earlier one first
  ~FolderInstall();                            // drops everything that was not committed
  FolderInstall(const FolderInstall&) = delete;

  const std::string& Gathered() const { return gathered; }  // an empty folder for the files
  void Commit();

  static void Finish(const std::string& folder);  // leaves an install alone that another program is at

 private:
  class Turn {
   public:
    Turn(const std::string& folder, bool waits);
    ~Turn();
    Turn(const Turn&) = delete;
    bool IsTaken() const { return isTaken; }  // by somebody else

   private:
    int descriptor = -1;
    bool isTaken = false;
  };

  std::optional<Turn> turn;  // until it is committed
  const std::string folder, gathered;
};

}  // namespace zarn::Moxa::Asset
