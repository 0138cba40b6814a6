/*
 * Keeps a player's information board up to date: name, status bar, buff and near-death bars, chat
 * bubbles and team panels. SetPlayer stores the player, takes the current HP and shield as a
 * baseline and draws once. From then on RefreshBattleInfo compares against that baseline and runs
 * the bubble timers. The chat methods open a bubble and set its timer, and UpdateBubbles closes it
 * again. Interface parts are mostly optional: the helpers at the top skip null ones, so a board
 * without some panels still works.
 */
#include "app/battle/player/player_ui_info_board.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/overhead/battle_ui_player_status.h"
#include "app/battle/overhead/status_values.h"
#include "app/battle/player/player_instruction_match.h"
#include "app/battle/player/player_obj.h"
#include "app/cutscene/cutscene.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/gauges/hp_bar.h"
#include "app/ui/layout/ui_size_fitter.h"
#include "app/ui/text/text_effect.h"
#include "config/xlsx/monster_config.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"
#include "framework/asset/asset_manager.h"
#include "framework/extension/rect_ui_extension.h"
#include "framework/locale/localization_manager.h"
#include "framework/time/clocks.h"
#include "host/values/simple_config.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::RectUIExtension;
using Moxa::Asset::AssetHelper;
using namespace Moxa::UI;

// The width is the base for a status bar before a monster's factor. Both times are in the unit of
// the dt given to UpdateBubbles.
constexpr float statusWidth = 90, chatTime = 3, bubbleTime = 5;

void Show(const Ptr<GameObject>& object, bool isShown) {
  if (object) object->SetActive(isShown);
}
// Switches the whole game object that carries the part, so its children go with it.
template <class T> void Show(const Ptr<T>& part, bool isShown) {
  if (part) part->gameObject().SetActive(isShown);
}
// Players choose their names.
void Write(const Ptr<Text>& label, const std::string& text) {
  if (label) label->SetText(UIUtility::PlainText(text));
}

// A null root or an unknown path gives null, which Show and Write accept, so lookups can be passed
// to them directly.
Ptr<Transform> Below(const Ptr<GameObject>& root, const char* path) { return root ? root->transform().Find(path) : nullptr; }
template <class T> Ptr<T> PartBelow(const Ptr<GameObject>& root, const char* path) {
  const Ptr<Transform> found = Below(root, path);
  return found ? found->GetComponent<T>() : nullptr;
}

// False when there is no such picture; then the old one stays.
bool ShowSprite(const Ptr<Image>& image, const std::string& atlas, const std::string& sprite, const Ptr<Object>& retainer) {
  // Atlas and sprite are joined with a dot to form the asset's name, as in
  // UI/Atlas/Plot/Plot.BgBubble_4.
  const Ref<Sprite> found(AssetHelper::LoadAsset<Sprite>(atlas + "." + sprite, retainer));
  if (found && image) image->SetSprite(found);
  // Tells whether the picture exists, not whether it was shown: a null image still gives true.
  return static_cast<bool>(found);
}

}  // namespace

// Blanks the board so that nothing set in its prefab is seen before a player is assigned.
void PlayerUIInfoBoard::Awake() {
  Write(TextName, "");
  ClearTeamInfo();
  for (const Ptr<GameObject>& part : {ImageBuffBarBG, ImageDeadHpBG, Dlg, Chat}) Show(part, false);
  Show(PrepareMark, false);
}

void PlayerUIInfoBoard::SetPlayer(Ptr<PlayerObj> player) {
  // Must come first, because Reset reads the player's attributes without a test. For the same
  // reason the player must not be null.
  Player = player;
  Reset();
  TotalRefresh();
  // A step of 0 draws the current state without using up bubble time.
  RefreshBattleInfo(0);
}

void PlayerUIInfoBoard::Reset() {
  // With no time left and the last values equal to the current ones, an auto bar starts hidden and
  // waits for the first real change.
  DlgCountDown = m_HPBarRemainTime = 0;
  m_LastHP = PvpDefine::GetFloatSafe(Player->Attr->HP());
  m_LastShield = PvpDefine::GetFloatSafe(Player->Attr->Shield());
}

