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

// The server of peer.py, in a process of its own for as long as this lives.
class WebPeer {
 public:
  int port = 0, securePort = 0;
  std::string certificate;

  WebPeer() {
    int toPeer[2], fromPeer[2];
    if (pipe2(toPeer, O_CLOEXEC) != 0 || pipe2(fromPeer, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, toPeer[0], 0);
    posix_spawn_file_actions_adddup2(&actions, fromPeer[1], 1);
    std::string python = "/usr/bin/python3", noCache = "-B", script = "tests/net/peer.py";
    char* arguments[] = {python.data(), noCache.data(), script.data(), nullptr};
    const int failed = posix_spawn(&process, python.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    close(toPeer[0]);
    close(fromPeer[1]);
    input = toPeer[1];
    std::FILE* output = fdopen(fromPeer[0], "r");
    char path[200] = "";
    const bool isReady = failed == 0 && std::fscanf(output, "%d %d %199s", &port, &securePort, path) == 3;
    std::fclose(output);
    if (!isReady) throw std::runtime_error("tests/net/peer.py doesn't start");
    certificate = path;
  }
  ~WebPeer() {
    close(input);
    waitpid(process, nullptr, 0);
  }
  WebPeer(const WebPeer&) = delete;

  std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }
  std::string SecureUrl(const std::string& path) const { return "https://localhost:" + std::to_string(securePort) + path; }

  // One for all tests of a program.
  static WebPeer& Get() {
    static WebPeer peer;
    return peer;
  }

 private:
  pid_t process = 0;
  int input = -1;
};

}  // namespace zarn
