/*
 * Defines how a view is driven, whatever draws it. Init takes the action group first, since a view
 * may build its materials there; skin, light, order and opacity are set after that, and the
 * animation time follows frame by frame.
 */
#pragma once

#include <optional>
#include <string>

#include "app/battle/actor/actor_settings.h"
#include "app/vfx/playing_effect.h"
#include "engine/gfx/color.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

class Material;
class ShadowCaster;

// How an actor is drawn. The setters are false when there is nothing that they could change.
class ActorVisualBase : public Moxa::Core::DelegatedBehaviour {
 public:
  // The member has the same name as its class and hides it in this scope, hence the qualified
  // type.
  Ptr<zarn::ShadowCaster> ShadowCaster;  // none: nothing ever wanted its shadow
  UNSAVED std::string resName;  // the action group that it was set up with
  HIDDEN PlayingEffect _skinPersistenceEffect;

  virtual void ClenUp();
  PROPERTY virtual bool CastShadow() const;
  virtual void SetCastShadow(bool cast);
  PROPERTY virtual std::string Skin() const = 0;
  PROPERTY virtual bool Loop() const = 0;
  virtual void SetLoop(bool loop) = 0;
  virtual bool SetAlpha(float alpha) = 0;
  virtual void SetSkin(const SkinReplaceInfo& skin) = 0;
  virtual bool SetOutlineColor(Color color) = 0;
  virtual bool SetSortingOrder(int32_t layer, int32_t order) = 0;
  virtual bool GetSortingOrder(int32_t& layer, int32_t& order) const = 0;
  virtual bool SetRendererVisible(bool visible) = 0;
  virtual void Init(Ptr<ActionLogicGroup> group);
  virtual void UpdateAnimation(float delta) = 0;
  virtual void SetAnimationTime(float time) = 0;
  virtual void SetCurrentAnimation(const std::string& name, std::optional<bool> loop = {}) = 0;
  // -1 stands for a length that the view cannot tell.
  virtual float GetCurrentAnimationDuration() const { return -1; }
  virtual float GetAnimationDuration(const std::string&) const { return -1; }
  virtual void SetLitType(ActorLitType type);
  virtual void OnTeleport() {}

  void PlaySkinPersistenceEffect(const SkinReplaceInfo& skin);
  void StopSkinPersistenceEffect();
  // Resolves the name and calls the virtual overload. Overriding that one hides this one, so a
  // derived class needs a using-declaration, as in ActorVisualSkelda.
  void SetSkin(int32_t actorId, const std::string& skin);
  static bool SetMaterialAlphaScale(Ptr<Material> material, float alpha);
  static void SetLitTypeKeywords(Ptr<Material> material, bool unlit, bool sceneLit);
};

}  // namespace zarn
