/*
 * Keeps parameters as a list of keys and values of varying kinds, and converts a value when it is
 * asked for as another kind. Parsed texts, merged sets and JSON all go in through Set, which
 * replaces the value of a key already present. GetI, GetF, GetFp and GetS may write the converted
 * value back through Store, so reading can change an entry. Get, GetUnion, GetFp2 and GetEnum
 * leave the set as it is.
 */
#include "math/support/param_set.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "math/support/param_set_for_serialize.h"
#include "math/support/pvp_define.h"

namespace zarn::GamePlay {

using Kind = Any::Kind;

namespace {

constexpr std::string_view tag = "ParamSet";

void LogError(const std::string& message) { Log(LogLevel::Error, tag, message); }
void Warn(const std::string& message) { Log(LogLevel::Warning, tag, message); }

bool EndsWithF(std::string_view text) { return !text.empty() && (text.back() == 'f' || text.back() == 'F'); }

int32_t ParseInteger(const std::string& text) {
  const std::optional<int32_t> number = ParseInt(text);
  // GetI catches this, logs it and returns the caller's default.
  if (!number) throw FormatError("Input string was not in a correct format.");
  return *number;
}

float ParseFloatText(std::string_view text) {
  std::optional<float> number;
  // "1.5f" is read as "1.5". If the shortened text is no number, the whole text is tried next.
  if (EndsWithF(text)) number = ParseLooseFloat(text.substr(0, text.size() - 1));
  if (!number) number = ParseLooseFloat(text);
  if (!number) throw FormatError("Input string was not in a correct format.");
  return *number;
}

std::string TextOf(const Any& value) { return value.GetKind() == Kind::Fp2 ? value.ToFp2().ToString() : value.ToString(); }

// The kinds that Union has a place for; ObjectVal hands out all others.
bool IsTyped(const Any& value) {
  const Kind kind = value.GetKind();
  return kind == Kind::Bool || kind == Kind::Int || kind == Kind::Double || kind == Kind::Fp || kind == Kind::Fp2;
}

// The getters know no way from here: they store their default.
void ReportUnhandled() { LogError("UnHandled Type: Fp2"); }

}  // namespace

Any ParamSet::Union::Box() const {
  switch (Type) {
    case ParamSet::ValueType::None: return {};
    case ParamSet::ValueType::Bool: return Bool();
    case ParamSet::ValueType::Int: return Int();
    case ParamSet::ValueType::Double: return Double();
    case ParamSet::ValueType::Fp2: return Fp2();
    case ParamSet::ValueType::Fp: return Fp();
  }
  throw NotImplementedError(Format("Can't Box Type => {0}", static_cast<uint32_t>(Type)));
}

std::string ParamSet::Union::ToString() const {
  // Tested first because Box throws for a type beyond the known ones.
  if (Type > ParamSet::ValueType::Fp) return Format("Unsupported Type: {0}", static_cast<uint32_t>(Type));
  return TextOf(Box());
}

int32_t ParamSet::Union::GetHashCode() const {
  // Multiplying by 31 makes the order of the parts count: raw values 1 and 0 with type 2 give (1 *
  // 31 + 0) * 31 + 2 = 963. The next line folds the upper half into the lower, so both reach the
  // 32-bit result.
  const uint64_t mixed = (_raw0 * 31 + _raw1) * 31 + static_cast<uint32_t>(Type);
  return static_cast<int32_t>(mixed ^ mixed >> 32);
}

Any ParamSet::KVPair::ObjectVal() const { return IsTyped(Value) ? Any() : Value; }

std::string ParamSet::KVPair::ToString() const {
  if (IsTyped(Value)) return Format("Key: {0} || Val: {1}", Key, TextOf(Value));
  const std::string type = Value.IsNone() ? "" : Value.Describe();
  // Keeps the description up to its first space, or all of it if there is none.
  return Format("Key: {0} || Val: {1}  ({2})", Key, TextOf(Value), type.substr(0, type.find(' ')));
}

// Does not empty the set first: keys already there are overwritten, and of a key given twice the
// later value stays.
void ParamSet::ParseWSeperator(std::string_view text, std::string_view separators) {
  ForEachParam(text, separators, [&](std::string_view key, std::string_view value) { Set(key, value); });
}

void ParamSet::CopyFromObject(const Any& source) {
  const Ref<ParamSet> other = FromObject(source);  // before this one is emptied: it may be the same
  if (other.Get() == this) return Clear();
  Clear();
  // A source that yields no set, such as a number or an empty text, leaves this one empty.
  if (other) MergeFrom(Ptr<ParamSet>(other.Get()));
}

Ref<ParamSet> ParamSet::FromObject(const Any& source) {
  // A text makes a new set, but a ParamSet object is handed back itself, so changing the result
  // changes the source.
  if (source.GetKind() == Kind::Text) return source.ToText().empty() ? nullptr : MakeRef<ParamSet>(source.ToText());
  if (source.GetKind() != Kind::Object) return nullptr;
  return Ref<ParamSet>(Cast<ParamSet>(source.ToObject()));
}

void ParamSet::MergeFrom(Ptr<ParamSet> source) {
  if (!source || source.Get() == this) return;
  // Shared keys take the source's value and keep their place; new ones go to the end.
  for (const KVPair& pair : source->ParamList) Set(pair.Key, pair.Value);
}

void ParamSet::MergeFrom(const ParamSetForSerialize& source) {
  for (const auto& [key, value] : source.ParamList) Set(key, value);
}

Ref<ParamSet> ParamSet::Clone() const {
  const Ref<ParamSet> copy = MakeRef<ParamSet>();
  copy->ParamList = ParamList;
  return copy;
}

std::string ParamSet::ToString() const {
  std::vector<std::string> pairs;
  for (const KVPair& pair : ParamList) pairs.push_back(pair.Key + "=" + TextOf(pair.Value));
  return Join(pairs, ";");
}

int32_t ParamSet::FindIndexByKey(std::string_view key) const {
  const auto found = std::ranges::find(ParamList, key, &KVPair::Key);
  return found == ParamList.end() ? -1 : static_cast<int32_t>(found - ParamList.begin());
}

// The result points into ParamList, so do not hold it across a Set that may add a key.
Any* ParamSet::Find(std::string_view key) {
  const auto found = std::ranges::find(ParamList, key, &KVPair::Key);
  return found == ParamList.end() ? nullptr : &found->Value;
}

void ParamSet::Set(std::string_view key, Any value) {
  // Floats are stored as Double in either mode; being online only makes the message an error.
  if (value.GetKind() == Kind::Float) {
    if (PvpDefine::IsOnlineMode()) LogError("Should not Set float value during Online mode.");
    else Warn("Setting float value to ParamSet, 检查一下是不是真的要传入 float，推荐传入 Fp");
    value = value.ToDouble();
  }
  // Overwriting in place keeps keys unique and their order stable. An empty value is stored as
  // well and does not remove the key.
  if (Any* present = Find(key)) *present = std::move(value);
  else ParamList.push_back({std::string(key), std::move(value)});
}

void ParamSet::SetJson(std::string_view key, const Json& value) {
  switch (value.GetKind()) {
    case Json::Kind::Bool: return Set(key, Any(value.ToBool()));
    case Json::Kind::Text: return Set(key, Any(value.ToText()));
    case Json::Kind::Number:
      // Fractions pass through float, so 0.1 is stored as about 0.100000001.
      return Set(key, value.IsInteger() ? Any(value.ToInt()) : Any(static_cast<double>(value.ToFloat())));
    default: return Set(key, Any(value));
  }
}

Any ParamSet::Get(std::string_view key) const {
  const int32_t index = FindIndexByKey(key);
  // A missing key and a key with an empty value look the same to the caller; FindIndexByKey tells
  // them apart.
  return index < 0 ? Any() : ParamList[static_cast<size_t>(index)].Value;
}

ParamSet::Union ParamSet::GetUnion(std::string_view key) const {
  const Any value = Get(key);
  switch (value.GetKind()) {
    case Kind::Bool: return Union(value.ToBool());
    case Kind::Int: return Union(value.ToInt());
    case Kind::Double: return Union(value.ToDouble());
    case Kind::Fp: return Union(value.ToFp());
    case Kind::Fp2: return Union(value.ToFp2());
    // Texts, objects and JSON have no place in a Union and come out as an empty one.
    default: return {};
  }
}

// The entry is a reference into the list, so this const method can still change it. After GetI has
// read the text "007" with AutoUpdateValueTypes on, GetS gives "7".
template <class T> T ParamSet::Store(Any& entry, T value) const {
  if (AutoUpdateValueTypes) entry = Any(value);
  return value;
}

int32_t ParamSet::GetI(std::string_view key, int32_t nullReturn) {
  Any* entry = Find(key);
  if (entry == nullptr) return nullReturn;
  try {
    switch (entry->GetKind()) {
      case Kind::Int: return entry->ToInt();
      // An empty value counts as 0; nullReturn is for missing keys and failed conversions.
      case Kind::None: return Store(*entry, 0);
      case Kind::Bool: return Store<int32_t>(*entry, entry->ToBool());
      // Cuts towards zero: 2.9 becomes 2 and -2.9 becomes -2.
      case Kind::Double: return Store(*entry, TruncToInt32(entry->ToDouble()));
      case Kind::Fp: return Store(*entry, static_cast<int32_t>(entry->ToFp()));
      case Kind::Text: return Store(*entry, ParseInteger(entry->ToText()));
      case Kind::Json: return Store(*entry, entry->ToJson().ToInt());
      case Kind::Fp2: ReportUnhandled(); return Store(*entry, nullReturn);
      default: return Store(*entry, entry->ToInt());
    }
  } catch (const std::exception& error) {
    // The conversion threw before Store ran, so the entry is unchanged and the next call fails and
    // logs again.
    LogError("Error fetching int value via key: " + std::string(key) + ", original  " +
             KVPair{std::string(key), *entry}.ToString() + "\n" + error.what());
    return nullReturn;
  }
}

float ParamSet::GetF(std::string_view key, float nullReturn) {
  Any* entry = Find(key);
  if (entry == nullptr) return nullReturn;
  // Written back as Double, in line with Set, which keeps no Float.
  const auto store = [&](float value) { return static_cast<float>(Store<double>(*entry, value)); };
  try {
    switch (entry->GetKind()) {
      // Not written back, so reading a float for display does not cost the entry its exact
      // fixed-point value.
      case Kind::Fp: return PvpDefine::GetFloatUnknown(entry->ToFp());
      case Kind::None: return store(0);
      case Kind::Bool: return store(entry->ToBool());
      case Kind::Text: return store(ParseFloatText(entry->ToText()));
      case Kind::Json: return store(entry->ToJson().ToFloat());
      case Kind::Fp2: ReportUnhandled(); return store(nullReturn);
      // Int and Double end here too: an Int entry turns into a Double, and a Double is narrowed to
      // float precision.
      default: return store(entry->ToFloat());
    }
  } catch (const std::exception& error) {
    LogError("Error fetching float value via key: " + std::string(key) + ", original val is: " + TextOf(*entry) +
             ", type: " + entry->Describe() + "\n" + error.what());
    return nullReturn;
  }
}

Fp ParamSet::GetFp(std::string_view key, Fp nullReturn) {
  Any* entry = Find(key);
  if (entry == nullptr) return nullReturn;
  try {
    switch (entry->GetKind()) {
      case Kind::Fp: return entry->ToFp();
      case Kind::Int: return Store(*entry, Fp(entry->ToInt()));
      case Kind::Bool: return Store(*entry, Fp(static_cast<int>(entry->ToBool())));
      case Kind::Double: return Store(*entry, Fp(entry->ToFloat()));
      case Kind::Text: return Store(*entry, ConvertToFp(entry->ToText()));
      case Kind::Fp2: ReportUnhandled(); return Store(*entry, nullReturn);
      // An empty value lands here as well, so unlike in GetI it yields nullReturn and not 0.
      default:
        Warn("You are trying to get an Fp-type value from the ParamSet using the key: " + std::string(key) +
             ", but the internal data is " + KVPair{std::string(key), *entry}.ToString() + ".");
        return Store(*entry, nullReturn);
    }
  } catch (const std::exception& error) {
    LogError(error.what());
    return nullReturn;
  }
}

Fp2 ParamSet::GetFp2(std::string_view key) const {
  const Any value = Get(key);
  // Nothing is converted: any other kind gives the default Fp2.
  return value.GetKind() == Kind::Fp2 ? value.ToFp2() : Fp2();
}

std::string ParamSet::GetS(std::string_view key, const std::string& nullReturn) {
  Any* entry = Find(key);
  if (entry == nullptr) return nullReturn;
  switch (entry->GetKind()) {
    case Kind::Text: return entry->ToText();
    case Kind::None: return Store(*entry, nullReturn);
    case Kind::Fp2: ReportUnhandled(); return Store(*entry, nullReturn);
    // Numbers turn into text in the set too, and a later GetI has to parse them again.
    default: return Store(*entry, TextOf(*entry));
  }
}

int32_t ParamSet::GetEnum(std::string_view key, const Type* tEnum, int32_t defaultV) {
  const Any value = Get(key);
  if (value.GetKind() != Kind::Text) {
    ParamSet entry;  // converts it, but leaves this one as it is
    // A missing key must stay missing in the temporary set, or GetI would give 0 for the empty
    // value instead of defaultV.
    if (FindIndexByKey(key) >= 0) entry.Set(key, value);
    return entry.GetI(key, defaultV);
  }
  int64_t merged = 0;
  for (const std::string_view part : Split(value.ToText(), ",")) {
    const std::string_view name = Trim(part);
    const Enumerator* found = tEnum != nullptr ? tEnum->FindEnumerator(name) : nullptr;
    // Names go before numbers, and without a type only numbers work. With A = 1 and B = 4, both
    // "A, B" and "1, 4" merge to 5.
    const std::optional<int64_t> number = found != nullptr ? found->value : ParseLong(name);
    // Unlike the failures in GetI, this one reaches the caller, and defaultV is not used.
    if (!number) throw ArgumentError(Format("Requested value '{0}' was not found.", name));
    merged |= *number;
  }
  return static_cast<int32_t>(merged);
}

}  // namespace zarn::GamePlay
