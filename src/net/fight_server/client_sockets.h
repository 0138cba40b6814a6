#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <thread>

#include "net/fight_server/fight_client.h"

namespace zarn::FightServer {

// The connections of all clients. One thread accepts them, reads what they send, and writes what they couldn't take at
// once, so that nobody waits for a slow one. Whoever gets into no room soon is a stranger and has to go, since each
// connection takes a descriptor from the game.
class ClientSockets {
 public:
  struct Handlers {  // called by that thread
    std::function<bool(FightMsg message)> onMessage;           // false: the connection is to end
    std::function<void(const ClientPtr& client)> onEnd;  // nothing more will come from it
  };

  static constexpr int32_t PortsToTry = 100;

  // Takes the first port that is free. When the wanted one is among them, it begins there.
  ClientSockets(int32_t firstPort, int32_t readTimeoutMs, int32_t largestPack, Handlers handlers, int32_t wantedPort = 0);
  ~ClientSockets();  // what was written still leaves

  int32_t Port() const { return port; }  // 0: there was none

 private:
  class Stream;
  struct Connection {
    ClientPtr client;
    std::shared_ptr<Stream> stream;
    std::vector<uint8_t> unread;  // the beginning of a pack
    int64_t lastRead;
    const int64_t since = lastRead;
  };

  void Listen(int32_t firstPort, int32_t wantedPort);
  void Run();
  void Accept();
  void Read(Connection& connection);
  void DropSilent();
  void DropOldestStranger();
  void Drop(int32_t connId, const std::string& reason);

  const int32_t readTimeoutMs, largestPack;
  const Handlers handlers;
  int32_t port = 0;
  int32_t lastConnId = 0;
  int listener = -1, events = -1, wakeUp = -1;
  const int scarceFrom;  // descriptors
  std::map<int32_t, Connection> connections;  // by id
  std::atomic<bool> isRunning = true;
  std::thread thread;
};

}  // namespace zarn::FightServer
