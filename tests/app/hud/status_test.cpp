/*
 * Puts parts of the battle screen on a bench, changes the hero or monster behind them and reads
 * back what they show. Panels are written as object descriptions in which "@Name" points to
 * another object of the same tree, so names and references have to change together. For panels and
 * buttons the path is to set an attribute, let a frame pass or call UpdateCtrls, and compare
 * texts, widths, colours or active children. DataBinding::SetData is a shared hook, so a test that
 * replaces it calls ResetHooks at its end.
 */
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/bench.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/overhead/battle_ui_player_status.h"
#include "app/battle/overhead/blessing_icons.h"
#include "app/battle/overhead/damage_num_ui.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/hud/preview/actor_preview.h"
#include "app/hud/skills/battle_skill_btn.h"
#include "app/hud/skills/battle_skill_gesture_omni.h"
#include "app/hud/skills/widget_actor_spec_skills.h"
#include "app/hud/status/battle_ui_player_status_touch_v2.h"
#include "app/ui/gauges/ui_number_image.h"
#include "config/message_type.h"
#include "config/xlsx/monster_config.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_mp_slot.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"
#include "engine/ui/graphics/ui_mesh.h"
#include "engine/ui/rect_transform.h"
#include "framework/data/data_binding.h"
#include "host/commands/command_manager.h"

namespace zarn {
namespace {

// The children that both kinds of status panel get in the next test. Ground and Tiles start 400
// wide, and the widths expected later are worked out from that.
const char* const statusParts = R"(children: [
  {name: "Text", transform: {$type: "RectTransform"}, components: [{$type: "Text"}]},
  {name: "Ground", transform: {$type: "RectTransform", sizeDelta: [400, 20]}, components: [{$type: "Image"}]},
  {name: "Tiles", transform: {$type: "RectTransform", sizeDelta: [400, 20]}, components: [{$type: "Image"}]}])";

std::string TextIn(const Ptr<GameObject>& root) { return root->transform().Find("Text")->GetComponent<Label>()->text(); }
float WidthIn(const Ptr<GameObject>& root, const char* name) { return RectOf(*root->transform().Find(name))->rect().width; }

TEST(StatusPanels, FollowHitPointsAndTheirMaximum) {
  using Moxa::Core::DataBinding;
  BattleBench battle;
  // No count of flasks is -1, so the comparison below fails if no panel sends one. The hook holds
  // a reference to this local variable and has to be reset before the test returns; an ASSERT in
  // between could return early and leave it behind.
  int flasks = -1;
  DataBinding::SetData = [&](std::string, Any count) { flasks = FromAny<int>(count); };
  const auto hero = battle.Hero(0);
  const auto first = Bench::Make(
      std::string(R"({transform: {$type: "RectTransform"}, components: [{$type: "BattleUIPlayerStatus", TextHP: "@Text",
      ImageHPTiled: "@Tiles", ImageHPBGTiled: "@Ground"}], )") +
      statusParts + "}");
  const auto second = Bench::Make(
      std::string(R"({transform: {$type: "RectTransform"}, components: [{$type: "BattleUIPlayerStatusV2", TextHP: "@Text",
      ImageHPTiled: "@Tiles", ImageHPBGTiled: "@Ground"}], )") +
      statusParts + "}");
  first->GetComponent<BattleUIPlayerStatus>()->ShowPlayer(hero);
  second->GetComponent<BattleUIPlayerStatusV2>()->ShowPlayer(hero);
  battle.Frame();
  const int whole = static_cast<int>(hero->Attr->MaxHp());
  EXPECT_EQ(TextIn(first), Format("{0}/{0}", whole));
  EXPECT_FLOAT_EQ(WidthIn(first, "Tiles"), 400);
  EXPECT_FLOAT_EQ(WidthIn(second, "Tiles"), WidthIn(second, "Ground"));
  EXPECT_EQ(flasks, hero->Attr->HealthFlaskRemainCount());

  // Points are fractions, so a hero can live on with less than one. Rounding 0.3 would write 0,
  // hence the check for 1.
  hero->Attr->SetHP(Fp(0.3));
  battle.Frame();
  EXPECT_EQ(TextIn(first), Format("1/{0}", whole)) << "who lives has at least one";
  EXPECT_TRUE(TextIn(second).starts_with("1/")) << TextIn(second);
  hero->Attr->SetHP(hero->Attr->MaxHp() * Fp::Point5);
  battle.Frame();
  EXPECT_NEAR(WidthIn(first, "Tiles"), 200, 1);

  // The ground grows with the present maximum against the one before the battle: twice as many
  // points make it 400 * 2 = 800 wide. ShowPlayer runs again after the change and before the frame
  // that is measured.
  hero->Attr->FinalAttr.HpMaxBeforeBattle = hero->Attr->MaxHp() * Fp::Point5;
  second->GetComponent<BattleUIPlayerStatusV2>()->ShowPlayer(hero);
  battle.Frame();
  EXPECT_NEAR(WidthIn(second, "Ground"), 800, 1) << "in his next fight, with as many points as before";
  DataBinding::ResetHooks();
}

