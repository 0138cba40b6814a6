#pragma once

#include "net/transport/log_helper.h"

namespace zarn::NetModule::RDP {

// Lines for whoever looks for a fault in the protocol. Each kind has a switch, to be set before connecting.
struct RdpLog {
  static inline bool ConnectLog = false;
  static inline bool BufLog = false;       // every byte
  static inline bool PackLog = false;      // loads
  static inline bool PackTypeLog = false;  // headers
  static inline bool SeqLog = false;
  static inline bool AckLog = false;
  static inline bool QueueLog = false;
  static inline bool SendErrLog = false;   // errors that mean nothing by themselves
};

template <class... A> void Trace(bool isOn, std::string_view format, const A&... values) {
  if (isOn) [[unlikely]]
    Log::LogHelper::DebugF(format, values...);
}

}  // namespace zarn::NetModule::RDP
