/*
 * Runs the script and builds plain and secure addresses from the two ports in its first line,
 * which also names the certificate.
 */
#pragma once

#include "net/python_server.h"

namespace zarn {

// The server of peer.py.
class WebPeer : public PythonServer {
 public:
  int port = 0, securePort = 0;
  std::string certificate;

  WebPeer() : PythonServer("tests/net/peer.py") {
    // The width leaves room for the closing zero; reading stops at a blank.
    char path[200] = "";
    std::sscanf(firstLine.c_str(), "%d %d %199s", &port, &securePort, path);
    certificate = path;
  }

  std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }
  std::string SecureUrl(const std::string& path) const { return "https://localhost:" + std::to_string(securePort) + path; }

  // One for all tests of a program.
  static WebPeer& Get() {
    static WebPeer peer;
    return peer;
  }
};

}  // namespace zarn
