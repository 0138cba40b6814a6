/*
 * Gives names to the numbers by which code asks the input package for actions, map categories,
 * layouts, players and rule sets. The groups are separate number spaces, so the same number means
 * different things in different groups, and a constant has to be used with the kind of lookup it
 * belongs to. All of them are compile-time constants without any state.
 */
#pragma once

#include <cstdint>

#include "engine/core/marks.h"

namespace zarn {

// The names and ids of the package's configuration.
struct PlexinConsts {
  // The numbers have gaps, such as 11, 14 and 15, so they can't serve as a dense array index or be
  // looped over by counting. Saved maps are stored together with a list of action ids, so a number
  // that changes its meaning would also change what that list says.
  struct Action {
    static constexpr int32_t MoveX = 0, MoveY = 1, Attack = 2, Dash = 3, Jump = 4, Skill = 5, CustomUse1 = 6, CustomUse2 = 7,
                             Interact = 8, Confirm = 9, Cancel = 10, Menu = 12, Map = 13, TabLeft = 16, TabRight = 17,
                             MapZoom = 18, LookX = 20, LookY = 21, PlayerRecover = 22, UIDetail = 24, FightStart = 25,
                             Delete = 26, PlayerDetail = 27, DataCopy = 28, ChatMerlin = 29, SwitchMode = 30, Restore = 31,
                             Refresh = 32, PlayVideo = 33, NavigateX = 34, NavigateY = 35, Summon = 36, Help = 37, Show = 38,
                             Shop = 39, SendMessage = 41, InviteFriend = 42, PVPPlayerMode = 43, Secondary_Space_Y = 45,
                             Detail_Tab_X = 46, FriendAgree = 47, FriendRefuse = 48, PVPReady = 49, Confirm_OnlyEnter = 50,
                             PVPChat = 52, OpenFileFolder = 53, RestoreGameArchive = 54, RemovePlayer = 55, TryOut = 57,
                             GiveUp = 58, ChangeSkin_Space_RT = 59, Assist = 61, SpecialAction1 = 62, SpecialAction2 = 63,
                             PVPinvite = 64, PvPSummonerSkill = 65, PvPSummonerWrath = 66, PVPItemList = 67,
                             CloseMap_OnlyEsc = 68, SubTab_Left = 69, SubTab_Right = 70, Confirm_NoKeyboard = 71,
                             ChooseServer = 72, SwitchRoles = 73, Drag = 74, SwithRolesColor = 75, EnterTeamMatch = 76,
                             Dynamic = 77, Mobile_Refresh = 78, Mobile_Detail = 79, Mobile_Start = 80,
                             Mobile_PreviousElement = 81, Mobile_NextElement = 82, Console_SwitchMode = 83;
  };
  struct Category {
    static constexpr int32_t Default = 0, Distribute = 1;
  };
  struct Layout {
    // PlexinExtensions picks between Default and Dynamic here for each player and joystick.
    struct Joystick {
      static constexpr int32_t Default = 0, Dynamic = 1, Default_PS5 = 2, Dynamic_PS5 = 3;
    };
    struct Keyboard {
      static constexpr int32_t Default = 0;
    };
    struct Mouse {
      static constexpr int32_t Default = 0;
    };
    struct CustomController {
      static constexpr int32_t Default = 0;
    };
  };
  struct Player {
    // System lies far from the ordinary players, who count from 0, so a loop over player numbers
    // doesn't reach it.
    static constexpr int32_t System = 9999999, Player1 = 0, Player2 = 1;
  };
  // These aren't layout ids: Dynamic is 2 here but 1 among the joystick layouts.
  struct LayoutManagerRuleSet {
    static constexpr int32_t Combo = 1, Dynamic = 2, Combo_PS5 = 3, Dynamic_PS5 = 4;
  };
  struct MapEnablerRuleSet {
    static constexpr int32_t RuleSet0 = 0;
  };
};

}  // namespace zarn
