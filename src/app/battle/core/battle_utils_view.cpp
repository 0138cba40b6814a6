/*
 * Helpers that dress a battle's view: they pick a button icon from the input configuration, put
 * text on a scene effect, give an effect's material the texture of a sprite, and set up lights for
 * a second hero. Each follows a chain of pointers from a singleton, the current battle or its
 * arguments, and stops without an error when a link is missing. The light setup clones a whole
 * rig, switches on the one child that suits the hero, and points the followers of the clone at
 * that hero.
 */
#include <algorithm>

#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/guarded.h"
#include "app/battle/map/follow.h"
#include "app/battle/player/player_obj.h"
#include "app/input/game_input_manager.h"
#include "app/render/light/zarn_light.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/log.h"
#include "engine/gfx/renderer.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/asset/asset_manager.h"
#include "host/utility/trans_query.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// The first entry at each step decides.
Ref<Sprite> BattleUtils::GetSpriteFromActorVirtualButtonConfig(int32_t actor, int32_t style, InputCmd inputCmd,
                                                               ActorVirtualButtonConfig::EInputDirection dir) {
  const auto input = GameInputManager::Instance();
  const Ref<ActorVirtualButtonConfig> config = input ? input->ActorVirtualButtonConfig : nullptr;
  const auto buttons =
      config ? config->GetVirtualButtonEntries(static_cast<uint32_t>(actor), static_cast<uint32_t>(style)) : std::nullopt;
  if (!buttons) return {};
  // A later button with the same command is not tried. If two buttons hold it and only the second
  // has an icon for `dir`, the result is null.
  const auto button = std::ranges::find_if(*buttons, [&](const auto& entry) { return entry.commands.Contains(inputCmd); });
  if (button == buttons->end()) return {};
  const auto icon =
      std::ranges::find_if(button->potentialEntries, [&](const auto& entry) { return entry.criteria.direction == dir; });
  return icon == button->potentialEntries.end() ? nullptr : icon->icon;
}

Ptr<VFXEffectHub> BattleUtils::PlayTextEffect(const std::string& res, Fp2 pos, const std::string& text) {
  FSP_TRACK(476, pos);
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!battle || !battle->BattleScene) return {};
  const Ptr<VFXEffectHub> effect = battle->BattleScene->StartSceneEffect(res, pos, Fp2::one);
  // An effect without a MeshText still plays and is returned, only without the text.
  const Ptr<MeshText> shown = effect ? effect->GetComponentInChildren<MeshText>() : nullptr;
  if (shown) shown->SetText(text);
  return effect;
}

void BattleUtils::SetSpriteOnEffectMaterial(Ptr<Transform> fxRoot, const std::string& childName,
                                            const std::string& spritePath, const std::string& spriteName) {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const Ptr<Transform> child = fxRoot ? fxRoot->Find(childName) : nullptr;
  const Ptr<Renderer> renderer = child ? child->GetComponent<Renderer>() : nullptr;
  // A missing root, child or renderer ends up as a null renderer, so this one test covers the
  // whole chain. The battle is checked too because the load below is given it.
  if (!BattleBase::Cur || !assets || !renderer) return;
  const Ptr<Sprite> sprite = assets->LoadSubAsset<Sprite>(spritePath, spriteName, BattleBase::Cur);
  // When the sprite does not load, the material keeps the texture it had.
  if (sprite) renderer->material()->SetMainTexture(sprite->texture);
}

namespace {

// By hero and skin, else by hero, else the first one.
Ptr<Transform> LightOf(const Transform& lights, const PlayerObj& player) {
  const Ptr<ActorVisualBase> view = player.ActorModel->Renderer;
  const std::string hero = std::to_string(player.BaseID());
  // For hero 12 with skin "3" this looks for "12-3", then "12", then takes child 0. The result is
  // null only when the rig has no children.
  Ptr<Transform> chosen = lights.Find(hero + "-" + (view ? view->Skin() : ""));
  if (!chosen) chosen = lights.Find(hero);
  return chosen || lights.childCount() == 0 ? chosen : lights.GetChild(0);
}

// Online nothing but lights may differ between the players.
void SwitchLight(const Transform& light, bool isOn) {
  // Online, a child without a ZarnLight keeps its state, whether it was to go on or off, and is
  // logged instead.
  if (!PvpDefine::IsOnlineMode() || light.GetComponent<ZarnLight>()) light.gameObject().SetActive(isOn);
  else Log(LogLevel::Warning, "GamePlay", light.name() + " is no ZarnLight");
}

}  // namespace

// The second player gets lights of its own.
void BattleUtils::FixDualModeSecondPlayerLightFollow(Ptr<GameObject> goLight, Ptr<PlayerObj> plSecond) {
  if (!goLight || !plSecond || !plSecond->ActorModel) return;
  Guarded([&] {
    // The copy goes under the same parent as the original. All changes below are made to the copy,
    // so the first player's lights stay as they are.
    const Ptr<GameObject> copy = NamedObject::Instantiate(goLight, goLight->transform().parent());
    const Ptr<Transform> lights = TransQuery::QueryTransform(&copy->transform(), "Lr");
    const Ptr<Transform> chosen = lights ? LightOf(*lights, *plSecond) : nullptr;
    // One child is switched on and its siblings off. Without a chosen child the loop does not run,
    // and the copy keeps the states it was cloned with.
    for (int i = 0; chosen && i < lights->childCount(); ++i)
      SwitchLight(*lights->GetChild(i), lights->GetChild(i) == chosen);
    for (const Ptr<Follow>& follower : copy->GetComponentsInChildren<Follow>(true)) {
      // The clone brings along the special target of the original, so that binding is taken off as
      // the second hero becomes the explicit target.
      follower->BindTarget = GameUtility::SpecialTargetType::None;
      follower->SetTarget(&plSecond->ActorModel->transform());
    }
  });
}

}  // namespace zarn
