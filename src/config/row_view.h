#pragma once

#include <memory>

#include "engine/core/pointers.h"

namespace google::protobuf {
class Message;
}

namespace zarn::XlsxReader {

// A view reads a message of a fixed-point table: numbers come out as Fp. It refers to the message and
// writes through to it, so what is written to a table's row, every later reader sees; take a Clone() to
// change numbers for yourself. Lists of Fp are converted when first read and then belong to the view.
template <class M> class RowView : public Object {
 public:
  using MessageType = M;

  RowView() = default;
  explicit RowView(std::shared_ptr<M> data) : data(std::move(data)) {}

  std::shared_ptr<M> data;

 protected:
  M& Message() const {
    if (!data) [[unlikely]]
      ThrowNullReference();
    return *data;
  }
};

// What setters of lists and maps do.
[[noreturn]] void RefuseSetter();

}  // namespace zarn::XlsxReader
