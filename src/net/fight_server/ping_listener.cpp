/*
 * Echoes UDP datagrams from a thread of its own, on the first port from 12000 to 12099 that can be
 * bound. StartPingListen sets the socket and m_running before it starts the thread, whose loop
 * reads both. StopPingListen goes the other way: it clears the flag, waits for the thread and only
 * then closes the socket.
 */
#include "net/fight_server/ping_listener.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <system_error>
#include <utility>

#include "engine/core/text.h"
#include "net/fight_server/server_log.h"

namespace zarn::FightServer {

bool PingListener::StartPingListen() {
  for (int32_t port = beginPort; port < endPort; ++port) {
    const int descriptor = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    if (descriptor >= 0 && bind(descriptor, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) {
      m_udpServer = descriptor;
      RealListenPort = port;
      m_running = true;
      SvrInfo("PingListener listen on {0}", port);
      thread = std::thread([this] { DealPingMsg(); });
      return true;
    }
    SvrInfo("PingListener failed to listen on {0}, err:{1}", port,
            std::generic_category().message(errno));  // the next one may be free
    if (descriptor >= 0) close(descriptor);
  }
  SvrErr("PingListener init failed! no port to listen");
  return false;
}

void PingListener::DealPingMsg() const {
  std::array<char, 1500> bytes;
  while (m_running) {
    pollfd watched{m_udpServer, POLLIN, 0};
    // The wait lasts 100 ms at most, so a cleared flag is noticed even when nothing arrives.
    if (poll(&watched, 1, 100) <= 0 || !m_running) continue;
    sockaddr_in sender{};
    socklen_t size = sizeof sender;
    const ssize_t got = recvfrom(m_udpServer, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&sender), &size);
    const int32_t port = ntohs(sender.sin_port);
    if (port >= beginPort && port < endPort) continue;  // another server would send the answer back for ever
    // A failed receive gives -1, which as a size would be enormous; as 0 it makes an empty string,
    // and the test below skips the send.
    const size_t asked = static_cast<size_t>(std::max<ssize_t>(got, 0));
    std::string answer = RepairUtf8(std::string(bytes.data(), asked));
    answer.resize(std::min(answer.size(), asked));  // the sender may be forged, and would get more than was sent for it
    if (got < 0 || sendto(m_udpServer, answer.data(), answer.size(), 0, reinterpret_cast<sockaddr*>(&sender), size) < 0) {
      SvrWarn("ping recv err: {0}", std::generic_category().message(errno));
    }
  }
  SvrInfo("ping listener exit");
}

void PingListener::StopPingListen() {
  // Without a thread there is nothing to stop, so the destructor may follow an earlier call.
  if (!thread.joinable()) return;
  SvrInfo("stop ping listener");
  m_running = false;
  shutdown(m_udpServer, SHUT_RDWR);  // ends the wait, since the game's picture stands still until the thread has ended
  thread.join();
  // Closed any earlier, the number could go to another file while the thread still reads from it.
  close(std::exchange(m_udpServer, -1));
  RealListenPort = 0;
}

}  // namespace zarn::FightServer
