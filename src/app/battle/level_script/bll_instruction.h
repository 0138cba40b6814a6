#pragma once

#include <optional>
#include <string>

#include "app/battle/fwd.h"
#include "app/battle/level_script/bll_var_table.h"
#include "app/battle/level_script/instruction_func.h"
#include "engine/core/json.h"
#include "engine/core/list.h"
#include "engine/core/number.h"
#include "engine/core/type.h"
#include "fixed/fp_vector.h"
#include "math/support/param_set_for_serialize.h"

namespace zarn {

class BLLContainer;
class BLLInstruction;
class BLLInstruction_Implement;
class MapElement;

enum class BLLInstructionStatus : int32_t { Idle = 0, Running = 1, Succ = 2, Fail = 3 };

// What a script answered, as a whole number: 0 for nothing, halves to the even neighbour.
HIDDEN int32_t WholeNumber(const Any& answer);

// Whoever has lines: a list, a trigger with conditions, a call of a script.
class IBLLInstructionHolder {
 public:
  virtual ~IBLLInstructionHolder() = default;
  PROPERTY virtual Ptr<BLLContainer> Root() const = 0;
  PROPERTY virtual const std::string& BLLName() const = 0;
  virtual const List<Ref<BLLInstruction>>& GetInstructionList() const = 0;
  virtual bool SetNextJump(int32_t) { return false; }
  virtual Ptr<BLLVarTable> GetVarTable() = 0;
  PROPERTY virtual bool HolderEnabled() const = 0;
  virtual void EnableHolder() = 0;
  virtual void DisableHolder(bool stopRemainingInstructions) = 0;
};

// A line of a level script. In data it is a text: "  Wait Sec=1.5", two blanks for each step of `Indent`, what it does,
// and its parameters.
class BLLInstruction : public Object {
 public:
  BLLInstructionFunc FuncType = BLLInstructionFunc::None;
  GamePlay::ParamSetForSerialize ParamSet;
  int32_t Indent = 0;
  UNSAVED Ptr<IBLLInstructionHolder> Parent;
  UNSAVED BLLInstructionStatus Status = BLLInstructionStatus::Idle;
  UNSAVED int32_t ReturnValue = 0;  // as a condition: above 0 is true
  UNSAVED int32_t LineNum = 0;
  UNSAVED Ref<BLLInstruction_Implement> m_imp;  // none for kinds that nobody builds
  UNSAVED std::optional<Fp> m_lastResult;       // what it measured last

  HIDDEN static Ref<BLLInstruction> Parse(std::string_view text);  // FormatError for kinds that don't exist
  std::string ToString() const;
  Ref<BLLInstruction> Clone() const;

  void OnLoadDone(Ptr<IBLLInstructionHolder> holder);
  void Reset(int32_t order);
  // An error in what the line does is logged, and the line has failed.
  void DoStart();
  void DoUpdate(Fp dt);
  void DoEnd();
  void OnDisable();
  void OnDestroy();

  void SetReturnValue(int32_t value) { ReturnValue = value; }
  HIDDEN void SetReturnValue(std::same_as<bool> auto value) { ReturnValue = value ? 1 : 0; }
  HIDDEN void SetReturnValue(Fp value);
  HIDDEN void SetReturnValue(const Any& value);  // what is no number leaves it as it is, with an error
  void ForceChangeStatus(BLLInstructionStatus status) { Status = status; }
  PROPERTY std::string DebugStatus() const { return m_lastResult ? m_lastResult->ToString() : ""; }
  HIDDEN Ptr<BLLContainer> Root() const { return Parent ? Parent->Root() : nullptr; }
  HIDDEN std::string Place() const;  // "Wave1:#3 Wait", for the log

  // Its parameters. What is missing is `nullReturn`; what is no number throws.
  Any GetParamObject(const std::string& key) const;
  std::string GetParamString(const std::string& key) const;
  int32_t GetParamInt(const std::string& key, int32_t nullReturn = 0) const;
  float GetParamFloat(const std::string& key, float nullReturn = 0) const;
  Fp GetParamFp(const std::string& key, Fp nullReturn = {}) const;
  HIDDEN bool HasParam(const std::string& key) const { return !GetParamObject(key).IsNone(); }
  HIDDEN bool GetParamFlag(const std::string& key) const { return GetParamString(key) == "1"; }
  HIDDEN bool GetParamFlagUnless0(const std::string& key) const { return GetParamString(key) != "0"; }
  HIDDEN List<std::string> GetParamNames(const std::string& key, bool withEmptyOnes = false) const;  // between commas
  // By name or number.
  template <class E> HIDDEN E GetParamEnum(const std::string& key, E nullReturn = {}, E otherwise = {}) const {
    const std::string text = GetParamString(key);
    if (text.empty()) return nullReturn;
    if (const auto named = ParseEnum<E>(text)) return *named;
    const auto number = ParseInt(text);
    return number ? static_cast<E>(*number) : otherwise;
  }
  // Whom and what they name; see BLLInstruction_GetVarUtil.
  HIDDEN List<Ptr<ActorBase>> GetParamPlayers(const std::string& key);
  HIDDEN Fp2 GetParamPos(const std::string& key);
  HIDDEN Ptr<MapElement> GetParamElement(const std::string& key);
  HIDDEN List<Ptr<MapElement>> GetParamElements(const std::string& key);  // of several names

 private:
  template <class F> void Run(F&& step);
};

// What a line of some kind does while it runs. Kinds that keep nothing meanwhile have a row in InstructionKinds instead.
class BLLInstruction_Implement : public Object {
 public:
  PROPERTY BLLInstructionFunc FuncType() const { return m_FuncType; }
  virtual void OnLoadDone(Ptr<BLLInstruction> line) { m_parent = line; }
  virtual BLLInstructionStatus DoStart() { return BLLInstructionStatus::Succ; }
  virtual BLLInstructionStatus DoUpdate(Fp) { return BLLInstructionStatus::Succ; }
  virtual void DoEnd() {}      // of a line that was running
  virtual void OnDisable() {}
  virtual void OnRecycle() {}  // it lets go of everything
  PROPERTY Ptr<BLLContainer> Root() const { return m_parent ? m_parent->Root() : nullptr; }

 protected:
  Ptr<BLLInstruction> m_parent;

 private:
  friend class BLLInstruction_Factory;
  BLLInstructionFunc m_FuncType = BLLInstructionFunc::None;
};

}  // namespace zarn
