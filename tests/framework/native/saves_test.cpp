/*
 * Checks that a save leaves either the old content or the new one, never a mixture. One test
 * records the system calls of a save and checks their order, and another kills the process at the
 * first call, then at the second, and so on until a save gets through. The last two work by
 * chance: processes killed while saving in a loop, and several that save to the same file at once.
 * Saves run in forked children, and the parent reads the file afterwards.
 */
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <filesystem>
#include <thread>
#include <vector>

#include "framework/native/host_files.h"

// A save replaces a file as a whole, whatever becomes of the process.

namespace zarn::Moxa::Native {
namespace {

class Saves : public testing::Test {
 protected:
  // In memory: a process that ends early loses no more there than on a disk, and a thousand saves take no time.
  const std::string folder = "/dev/shm/saves_test_" + std::to_string(getpid());
  const std::string file = folder + "/save";
  // Both the letters and the lengths differ, so a partial or mixed file equals neither.
  const std::string before = std::string(50'000, 'a'), after = std::string(70'000, 'b');

  ~Saves() override { std::filesystem::remove_all(folder); }

  std::string Content() const { return IO::ReadAllBytes(file).value_or("none"); }

  struct Call {
    uint64_t number, argument;
    bool operator==(const Call&) const = default;
  };
  // The system calls of a process that saves `after`. At the last of `limit` calls, it is killed.
  std::vector<Call> TraceSave(size_t limit) const {
    const pid_t child = fork();
    if (child == 0) {
      ptrace(PTRACE_TRACEME, 0, 0, 0);
      raise(SIGSTOP);
      IO::WriteAllBytes(file, after);
      // Leaves without destructors, as the fixture's would delete the folder the parent still
      // needs.
      _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    // The first option marks stops at system calls; the second kills the child if the test itself
    // dies.
    EXPECT_EQ(ptrace(PTRACE_SETOPTIONS, child, 0, PTRACE_O_TRACESYSGOOD | PTRACE_O_EXITKILL), 0)
        << "tracing must be allowed";
    std::vector<Call> calls;
    while (ptrace(PTRACE_SYSCALL, child, 0, 0) == 0 && waitpid(child, &status, 0) == child && WIFSTOPPED(status)) {
      __ptrace_syscall_info info;
      // Other stops, such as the exit from a call, are skipped, so a call is counted once.
      if (ptrace(PTRACE_GET_SYSCALL_INFO, child, sizeof info, &info) < 0 || info.op != PTRACE_SYSCALL_INFO_ENTRY) continue;
      calls.push_back({info.entry.nr, info.entry.args[0]});
      // The child is halted at the entry to this call. It is still in the list, so a killed run
      // returns exactly `limit` calls.
      if (calls.size() == limit) kill(child, SIGKILL);
    }
    return calls;
  }
};

TEST_F(Saves, AreOnTheDiskBeforeTheyTakeTheirName) {
  IO::WriteAllBytes(file, before);
  const std::vector<Call> calls = TraceSave(SIZE_MAX);
  EXPECT_EQ(Content(), after);
  const auto find = [&](uint64_t number) { return std::ranges::find(calls, number, &Call::number); };
  const auto write = find(SYS_write), rename = find(SYS_rename);
  ASSERT_NE(write, calls.end());
  ASSERT_NE(rename, calls.end());
  // The flush must concern the descriptor that was written to, and come before the rename; else a
  // crash could leave the new name on missing data.
  const auto flush = std::find(write, rename, Call{SYS_fsync, write->argument});
  EXPECT_NE(flush, rename) << "flushed first, and then renamed";
  EXPECT_EQ(std::count(flush, calls.end(), *write), 0) << "nothing is written behind the flush";
  // A rename changes the folder, which needs a flush of its own.
  EXPECT_NE(std::ranges::find(rename, calls.end(), uint64_t{SYS_fsync}, &Call::number), calls.end())
      << "the name is kept too";
}

TEST_F(Saves, AreWholeWhicheverCallWasTheLast) {
  for (size_t limit = 1;; ++limit) {
    IO::WriteAllBytes(file, before);
    const size_t made = TraceSave(limit).size();
    const std::string content = Content();
    EXPECT_TRUE(content == before || content == after) << "killed at call " << limit;
    // Fewer calls than the limit mean that nobody was killed and the save ended by itself, so the
    // new content must be there.
    if (made < limit) break;
  }
  EXPECT_EQ(Content(), after);
  // Earlier rounds may have left a temporary file behind; a completed save must not.
  EXPECT_FALSE(std::filesystem::exists(file + "_tmp"));
}

TEST_F(Saves, AThousandSurviveTheirProcesses) {
  IO::WriteAllBytes(file, before);
  // The counter lies in shared memory, because ordinary memory is copied by fork and the parent
  // would not see the child count.
  void* shared = mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  auto& saves = *new (shared) std::atomic<int>(0);
  int kills = 0;
  for (; saves < 1000 || kills < 300; ++kills) {
    const pid_t child = fork();
    if (child == 0) {
      for (;; ++saves) IO::WriteAllBytes(file, saves % 2 == 0 ? after : before);
    }
    // Waits until one more save is finished, so that the kill falls into a running loop, or until
    // the child has ended on its own.
    const int first = saves;
    while (saves == first && waitpid(child, nullptr, WNOHANG) == 0) std::this_thread::yield();
    // A delay of 0 to 99 microseconds moves the kill to different points of a save.
    std::this_thread::sleep_for(std::chrono::microseconds(kills % 100));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    const std::string content = Content();
    ASSERT_TRUE(content == before || content == after) << "after " << saves << " saves";
  }
  munmap(shared, sizeof(std::atomic<int>));
}

TEST_F(Saves, OfSeveralClientsDontMix) {
  std::vector<pid_t> clients;
  // Two clients write each text, so equal and different contents meet. A client that fails exits
  // with 1, which the parent checks.
  for (const std::string* content : {&before, &after, &before, &after}) {
    clients.push_back(fork());
    if (clients.back() != 0) continue;
    try {
      for (int i = 0; i < 300; ++i) IO::WriteAllBytes(file, *content);
    } catch (const std::exception&) {
      _exit(1);
    }
    _exit(0);
  }
  for (const pid_t client : clients) {
    int status = 1;
    waitpid(client, &status, 0);
    EXPECT_EQ(status, 0);
  }
  EXPECT_TRUE(Content() == before || Content() == after);
  EXPECT_FALSE(std::filesystem::exists(file + "_tmp"));
}

}  // namespace
}  // namespace zarn::Moxa::Native
