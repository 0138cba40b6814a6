#pragma once

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <stdexcept>
#include <string>

extern char** environ;

namespace zarn {

// A server written in Python, in a process of its own for as long as this lives. It says in one line that it is
// ready, and ends when its standard input does.
class PythonServer {
 public:
  explicit PythonServer(std::string script) {
    int toServer[2], fromServer[2];
    if (pipe2(toServer, O_CLOEXEC) != 0 || pipe2(fromServer, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, toServer[0], 0);
    posix_spawn_file_actions_adddup2(&actions, fromServer[1], 1);
    std::string python = "/usr/bin/python3", noCache = "-B";
    char* arguments[] = {python.data(), noCache.data(), script.data(), nullptr};
    const int failed = posix_spawn(&process, python.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    close(toServer[0]);
    close(fromServer[1]);
    input = toServer[1];
    std::FILE* output = fdopen(fromServer[0], "r");
    char line[300] = "";
    const bool isReady = failed == 0 && std::fgets(line, sizeof line, output) != nullptr;
    std::fclose(output);
    if (!isReady) throw std::runtime_error(script + " doesn't start");
    firstLine = line;
  }
  ~PythonServer() {
    close(input);
    waitpid(process, nullptr, 0);
  }
  PythonServer(const PythonServer&) = delete;

 protected:
  std::string firstLine;

 private:
  pid_t process = 0;
  int input = -1;
};

}  // namespace zarn