TEST(StatusPanels, ShowWhatIsLockedAndLeftOnTouchScreens) {
  BattleBench battle;
  Moxa::Core::DataBinding::SetData = [](std::string, Any) {};
  const auto hero = battle.Hero(0);
  const auto panel = Bench::Make(R"({transform: {$type: "RectTransform"}, components: [{$type: "BattleUIPlayerStatusTouchV2",
      TextHP: "@Text", TextHPFormat: "{0} {3}%", ImageHPTiled: "@Tiles", ImageHPBGTiled: "@Ground", ImageLockedHp: "@Locked",
      HealthFlasksRoot: "@Flasks", RebornList: "@Lives", RebornText: "@Left"}], children: [
    {name: "Text", transform: {$type: "RectTransform"}, components: [{$type: "Text"}]},
    {name: "Left", transform: {$type: "RectTransform"}, components: [{$type: "Text"}]},
    {name: "Ground", transform: {$type: "RectTransform", sizeDelta: [400, 20]}, components: [{$type: "Image"}]},
    {name: "Tiles", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]},
    {name: "Locked", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]},
    {name: "Lives", children: [{name: "Life"}]},
    {name: "Flasks", children: [{name: "1"}, {name: "2"}, {name: "3"}, {name: "4"}, {name: "5"}, {name: "6"}]}]})");
  const Ptr<Transform> left = panel->transform().Find("Left");
  // Counts active children, because icons that aren't needed stay in the tree and are only
  // switched off.
  const auto shown = [&](const char* name) {
    const Ptr<Transform> icons = panel->transform().Find(name);
    int count = 0;
    for (int i = 0; i < icons->childCount(); ++i) count += icons->GetChild(i)->gameObject().activeSelf();
    return count;
  };
  ActorAttrMgr& attr = *hero->Attr;
  // A quarter of the points is locked. The maximum before the battle is set to the present one, so
  // the filling keeps its 400, the locked part takes 400 * 0.25 = 100 and the ground spans both
  // with 500.
  attr.FinalAttr[EAttrType::HpRateLockTotal] = Fp(0.25);
  attr.FinalAttr.HpMaxBeforeBattle = attr.MaxHp();
  panel->GetComponent<BattleUIPlayerStatusTouchV2>()->ShowPlayer(hero);
  // Three lives are shown as three icons, seven as one icon with the number beside it. The 3 goes
  // first, so the text is seen hidden before it is seen shown, and the 7 remains for the check
  // after the loop.
  for (const int lives : {3, 7}) {
    attr.SetExtraRebornCount(lives - attr.RebornMax());
    battle.Frame();
    EXPECT_EQ(shown("Lives"), lives == 3 ? 3 : 1);
    EXPECT_EQ(left->gameObject().activeSelf(), lives == 7);
  }
  EXPECT_EQ(left->GetComponent<Label>()->text(), "7");
  EXPECT_EQ(shown("Flasks"), attr.HealthFlaskRemainCount());
  EXPECT_NEAR(WidthIn(panel, "Ground"), 500, 0.1f);
  EXPECT_NEAR(WidthIn(panel, "Tiles"), 400, 0.1f);
  EXPECT_NEAR(WidthIn(panel, "Locked"), 100, 0.1f);
  // The format "{0} {3}%" gives the points and their percentage. Both have to come out as 1 here
  // and not as 0.
  attr.SetHP(Fp(0.3));
  battle.Frame();
  EXPECT_EQ(TextIn(panel), "1 1%") << "who lives has at least one";
  Moxa::Core::DataBinding::ResetHooks();
}

