#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/error.h"
#include "engine/core/event.h"
#include "engine/core/marks.h"
#include "engine/scene/component.h"

namespace zarn::Moxa::Network::Rest {

// A call that failed: told to its caller, and to the handler of all errors unless the caller claims it. Whoever
// can't go on without the call may throw it.
class RestError : public Object, public Error {
 public:
  static constexpr int32_t noReply = -1, wrongFormat = -2;

  RestError(int32_t status, std::optional<std::string> response, std::optional<std::string> tag, std::string uri,
            bool isBackground);

  int32_t Status;  // of HTTP, or one of the above
  std::optional<std::string> Response, Tag;
  std::string Uri;
  bool IsBackground;

  std::string ToString() const;
  std::string_view Kind() const override { return "RestError"; }
};

#define ZARN_REST_ERROR(Name) \
  class Name : public RestError { \
   public: \
    using RestError::RestError; \
    std::string_view Kind() const override { return #Name; } \
  }

ZARN_REST_ERROR(BadRequestError);
ZARN_REST_ERROR(UnauthorizedError);
ZARN_REST_ERROR(ForbiddenError);
ZARN_REST_ERROR(NotFoundError);

class ServerNotAvailableError : public RestError {
 public:
  ServerNotAvailableError(std::optional<std::string> tag, std::string uri, bool isBackground)
      : RestError(noReply, std::nullopt, std::move(tag), std::move(uri), isBackground) {}
  std::string_view Kind() const override { return "ServerNotAvailableError"; }
};

class WrongResponseFormatError : public RestError {
 public:
  WrongResponseFormatError(std::optional<std::string> response, std::optional<std::string> tag, std::string uri,
                           bool isBackground)
      : RestError(wrongFormat, response, std::move(tag), std::move(uri), isBackground),
        UnparsedResponse(response.value_or("")) {}
  std::string_view Kind() const override { return "WrongResponseFormatError"; }

  std::string UnparsedResponse;
};

class RestErrorFactory {
 public:
  // The kind that belongs to the status.
  static Ref<RestError> Create(int32_t status, std::optional<std::string> response, std::optional<std::string> tag,
                               std::string uri, bool isBackground);
};

class IErrorHandler {
 public:
  virtual ~IErrorHandler() = default;
  virtual void OnRestFailed(Ref<RestError> error) = 0;
};

// Passes errors on to whoever shows them.
class RestErrorHandler : public Component, public IErrorHandler {
 public:
  Event<Ref<RestError>> EventRestFailed;

  void OnRestFailed(Ref<RestError> error) override { EventRestFailed.Raise(error); }
};

}  // namespace zarn::Moxa::Network::Rest
