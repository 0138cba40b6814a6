/*
 * Declares a scene component that holds references to the parts of a template, together with the
 * state that changes while it runs. SetPlayer hands it an actor, and DoUpdate carries the elapsed
 * time on to RefreshBattleInfo. The private methods split the upkeep into status, buff bar, dead
 * hit points and bubbles, of which only the bubbles take the elapsed time.
 */
#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/scene/component.h"

namespace zarn {

// These are only named inside Ptr here, so declarations are enough and the header need not pull in
// their definitions.
class Image;
class PlayerUIInstructionMatch;
class SimpleConfig;
class Text;

// What floats above an actor's head. Each part of its template may be missing.
class PlayerUIInfoBoard : public Component {
 public:
  Ptr<BattleUIPlayerStatus> MainStatus;  // hit points and the like
  Ptr<GameObject> TeamLobbyNameNode;
  Ptr<Text> TeamLobbyNameDefault, TeamLobbyNameTextSelect;
  Ptr<GameObject> TeamInformation, TeamSelect;
  Ptr<Text> TextName;
  Ptr<GameObject> ImageBuffBarBG;
  Ptr<Image> ImageBuffBar;
  Ptr<GameObject> ImageDeadHpBG;
  Ptr<Image> ImageDeadHp;
  Ptr<GameObject> Dlg;
  Ptr<Text> TextDlg;
  Ptr<Image> ImageDlgBG;
  Ptr<Text> TextDlg2;
  Ptr<Image> ImageDlgBG2;
  Ptr<Image> ImageAmmo;
  Ptr<GameObject> Dialog, Chat;
  // Belongs to the running battle rather than to the template, as do the other fields marked
  // UNSAVED.
  UNSAVED Ptr<PlayerObj> Player;
  Ptr<Image> PrepareMark;
  UNSAVED float DlgCountDown = 0;
  UNSAVED float m_HPBarRemainTime = 0, m_ChatTime = 0, m_LobbyChatTime = 0;
  UNSAVED float m_LastHP = 0, m_LastShield = 0;
  UNSAVED bool m_waitLobbySet = false;
  UNSAVED Ptr<GameObject> m_dialogBgL, m_dialogBgR;
  UNSAVED Ptr<SimpleConfig> m_dialogSetting;
  UNSAVED Ptr<GameObject> m_dialogBox;

  HIDDEN void Awake() override;
  void SetPlayer(Ptr<PlayerObj> player);
  void Reset();
  void TotalRefresh();
  // Adds nothing of its own, so a change to the refresh belongs in RefreshBattleInfo.
  void DoUpdate(float dt) { RefreshBattleInfo(dt); }
  void RefreshBattleInfo(float dt);
  void NotifyPvpChat(const std::string& icon, float height);
  void NotifyWaitChat(bool isPlayerAtLeft, int32_t index);
  void SetDialogBoxPosition(bool isPlayerAtLeft);
  void ClearTeamInfo();
  void ActiveTeamInfo(const std::string& name);
  void SetTeamInfoState(bool active);
  void SetTeamModeInfo(int32_t gameMode, int32_t heatMode, int32_t heatVal);
  void SetPingInfo(int32_t ping);
  void SetPrepareMark(int32_t state);
  void NotifyPlayerDie();
  Ptr<PlayerUIInstructionMatch> CreateInstrcutionMatchUI();
  void ShowDlg(const std::string&, float, int32_t) {}

 private:
  void UpdateStatus();
  void UpdateBuffBar();
  void UpdateDeadHp();
  void UpdateBubbles(float dt);
  void FindDialogParts();
  void StyleStatement(Transform& statement);
};

}  // namespace zarn