// Gives a player a blessing without a table: the detail row is made here and holds just an index
// and a show type. The trigger number becomes Idx, which RemoveTriggerNodeByIdx takes later, while
// the blessing number decides where the icon goes. Several triggers may carry the same blessing,
// so callers keep the trigger numbers apart.
void Bless(const Ptr<PlayerObj>& player, int32_t blessing, int32_t trigger) {
  const auto conf = MakeRef<PlayerBattleTriggerDetailCacheItem>();
  conf->Idx = trigger;
  conf->UIShowType = PlayerBattleTriggerUIShowType::HideCD;
  const auto node = MakeRef<PlayerTriggerNode>(conf);
  node->Source = PlayerTriggerNodeSource::Bless;
  node->BlessID = blessing;
  node->Icon = "Icon";
  player->TriggerMgr->AddTriggerNode(node);
}

TEST(Blessings, ShowByGroupAndBelongToWhoIsShown) {
  BattleBench battle;
  const auto hero = battle.Hero(0), other = battle.Monster(3);
  const auto list =
      Bench::Make(
          R"({transform: {$type: "RectTransform"}, components: [{$type: "BattleUIPlayerBuffIconList", IconPerLine: 5}], children: [
    {name: "IconList", transform: {$type: "RectTransform"}, components: [{$type: "Moxa.UI.UIList"}], children: [
      {name: "Icon", transform: {$type: "RectTransform"}, components: [{$type: "BattleUIPlayerBuffIcon"}]}]}]})")
          ->GetComponent<BattleUIPlayerBuffIconList>();
  // Writes the active icons as "BuffId:count" in the order of the list. The frame after SetPlayer
  // lets the list catch up with the new player, and an empty place reads 0:0.
  const auto shown = [&](const Ptr<PlayerObj>& player) {
    list->SetPlayer(player);
    battle.Frame();
    std::string all;
    for (const auto& icon : list->Children()) {
      if (icon->gameObject().activeSelf()) all += Format("{0}:{1} ", icon->BuffId, icon->Buffs.Count());
    }
    return all;
  };
  Bless(other, 2, 61);
  EXPECT_EQ(shown(hero), "0:0 0:0 0:0 0:0 0:0 ");
  battle.Frame();
  Bless(hero, 1, 71);  // attacks
  Bless(hero, 7, 81);  // no group
  Bless(hero, 7, 91);
  // The first five places belong to groups and stay even when empty: blessing 1 fills the fifth,
  // and blessing 2 fills the fourth for the other player. Blessing 7 has no group, so its two
  // triggers follow as two icons, both counting 2. With IconPerLine 5 the icon at index 5 begins a
  // new line.
  EXPECT_EQ(shown(hero), "0:0 0:0 0:0 0:0 1:1 7:2 7:2 ");
  EXPECT_EQ(RectOf(list->Children()[5]->transform())->anchoredPosition(), Vector2(-68, 74)) << "the second line";
  EXPECT_EQ(shown(other), "0:0 0:0 0:0 2:1 0:0 ") << "though he has had it for longer";
  // Taking away one of the two triggers removes one icon and lowers the count on the one that
  // stays from 2 to 1.
  hero->TriggerMgr->RemoveTriggerNodeByIdx(81);
  EXPECT_EQ(shown(hero), "0:0 0:0 0:0 0:0 1:1 7:1 ");
}

