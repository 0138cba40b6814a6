#pragma once

#include <functional>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/transform.h"
#include "math/support/online_hooks.h"

namespace zarn {

class BLLInstructionComp;
class Follow;
class Text;

// What players ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct PlayerHooks {
  std::function<void(Ptr<VFXEffectHub> effect, const std::string& atlas, const std::string& sprite)> setEffectIcon;
  std::function<Ptr<VFXEffectHub>(GameObject& node, const std::string& name)> playEffectAt;  // it stays bound to the node

  // The board above an actor's head; without a display there is none.
  std::function<Ptr<PlayerUIInfoBoard>(PlayerObj& player)> showBoard;  // makes it when it is missing
  std::function<void(PlayerObj& player)> hideBoard, placeBoard;        // placed at once, not with the next frame
  std::function<void(PlayerObj& player, const std::string& layer)> setBoardLayer;  // empty: the usual one
  // What stands on it
  std::function<void(Component& widget, PlayerObj& player)> showStatus;
  std::function<std::string(const std::string& text)> resolveText;                 // fills in what a text names
  std::function<void(Text& text, float minWidth, float maxWidth)> fitText;         // and shows all letters at once
  std::function<void(GameObject& cutscene)> playFromStart;

  std::function<void(PlayerObj& player)> stopSounds;
  std::function<Ptr<SonavoxAudioAssist>(GameObject& object)> addLightSound;  // for what is heard rarely

  // All below an object that play an effect while they are active.
  std::function<List<Ptr<GameObject>>(GameObject& root)> findEffectPlayers;

  // Stages
  std::function<void(BLLInstructionComp& region, const std::string& event)> setRegionEvent;  // if it begins with one
  std::function<void(Follow& follower, Ptr<Transform> target)> follow;

  // Online
  std::function<void(CustomPVPCmd command, int32_t x, int32_t y, int32_t press)> sendCommand;
  std::function<void(Ptr<PlayerObj> killer, PlayerObj& dead)> notifyOnlineDeath;
  std::function<void(VisualObject& view)> forgetSmoothing, smoothAtOnce;
  std::function<Ref<PlayerTriggerNode>(PlayerObj& player, int32_t blessId, int32_t quality)> addBless;
  std::function<void(PlayerObj& player, const List<Ref<DropBoxInfo>>& boxes)> dropBoxes;
};
inline PlayerHooks playerHooks;

}  // namespace zarn
