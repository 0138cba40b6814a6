#include "net/rest/rest_error.h"

#include "engine/core/format.h"

namespace zarn::Moxa::Network::Rest {

RestError::RestError(int32_t status, std::optional<std::string> response, std::optional<std::string> tag, std::string uri,
                     bool isBackground)
    : Error(Format("{0} answered with status {1}", uri, status)),
      Status(status),
      Response(std::move(response)),
      Tag(std::move(tag)),
      Uri(std::move(uri)),
      IsBackground(isBackground) {}

std::string RestError::ToString() const {
  return Format("[{0}] uri: {1}, tag: {2}, status: {3}, response: {4}", Kind(), Uri, Tag.value_or("<EMPTY>"), Status,
                Response.value_or("<EMPTY>"));
}

Ref<RestError> RestErrorFactory::Create(int32_t status, std::optional<std::string> response, std::optional<std::string> tag,
                                        std::string uri, bool isBackground) {
  switch (status) {
    case 400: return MakeRef<BadRequestError>(status, response, tag, uri, isBackground);
    case 401: return MakeRef<UnauthorizedError>(status, response, tag, uri, isBackground);
    case 403: return MakeRef<ForbiddenError>(status, response, tag, uri, isBackground);
    case 404: return MakeRef<NotFoundError>(status, response, tag, uri, isBackground);
    case RestError::noReply: return MakeRef<ServerNotAvailableError>(tag, uri, isBackground);
    case RestError::wrongFormat: return MakeRef<WrongResponseFormatError>(response, tag, uri, isBackground);
    default: return MakeRef<RestError>(status, response, tag, uri, isBackground);
  }
}

}  // namespace zarn::Moxa::Network::Rest
