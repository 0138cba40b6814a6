#pragma once

#include <cstdint>
#include <list>

#include "engine/core/any.h"
#include "engine/core/marks.h"
#include "engine/script/script_value.h"

namespace zarn {

// A script's object, function or array in native hands, usually as Ref<ScriptObject>. A script that gets it
// back sees the original.
class ScriptObject final : public Object, public ForeignValue {
 public:
  HIDDEN explicit ScriptObject(ScriptValue value);

  // False when it is none at all, or its environment has been disposed of.
  EXTENSION static bool IsValid(Ref<ScriptObject> object) { return object && object->value.IsAlive(); }
  // When native code got it: in ticks of 100 ns since 1601.
  PROPERTY int64_t CreationTime() const { return creationTime; }

  // Arrays, maps and plain objects can be lists; buffers bytes; promises tasks. It is converted once: later
  // changes that a script makes don't show.
  HIDDEN const Any& As(Any::Kind kind) const override;
  HIDDEN const ScriptValue& Value() const { return value; }

 private:
  const ScriptValue value;
  const int64_t creationTime;
  mutable std::list<Any> conversions;
};

}  // namespace zarn
