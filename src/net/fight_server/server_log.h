#pragma once

#include "net/transport/log_helper.h"

// The server's lines in the transport's log, from any of its threads.
namespace zarn::FightServer {

// Most of them are up to others, who could fill the disk: above a number in each second they are only counted.
bool MayWriteLine();
std::string WithoutControls(std::string text);  // which mean something to terminals

template <class... A> std::string SvrLine(const std::string& format, const A&... values) {
  return WithoutControls(Format("[FightSvr]: " + format, values...));
}
template <class... A> void SvrInfo(const std::string& format, const A&... values) {
  if (MayWriteLine()) NetModule::Log::LogHelper::InfoF("{0}", SvrLine(format, values...));
}
template <class... A> void SvrWarn(const std::string& format, const A&... values) {
  if (MayWriteLine()) NetModule::Log::LogHelper::WarnF("{0}", SvrLine(format, values...));
}
template <class... A> void SvrErr(const std::string& format, const A&... values) {
  if (MayWriteLine()) NetModule::Log::LogHelper::ErrorF("{0}", SvrLine(format, values...));
}

}  // namespace zarn::FightServer
