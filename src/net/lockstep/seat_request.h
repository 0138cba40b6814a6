#pragma once

#include <chrono>
#include <string>

#include "net/transport/socket.h"

namespace orvane::orvservice::fight {
class SeatReq;
class SeatRsp;
enum LsErr : int;
}  // namespace orvane::orvservice::fight

namespace zarn::LockstepModule {

// Asks a relay for a seat in one of its rooms. Waits for the answer, so it is for worker threads. Throws RefusedError where
// no relay is, and IoError when nobody answers in time.
::orvane::orvservice::fight::LsErr AskForSeat(const NetModule::EndPoint& relay,
                                              const ::orvane::orvservice::fight::SeatReq& request,
                                              std::chrono::milliseconds patience,
                                              ::orvane::orvservice::fight::SeatRsp& answer);

}  // namespace zarn::LockstepModule