void PlayerUIInfoBoard::TotalRefresh() {
  if (!Player) return;
  // When the setting is off the label keeps its text, which is empty after Awake.
  if (Player->InfoBoardSettings.ShowName) Write(TextName, Player->ActorName());
  if (MainStatus) {
    MainStatus->ShowPlayer(Player);
    if (const Ptr<HpBar> bar = MainStatus->CurrentHpBar())
      bar->Begin(StatusValues::Ratio(Player->Attr->HP(), Player->Attr->MaxHp()));
    // Having a row in the monster table is what makes it a monster here. A width factor of 1.5
    // gives 90 * 1.5 = 135, and others get 90.
    MonsterConfigRow monster;
    const bool isMonster = Xlsx::MonsterConfig().TryGet(Player->BaseID(), monster);
    if (const auto place = Cast<RectTransform>(Ptr<Transform>(&MainStatus->transform()))) {
      place->SetSizeDelta({isMonster ? statusWidth * monster.Width() : statusWidth, 0});
    }
  }
  // Takes the baseline again, so that a refresh does not count as a change and pop up an auto bar.
  m_LastHP = PvpDefine::GetFloatSafe(Player->Attr->HP());
  m_LastShield = PvpDefine::GetFloatSafe(Player->Attr->Shield());
}

// ---- The frame

void PlayerUIInfoBoard::RefreshBattleInfo(float dt) {
  if (!Player || !Player->gameObject()) return;
  UpdateStatus();
  UpdateBuffBar();
  UpdateDeadHp();
  UpdateBubbles(dt);
}

// By itself it is seen for a while after each change.
void PlayerUIInfoBoard::UpdateStatus() {
  const PlayerShowHPMode mode = Player->InfoBoardSettings.HPMode;
  bool isShown = mode != PlayerShowHPMode::none && !Player->Attr->GetResistance(ActorAttrResistance::NoHPBar);
  if (isShown) {
    // Compared just while the bar is allowed. A change made while it is forbidden is therefore
    // noticed on the first update after that, and then shows an auto bar.
    const float hp = PvpDefine::GetFloatSafe(Player->Attr->HP()), shield = PvpDefine::GetFloatSafe(Player->Attr->Shield());
    const bool hasChanged = hp != m_LastHP || shield != m_LastShield;
    m_LastHP = hp;
    m_LastShield = shield;
    if (mode == PlayerShowHPMode::auto_) {
      // Any change restarts the full time instead of adding to it. This timer runs on GameTime,
      // not on the dt of RefreshBattleInfo; the draw in SetPlayer is unaffected, as Reset has just
      // set it to 0.
      m_HPBarRemainTime = hasChanged ? ActorDefine::ActorHpBarDissapearTime
                                     : std::max(m_HPBarRemainTime - Moxa::GameTime::deltaTime(), 0.0f);
      isShown = m_HPBarRemainTime > 0;
    }
  }
  // Touches the object just when its state differs, which avoids a needless switch on each update.
  if (MainStatus && MainStatus->gameObject().activeSelf() != isShown) Show(MainStatus, isShown);
}

void PlayerUIInfoBoard::UpdateBuffBar() {
  if (!ImageBuffBarBG) return;
  const PlayerBuffBarStatus& bar = Player->BuffMgr->BarStatus;
  // Requiring a positive maximum also protects the division below.
  const bool isShown = bar.WarningBarV > Fp::Zero && bar.WarningBarVMax > Fp::Zero;
  Show(ImageBuffBarBG, isShown);
  // Name and buff bar take turns: the name is hidden for as long as the bar is shown.
  Show(TextName, !isShown);
  if (!isShown || !ImageBuffBar) return;
  ImageBuffBar->SetFillAmount(PvpDefine::GetFloatSafe(bar.WarningBarV / bar.WarningBarVMax));
  ImageBuffBar->SetColor(bar.WarningBarColor);
}

void PlayerUIInfoBoard::UpdateDeadHp() {
  Show(ImageDeadHpBG, Player->nearDeath);
  if (!Player->nearDeath || !ImageDeadHp) return;
  ImageDeadHp->SetFillAmount(PvpDefine::GetFloatSafe(Player->Attr->DeadHP() / Player->Attr->MaxDeadHP()));
}

void PlayerUIInfoBoard::UpdateBubbles(float dt) {
  // The bubble is closed once, on the call in which the time reaches 0. Later calls skip this
  // block.
  if (m_ChatTime > 0) {
    m_ChatTime = std::max(m_ChatTime - dt, 0.0f);
    if (m_ChatTime == 0) Show(Chat, false);
  }
  // The placing below is therefore done just while a lobby bubble is running.
  if (m_LobbyChatTime <= 0) return;
  m_LobbyChatTime = std::max(m_LobbyChatTime - dt, 0.0f);
  if (m_LobbyChatTime == 0) Show(Below(Dialog, "NodeStatement"), false);
  if (!m_dialogBox || !m_dialogBox->activeSelf()) return;
  // Checked on each update because the team panel can open or close under a visible bubble, which
  // then moves between heights 200 and 90.
  const bool isHigh = TeamInformation && TeamInformation->activeSelf();
  Transform& place = m_dialogBox->transform();
  place.SetLocalPosition({place.localPosition().x, isHigh ? 200.0f : 90.0f, 0});
}

