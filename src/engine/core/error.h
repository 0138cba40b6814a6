#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

namespace zarn {

// Base of every error that our code throws. `what()` is the message; `Kind()` names the error in logs.
// Errors are caught at boundaries only: component callbacks, tasks, outside events, the script
// dispatcher, an actor's update, message handlers.
class Error : public std::exception {
 public:
  explicit Error(std::string message) : message(std::move(message)) {}

  const char* what() const noexcept override { return message.c_str(); }
  virtual std::string_view Kind() const { return "Error"; }

 private:
  std::string message;
};

// Declares an error class that adds nothing but its own kind.
#define ZARN_ERROR(Name, Base) \
  class Name : public Base { \
   public: \
    using Base::Base; \
    std::string_view Kind() const override { return #Name; } \
  }

ZARN_ERROR(ArgumentError, Error);
ZARN_ERROR(ArgumentOutOfRangeError, ArgumentError);
ZARN_ERROR(InvalidOperationError, Error);
ZARN_ERROR(InvalidCastError, Error);
ZARN_ERROR(NotImplementedError, Error);
ZARN_ERROR(FormatError, Error);
ZARN_ERROR(OverflowError, Error);
ZARN_ERROR(IndexError, Error);
ZARN_ERROR(KeyNotFoundError, Error);
ZARN_ERROR(DuplicateKeyError, Error);
ZARN_ERROR(DisposedError, InvalidOperationError);
ZARN_ERROR(IoError, Error);
ZARN_ERROR(EndOfStreamError, IoError);

class NullReferenceError : public Error {
 public:
  NullReferenceError() : Error("Object reference not set to an instance of an object") {}
  using Error::Error;
  std::string_view Kind() const override { return "NullReferenceError"; }
};

// What a cancelled wait throws inside its task.
class CancelledError : public Error {
 public:
  CancelledError() : Error("A task was canceled.") {}
  using Error::Error;
  std::string_view Kind() const override { return "CancelledError"; }
};

class AggregateError : public Error {
 public:
  explicit AggregateError(std::vector<std::exception_ptr> errors);
  std::string_view Kind() const override { return "AggregateError"; }

  const std::vector<std::exception_ptr> errors;
};

// Out of line, so that a test for null costs its caller one cold jump.
[[noreturn]] void ThrowNullReference();
[[noreturn]] void ThrowIndex(long long index, size_t count);

// "Kind: message" of any exception; "unknown error" for what is no std::exception.
std::string Describe(const std::exception_ptr& error);
std::string DescribeCurrentError();

}  // namespace zarn