TEST(SkillButtons, TellWhatCanBeUsed) {
  BattleBench battle;
  const auto hero = battle.Hero(0);
  const auto made =
      Bench::Make(R"({transform: {$type: "RectTransform"}, components: [{$type: "BattleSkillBtnList"}], children: [
    {name: "Skill", transform: {$type: "RectTransform"}, components: [{$type: "BattleSkillBtn", SkType: "Skill1", InputCmd: "Skill", Quality: "@Frame"}],
     children: [{name: "Frame", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]}]},
    {name: "Ultra", transform: {$type: "RectTransform"}, components: [{$type: "BattleSkillBtn", SkType: "Ultra", InputCmd: "Ultra"}]}]})");
  const auto list = made->GetComponent<BattleSkillBtnList>();
  const auto frame = made->GetComponentInChildren<Image>();
  // An empty sprite is enough as a mark. The check below compares references, so it notices if
  // Init or the frame puts another one in its place.
  const auto plain = MakeRef<Sprite>();
  frame->SetSprite(plain);
  list->Init(hero);
  battle.Frame();
  const auto skill = list->FindBySkillType(PlayerSkillGroup::Skill1);
  ASSERT_TRUE(skill);
  EXPECT_TRUE(skill->IsPressable());
  EXPECT_FALSE((*list)[static_cast<int32_t>(PlayerSkillGroup::Ultra)]->gameObject().activeSelf()) << "the hero has none";
  EXPECT_EQ(frame->sprite(), plain) << "it keeps its frame when there is none for this quality";
  // The first two cases both have half of their time left, yet 2 seconds lock the button and 0.4
  // do not. The share that is left therefore can't be what decides; a short rest may be pressed
  // through.
  const struct {
    Fp remaining, total;
    bool isPressable;
  } cases[] = {{2, 4, false}, {Fp(0.4), Fp(0.8), true}, {0, 4, true}};
  for (const auto& c : cases) {
    skill->SkillChain()->CoolDownRemain = c.remaining;
    skill->SkillChain()->CoolDownTotal = c.total;
    skill->UpdateCtrls();
    EXPECT_EQ(skill->IsPressable(), c.isPressable) << static_cast<float>(c.remaining);
  }
}

TEST(SkillButtons, ShowTheMpOfTheirSkill) {
  BattleBench battle;
  const auto hero = battle.Hero(0);
  const auto made = Bench::Make(R"({transform: {$type: "RectTransform"},
    components: [{$type: "BattleSkillBtn", SkType: "Skill1", TextMp: "@Mp", ImageMP: [{MPIcon: "@Filling", RemapMin: 0.2, RemapMax: 0.6}]}],
    children: [{name: "Mp", transform: {$type: "RectTransform"}, components: [{$type: "Text"}]},
               {name: "Filling", transform: {$type: "RectTransform"}, components: [{$type: "Image"}]}]})");
  // The row is made by hand so that its limit is known, 40 in slot 1. Init binds the button to the
  // hero, and SetOverrideSkill afterwards gives it the skill made from this row.
  const auto row = SkillActivateFixedPointWrap::Create();
  const auto slot = row->Mps().Add();
  slot->SetSlot(1);
  slot->SetLimit("40");
  const auto button = made->GetComponent<BattleSkillBtn>();
  button->Init({}, hero);
  button->SetOverrideSkill(MakeRef<PlayerSkill>(row, 0, 1, 1), true);
  const auto text = made->GetComponentInChildren<Label>();
  const auto filling = made->transform().Find("Filling")->GetComponent<Image>();
  const Color white{1, 1, 1, 1}, red{1, 0, 0, 1};
  // Below zero the filling is measured against MinMp and not against the limit. -5 of -20 is a
  // quarter, just as 10 of 40 is, so both end at 0.2 + 0.25 * 0.4 = 0.3 once mapped to the range
  // from 0.2 to 0.6.
  hero->Attr->FinalAttr.MinMp = -20;
  const struct {
    Fp mp;
    bool isPressable;
    const char* text;
    float filling;
    Color color;
  } cases[] = {{10, false, "10", 0.3f, white},
               {Fp(39.5), false, "39", 0.595f, white},
               {40, true, "", 0, white},
               {-5, false, "-5", 0.3f, red},
               {0, false, "", 0.2f, white}};
  // At 39.5 the text is cut to 39, so it never reads 40 while the button is still locked, and the
  // filling is 0.2 + 0.9875 * 0.4 = 0.595. At the limit text and filling both vanish. Zero has no
  // text either, but its filling stays at the lower end, 0.2. A value below zero turns both red.
  for (const auto& c : cases) {
    hero->Attr->SetMP(c.mp, 1);
    button->UpdateCtrls();
    EXPECT_EQ(button->IsPressable(), c.isPressable) << c.text;
    EXPECT_EQ(text->text(), c.text);
    EXPECT_NEAR(filling->fillAmount(), c.filling, 1e-4f) << c.text;
    EXPECT_EQ(filling->color(), c.color) << c.text;
    EXPECT_EQ(text->color(), c.color) << c.text;
  }
}