// ---- What players say

void PlayerUIInfoBoard::NotifyPvpChat(const std::string& icon, float height) {
  // Without a picture nothing changes, so a bubble already open keeps its icon and its remaining
  // time.
  if (!ShowSprite(PartBelow<Image>(Chat, "icon"), "UI/Atlas/TeamPVE/TeamPVE", icon, this)) return;
  m_ChatTime = chatTime;
  if (!Chat) return;
  Chat->SetActive(true);
  Chat->transform().SetLocalPosition({0, height, 0});
  if (const auto cutscene = PartBelow<Vantor::Cutscene>(Chat, "AnimChat")) cutscene->ForcePlay();
}

void PlayerUIInfoBoard::NotifyWaitChat(bool isPlayerAtLeft, int32_t index) {
  // Must come first: it looks up m_dialogBox, which is null until then.
  SetDialogBoxPosition(isPlayerAtLeft);
  if (!m_dialogBox) return;
  m_dialogBox->SetActive(false);
  m_dialogBox->SetActive(true);  // its animations begin anew
  // The exchange returns the old flag and sets it, so the statement is styled on the first call
  // that finds the box and not again.
  if (!std::exchange(m_waitLobbySet, true)) StyleStatement(m_dialogBox->transform());
  const auto place = m_dialogBox->GetComponent<RectTransform>();
  // For a player on the right this replaces the PlayerRightX position just set by
  // SetDialogBoxPosition.
  if (place && !isPlayerAtLeft) RectUIExtension::SetAnchoredPosX(*place, -80);
  if (const auto triangle = Below(m_dialogBox, "BgTriangle")) triangle->SetLocalScale({isPlayerAtLeft ? 1.0f : -1.0f, 1, 1});
  // The index counts from 0 but the text keys from 1: index 0 reads TeamLobby_ChatMsg_1.
  const std::string text =
      Localization::LocalizationManager::Instance()->GetString("TeamLobby_ChatMsg_" + std::to_string(index + 1));
  UIExtensions::TextAuto(PartBelow<MeshText>(m_dialogBox, "TextStatement"), text);
  m_LobbyChatTime = bubbleTime;
}

// Each part is looked up on its own, so a missing one does not stop the others from being styled.
void PlayerUIInfoBoard::StyleStatement(Transform& statement) {
  const Ptr<GameObject> root = &statement.gameObject();
  Write(PartBelow<Text>(root, "BgName/TextName"), "");
  ShowSprite(PartBelow<Image>(root, "BgName"), "UI/Atlas/Plot/Plot", "BgBubble_4", this);
  if (const auto background = Below(root, "BgName")) background->SetLocalScale({-1, 1, 1});
  if (const auto fitter = PartBelow<UISizeFitter>(root, "TextStatement")) {
    fitter->SetMinWidth(50);
    fitter->SetMaxWidth(600);
  }
  if (const auto effect = PartBelow<TextEffect>(root, "TextStatement")) effect->Typer->TypeWaitTime = 0;
}

void PlayerUIInfoBoard::SetDialogBoxPosition(bool isPlayerAtLeft) {
  FindDialogParts();
  Show(m_dialogBgL, isPlayerAtLeft);
  Show(m_dialogBgR, !isPlayerAtLeft);
  const auto place = m_dialogBox ? m_dialogBox->GetComponent<RectTransform>() : nullptr;
  if (!place || !m_dialogSetting) return;
  // Pivot 1 pins the right edge, so longer text grows to the left; pivot 0 does the opposite. It
  // is set before the position because the anchored position is that of the pivot.
  RectUIExtension::SetPivotX(*place, isPlayerAtLeft ? 1 : 0);
  RectUIExtension::SetAnchoredPosX(*place, m_dialogSetting->GetFloat(isPlayerAtLeft ? "PlayerLeftX" : "PlayerRightX"));
}

