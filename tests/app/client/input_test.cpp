#include "app/client/play.h"
#include "engine/input/package.h"

namespace zarn {
namespace {

TEST(Client, TakesCommandsFromTheKeyboard) {
  Play play;
  play.Reach("SceneLogin");
  play.Script(R"(
    pressed = '';
    const input = CS.GameInputManager.Instance;
    input.EventActorCmdChanged.add((player, command, isDown, direction) => pressed += `${player}:${command}:${isDown} `);
    input.EventActorDirChanged.add((player, command, direction) => pressed += `${player}:${command}:${CS.PvpDefine.GetFloatSafe(direction.x)} `))");
  const Ref<Plexin::Controller> keyboard = Plexin::Package::Instance()->keyboard();
  keyboard->SetButton(static_cast<int>(Plexin::KeyCode::J), true);
  keyboard->SetButton(static_cast<int>(Plexin::KeyCode::A), true);
  MainLoop::Step(1.0 / 60);
  EXPECT_EQ(play.Script<std::string>("pressed"), "0:15:-1 0:1:true ");
  EXPECT_TRUE(play.Script<bool>("CS.Plexin.Package.Instance().GetPlayer(0).GetButton(CS.PlexinConsts.Action.Attack)"));
}

}  // namespace
}  // namespace zarn
