#pragma once

#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/vectors.h"
#include "framework/core/singleton_behaviour.h"
#include "host/commands/input_cmd.h"

namespace zarn {

// Tells scripts when a command is pressed or released, or its direction changes.
class CommandManager : public Moxa::Core::SingletonBehaviour<CommandManager> {
 public:
  Event<InputCmd, bool, Vector2> InputPressStateChanged;
  Event<InputCmd, Vector2> InputDirChanged;

  void Toggle(bool on);
  bool GetState() const { return m_enable; }
  // Tells that all is released; the states stay.
  void ResetInput();
  // KeyNotFoundError for a command that players can't give.
  void ResolveInput(InputCmd command, bool pressed, Vector2 direction);
  void NotifyPressChange(InputCmd command, bool pressed, Vector2 direction);
  void NotifyDirChange(InputCmd command, Vector2 direction);

  HIDDEN void OnEnable() override { ResetInput(); }
  HIDDEN void OnApplicationFocus(bool) override { ResetInput(); }

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  struct CmdState {
    bool IsDown = false;
    Vector2 Dir;
  };

  bool IsHeard() const { return m_enable && gameObject().activeInHierarchy(); }

  bool m_enable = true;
  OrderedMap<InputCmd, CmdState> m_cmdStateMap;
};

}  // namespace zarn
