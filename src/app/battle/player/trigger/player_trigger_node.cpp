/*
 * Builds trigger nodes from configuration rows and recycles them through a pool. Init fills the
 * node's parameter set, adds the row's values as v0, v1 and so on, replaces texts that refer to
 * those values, and parses the buff entries. Give resets a node and raises its Generation before
 * the pool gets it back. A node that was just taken has no Conf, so Init has to run before Id, Lvl
 * or ToString.
 */
#include "app/battle/player/trigger/player_trigger_node.h"

#include "app/battle/buff/ref_pool.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

// The inside of an object: whole numbers stay numbers, everything else becomes a text.
void ReadParams(ParamSet& params, const std::string& text) {
  if (text.empty()) return;
  try {
    // The row holds only the members, so the braces are added here: "n":2 becomes {"n":2} and is
    // stored as a number, while 0.3 is no integer and is stored as a text.
    const Json object = Json::Parse("{" + text + "}", Json::Mode::Lenient);
    for (const auto& [key, value] : object.Members()) {
      if (value.IsInteger()) params.Set(key, value.ToInt());
      else params.Set(key, value.ToText());
    }
  } catch (const Error& error) {
    // A text that cannot be parsed is logged and adds nothing; Init then goes on with the row's
    // values.
    LogTool::LogError("GamePlay", Format("Trigger转OPParams失败:{0} {1}", text, error.what()));
  }
}

// Texts like "v2" become that value; "v0" stays.
void ResolveValues(ParamSet& params, const List<Fp>& values) {
  for (ParamSet::KVPair& param : params.ParamList) {
    if (param.Value.GetKind() != Any::Kind::Text || !param.Value.ToText().starts_with('v')) continue;
    const int32_t index = ParseInt(std::string_view(param.Value.ToText()).substr(1)).value_or(0);
    // With three values, "v2" takes values[2], while "v3" is out of range and stays a text. A word
    // without a number falls back to index 0 and stays too.
    if (index >= 1 && index < values.Count()) param.Value = values[static_cast<size_t>(index)];
  }
}

// "Target,1116,v0,v1,0.3": whom, which buff, how long, how strong, how likely.
Ref<PlayerTriggerBuff> ReadBuff(const PlayerBattleTriggerDetailCacheItem& conf, const std::string& text) {
  const std::vector<std::string_view> fields = Split(text, ",");
  // The first four fields are required. Any shorter text gives null, but only one with exactly
  // three fields is logged.
  if (fields.size() < 4) {
    if (fields.size() == 3) LogTool::LogError("GamePlay", Format("Trigger {0}: no strength in {1}", conf.Idx, text));
    return {};
  }
  const auto number = [&](size_t i) { return conf.GetConfValue_ConstOrValue(std::string(fields[i])); };
  const Ref<PlayerTriggerBuff> buff = MakeRef<PlayerTriggerBuff>();
  // A target name that the enum does not know falls back to Self.
  buff->TargetType = ParseEnum<PlayerBattleTriggerBuffAddTarget>(fields[0]).value_or(PlayerBattleTriggerBuffAddTarget::Self);
  buff->BufAdd.Idx = fields[1];
  buff->BufAdd.Duration = number(2);
  buff->BufAdd.Strength = number(3);
  if (fields.size() > 4) buff->Prob = number(4);
  return buff;
}

RefPool<PlayerTriggerNode> pool;

}  // namespace

void PlayerTriggerNode::Init(const Ref<PlayerBattleTriggerDetailCacheItem>& conf) {
  Conf = conf;
  TrigType = conf->TrigType;
  // Dividing by 10 drops the last digit: 11163 gives "Trigger1116", so ids that differ only in
  // that digit share one buff source.
  IdStringCached = "Trigger" + std::to_string(conf->Idx / 10);

  // A pooled node brings its old set along, so a new one is made only on first use.
  if (!ParamSet) ParamSet = MakeRef<zarn::ParamSet>();
  ParamSet->Clear();
  ReadParams(*ParamSet, conf->OPParams);
  for (size_t i = 0; i < conf->Values.size(); ++i) ParamSet->Set("v" + std::to_string(i), conf->Values[i]);
  ResolveValues(*ParamSet, conf->Values);

  AddBuffArray.clear();
  // A rejected text still takes its place as a null entry, so positions match OPBuff and readers
  // have to check each entry.
  for (const std::string& text : conf->OPBuff) AddBuffArray.push_back(ReadBuff(*conf, text));
  // Stays null when the row has no extra data.
  ExtData = conf->ExtData.empty() ? Ref<zarn::ParamSet>() : MakeRef<zarn::ParamSet>(conf->ExtData);
}

void PlayerTriggerNode::SetCD(Fp hilight, Fp hilightMax, Fp cd, Fp cdMax) {
  HilightCDRemain = hilight;
  LastHilightCDMax = hilightMax;
  CDRemain = cd;
  LastCDMax = cdMax;
}

// Activity is part of the match: an active and an inactive node of equal id and level count as
// different. Levels may differ by Epsilon.
bool PlayerTriggerNode::isSameTrigger(int32_t idx, Fp lvl, bool inactive) const {
  return Conf->Idx == idx && Fp::Abs(Conf->Lvl - lvl) <= Fp::Epsilon && Inactive == inactive;
}

void PlayerTriggerNode::SetZero() {
  // These references keep both sets alive through the assignment below, so they can be cleared and
  // used again instead of being allocated anew.
  const Ref<zarn::ParamSet> params = ParamSet, extData = ExtData;
  const int32_t generation = Generation;
  *this = {};
  ParamSet = params;
  ExtData = extData;
  if (ParamSet) ParamSet->Clear();
  if (ExtData) ExtData->Clear();
  // The assignment reset the counter, so it goes on from the saved value: whoever noted 4 now sees
  // 5 and knows that the node's earlier use is over.
  Generation = generation + 1;
}

std::string PlayerTriggerNode::ToString() const { return Format("tr{0},{1}", Conf->Idx, Conf->Name); }

Ref<PlayerTriggerNode> PlayerTriggerPool::Take() { return pool.Take(); }

void PlayerTriggerPool::Give(const Ref<PlayerTriggerNode>& node) {
  // The reset happens on giving back, so anyone who still holds the node finds it without a Conf
  // and must not ask for its Id.
  node->SetZero();
  pool.Give(node);
}

void PlayerTriggerPool::Clear() { pool.Clear(); }

}  // namespace zarn