TEST(SkillButtons, OfTheGuestFollowHisStick) {
  BattleBench battle;
  const auto hero = battle.Hero(0);
  hero->ExtParams = MakeRef<ParamSet>();
  const auto made =
      Bench::Make(R"({transform: {$type: "RectTransform"}, components: [{$type: "WidgetActorSpecSkills_morve"}],
    children: [{name: "ButtonSkill", transform: {$type: "RectTransform"}, components: [{$type: "BattleSkillBtn", SkType: "Skill1", AutoCallUpdate: true}]}]})");
  const auto widget = made->GetComponent<WidgetActorSpecSkills_morve>();
  const auto button = made->GetComponentInChildren<BattleSkillBtn>();
  // Three variants share the Skill1 group. With 10 MP the one without a limit can be used and the
  // two that take 40 cannot, so whether the button is pressable tells which kind the widget has
  // chosen.
  for (const auto& [action, limit] : {std::pair{"skill_N", ""}, {"skill_UN", "40"}, {"skill_A", "40"}}) {
    const auto row = SkillActivateFixedPointWrap::Create();
    row->SetAction(action);
    const auto slot = row->Mps().Add();
    slot->SetSlot(1);
    slot->SetLimit(limit);
    (*hero->SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Skill1)]->SkillList.push_back(
        MakeRef<PlayerSkill>(row, 0, 1, 1));
  }
  hero->Attr->SetMP(10, 1);
  widget->InitBindPlayer(0, hero);
  // Forces the stick's direction on the hero's input. The frames that follow let the widget react
  // and the button, which has AutoCallUpdate, refresh itself.
  const auto isReady = [&](Fp up) {
    hero->Input->ForceSetMoveDir({0, up});
    battle.Frame(2);
    return button->IsPressable();
  };
  EXPECT_TRUE(isReady(0));
  EXPECT_FALSE(isReady(1)) << "upwards it takes more";
  // A push of 0.7 still counts as no direction, otherwise skill_UN would lock the button. The
  // turning point lies somewhere between 0.7 and 1.
  EXPECT_TRUE(isReady(Fp(0.7)));
  EXPECT_TRUE(isReady(-1)) << "he has no other one downwards";
  // With style 1 even the resting stick leads to a variant that takes 40, which fits skill_A. The
  // parameter has to be set before RefreshUI.
  hero->ExtParams->Set("InputButtonStyle", 1);
  widget->RefreshUI();
  EXPECT_FALSE(isReady(0));
}

