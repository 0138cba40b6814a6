#include "engine/core/error.h"

#include <typeinfo>

namespace zarn {

static std::string JoinMessages(const std::vector<std::exception_ptr>& errors) {
  std::string text = "One or more errors occurred.";
  for (const std::exception_ptr& error : errors) text += " (" + Describe(error) + ")";
  return text;
}

AggregateError::AggregateError(std::vector<std::exception_ptr> errors)
    : Error(JoinMessages(errors)), errors(std::move(errors)) {}

void ThrowNullReference() { throw NullReferenceError(); }

void ThrowIndex(long long index, size_t count) {
  throw IndexError("Index " + std::to_string(index) + " is outside a list of " + std::to_string(count));
}

std::string Describe(const std::exception_ptr& error) {
  if (!error) return "no error";
  try {
    std::rethrow_exception(error);
  } catch (const Error& e) {
    return std::string(e.Kind()) + ": " + e.what();
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "unknown error";
  }
}

std::string DescribeCurrentError() { return Describe(std::current_exception()); }

}  // namespace zarn