// Parts already found are kept, and missing ones are looked for again on the next call, so a
// dialog that arrives late is still picked up.
void PlayerUIInfoBoard::FindDialogParts() {
  const auto find = [this](Ptr<GameObject>& part, const char* path) {
    if (const auto found = part ? nullptr : Below(Dialog, path)) part = &found->gameObject();
  };
  find(m_dialogBgL, "BgContentL");
  find(m_dialogBgR, "BgContentR");
  find(m_dialogBox, "NodeStatement");
  if (!m_dialogSetting) m_dialogSetting = PartBelow<SimpleConfig>(Dialog, "SimpleConf");
}

// ---- Teams

void PlayerUIInfoBoard::ClearTeamInfo() {
  for (const Ptr<GameObject>& part : {TeamLobbyNameNode, TeamInformation, TeamSelect}) Show(part, false);
  for (const Ptr<Text>& text : {TeamLobbyNameDefault, TeamLobbyNameTextSelect}) Write(text, "");
}

// Both labels get the name, so SetTeamInfoState can swap them without knowing it.
void PlayerUIInfoBoard::ActiveTeamInfo(const std::string& name) {
  Show(TeamLobbyNameNode, true);
  for (const Ptr<Text>& text : {TeamLobbyNameDefault, TeamLobbyNameTextSelect}) Write(text, name);
}

// Exactly one of the two name labels is switched on: the select one while active, the default one
// otherwise.
void PlayerUIInfoBoard::SetTeamInfoState(bool active) {
  Show(TeamLobbyNameDefault, !active);
  Show(TeamLobbyNameTextSelect, active);
  for (const Ptr<GameObject>& part : {TeamInformation, TeamSelect}) Show(part, active);
}

void PlayerUIInfoBoard::SetTeamModeInfo(int32_t gameMode, int32_t heatMode, int32_t heatVal) {
  constexpr int32_t bossRush = 2;
  Show(Below(TeamInformation, "BossRush"), gameMode == bossRush);
  Show(Below(TeamInformation, "PVE"), gameMode != bossRush);
  // The PVE parts can be left as they are, since their parent has just been hidden.
  if (gameMode == bossRush) return;
  const bool hasScore = heatMode == 2 || heatMode == 5;
  Show(Below(TeamInformation, "PVE/ModeScore"), hasScore);
  if (hasScore) Write(PartBelow<Text>(TeamInformation, "PVE/ModeScore"), std::to_string(heatVal));
  struct Icon {
    int32_t mode;
    const char* path;
  };
  // Mode and picture numbers differ, hence the table: mode 3 uses IconMode5 and mode 5 uses
  // IconMode3. A mode not listed hides all four.
  for (const Icon& icon : {Icon{1, "PVE/IconMode/IconMode1"},
                           {2, "PVE/IconMode/IconMode2"},
                           {3, "PVE/IconMode/IconMode5"},
                           {5, "PVE/IconMode/IconMode3"}}) {
    Show(Below(TeamInformation, icon.path), icon.mode == heatMode);
  }
}

void PlayerUIInfoBoard::SetPingInfo(int32_t ping) {
  // Both panels are written, so the number is right whichever of them SetTeamModeInfo shows.
  for (const char* path : {"PVE/PingText", "BossRush/PingText"}) {
    Write(PartBelow<Text>(TeamInformation, path), std::to_string(ping) + "ms");
  }
}

void PlayerUIInfoBoard::SetPrepareMark(int32_t state) {
  if (!PrepareMark) return;
  // State -1 hides the mark, 0 picks the first picture and any other value the second.
  if (state == -1) return Show(PrepareMark, false);
  const char* sprite = state == 0 ? "ImgPlayerMark" : "ImgPlayerMark2";
  // If the picture cannot be loaded, the mark stays shown or hidden as it was.
  if (ShowSprite(PrepareMark, "UI/Atlas/PvPBattle/PvPBattle", sprite, this)) Show(PrepareMark, true);
}

// ---- Others

void PlayerUIInfoBoard::NotifyPlayerDie() { gameObject().SetActive(false); }

Ptr<PlayerUIInstructionMatch> PlayerUIInfoBoard::CreateInstrcutionMatchUI() {
  const Ptr<GameObject> markers = AssetHelper::InstantiatePrefab("GamePlay/Logic/Actor/UI/PlayerUIInstructionMatch", this);
  if (!markers) return {};
  Transform& place = markers->transform();
  // The false keeps the prefab's local values instead of its world position. They are then reset,
  // so the markers sit at the board's origin at normal scale.
  place.SetParent(&transform(), false);
  place.SetLocalPosition({});
  place.SetLocalRotation({});
  place.SetLocalScale({1, 1, 1});
  return markers->GetComponent<PlayerUIInstructionMatch>();
}

}  // namespace zarn
