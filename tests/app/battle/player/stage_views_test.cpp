/*
 * Builds views and input matching around one hero and checks what they show or decide when his
 * state, input or facing changes. The views are put together by hand: Part makes each component on
 * a new game object, the test links them through their fields, and SetPlayer or BindNpc ties them
 * to the hero. After that time passes only through MainLoop::Step and explicit DoUpdate calls. The
 * stick tests feed directions through the hero's own input and read the matcher's internal fields
 * as well as the action that results.
 */
#include "app/battle/action/items/state_items.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/overhead/battle_ui_player_status.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_instruction_match.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/battle/player/scene/npc_control.h"
#include "app/vfx/vfx_manager.h"
#include "config/messages.h"
#include "config/xlsx_fixed_point/action_instruction_match_config.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"

namespace zarn {
namespace {

class StageViews : public testing::Test {
 protected:
  template <class T> static Ptr<T> Part() { return GameObject::Create()->AddComponent<T>(); }

  BattleBench bench;
  // Must stay below bench: members are initialised in the order of declaration, and this one calls
  // it.
  Ptr<PlayerObj> hero = bench.Hero(0);
};

// ---- The board above the head

TEST_F(StageViews, BoardsShowHitPointsForAWhile) {
  const auto board = Part<PlayerUIInfoBoard>();
  board->MainStatus = Part<BattleUIPlayerStatus>();
  // One frame is 0.1 s. The comma makes both the main loop and the board advance in every pass;
  // the result is whether the status part is visible after the last one.
  const auto frames = [&](int count) {
    for (int i = 0; i < count; ++i) MainLoop::Step(0.1f), board->DoUpdate(0.1f);
    return board->MainStatus->gameObject().activeSelf();
  };
  hero->InfoBoardSettings.SetModesForNPC();
  board->SetPlayer(hero);
  EXPECT_FALSE(frames(1));
  hero->Attr->ChangeHPBy(-1);
  // 24 frames are 2.4 s after the loss and the bar is still there; four more make 2.8 s and it is
  // gone. A new display time has to fall between these two.
  EXPECT_TRUE(frames(24));
  EXPECT_FALSE(frames(4));
  hero->InfoBoardSettings.HPMode = PlayerShowHPMode::always;
  EXPECT_TRUE(frames(1));
  // Replaces the always set above, so that not even a fresh loss of hit points brings the bar up.
  hero->InfoBoardSettings.SetModesForSelfPlayer();
  hero->Attr->ChangeHPBy(-1);
  EXPECT_FALSE(frames(1));
}

TEST_F(StageViews, AWarningTakesThePlaceOfTheName) {
  const auto board = Part<PlayerUIInfoBoard>();
  board->TextName = Part<Text>();
  board->ImageBuffBar = Part<Image>();
  board->ImageBuffBarBG = GameObject::Create();
  hero->BuffMgr->BarStatus.WarningBarV = 3;
  hero->BuffMgr->BarStatus.WarningBarVMax = 4;
  // The bar is filled before the player is set and DoUpdate isn't called, so SetPlayer alone has
  // to refresh the board. 3 of 4 gives a fill of 0.75.
  board->SetPlayer(hero);
  EXPECT_FALSE(board->TextName->gameObject().activeSelf());
  EXPECT_EQ(board->ImageBuffBar->fillAmount(), 0.75f);
  hero->BuffMgr->BarStatus.SetZero();
  // No time passes here: the name comes back because the bar is empty, not because something ran
  // out.
  board->DoUpdate(0);
  EXPECT_TRUE(board->TextName->gameObject().activeSelf());
  EXPECT_FALSE(board->ImageBuffBarBG->activeSelf());
}

// ---- Moves that are spelt with the stick

class SpeltMoves : public StageViews {
 protected:
  SpeltMoves() {
    window->FailedAction = "hurt";
    // Opens the window, without which spelt letters are ignored.
    match.InstructionMatchUpdate({}, window, {});
    const auto move = ActionInstructionMatchConfigFixedPointWrap::Create();
    move->SetSuccessAction("flare");
    // Both ids lead to the same move, so the action can't tell which spelling was found;
    // m_matchedId does.
    match.m_id2Config[1] = match.m_id2Config[2] = move;
    for (const char* name : {"sd", "sa"}) match.m_instruction2Id[name] = 1;
    for (const char* name : {"sdsd", "sasa"}) match.m_instruction2Id[name] = 2;
  }
  void Spell(std::string_view letters) {
    for (const char letter : letters) {
      const Fp2 dir = letter == 'a' ? Fp2(-1, 0) : letter == 'd' ? Fp2(1, 0) : letter == 's' ? Fp2(0, -1) : Fp2(0, 1);
      // Each direction arrives twice and is then let go. A held stick must count as one letter,
      // while a release lets the same letter count again.
      for (const Fp2 push : {dir, dir, Fp2()}) Cast<PlayerInput>(hero->Input)->OnInputDirChange(0, InputCmd::Move, push);
    }
  }
  // Without a window the open one ends and its result is carried out. The answer is true when an
  // action was started, be it the matched one or FailedAction.
  bool EndWindow() { return match.InstructionMatchUpdate({}, {}, {}); }

