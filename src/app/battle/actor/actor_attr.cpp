/*
 * Builds attribute sets and turns them into the values an actor fights with. ActorCreateAttr fills
 * a base set from a given set or from config, and the hero config then has the last word on speed
 * and MP. FinalActorAttr copies that base set, or sums it with the buffs' set, and works its rates
 * into MaxHp and AtkBase in place.
 */
#include "app/battle/actor/actor_attr.h"

#include "app/battle/buff/player_buff_attr.h"
#include "config/live_fields.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/st_attr.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// Sums just the values indexed by type. MoveSpeed, MinMp, MPRecover and MPAddRate of this set stay
// as they were, so they must come from an earlier copy or be set by the caller.
Ptr<AttrSet> AttrSet::GetAddResult(const AttrSet& a, const AttrSet& b) {
  FSP_TRACK(97, a.MoveSpeed, a.MinMp, a.MPAddRate, b.MoveSpeed, b.MinMp, b.MPAddRate);
  for (size_t i = 0; i < m_values.size(); ++i) m_values[i] = Fp::FastAdd(a.m_values[i], b.m_values[i]);
  return this;
}

Ptr<AttrSet> AttrSet::DeepCopy(const AttrSet& src) {
  FSP_TRACK(98, src.MoveSpeed, src.MinMp, src.MPAddRate);
  m_values = src.m_values;
  MoveSpeed = src.MoveSpeed;
  MinMp = src.MinMp;
  MPRecover = src.MPRecover;
  MPAddRate = src.MPAddRate;
  return this;
}

void AttrSet::SetAttr(EAttrType type, Fp value) {
  FSP_TRACK(99, static_cast<int32_t>(type), value);
  (*this)[type] = value;
}

void AttrSet::DebugDump(std::string&) { FSP_TRACK(100); }

// An unknown hero changes nothing. Recover values beyond the slots are ignored, and slots without
// one keep what they had.
void ActorAttrBaseSet::InitFromHeroConfig(int32_t heroConfigID) {
  FSP_TRACK(104, heroConfigID);
  Ref<HeroConfigFixedPointWrap> hero;
  if (!XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().TryGet(heroConfigID, hero)) return;
  MoveSpeed = hero->MoveSpeed();
  const List<Fp>& recover = hero->MpRecover();
  for (size_t i = 0; i < std::min(recover.size(), MPRecover.size()); ++i) MPRecover[i] = recover[i];
  (*this)[EAttrType::MaxMp] = hero->MaxMp();
  MinMp = hero->MinMp();
}

Ptr<ActorAttrBaseSet> ActorAttrBaseSet::CopyFrom(const ActorAttrBaseSet& src) {
  FSP_TRACK(105, src.MoveSpeed, src.MinMp, src.MPAddRate);
  DeepCopy(src);
  return this;
}

Ptr<ActorAttrBaseSet> ActorAttrBaseSet::Add(const XlsxReader::LiveList<STAttrFixedPointWrap>& attrs) {
  FSP_TRACK(107);
  for (const Ref<STAttrFixedPointWrap>& attr : attrs) AddStored(attr->Type(), attr->Value());
  return this;
}

// Adds to the value that is there, so a type listed twice counts twice.
void ActorAttrBaseSet::AddStored(int32_t type, Fp value) {
  if (type >= 0 && type < AttrCount) m_values[static_cast<size_t>(type)] += value;
  else Moxa::Debug::LogTool::LogError("Actor", Format("There is no attribute {0}", type));
}

Ptr<ActorAttrBaseSet> ActorAttrBaseSet::SetToZero() {
  FSP_TRACK(108);
  m_values = {};
  MoveSpeed = MinMp = Fp::Zero;
  MPRecover = {};
  // This one is a factor in MP recovery, so its neutral value is 1.
  MPAddRate = Fp::One;
  return this;
}

Ptr<FinalActorAttr> FinalActorAttr::CaculateFinal(const ActorAttrBaseSet& src) {
  FSP_TRACK(101, src.MoveSpeed, src.MinMp, src.MPAddRate);
  DeepCopy(src);
  caculateFinalImpl();
  return this;
}

// The flat HPMax and ShieldMax of the buffs come after the rates and aren't multiplied by them.
Ptr<FinalActorAttr> FinalActorAttr::CaculateFinal(const ActorAttrBaseSet& src1, const PlayerBuffAttr& buffsrc) {
  FSP_TRACK(102, src1.MoveSpeed, src1.MinMp, src1.MPAddRate);
  GetAddResult(src1, buffsrc.BasicAttr);
  caculateFinalImpl();
  (*this)[EAttrType::MaxHp] += buffsrc.HPMax;
  (*this)[EAttrType::MaxShield] += buffsrc.ShieldMax;
  return this;
}

// Overwrites its own input, so it must run once on freshly copied or summed values; a second run
// would apply the rates again. MaxHp 1000 with HpRateEq2 0.5 gives 1500, kept as
// HpMaxBeforeBattle. HpAddPt 100 makes 1600, HpRateEq 0.5 less HpRateLock 0.25 makes 2000, and
// HpRateDyn 0.5 makes 3000.
void FinalActorAttr::caculateFinalImpl() {
  FSP_TRACK(103);
  FinalActorAttr& attr = *this;
  Fp& maxHp = attr[EAttrType::MaxHp];
  maxHp = maxHp * (Fp::One + attr[EAttrType::HpRateEq2]);
  HpMaxBeforeBattle = maxHp;
  maxHp = maxHp + attr[EAttrType::HpAddPt];
  maxHp = maxHp * (Fp::One + attr[EAttrType::HpRateEq] - attr[EAttrType::HpRateLock]);
  maxHp = maxHp * (Fp::One + attr[EAttrType::HpRateDyn]);

  Fp& attack = attr[EAttrType::AtkBase];
  attack = attack * (Fp::One + attr[EAttrType::AtkRateEq]);
  attack = attack + attr[EAttrType::AtkAddPt];
  attack = attack * (Fp::One + attr[EAttrType::AtkRateDyn]);
}

void ActorCreateAttr::CopyFrom(const ActorCreateAttr& other) {
  Lvl = other.Lvl;
  BaseAttr.CopyFrom(other.BaseAttr);
  Resistance = other.Resistance;
}

void ActorCreateAttr::InitFromHeroIdAndAttrBaseSet(int32_t heroID, Ptr<ActorAttrBaseSet> attrBaseSet) {
  if (attrBaseSet) {
    BaseAttr.CopyFrom(*attrBaseSet);
  } else {
    const auto row =
        XlsxFixedPoint::Xlsx::BaseActorAttrConfFixedPoint().Get(static_cast<uint32_t>(heroID), XlsxReader::ErrType::Warning);
    if (row) BaseAttr.Add(row->Attr());
    // Hp is a part of the maximum when ActorAttrMgr::InitAttr reads it, so 1 means full; San is an
    // absolute value.
    BaseAttr[EAttrType::Hp] = 1;
    BaseAttr[EAttrType::San] = 100;
  }
  // Comes last on purpose of order: the hero's speed, MaxMp and MinMp replace those copied or
  // added above.
  BaseAttr.InitFromHeroConfig(heroID);
  Ref<HeroConfigFixedPointWrap> hero;
  if (XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().TryGet(heroID, hero)) Resistance = hero->ActorResistance();
}

}  // namespace zarn
