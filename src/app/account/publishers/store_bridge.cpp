/*
 * Reaches the system's code through a hook that must be set first, and lets several callers share
 * one sign-in.
 */
#include "app/account/publishers/store_bridge.h"

#include "app/account/account_hooks.h"

namespace zarn {

std::string CallPlatform(const std::string& className, const std::string& method,
                         const std::vector<std::string>& arguments) {
  if (!accountHooks.callPlatform) throw InvalidOperationError("This system has no " + className + ".");
  return accountHooks.callPlatform(className, method, arguments);
}

Task<std::string> TicketRequest::Ask(const std::function<void()>& signIn, bool repeats) {
  const bool isNew = !IsOpen();
  if (isNew) source.emplace();
  // Taken before signIn runs, so that the caller gets this task even if signIn ends the request at
  // once or throws, which fails the task.
  const Task<std::string> task = source->GetTask();
  try {
    if (isNew || repeats) signIn();
  } catch (...) {
    Fail(std::current_exception());
  }
  return task;
}

}  // namespace zarn
