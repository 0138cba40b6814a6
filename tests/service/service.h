#pragma once

#include "engine/core/json.h"
#include "net/python_server.h"
#include "net/transport/http_request.h"

namespace zarn {

// All services that the client speaks to; see __main__.py.
class TestService : public PythonServer {
 public:
  const int port;

  TestService() : PythonServer("tests/service"), port(std::stoi(firstLine)) {}

  std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

  // Orders as its class Control knows them, at once: {"rule": {"path": "/account/", "status": 500}}
  void Control(const std::string& order) const { Call("POST", order); }
  // What came, which secrets went out, who is connected.
  Json Report() const { return Json::Parse(Call("GET", "")); }

  // One for all tests of a program.
  static TestService& Get() {
    static TestService service;
    return service;
  }

 private:
  std::string Call(const std::string& method, const std::string& body) const {
    return NetModule::SendHttpRequest(method, Url("/control"), body).value();
  }
};

}  // namespace zarn
