#pragma once

#include "net/transport/peers.h"

namespace zarn {

// Lets one client of a relay, which speaks TCP, come over datagrams, through a network that loses, reorders and delays them.
template <class Server> class Gate {
 public:
  Gate(uint16_t relay, double loss, int delayMs) : server([this](const auto& bytes) { Forward(bytes); }), network(server.port, loss, delayMs) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(relay);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    connect(stream, reinterpret_cast<sockaddr*>(&address), sizeof address);
    reader = std::thread([this] {
      std::vector<uint8_t> buffer(1 << 16);
      for (ssize_t got; (got = recv(stream, buffer.data(), buffer.size(), 0)) > 0;) server.Send({buffer.begin(), buffer.begin() + got});
    });
  }
  ~Gate() {
    shutdown(stream, SHUT_RDWR);
    reader.join();
    close(stream);
  }

  std::string Address() const { return "127.0.0.1:" + std::to_string(network.port); }

 private:
  void Forward(const std::vector<uint8_t>& bytes) const {
    for (size_t done = 0; done < bytes.size();) {
      const ssize_t sent = send(stream, bytes.data() + done, bytes.size() - done, MSG_NOSIGNAL);
      if (sent <= 0) return;
      done += static_cast<size_t>(sent);
    }
  }

  const int stream = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  Server server;
  NetModule::BadNetwork network;
  std::thread reader;
};

}  // namespace zarn