  PlayerInstructionMatch& match = *hero->InstructionMatch;
  Ref<ActionInstructionMatch> window = MakeRef<ActionInstructionMatch>();
};

TEST_F(SpeltMoves, TheLastWholeOneCounts) {
  struct Case {
    const char* letters;
    int32_t id;
  };
  // The longer spelling wins over the shorter one inside it (sdsd gives 2), a false start doesn't
  // hinder a later match (swsd gives 1), and a match outlives a letter too many (sdw gives 1).
  for (const Case& one : {Case{"sd", 1}, {"sa", 1}, {"sdsd", 2}, {"swsd", 1}, {"sdw", 1}, {"sw", -1}, {"ssd", 1}}) {
    // The window stays open from case to case, so what the last one left behind is wiped by hand.
    match.m_inputInstructions.clear();
    match.m_fitInstructions.clear();
    match.m_matchedId = -1;
    match.m_firstFitIndex = match.m_currentFitIndex = 0;
    Spell(one.letters);
    EXPECT_EQ(match.m_inputInstructions, one.letters);
    EXPECT_EQ(match.m_matchedId, one.id) << one.letters;
  }
}

TEST_F(SpeltMoves, TheWindowEndsInAnAction) {
  Spell("sd");
  EXPECT_TRUE(EndWindow());
  EXPECT_EQ(hero->ActionMgr->CurrentActionName(), "flare");
  Spell("sd");
  EXPECT_EQ(match.m_inputInstructions, "") << "nobody listens any more";
  // Nothing is spelt in this second window, so its end falls back to FailedAction.
  match.InstructionMatchUpdate({}, window, {});
  EXPECT_TRUE(EndWindow());
  EXPECT_EQ(hero->ActionMgr->CurrentActionName(), "hurt");
}

TEST_F(SpeltMoves, TheDeadDoNothing) {
  Spell("sd");
  // He dies after the move has matched: the match is dropped, not kept for later, and the letters
  // are cleared too.
  hero->Attr->SetHP(0);
  const std::string before = hero->ActionMgr->CurrentActionName();
  EXPECT_FALSE(EndWindow());
  EXPECT_EQ(hero->ActionMgr->CurrentActionName(), before);
  EXPECT_EQ(match.m_inputInstructions, "");
}

TEST_F(SpeltMoves, MarkersShowWhatFits) {
  struct Effects : Moxa::VFX::VFXManager {
    Ptr<VFXEffectHub> PlayEffect(const Moxa::VFX::EffectPlayParam& param, float, float, VFXHubLOD) override {
      // Cuts off the common beginning of the effect names and keeps the tail, so the string lists
      // the effects in the order they were played.
      shown += param.name.substr(std::string("Role/Rc/rc_button_00").size()) + " ";
      return {};
    }
    std::string shown;
  };
  const auto effects = GameObject::Create("Effects")->AddComponent<Effects>();
  const auto row = GameObject::Create("Row");
  // Kept inactive until the marker is its child and the component is attached. The single marker
  // has become eight by the time they are counted.
  row->SetActive(false);
  GameObject::Create("Marker")->transform().SetParent(&row->transform());
  match.m_matchUi = row->AddComponent<PlayerUIInstructionMatch>();
  row->SetActive(true);
  EXPECT_EQ(row->transform().childCount(), 8);
  Spell("swsd");
  EXPECT_EQ(effects->shown, "2c 3b 1c 2c 2a 4c 4a ");
}

// ---- Somebody to talk to

TEST_F(StageViews, NpcsAreTalkedToFromTheFront) {
  const auto control = Part<NpcControl>();
  control->InteractableObj = Part<InteractableObj>();
  control->NpcTag = "Smith";
  control->UpdateControlNode();
  EXPECT_EQ(control->name() + " " + control->InteractableObj->name(), "NpcCtrlSmith ISmith");
  EXPECT_EQ(control->InteractableObj->CheckTargetName, "Smith");

  const auto conf = ProtoExtension::FromJson("StageNpcConf", R"({"interactX": -2, "interactY": 1, "interactHeight": 3})");
  control->m_conf = XlsxReader::Row(*conf);
  const auto place = [&] {
    const Transform& box = control->InteractableObj->transform();
    return std::pair(box.localPosition(), box.localScale().x);
  };
  control->BindNpc(hero);
  // The height is added to interactY, 1 + 3 = 4. Turning the NPC round mirrors both the offset and
  // the scale in x.
  EXPECT_EQ(place(), std::pair(Vector3(-2, 4), -1.0f));
  hero->SetDirFp(-1);
  MainLoop::Step(0.1f);
  EXPECT_EQ(place(), std::pair(Vector3(2, 4), 1.0f));
  // Takes effect at once, without a step of the main loop: 1 + 5 = 6. With 0 below, the extent is
  // the 3 of the config again.
  control->SetInteractHeight(5);
  EXPECT_EQ(place().first, Vector3(2, 6));
  control->SetInteractHeight(0);
  EXPECT_EQ(control->InteractableObj->PickExtendY, 3);
}

}  // namespace
}  // namespace zarn
