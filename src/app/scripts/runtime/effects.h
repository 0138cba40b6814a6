#pragma once

#include <string>

#include "app/scripts/runtime/bullets.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// What is only seen. Nothing here ends a function or changes the battle, so its result is for other views only.

struct EffectLook {
  Spot at = {};       // left out: where the actor stands
  Fp2 scale = {1, 1};
  Fp rotation = {};   // degrees
  int32_t layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectFront);
  Fp lockDir = {};    // 1 or -1: it doesn't turn with the actor
  bool autoOrder = true;
  ActorHitEffectCheck check = ActorHitEffectCheck::All;
};

Ptr<VFXEffectHub> PlayEffect(const Ptr<ActorBase>& actor, const std::string& name, const EffectLook& look = {});
Ptr<VFXEffectHub> SceneEffect(const std::string& name, Fp2 at, Fp2 scale = {1, 1}, Fp rotation = {}, Fp lifetime = {});
// Its particles fly from there to the actor, or to somebody else.
void PlayEffectTowards(const Ptr<ActorBase>& actor, const std::string& name, const EffectLook& look,
                       const Ptr<ActorBase>& to = {});
bool StopEffect(const Ptr<ActorBase>& actor, const std::string& name, bool immediate = false);  // true
bool EffectRuns(const Ptr<ActorBase>& actor, const std::string& name);
// Those of its action stand still with it from now on.
void LetEffectsFreeze(const Ptr<ActorBase>& actor);

// Balls that fly to a player, and restore what they are made of: MP or SP, or a share of the hit points. All true.
bool MpBall(const Ptr<PlayerObj>& player, Fp2 at, Fp amount);
bool SpBall(const Ptr<PlayerObj>& player, Fp2 at, Fp amount);
bool HpBall(const Ptr<PlayerObj>& player, Fp2 at, Fp amount);

}  // namespace zarn
