#pragma once

#include <string>

#include "engine/core/pointers.h"
#include "math/support/param_set.h"

namespace zarn {

class GameObject;

// Values by name.
class IBLLContext {
 public:
  virtual ~IBLLContext() = default;
  virtual Any Get(const std::string& key) const = 0;  // none when it is missing
  virtual void Set(const std::string& key, const Any& value) = 0;
};

class BLLInstructionContext : public Object, public IBLLContext {
 public:
  zarn::ParamSet ParamSet;

  Any Get(const std::string& key) const override { return ParamSet.Get(key); }
  void Set(const std::string& key, const Any& value) override { ParamSet.Set(key, value); }
};

// Values that lines name with a "$", which is part of the key.
class BLLVarTable : public BLLInstructionContext {
 public:
  std::string Name;
  Ptr<BLLVarTable> ParentContext;  // asked when this one has no value

  explicit BLLVarTable(const std::string& name = "") : Name(name) {}
  PROPERTY Ptr<BLLVarTable> GetParentContext() const { return ParentContext; }
  Any Get(const std::string& key) const override;
  HIDDEN static Own<BLLVarTable> Of(const GameObject& object);  // with the components that its ComponentRef names
};

}  // namespace zarn