// Sets up two kinds of damage number, Normal and BeHit, for the tests below. The bench is declared
// before the tree, so it exists when the constructor builds the tree and is destroyed after that
// member. The frame in the constructor lets the root start before a test asks for
// DamageNumUIRoot::Cur.
class Numbers : public testing::Test {
 protected:
  Numbers() {
    made = Bench::Make(
        R"({transform: {$type: "RectTransform"}, components: [{$type: "DamageNumUIRoot", Normal: "@Normal", BeHit: "@BeHit"}], children: [)" +
        Kind("Normal", "MaxCount: 6, MergeDamageNumberMinInterval: 0.3") + "," + Kind("BeHit", "MaxCount: 6") + "]}");
    battle.Frame();
  }
  // Describes one kind together with the number it copies. The references use a path such as
  // "@Normal/Number" and not the bare name, since the other kind has a child called Number too.
  static std::string Kind(const std::string& name, const std::string& settings) {
    return "{name: \"" + name +
           R"(", transform: {$type: "RectTransform"}, components: [{$type: "DamageNumUICatogory", DuplicateFrom: "@)" +
           name + "/Number\", " + settings +
           R"(}], children: [{name: "Number", transform: {$type: "RectTransform"}, components: [{$type: "UINumberImage"}, {$type: "DamageNumUI", Num: "@)" +
           name + "/Number\"}]}]}";
  }
  // Joins the numbers of one kind in the order of the tree, where a newer one may stand before
  // older ones. Numbers that have run out don't turn up, so an empty text means that none is left.
  std::string Shown(const char* kind) const {
    std::string all;
    for (const auto& number : made->transform().Find(kind)->GetComponentsInChildren<DamageNumUI>())
      all += number->Num->Text() + " ";
    return all;
  }
  Ptr<DamageNumUICatogory> Normal() const { return DamageNumUIRoot::Cur()->Normal; }

  BattleBench battle;
  Ptr<GameObject> made;
};

TEST_F(Numbers, MergeAndReuseTheOldest) {
  const auto show = [&](float value, int32_t target, EAttrElementType element = EAttrElementType::None) {
    Normal()->ShowNumber(value, 1, 0, 0, false, target, element);
  };
  show(100, 7);
  battle.Frame(6);
  // Six frames at 60 a second are 0.1 s, less than the interval of 0.3, so this 50 joins the 100
  // on target 7. Another target or another element gets a number of its own. Halves go to the even
  // neighbour: 2.5 becomes 2 and 3.5 becomes 4.
  show(50, 7);
  show(2.5f, 8);
  show(3.5f, 7, EAttrElementType::Fire);
  EXPECT_EQ(Shown("Normal"), "150 2 4 ");
  // Half a second is too long for merging but shorter than the life of a number, so the 1 stands
  // beside the 150.
  battle.Frame(30);
  show(1, 7);
  EXPECT_EQ(Shown("Normal"), "1 150 2 4 ") << "too late to become one";
  battle.Frame(122);
  EXPECT_EQ(Shown("Normal"), "") << "they last for two seconds";
  // Eight numbers come at once where MaxCount allows six, so the 1 has to make room while the 8 is
  // shown. They carry target 0 and stay apart although no time passes between them; merged, they
  // would read 36.
  for (int i = 1; i <= 8; ++i) show(static_cast<float>(i), 0);
  const std::string left = Shown("Normal");
  EXPECT_EQ(left.find("1 "), left.npos) << left;
  EXPECT_NE(left.find("8 "), left.npos) << left;
}

TEST_F(Numbers, TellOfHits) {
  const auto hero = battle.Hero(0), monster = battle.Monster(3);
  // Results are taken with New and handed back with Recycle, so the root must be done with one
  // when ShowHitResult returns.
  const auto hit = [&](const Ptr<PlayerObj>& target, Fp physical, Fp elemental) {
    const Ref<ActorHitResult> result = ActorHitResult::New();
    result->Target = target;
    result->DamageDetail->PhsycalDamageTotal = physical;
    result->DamageDetail->ElementDamage = elemental;
    DamageNumUIRoot::Cur()->ShowHitResult(result);
    result->Recycle();
  };
  hit(hero, Fp(0.4), Fp(0.6));
  hit(hero, Fp(0.5), Fp(0.5));
  hit(monster, 12, 0);
  // Both hits on the hero add up to 1, yet one number comes out. That agrees with rounding the
  // parts one by one and leaving out zeros: 0.4 gives 0, 0.6 gives 1, and two halves give 0 twice.
  EXPECT_EQ(Shown("BeHit"), "1 ");
  EXPECT_EQ(Shown("Normal"), "12 ");
}

TEST(Gestures, BecomeCommands) {
  BattleBench battle;
  const auto commands = GameObject::Create("Commands")->AddComponent<CommandManager>();
  commands->Init();
  // Logs a press as "Attack+" and a release as "Attack-", one to a line, so the comparison covers
  // their order as well.
  commands->InputPressStateChanged.Add(
      [&](InputCmd command, bool isPressed, Vector2) { battle.Log(EnumName(command) + (isPressed ? "+" : "-")); });
  const auto pad = GameObject::Create("Pad")->AddComponent<BattleSkillGestureOmni>();
  // A drag counts from a length of 80: 79 is still a tap, 80 is a dash. The length matters and not
  // the single axis, since (-60, -60) is about 85 long and counts although neither part reaches
  // 80. Holding still for 20 frames remains an attack.
  const struct {
    Vector2 way;
    int frames;
    const char* commands;
  } cases[] = {{{}, 1, "Attack+\nAttack-\n"},  {{79, 0}, 1, "Attack+\nAttack-\n"},  {{80, 0}, 1, "Dash+\nDash-\n"},
               {{0, 90}, 1, "Jump+\nJump-\n"}, {{-60, -60}, 1, "Skill+\nSkill-\n"}, {{}, 20, "Attack+\nAttack-\n"}};
  for (const auto& c : cases) {
    battle.TakeLog();
    PointerEvent event;
    pad->OnPointerDown(event);
    if (c.way != Vector2()) {
      pad->OnBeginDrag(event);
      event.delta = c.way;
      pad->OnDrag(event);
    }
    battle.Frame(c.frames);
    // No frame follows the lift, so press and release must both have been sent when this call
    // returns.
    pad->OnPointerUp(event);
    EXPECT_EQ(battle.TakeLog(), c.commands) << c.way.x << " " << c.way.y;
  }
  commands->Uninit();
}

TEST(Previews, TakeTheirLookFromTables) {
  BattleBench battle;
  ActorPreviewData data;
  data.InitForHero(103501);
  EXPECT_EQ(data.ActorAnim->LogicName, "SampleHero");
  EXPECT_TRUE(data.CastShadow);
  EXPECT_EQ(data.Layer, LayerHelper::ESortingLayer::MidActor);
  const auto hero = battle.Hero(0);
  ActorPreviewData live;
  // The hero of the bench has the id 103501, so copying from the living player has to lead to the
  // material of that id.
  live.CopyFrom(hero);
  EXPECT_EQ(live.MaterialOverrideID, 103501);
  ActorPreviewData scripted;
  // Calls CopyFrom by name, as scripts do, with a table row first and a player next. The
  // argument's type has to select the right overload, and the second call must replace what the
  // first one wrote.
  CallMember(Any(&scripted), "CopyFrom", {RowToAny(Xlsx::MonsterConfig().Get(900001).Message())});
  EXPECT_EQ(scripted.MaterialOverrideID, 900001);
  CallMember(Any(&scripted), "CopyFrom", {Any(hero)});
  EXPECT_EQ(scripted.MaterialOverrideID, 103501);

  const auto control = GameObject::Create("Preview")->AddComponent<ActorPreviewControl>();
  control->PreviewData->InitForMonster(900001);
  // The name is set before the first frame, in which the control builds its visual. An unknown
  // animation must not leave the figure without one, for which -1 would stand.
  control->PreviewData->ActorAnim->AnimName = "somersault";
  battle.Frame();
  ASSERT_TRUE(control->Visual());
  EXPECT_NE(control->Visual()->GetCurrentAnimationDuration(), -1) << "it stands, since it knows no somersaults";
  // After a change of LogicName, Rebuild has to run. It finds no look for this name and must also
  // drop the visual it had before.
  control->PreviewData->ActorAnim->LogicName = "Nobody";
  control->Rebuild();
  EXPECT_FALSE(control->Visual());
}

// A canvas shows the mesh of a renderer that no camera sees.
TEST(Previews, BreatheInWindows) {
  BattleBench battle;
  const auto control = GameObject::Create("Preview")->AddComponent<ActorPreviewControl>();
  control->PreviewData->InitForHero(103501);
  // AutoUpdate lets the animation run on with the frames, and IsUIMesh has the figure drawn
  // through the UIMesh found below. Both are set before the first frame builds the visual.
  control->AutoUpdate = control->IsUIMesh = true;
  battle.Frame();
  const auto view = Cast<ActorVisualSkelda>(control->Visual());
  ASSERT_TRUE(view);
  EXPECT_FALSE(control->GetComponentInChildren<UIMesh>()->raycastTarget) << "what is below takes clicks";
  const auto height = [&] { return view->SkeletonAnim->skeleton()->FindBone("head")->worldY; };
  const float before = height();
  // 45 frames are three quarters of a second, in which the head sinks by more than 0.01. A frozen
  // skeleton would leave the bone where it was.
  battle.Frame(45);
  EXPECT_LT(height(), before - 0.01f);
}

}  // namespace
}  // namespace zarn
