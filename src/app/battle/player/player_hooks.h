#pragma once

#include <functional>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// What players ask of parts that may be missing. They fill these when the program starts; call them by `Ask`.
struct PlayerHooks {
  std::function<void(Ptr<VFXEffectHub> effect, const std::string& atlas, const std::string& sprite)> setEffectIcon;

  // The board above an actor's head; without a display there is none.
  std::function<Ptr<PlayerUIInfoBoard>(PlayerObj& player)> showBoard;  // makes it when it is missing
  std::function<void(PlayerObj& player)> hideBoard, placeBoard;        // placed at once, not with the next frame

  std::function<void(PlayerObj& player)> stopSounds;
  std::function<Ptr<SonavoxAudioAssist>(GameObject& object)> addLightSound;  // for what is heard rarely

  // All below an object that play an effect while they are active.
  std::function<List<Ptr<GameObject>>(GameObject& root)> findEffectPlayers;

  // Online
  std::function<void(CustomPVPCmd command, int32_t x, int32_t y, int32_t press)> sendCommand;
  std::function<void(Ptr<PlayerObj> killer, PlayerObj& dead)> notifyOnlineDeath;
  std::function<void(VisualObject& view)> restartSmoothing;
  std::function<Ref<PlayerTriggerNode>(PlayerObj& player, int32_t blessId, int32_t quality)> addBless;
  std::function<void(PlayerObj& player, int32_t uid)> dropItem;
  std::function<void(PlayerObj& player, bool isShown)> showTeamInfo;
  std::function<void(PlayerObj& box)> closeTreasureBox;  // takes its name and what can be used of it away
};
inline PlayerHooks playerHooks;

}  // namespace zarn
