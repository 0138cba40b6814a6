/*
 * Fills an actor's settings from the hero table and works out what a skin changes. SetSkinInfo
 * turns a skin name, or a marker for the caster's skin, into a SkinReplaceInfo using BaseID, which
 * therefore has to be set before. EffectSkinReplace then uses that record to redirect effect
 * names.
 */
#include "app/battle/actor/actor_settings.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "config/live_fields.h"
#include "config/xlsx/client_skin_conf.h"
#include "config/xlsx/hero_config.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/render_config.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

// A bullet may look like its caster, with that skin's effects or without.
constexpr const char *casterSkin = "$CASTER_SKIN", *casterSkinEffect = "$CASTER_SKIN_EFFECT";

// Both name and hero must match, and the first such row counts. An empty result means that effect
// names stay as they are.
std::string FindEffectSubPath(const std::string& skinName, int32_t heroId) {
  for (ClientSkinConfRow row : Xlsx::ClientSkinConf()) {
    if (row.SkinName() == skinName && static_cast<int32_t>(row.HeroId()) == heroId) return row.EffectSubPath();
  }
  return {};
}

List<std::string> ToList(const XlsxReader::LiveList<std::string>& texts) { return {texts.begin(), texts.end()}; }

}  // namespace

SkinReplaceInfo::SkinReplaceInfo(const std::string& skinName, int32_t actorId, bool shouldCheckHeroConfig, int32_t heroId)
    : SkinName(skinName), ActorId(actorId) {
  if (shouldCheckHeroConfig && !skinName.empty()) {
    // -1 means that the actor's own id is also the hero's.
    if (heroId == -1) heroId = actorId;
    HeroConfigRow hero;
    if (Xlsx::HeroConfig().TryGet(heroId, hero)) {
      EnableSkinEffect = true;
      EffectCheckTagSelf = "role/" + (hero.Describe().empty() ? "Unknow" : hero.Describe());
      EffectSubPath = FindEffectSubPath(skinName, heroId);
    }
  }
  EffectPathNeedReplace = !EffectSubPath.empty();
  // "autumn" becomes "/autumn", because GetReplacedEffectName adds no slash itself.
  if (EffectPathNeedReplace && EffectSubPath[0] != '/') EffectSubPath.insert(0, "/");
  // Looked up by actorId even when heroId names the caster, so the colours are those set for this
  // actor.
  MaterialOverride = ActorResourceManager::GetMaterialOverride(actorId, skinName);
}

SkinReplaceInfo SkinReplaceInfo::ResolveFrom(const std::string& skin, int32_t actorId, Ptr<ActorBase> actorBase) {
  if (actorBase && (skin == casterSkin || skin == casterSkinEffect)) {
    const Ptr<ActorBase> caster = actorBase->RootCaster();
    const std::string& name = caster->ActorSettings->SkinReplaceInfo.SkinName;
    // The first marker takes only the caster's skin name and skips the hero table, so no effects
    // are redirected. The second looks up the effect path under the caster's BaseID.
    return skin == casterSkin ? SkinReplaceInfo(name, actorId, false, -1)
                              : SkinReplaceInfo(name, actorId, true, caster->BaseID());
  }
  return {skin, actorId, true, -1};
}

std::string SkinReplaceInfo::EffectSkinReplace(const std::string& effName) const {
  const auto has = [name = ToLower(effName)](std::string_view part) { return name.find(ToLower(part)) != name.npos; };
  const bool isOurs = has(EffectCheckTagHit) || has(EffectCheckTagSelf);
  // With "/autumn", "hit/spark" becomes "hit/autumn/spark". Names that already contain "skin_" are
  // left alone, and case does not matter in these tests.
  if (!EffectPathNeedReplace || !isOurs || has(EffectCheckTagReplaced)) return effName;
  return ActorResourceManager::GetReplacedEffectName(effName, EffectSubPath);
}

Ptr<ActorSettings> ActorSettings::CopyFrom(const ActorSettings& other) {
  // The assignment below would leave both settings sharing one ParamSet. Holding on to the own set
  // and merging into it keeps later changes to one from showing in the other.
  const Ref<zarn::ParamSet> ownParams = ParamSet ? ParamSet : MakeRef<zarn::ParamSet>();
  *this = other;
  ParamSet = ownParams;
  ParamSet->Clear();
  if (other.ParamSet) ParamSet->MergeFrom(other.ParamSet);
  return this;
}

void ActorSettings::InitFromHeroConfig(int32_t heroId) {
  const Ref<HeroConfigFixedPointWrap> hero = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(heroId);
  // An unknown id leaves all settings as they were, BaseID included.
  if (!hero) return;
  BaseID = heroId;
  Name = hero->Describe();
  Scale = hero->Scale();
  SceneColliderSizeNoScale = {hero->Colwidth(), hero->Colheight()};
  HitboxSizeNoScale = {hero->Boxwidth(), hero->Boxheight()};
  SkeldaFlipX = !hero->RenderConf()->DontTurnOver();
  Attr.Resistance = hero->ActorResistance();
  ScriptName = hero->ScriptType();
  PreferLogicResSurfix.clear();
  AudioLabels = ToList(hero->AudioLabels());
  CueSheets = ToList(hero->CueSheets());
  const auto parsed = MakeRef<zarn::ParamSet>(hero->ExtParams());
  // Unlike CopyFrom, this does not clear the existing set before merging.
  if (ParamSet) ParamSet->MergeFrom(parsed);
  else ParamSet = parsed;
}

void ActorSettings::SetSkinInfo(const std::string& skin, Ptr<ActorBase> actorBase) {
  SkinReplaceInfo = zarn::SkinReplaceInfo::ResolveFrom(skin, BaseID, actorBase);
}

}  // namespace zarn
