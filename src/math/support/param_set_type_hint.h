#pragma once

#include <string>
#include <vector>

#include "engine/core/any.h"
#include "math/support/param_set_for_serialize.h"

namespace zarn::GamePlay {

// Which parameters one kind of set takes. For editing tools.
class ParamSetTypeHint : public Object {
 public:
  enum class DataType : int32_t {
    Int = 0,
    Float = 1,
    String = 2,
    LongString = 3,
    SelectionOnly = 4,
    SelectionRecommand = 5,  // one of the selections, or perhaps something else
    Position = 6,
    ComponentSel = 7,
    ActorFind = 8,
    MapElement = 9,
    MapElementList = 10,
  };

  struct ParamSetKVDesc {
    std::string Key, Desc;
    GamePlay::ParamSetTypeHint::DataType DataType = GamePlay::ParamSetTypeHint::DataType::Int;
    std::string DefaultV, RecommandV;
    ParamSetForSerialize fps;  // the selections: what is shown, and what is stored
    const Type* TypeFilter = nullptr;

    PROPERTY std::vector<std::string> SelNames_Cached() const;   // what is shown
    PROPERTY std::vector<std::string> SelValues_Cached() const;  // what is stored

    std::string TryTranslateValue(const std::string& valueOri) const;  // what is shown for it, or itself
  };

  std::string TypeName;
  std::vector<ParamSetKVDesc> RequierParams, OptionalParams;
  bool NoRecommandRemoveParam = false;

  explicit ParamSetTypeHint(std::string key) : TypeName(std::move(key)) {}

  // Selections are a text: "Low=1;High=2".
  ParamSetTypeHint& AddRequiredParam(std::string key, std::string desc, DataType dataTp, std::string defaultValue = {},
                                     std::string recommand = {}, const std::string& selections = {},
                                     const Type* tpFilt = nullptr);
  ParamSetTypeHint& AddOptionalParam(std::string key, std::string desc, DataType dataTp, std::string defaultValue = {},
                                     std::string recommand = {}, const std::string& selections = {},
                                     const Type* tpFilt = nullptr);
  const ParamSetKVDesc* Find(std::string_view key) const NAMED("[]");  // null when the kind has no such parameter

  static std::string RecommandEnumNames(const Type* enumTp);  // all names as selections, by value
};

}  // namespace zarn::GamePlay
