/*
 * Turns a filter of collision kinds into a mask of layers, and looks up the MP, HP and SP texts
 * when first asked, each kept in its own static string.
 */
#include "app/battle/actor/actor_define.h"

#include "framework/locale/localization_manager.h"
#include "math/physics/layer_helper.h"

namespace zarn {
namespace {

const std::string& Fetch(std::string& kept, const char* key) {
  // Empty means not fetched yet, so a call before the manager exists returns an empty text and a
  // later one tries again.
  if (kept.empty()) {
    if (const auto texts = Localization::LocalizationManager::Instance()) kept = texts->GetString(key);
  }
  return kept;
}

}  // namespace

int32_t ActorDefine::CollisionFilterToLayerMask(CollisionFilter filter) {
  using Mask = LayerHelper::LayerMaskEx;
  int32_t mask = 0;
  if (Has(filter, CollisionFilter::Solid)) mask |= Mask::Solid;
  if (Has(filter, CollisionFilter::Platform)) mask |= Mask::Passable;
  if (Has(filter, CollisionFilter::AirWall)) mask |= Mask::AirWall;
  return mask;
}

const std::string& ActorDefine::MpText() {
  static std::string text;
  return Fetch(text, "UI_TranslateShow_MP");
}

const std::string& ActorDefine::HpText() {
  static std::string text;
  return Fetch(text, "UI_TranslateShow_HP");
}

const std::string& ActorDefine::SpText() {
  static std::string text;
  return Fetch(text, "UI_TranslateShow_SP");
}

}  // namespace zarn
