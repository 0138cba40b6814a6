#pragma once

#include <string>

#include "engine/core/any.h"

namespace zarn {

// An event of scripts that is filled anew for each use.
class EventBase : public Object {
 public:
  EventBase() = default;
  EventBase(std::string type, Any value) : _type(std::move(type)), _value(std::move(value)) {}

  PROPERTY const std::string& type() const { return _type; }
  PROPERTY const Any& value() const { return _value; }
  Ref<EventBase> Reset(std::string type, Any value) {
    _type = std::move(type);
    _value = std::move(value);
    return Ref<EventBase>(this);
  }

 private:
  std::string _type;
  Any _value;
};

}  // namespace zarn
