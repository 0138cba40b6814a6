/*
 * A small HTTP server for tests. The constructor opens a loopback socket, publishes its address in
 * url and starts a thread that reads, records and answers each connection in turn. The recorded
 * requests are shared with the test's thread and guarded by the mutex.
 */
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <mutex>
#include <string>
#include <thread>
#include <utility>

namespace zarn {

// Takes HTTP requests on this machine, one after the other, and gives each the same answer.
class RequestServer {
 public:
  explicit RequestServer(std::string status) : status(std::move(status)) {
    // The port stays 0, so the system picks a free one, and getsockname reads it back for url.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener, 8);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    thread = std::thread([this] {
      for (int peer; (peer = accept(listener, nullptr, nullptr)) >= 0; close(peer)) Answer(peer);
    });
  }
  ~RequestServer() {
    // Shutting the socket down wakes the blocked accept so that join can return; the descriptor is
    // closed only once the thread has ended.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
  }

  // Of each request the first line and the body.
  std::string TakeRequests() {
    const std::lock_guard lock(mutex);
    return std::exchange(requests, {});
  }

  std::string url;

 private:
  void Answer(int peer) {
    std::string request;
    size_t body = std::string::npos, length = 0;
    char piece[4096];
    while (body == std::string::npos || request.size() < body + length) {
      const ssize_t count = read(peer, piece, sizeof piece);
      if (count <= 0) return;
      request.append(piece, static_cast<size_t>(count));
      const size_t end = request.find("\r\n\r\n"), size = request.find("Content-Length: ");
      if (end == std::string::npos) continue;
      body = end + 4;
      // The comparison also rules out a missing header (npos) and a match inside the body. 16 is
      // the length of "Content-Length: ".
      if (size < end) length = std::stoul(request.substr(size + 16));
    }
    // The request is recorded before the answer goes out, so a client that has its answer will
    // find it in TakeRequests.
    const std::lock_guard lock(mutex);
    requests += request.substr(0, request.find(" HTTP")) + " " + request.substr(body) + "\n";
    const std::string answer = "HTTP/1.1 " + status + "\r\nContent-Length: 2\r\nConnection: close\r\n\r\nr7";
    if (write(peer, answer.data(), answer.size()) < 0) requests += "no answer\n";
  }

  const std::string status;
  const int listener = socket(AF_INET, SOCK_STREAM, 0);
  std::mutex mutex;
  std::string requests;
  std::thread thread;
};

}  // namespace zarn
