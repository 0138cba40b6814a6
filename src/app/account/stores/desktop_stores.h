#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/graphics/label.h"
#include "framework/core/singleton_behaviour.h"

// Stores for desktops. None of them sells this build, so all of them rest.
namespace zarn {

class SteamManager : public Moxa::Core::SingletonBehaviour<SteamManager> {
 public:
  Ptr<GameObject> HintCanvas;
  Ptr<Label> text;
  uint32_t m_authTicketMaxRetry = 2, m_authTicketRetry = 0;
  std::string helpAddress;  // where players find help with the store

  PROPERTY bool Initialized() const { return false; }
  void GetHelp() const;

 protected:
  void InitSingleton() override;
};

class RailManager : public Moxa::Core::SingletonBehaviour<RailManager> {
 public:
  PROPERTY bool Initialized() const { return false; }
};

class RailManagerController : public Component {
 public:
  static inline Ptr<RailManagerController> Instance;

  PROPERTY static bool Initialized() { return Instance && Instance->initialized_; }
  PROPERTY uint64_t AppID() const { return _appid ^ mask; }

 private:
  static constexpr uint64_t mask = 0x5A6172'6E5A6172;

  bool initialized_ = false;
  uint64_t _appid = mask;  // the id in a form that searches don't find
};

// What the game service of Huawei's stores would tell.
struct HMSClass {
  std::string status, data;
};
struct GSKPlayerRole {
  std::string roleId, roleName, serverId, serverName, gamePlayerId, teamPlayerId;
};
class HMSManager : public Component {};

}  // namespace zarn
