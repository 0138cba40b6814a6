/*
 * Shows a hero's potentials as icons with a bar for the cooldown or for the MP gathered. Each
 * frame the list builds its entries anew from ListParams, then either sets up every icon through
 * ShowAll or only moves the bars through RefreshByFrame. The full setup works out the costs, first
 * and second, which the frame updates then rely on. Icons reach the hero and the sprites through
 * Parent, so it must be set before an icon is shown.
 */
#include "app/hud/icons/potential_icons.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/overhead/status_values.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/widgets/prompter.h"
#include "config/xlsx/actor_action_conf.h"
#include "config/xlsx/base_actor_potential_conf.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "host/utility/trans_query.h"
#include "math/support/param_set.h"

namespace zarn {
namespace {

using Moxa::UI::UIExtensions;

constexpr int32_t potentialPrompt = 1, costSpSlot = 3;
// From this ratio on, a bar counts as full.
constexpr float allFilled = 0.999999f;

Color Rgb(int red, int green, int blue) {
  return {static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255, 1};
}

}  // namespace

// ---- One icon

void BattleUIPotentialIcon::Awake() {
  const auto find = [this]<class T>(Ptr<T>& part, const char* name) { part = TransQuery::Query<T>(&transform(), name); };
  const auto findObject = [this](Ptr<GameObject>& part, const char* name) {
    // Leaves the field as it was when nothing has that name, whereas find stores whatever the
    // query returns.
    if (const Ptr<Transform> found = TransQuery::QueryTransform(&transform(), name)) part = &found->gameObject();
  };
  find(ProgBG, "ProgBG");
  find(BG, "BG");
  find(Prompt, "Prompter");
  find(Prog, "Prog");
  find(Gray, "Gray");
  find(HiProg, "HiProg");
  find(Text, "Text");
  find(TextCount, "TextCount");
  find(TextMpHead, "TextMpHead");
  find(TextMp, "TextMp");
  find(Prog2A, "Prog2A");
  find(Prog2B, "Prog2B");
  find(GroupNum, "GroupNum");
  findObject(Detail, "Detail");
  findObject(MpTextPanel, "MpTextPanel");
  findObject(MpTextPanel2, "MpTextPanel2");
  findObject(PlProg1, "PlProg");
  findObject(PlProg2, "PlProg2");
  Parts::Show(MpTextPanel, false);
  Parts::Show(MpTextPanel2, false);
  Parts::Show(PlProg1, true);
  Parts::Show(PlProg2, false);
}

// Sets what stays the same between full refreshes and ends with the part that changes by frame.
// The order matters: the colour comes before the marks and the tint that use it, and the costs
// before the choice of the MP text.
void BattleUIPotentialIcon::ShowTotalRefresh(const ActorBuffUIShowStatus& status) {
  Parts::Show(Detail, true);
  // Undoes the scale that Hide sets.
  transform().SetLocalScale({1, 1, 1});
  BuffId = status.BlessID;
  iconColor = IsTestPotential ? Rgb(96, 225, 126) : Color(1, 1, 1, 1);
  // Without a battle, the potential counts as the player's own.
  const bool isOwn = !BattleBase::Cur || BattleBase::Cur->PlayerSelf == Parent->Player();
  if (Prompt) {
    Prompt->InitPrompter(potentialPrompt,
                         Json::Object({{"id", status.BlessID}, {"self", isOwn}, {"actionId", status.ActionID}}).Write());
  }
  if (BG && !status.Icon.empty()) BG->SetSprite(Parent->GetSprite(status.Icon));
  Parts::Show(Text, status.Disabled);
  ShowMarks(status.DisplayCountInt);
  autoGetCostMpData(status);
  // RefreshByFrame leaves the tint alone during a highlight, so the plain colour has to be set
  // here.
  ShowTint(false);
  if (first.slot == costSpSlot || second.slot == costSpSlot) SetMpTextFormat(true, ActorDefine::SpText());
  else m_mpShowPanel = false;
  RefreshByFrame(status);
}

void BattleUIPotentialIcon::ShowMarks(int32_t count) {
  if (!GroupNum) return;
  UIExtensions::ReserveChildren(GroupNum, {}, count);
  // Paints only the child at index count - 1: for 3 marks, index 2. The check keeps the index
  // within the existing children.
  if (count > 0 && count <= GroupNum->childCount())
    Parts::Paint(GroupNum->GetChild(count - 1)->GetComponent<Image>(), iconColor);
}

void BattleUIPotentialIcon::SetMpTextFormat(bool isShown, const std::string& head) {
  m_mpShowPanel = isShown;
  if (isShown) Parts::Write(TextMpHead, head);
}

void BattleUIPotentialIcon::SetEmpty() { Parts::Show(Detail, false); }

void BattleUIPotentialIcon::OnClick() {
  if (Parent) Parent->OnClick(BuffId);
}

// ---- What it costs

void BattleUIPotentialIcon::autoGetCostMpData(const ActorBuffUIShowStatus& status) {
  // Costs of the potential shown before must not remain. Slot 0 in both makes the icon show its
  // cooldown.
  first = second = {};
  if (!Parent->Player()) return;
  if (status.OverrideMpCostFromStrategy) TakeCostOfTrigger(status.BlessID);
  else TakeCostOfSkill(status.BlessID);
}

void BattleUIPotentialIcon::TakeCostOfTrigger(int32_t blessId) {
  const auto& triggers = Parent->Player()->TriggerMgr;
  // Potential 120 searches the trigger range from 1201 to 1205.
  const Ref<PlayerTriggerNode> node = triggers->FindTriggerByIdxRange(blessId * 10 + 1, blessId * 10 + 5, true, false);
  if (!node) return;
  const auto read = [&](const char* name) {
    const int32_t value = node->ParamSet ? node->ParamSet->GetI(name) : 0;
    // A 0 in ParamSet counts as not set, and ExtData is asked instead; with neither, the value is
    // 0.
    return value == 0 && node->ExtData ? node->ExtData->GetI(name) : value;
  };
  first = {read("costslot"), static_cast<float>(read("cost"))};
}

void BattleUIPotentialIcon::TakeCostOfSkill(int32_t blessId) {
  BaseActorPotentialConfRow row;
  const Ptr<PlayerObj> player = Parent->Player();
  // Leaves both slots at 0, and so the cooldown on show, when the row is missing or its IconCdHide
  // is set.
  if (!Xlsx::BaseActorPotentialConf().TryGet(static_cast<uint32_t>(blessId), row) || row.IconCdHide() != 0) return;
  const Ref<PlayerSkill> skill = PlayerSkillUtility::FindSkillByPotential(static_cast<uint32_t>(blessId), player);
  if (!skill) return;
  const auto& costs = skill->MpLimitCaches;
  if (costs.Count() >= 1) first.slot = costs[0].Slot;
  if (costs.Count() >= 2) second.slot = costs[1].Slot;
  const float allSp = PvpDefine::GetFloatSafe(player->Attr->GetMPMax(costSpSlot));
  // When slot 3 comes first, its goal is the full maximum, and second keeps its default amount.
  // Otherwise first takes the skill's limit and second the maximum of slot 3: slots 1 and 3, a
  // limit of 60 and a maximum of 100 give {1, 60} and {3, 100}.
  if (first.slot == costSpSlot) {
    first.amount = allSp;
  } else {
    first.amount = PvpDefine::GetFloatSafe(skill->MpLimitCached());
    second.amount = allSp;
  }
}

// Without a player or attributes the answer is 0, which can also mean an empty slot.
float BattleUIPotentialIcon::MpOf(const Cost& cost) const {
  const Ptr<PlayerObj> player = Parent->Player();
  return player && player->Attr ? PvpDefine::GetFloatSafe(player->Attr->GetMP(cost.slot)) : 0;
}

// ---- The frame

void BattleUIPotentialIcon::RefreshByFrame(const ActorBuffUIShowStatus& status) {
  const float highlight = StatusValues::Remaining(status.HilightCDRemain, status.HilightCDMax);
  Parts::Fill(HiProg, highlight);
  Parts::Write(TextCount, status.DisplayCount);
  // A running highlight has the icon to itself: the other bars are emptied, and layout and tint
  // stay as they were.
  if (highlight > 0) {
    for (const Ptr<Image>& bar : {Prog, Gray, Prog2A, Prog2B}) Parts::Fill(bar, 0);
    return;
  }
  Parts::Show(PlProg1, second.slot == 0);
  Parts::Show(PlProg2, second.slot != 0);
  if (second.slot == 0) ShowOneBar(status);
  else ShowTwoBars();
}

// White, or by its colour below 0
void BattleUIPotentialIcon::ShowBar(const Ptr<Image>& bar, float ratio) {
  if (!bar) return;
  // The length ignores the sign and the colour tells it: -0.3 fills 0.3 of the bar in
  // MpNegativeColor.
  bar->SetFillAmount(std::abs(ratio));
  bar->SetColor(ratio >= 0 ? Color(1, 1, 1, 1) : MpNegativeColor);
}

void BattleUIPotentialIcon::ShowOneBar(const ActorBuffUIShowStatus& status) {
  // Slot 0 means no MP cost, so the cooldown drives the bar instead.
  const bool costsMp = first.slot >= 1;
  const float mp = costsMp ? MpOf(first) : 0, cooldown = StatusValues::Remaining(status.CDRemain, status.CDMax);
  const bool isWaiting = costsMp ? mp < first.amount : cooldown > 0;
  // The bar grows as the wait ends: with 0.25 of the cooldown left, it is 0.75 full.
  float ratio = cooldown > 0 ? 1 - cooldown : 0;
  // Without an amount to reach, only MP below 0 shows, on a scale of 100: -20 gives -0.2, and 30
  // gives 0.
  if (costsMp) ratio = first.amount > 0 ? mp / first.amount : std::min(mp / 100, 0.0f);
  // A full bar is emptied, since there is nothing left to wait for.
  ShowBar(Prog, ratio >= allFilled ? 0 : ratio);
  Parts::Fill(Gray, isWaiting ? 1 : 0);
  const bool hasNumber = costsMp && m_mpShowPanel && isWaiting;
  Parts::Show(MpTextPanel, hasNumber);
  Parts::Show(MpTextPanel2, false);
  // Rounded down, so that 59.9 of 60 does not read as 60 while the icon still waits.
  if (hasNumber) Parts::Write(TextMp, std::to_string(Floor(mp)));
  ShowTint(m_mpShowPanel && mp >= first.amount);
}

void BattleUIPotentialIcon::ShowTwoBars() {
  const auto ratio = [](float mp, float amount) { return amount > 0 ? mp / amount : 0; };
  const float one = MpOf(first), other = MpOf(second);
  // A first cost of 0 or less is met whatever the MP; the second has to be reached.
  const bool isCovered = (one >= first.amount || first.amount <= 0) && other >= second.amount;
  const float ratioOne = ratio(one, first.amount), ratioOther = ratio(other, second.amount);
  // Both bars empty together, and only when both costs are met or nearly so. With 60 of 60 and 50
  // of 100, they stay at 1 and 0.5.
  const bool isFull = isCovered || (ratioOne >= allFilled && ratioOther >= allFilled);
  ShowBar(Prog2A, isFull ? 0 : ratioOne);
  ShowBar(Prog2B, isFull ? 0 : ratioOther);
  Parts::Fill(Gray, one < first.amount || other < second.amount ? 1 : 0);
  ShowTint(isCovered);
  Parts::Show(MpTextPanel, false);
  Parts::Show(MpTextPanel2, !isCovered);
}

void BattleUIPotentialIcon::ShowTint(bool isCovered) {
  const Color color = isCovered ? Rgb(223, 114, 178) : iconColor;
  Parts::Paint(BG, color);
  Parts::Paint(ProgBG, color);
}

// ---- The list

void BattleUIPotentialIconOrderList::Awake() {
  List = GetComponentInChildren<Moxa::UI::UIList>(true);
  if (!List) return;
  List->Duplicate(0);
  // Entries put into ListParams before Awake are dropped here.
  ListParams.clear();
}

int32_t BattleUIPotentialIconOrderList::ActorBaseId() const { return hero ? hero->BaseID() : 0; }

void BattleUIPotentialIconOrderList::SetPlayerAndRefresh(Ptr<PlayerObj> player) {
  hero = player;
  Refresh(true);
}

void BattleUIPotentialIconOrderList::Update() {
  // With StaticalUI set, the list changes only through calls to Refresh from elsewhere.
  if (!hero || !hero->TriggerMgr || StaticalUI) return;
  const float modified = hero->TriggerMgr->LastTriggerModifyTime;
  // A full refresh is due only when the triggers were modified after the last one seen here.
  const bool isFull = m_lastTotalUpdateTime < modified;
  if (isFull) m_lastTotalUpdateTime = modified;
  Refresh(isFull);
  // Stored after Refresh, which compares the old count with the new one to notice an added
  // potential.
  m_lastCount = m_BuffStatus.Count();
}

void BattleUIPotentialIconOrderList::Refresh(bool full) {
  if (!hero || !List) return;
  // The name depends on the hero, and GetSprite builds its path from it, so it has to be current
  // before ShowAll.
  if (full || m_AtlasNameCached.empty()) m_AtlasNameCached = "IconPotential" + std::to_string(ActorBaseId());
  CollectEntries();
  // Has to run before ShowAll: a new potential is one whose id no icon carries yet, and ShowAll
  // hands out the ids.
  const int32_t added = full && m_lastCount < ListParams.Count() ? FindNew() : 0;
  const auto shown = std::ranges::count_if(icons, [](const auto& icon) { return icon->gameObject().activeSelf(); });
  // Equal counts also guarantee that icons[i] exists for each entry in the loop below. Another
  // potential at an unchanged count appears only with a full refresh.
  if (full || shown != m_BuffStatus.Count()) {
    ShowAll();
  } else {
    for (int32_t i = 0; i < m_BuffStatus.Count(); ++i) icons[i]->RefreshByFrame(m_BuffStatus[i].status);
  }
  // Can still be -1, as CollectEntries may have left the new potential out; then no effect plays.
  const int32_t index = added != 0 ? FindIndexByBlessId(added) : -1;
  const auto effect =
      index >= 0 ? TransQuery::Query<Moxa::VFX::VFXEffectPlayer>(&icons[index]->transform(), "FX_Add") : nullptr;
  if (effect) effect->PlayEffectOnce();
}

// What has no picture is left out.
void BattleUIPotentialIconOrderList::CollectEntries() {
  m_BuffStatus.clear();
  for (const auto& param : ListParams) {
    if (!param) continue;
    ActorBuffUIShowStatus status;
    ActorUtil::GetOnePotentialForDisplay(hero, param->TriggerId, status);
    // Set after the call above, so the number from the script wins.
    status.DisplayCountInt = param->Num;
    ActorActionConfRow action;
    status.ActionID = param->ActionId;
    if (param->ActionId != 0 && Xlsx::ActorActionConf().TryGet(static_cast<uint32_t>(param->ActionId), action)) {
      status.Icon = ActionIcon(action.OverrideIconId());
    }
    if (!status.Icon.empty()) m_BuffStatus.push_back({status, param});
  }
}

const std::string& BattleUIPotentialIconOrderList::ActionIcon(uint32_t iconId) {
  // References to elements of an unordered_map survive later insertions, so the returned string
  // stays valid while the cache keeps it.
  std::string& icon = actionIconCache[iconId];
  if (icon.empty()) icon = "PotentialAT_" + std::to_string(iconId);
  return icon;
}

int32_t BattleUIPotentialIconOrderList::FindNew() const {
  // Gives the first new one only; when several arrive together, one effect plays.
  const auto found = std::ranges::find_if(
      ListParams, [this](const auto& param) { return param && FindIndexByBlessId(param->PotentialId) < 0; });
  return found != ListParams.end() ? (*found)->PotentialId : 0;
}

void BattleUIPotentialIconOrderList::ShowAll() {
  // Icons are added but not removed: surplus ones are hidden below and used again later.
  while (icons.Count() < m_BuffStatus.Count()) {
    icons.push_back(Parts::AppendTo<BattleUIPotentialIcon>(*List));
    icons.back()->Parent = this;
  }
  for (int32_t i = 0; i < icons.Count(); ++i) {
    const bool isShown = i < m_BuffStatus.Count();
    Parts::Show(icons[i], isShown);
    if (!isShown) {
      // Clears the old id, or FindIndexByBlessId would still find it on a hidden icon.
      icons[i]->BuffId = 0;
      continue;
    }
    // Both flags come before ShowTotalRefresh, which picks the icon's colour by IsTestPotential.
    icons[i]->IsUltraSkill = m_BuffStatus[i].param->IsUltra > 0;
    icons[i]->IsTestPotential = m_BuffStatus[i].param->IsTestPotential;
    icons[i]->ShowTotalRefresh(m_BuffStatus[i].status);
  }
}

Ref<Sprite> BattleUIPotentialIconOrderList::GetSprite(const std::string& sprite) {
  // Folder and atlas share a name: hero 12 gives "UI/Atlas/IconPotential12/IconPotential12".
  return m_spriteCache.Get("UI/Atlas/" + m_AtlasNameCached + "/" + m_AtlasNameCached, sprite, this);
}

int32_t BattleUIPotentialIconOrderList::FindIndexByBlessId(int32_t id) const {
  const auto found = std::ranges::find(icons, id, &BattleUIPotentialIcon::BuffId);
  return found != icons.end() ? static_cast<int32_t>(found - icons.begin()) : -1;
}

}  // namespace zarn
