#pragma once

#include "net/transport/big_endian.h"
#include "net/transport/peers.h"

namespace zarn {

// Lets one client of a relay, which speaks TCP, come over datagrams, through a network that loses, reorders and delays them.
template <class Server> class Gate {
 public:
  Gate(uint16_t relay, double loss, int delayMs)
      : relay(relay), server([this](const auto& bytes) { Forward(bytes); }), network(server.port, loss, delayMs) {}
  ~Gate() {
    shutdown(stream, SHUT_RDWR);
    if (reader.joinable()) reader.join();
    close(stream);
  }

  std::string Address() const { return "127.0.0.1:" + std::to_string(network.port); }

 private:
  // The relay waits for nobody who says nothing, so this only goes there once the client has something to say.
  void Connect() {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(relay);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    connect(stream, reinterpret_cast<sockaddr*>(&address), sizeof address);
    reader = std::thread([this] {
      std::vector<uint8_t> buffer(1 << 16);
      for (ssize_t got; (got = recv(stream, buffer.data(), buffer.size(), 0)) > 0;)
        Return({buffer.begin(), buffer.begin() + got});
    });
  }

  void Forward(std::vector<uint8_t> bytes) {
    if (!reader.joinable()) Connect();
    if (keepsMessages) {
      uint8_t length[lengthSize];
      NetModule::BigEndian::PutBytes(length, static_cast<uint32_t>(bytes.size()));
      bytes.insert(bytes.begin(), length, length + lengthSize);
    }
    for (size_t done = 0; done < bytes.size();) {
      const ssize_t sent = send(stream, bytes.data() + done, bytes.size() - done, MSG_NOSIGNAL);
      if (sent <= 0) return;
      done += static_cast<size_t>(sent);
    }
  }

  void Return(const std::vector<uint8_t>& bytes) {
    if (!keepsMessages) return server.Send(bytes);
    unsent.insert(unsent.end(), bytes.begin(), bytes.end());
    while (unsent.size() >= lengthSize) {
      const auto end = static_cast<std::ptrdiff_t>(lengthSize + NetModule::BigEndian::ToUInt32(unsent));
      if (std::ssize(unsent) < end) return;
      server.Send({unsent.begin() + lengthSize, unsent.begin() + end});
      unsent.erase(unsent.begin(), unsent.begin() + end);
    }
  }

  // There messages need no length in front of them.
  static constexpr bool keepsMessages = std::is_same_v<Server, NetModule::RdpEcho>;
  static constexpr int lengthSize = 4;

  const uint16_t relay;
  const int stream = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::thread reader;
  std::vector<uint8_t> unsent;
  Server server;
  NetModule::BadNetwork network;
};

}  // namespace zarn
