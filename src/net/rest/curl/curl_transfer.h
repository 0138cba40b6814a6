#pragma once

#include <curl/curl.h>

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>
#include <vector>

#include "net/rest/header_map.h"

namespace zarn::CurlBind {

// What a transfer asks for.
struct CurlOrder {
  std::string url, method;
  HeaderMap headers;
  std::vector<uint8_t> body;
  std::string outputPath;    // the reply's body goes there; none: into memory
  std::string authorityPath; // certificates that are trusted; none: those of the system
  int32_t retries = 0;
  int32_t timeout = 0, connectTimeout = 0, lowSpeedTimeout = 0, lowSpeedLimit = 0;
  int64_t inSpeedLimit = 0, outSpeedLimit = 0;
  bool followRedirect = true;
  bool secureOnly = false;   // never over plain HTTP, also not after a redirect; but within this machine
  int64_t largestBody = 0;   // 0: whatever has room
  bool keepsSentHeaders = false;
  bool tellsProgress = false;
};

struct CurlReply {
  int32_t result = 0;
  int32_t status = 0;
  std::string httpVersion, message;
  HeaderMap headers, sentHeaders;
  std::vector<uint8_t> body;
  std::string url, address;  // where the last attempt went
  std::string refused;       // where none may go, since the way there isn't private
  int64_t announcedIn = -1, announcedOut = -1;
  double seconds = 0;
  int32_t retriesUsed = 0;
  std::vector<std::string> warnings;
};

// Written by the pump, read by the transfer's owner at any time.
struct CurlCounts {
  std::atomic<int64_t> downloadTotal = 0, downloaded = 0, uploadTotal = 0, uploaded = 0, received = 0;
};

// One transfer with all its attempts.
class CurlTransfer {
 public:
  CurlTransfer(uint64_t id, CurlOrder order, std::shared_ptr<CurlCounts> counts, CURL* handle);
  ~CurlTransfer();
  CurlTransfer(const CurlTransfer&) = delete;

  CURL* Handle() const { return handle; }
  CURL* TakeHandle();  // for another transfer
  void Prepare();      // before each attempt; the handle must be fresh or reset
  // Whether there is another attempt to make; otherwise the reply is complete.
  bool EndAttempt(CURLcode result);

  const uint64_t id;
  CurlReply reply;

 private:
  void SetMethodAndBody();
  void SetHeaders();
  void SetLimits();
  void OpenOutput();
  bool CloseOutput(bool keep);
  bool FollowRedirect();
  void ForgetBody();
  void ReadHeader(std::string_view line);
  void ReadSentHeaders(std::string_view lines);

  static size_t OnHeader(char* data, size_t size, size_t count, void* self);
  static size_t OnBody(char* data, size_t size, size_t count, void* self);
  static int OnProgress(void* self, curl_off_t downloadTotal, curl_off_t downloaded, curl_off_t uploadTotal,
                        curl_off_t uploaded);
  static int OnDebug(CURL*, curl_infotype kind, char* data, size_t size, void* self);

  CurlOrder order;
  const std::shared_ptr<CurlCounts> counts;
  CURL* handle;
  curl_slist* headerList = nullptr;
  std::FILE* output = nullptr;
  bool isHeadOver = false;  // what comes now belongs to the body
  int32_t retriesLeft;
};

}  // namespace zarn::CurlBind
