// Effects that swap names an actor uses. The pairs are the parameters.
#include "app/battle/actor/actor_base.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/player/player_replace_mgr.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

template <class T> std::optional<T> ParseName(const std::string& text);

template <> std::optional<std::string> ParseName(const std::string& text) { return text; }
template <> std::optional<int32_t> ParseName(const std::string& text) { return ParseInt(text).value_or(0); }
// "group/action"
template <> std::optional<PlayerBulletActionReplace> ParseName(const std::string& text) {
  const std::vector<std::string_view> parts = Split(text, "/");
  if (parts.size() < 2) return std::nullopt;
  return PlayerBulletActionReplace{std::string(parts[0]), std::string(parts[1])};
}

template <auto table> class ReplaceLogic : public BuffLogic {
  using Table = std::remove_reference_t<decltype(std::declval<PlayerReplaceMgr&>().*table)>;
  using T = typename Table::Name;

 public:
  void Start() override { ForEachPair(&ReplaceCategory<T>::AddItem); }
  void Finish() override { ForEachPair(&ReplaceCategory<T>::RemoveItem); }

 private:
  void ForEachPair(void (ReplaceCategory<T>::*act)(const T&, const T&)) {
    if (!Conf->ParamSet || !Actor()->ReplaceMgr) return;
    for (const auto& [key, value] : Conf->ParamSet->ParamList) {
      const std::optional<T> name = ParseName<T>(key), replacement = ParseName<T>(value);
      if (name && replacement) (*Actor()->ReplaceMgr.*table.*act)(*name, *replacement);
    }
  }
};

}  // namespace

void AddReplacementKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using Names = PlayerReplaceMgr;

  kinds.Add<ReplaceLogic<&Names::ActionReplace>>(Type::ReplaceAction).TakesAll();
  kinds.Add<ReplaceLogic<&Names::EffReplace>>(Type::ReplaceEffect).TakesAll();
  kinds.Add<ReplaceLogic<&Names::BulletIdReplace>>(Type::ReplaceBulletId).TakesAll();
  kinds.Add<ReplaceLogic<&Names::AudioReplace>>(Type::ReplaceAudio).TakesAll();
  kinds.Add<ReplaceLogic<&Names::HitDataReplace>>(Type::ReplaceHitData).TakesAll();
  kinds.Add<ReplaceLogic<&Names::BulletActionReplace>>(Type::ReplaceBulletAction).TakesAll();
}

}  // namespace zarn
