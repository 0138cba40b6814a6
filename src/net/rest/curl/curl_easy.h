#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/delegate.h"
#include "engine/core/marks.h"
#include "net/rest/header_map.h"

namespace zarn::CurlBind {

class CurlEasy;
class CurlMulti;
struct CurlCounts;
struct CurlOrder;
struct CurlReply;

// Makes texts of bodies for the log.
class CurlDecoder {
 public:
  virtual ~CurlDecoder() = default;
  virtual std::string DecodeOutData(const CurlEasy& easy) = 0;
  virtual std::string DecodeInData(const CurlEasy& easy) = 0;
};

// One HTTP transfer: what to ask for, and what came back. It goes on while nobody holds it, and its end is
// told once, on the main thread, whatever happens to it.
class CurlEasy : public Object {
 public:
  using PerformCallback = Delegate<void(int32_t result, Ref<CurlEasy> easy)>;
  using ProgressCallback =
      Delegate<void(int64_t downloadTotal, int64_t downloaded, int64_t uploadTotal, int64_t uploaded, Ref<CurlEasy> easy)>;

  CurlEasy();
  ~CurlEasy() override;

  std::string uri;
  std::string method = "GET";
  std::string contentType = "application/text";
  std::string accept, contentEncoding, acceptEncoding;  // each sent unless empty
  std::string outputPath;      // a file for the body; it only changes when a whole new one has come
  std::vector<uint8_t> outData;
  int32_t maxRetryCount = 5;   // redirects count too
  int32_t timeout = 5;         // seconds for one attempt; 0: none
  bool secureOnly = false;     // refuses plain HTTP, but to this machine
  int64_t largestBody = 0;  // bytes of a reply that are taken; 0: as many as the device holds, or an honest service sends
  bool debug = false;  // keeps the sent headers and logs bodies
  Ref<CurlDecoder> decoder;
  PerformCallback performCallback;
  ProgressCallback progressCallback;

  // Of the reply.
  std::string httpVersion, message;
  int32_t status = 0;
  std::vector<uint8_t> inData;
  int64_t inDataLength = -1, outDataLength = -1;  // as announced; -1: not at all
  int32_t retryCount = 0;  // attempts that were left
  double totalTime = 0;  // of the last attempt, in seconds
  std::string address;  // of the server

  void SetHeader(const std::string& key, const std::string& value) { userHeader.insert_or_assign(key, value); }
  // In any letter case; nothing when there is none.
  std::optional<std::string> GetResponseHeader(const std::string& key) const;
  OrderedMap<std::string, std::string> GetAllResponseHeaders() const;
  HIDDEN const HeaderMap& SentHeaders() const { return outHeader; }
  PROPERTY int64_t recievedDataLength() const;  // so far
  PROPERTY int64_t DownloadTotal() const;  // as announced; 0 before it is known
  PROPERTY bool running() const { return isRunning; }

  void MultiPerform(Ptr<CurlMulti> multi);
  // The callback still comes, with ABORTED_BY_CALLBACK, in the next frame.
  void Abort();

  // A bundle of trusted certificates for all transfers; the system's when it is empty.
  static inline std::string s_capath;

 private:
  friend class CurlMulti;

  CurlOrder MakeOrder() const;
  void TakeReply(CurlReply reply);
  void Complete(int32_t result);
  void TellProgress();

  HeaderMap userHeader, outHeader, inHeader;
  std::shared_ptr<CurlCounts> counts;
  std::pair<int64_t, int64_t> toldCounts{-1, -1};
  Ptr<CurlMulti> multi;
  uint64_t id = 0;
  bool isRunning = false;
};

}  // namespace zarn::CurlBind
