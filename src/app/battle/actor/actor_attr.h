#pragma once

#include <array>
#include <string>

#include "app/battle/fwd.h"
#include "engine/core/access.h"
#include "engine/core/list.h"
#include "engine/core/pointers.h"
#include "fixed/fp_vector.h"

namespace zarn {

class STAttrFixedPointWrap;
namespace XlsxReader {
template <class T> class LiveList;
}

class AttrSet : public Object {
 public:
  static constexpr int32_t AttrCount = static_cast<int32_t>(EAttrType::Max);
  static constexpr int32_t MpSlotCount = 12;

  std::array<Fp, AttrCount> m_values;  // by EAttrType
  Fp MoveSpeed = 1;
  Fp MinMp;
  std::array<Fp, MpSlotCount> MPRecover;  // a second
  Fp MPAddRate = 1;

  Ptr<AttrSet> GetAddResult(const AttrSet& a, const AttrSet& b);
  Ptr<AttrSet> DeepCopy(const AttrSet& src);
  void SetAttr(EAttrType type, Fp value);
  void DebugDump(std::string& sb);
  Fp& operator[](EAttrType type) { return At(m_values, static_cast<size_t>(type)); }
  Fp operator[](EAttrType type) const { return At(m_values, static_cast<size_t>(type)); }
};

// What an actor is made with.
class ActorAttrBaseSet : public AttrSet {
 public:
  void InitFromHeroConfig(int32_t heroConfigID);
  Ptr<ActorAttrBaseSet> CopyFrom(const ActorAttrBaseSet& src);
  HIDDEN Ptr<ActorAttrBaseSet> Add(const XlsxReader::LiveList<STAttrFixedPointWrap>& attrs);
  // A type that doesn't exist is left out: it may come from a save or from another player.
  HIDDEN void AddStored(int32_t type, Fp value);
  Ptr<ActorAttrBaseSet> SetToZero();
};

// What an actor has, buffs included.
class FinalActorAttr : public AttrSet {
 public:
  Fp HpMaxBeforeBattle;  // without flat additions and those of the battle

  Ptr<FinalActorAttr> CaculateFinal(const ActorAttrBaseSet& src);
  HIDDEN Ptr<FinalActorAttr> CaculateFinal(const ActorAttrBaseSet& src1, const PlayerBuffAttr& buffsrc);
  void caculateFinalImpl();
};

class ActorCreateAttr : public Object {
 public:
  int32_t Lvl = 1;
  ActorAttrBaseSet BaseAttr;
  std::string Resistance;  // names of ActorAttrResistance with commas

  void CopyFrom(const ActorCreateAttr& other);
  void InitFromHeroIdAndAttrBaseSet(int32_t heroID, Ptr<ActorAttrBaseSet> attrBaseSet);
};

}  // namespace zarn
