#pragma once

#include "net/transport/log_helper.h"

// The server's lines in the transport's log, from any of its threads.
namespace zarn::FightServer {

template <class... A> void SvrInfo(const std::string& format, const A&... values) {
  NetModule::Log::LogHelper::InfoF("[FightSvr]: " + format, values...);
}
template <class... A> void SvrWarn(const std::string& format, const A&... values) {
  NetModule::Log::LogHelper::WarnF("[FightSvr]: " + format, values...);
}
template <class... A> void SvrErr(const std::string& format, const A&... values) {
  NetModule::Log::LogHelper::ErrorF("[FightSvr]: " + format, values...);
}

}  // namespace zarn::FightServer
