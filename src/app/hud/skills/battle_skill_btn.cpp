/*
 * Shows which skill each group would use next, its MP and whether it can be pressed. The list's
 * Init sorts the buttons below it into slots by group and ties them to the player's skill chains.
 * Its LateUpdate then calls UpdateCtrls on them, while a button with AutoCallUpdate does that for
 * itself. UpdateCtrls settles isPressable from MP and cooldown before it draws, and keeps the MP
 * and readiness of the last frame to notice changes. SwitchUltra comes after the buttons, since it
 * reads the isPressable they have just found.
 */
#include "app/hud/skills/battle_skill_btn.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/map/vfx_utils.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/widgets/prompter.h"
#include "app/ui/widgets/ui_children_switcher.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/live_fields_impl.h"
#include "config/xlsx/base_actor_potential_conf.h"
#include "config/xlsx/st_trigger.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "engine/core/number.h"
#include "engine/ui/graphics/ui_mesh.h"
#include "host/utility/trans_query.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr int32_t skillPrompt = 3;

// Below this nobody sees it pass.
constexpr Fp leastCooldownShown = 1;

// Attr and SkillMgr are used without further checks below, so the entry points ask this first.
bool IsUsable(const Ptr<PlayerObj>& player) { return player && player->Attr && player->SkillMgr; }
bool MayShow(const BattleSkillBtn& button) { return button.ShowType == BattleSkillBtnShowType::ShowIfValid; }

}  // namespace

void BattleSkillBtn::Init(Ptr<BattleSkillBtnList>, Ptr<PlayerObj> player) {
  m_player = player;
  m_skillChain = IsUsable(player) ? (*player->SkillMgr)[static_cast<int32_t>(SkType)] : nullptr;
  // Forgetting the last skill makes the next UpdateCtrls load the pictures again, even for the
  // same skill.
  m_LastSkill = nullptr;
  isPressable = false;
  // Counts as ready before the first frame, so a player who starts with full MP doesn't set off
  // the ready effect.
  m_lastFrameMpReady = true;
  // Far above usual MP: a first reading of 40 is a change of -959, which plays no growth effect
  // but does get the text written.
  m_lastMp = 999;
  if (!m_skillChain) return;
  gameObject().SetActive(m_skillChain->Count() > 0 && MayShow(*this));
  m_mpMaxCached = FindMpMax();
}

void BattleSkillBtn::SetOverrideSkill(Ref<PlayerSkill> skill, bool refreshMpMax) {
  m_OverrideSkillFromExtern = skill;
  // Without the flag, or when the override is taken away, the cached maximum stays as it is.
  if (skill && refreshMpMax) m_mpMaxCached = PvpDefine::GetFloatSafe(skill->MpLimitCached());
}

Ref<PlayerSkill> BattleSkillBtn::ShownSkill() const {
  if (m_OverrideSkillFromExtern) return m_OverrideSkillFromExtern;
  return m_skillChain ? m_skillChain->NextSkillPredict : nullptr;
}

// Later sources win: 100, then the maximum of the skill's MP slot, then the limit of the
// potential's skill. If no such skill is found, the value before it stands.
float BattleSkillBtn::FindMpMax() const {
  float mp = 100;
  const Ref<PlayerSkill> skill = ShownSkill();
  const int32_t slot = PlayerSkillUtility::GetSkillFirstMpSlot(skill ? skill->SkillActivate : nullptr);
  if (slot >= 1) mp = PvpDefine::GetFloatSafe(m_player->Attr->GetMPMax(slot));
  if (CalcMpMaxWithPotentialOrderId >= 1) TryFindPotentialMp(mp);
  return mp;
}

// The first skill that needs no potential, or one of this order.
bool BattleSkillBtn::TryFindPotentialMp(float& mp) const {
  List<uint32_t> triggers;
  for (const BaseActorPotentialConfRow& row : Xlsx::BaseActorPotentialConf()) {
    const auto orders = row.OrderId();
    const bool hasOrder = std::ranges::find(orders, static_cast<uint32_t>(CalcMpMaxWithPotentialOrderId)) != orders.end();
    if (row.ActorId() == static_cast<uint32_t>(m_player->BaseID()) && hasOrder && row.HasTriggerInfo()) {
      // The last digit is cut off to match the ids that skills ask for: 12031 becomes 1203.
      triggers.push_back(row.TriggerInfo().Id() / 10);
    }
  }
  for (const Ref<PlayerSkill>& skill : m_skillChain->SkillList) {
    if (!skill->SkillActivate) continue;
    const auto required = skill->SkillActivate->ReqTriggerId();
    // Only the first required trigger is compared. A skill that requires none is taken at once, so
    // the order in the chain matters.
    if (required.Count() > 0 && !triggers.Contains(static_cast<uint32_t>(required[0]))) continue;
    mp = PvpDefine::GetFloatSafe(skill->MpLimitCached());
    return true;
  }
  return false;
}

void BattleSkillBtn::LateUpdate() {
  if (AutoCallUpdate) UpdateCtrls();
}

void BattleSkillBtn::UpdateCtrls() {
  if (!IsUsable(m_player)) return;
  const Ref<PlayerSkill> skill = ShownSkill();
  Mp mp;
  if (skill) {
    const int32_t slot = PlayerSkillUtility::GetSkillFirstMpSlot(skill->SkillActivate);
    mp.now = PvpDefine::GetFloatSafe(m_player->Attr->GetMP(slot));
    mp.isLimited = skill->MpLimitValid();
  }
  if (ShowMP) Parts::Show(GoMP, mp.isLimited);
  // Pictures and prompt are loaded only when the skill changes, not in every frame.
  if (skill != m_LastSkill) ShowSkill(skill);
  if (!skill) {
    if (SwitchState) SwitchState->SetState(4);
    return;
  }
  // With a maximum of 100, 80 MP is short and blocks the button. A skill without an MP limit is
  // never short, but never counts as ready either.
  const bool isShort = mp.isLimited && mp.now < m_mpMaxCached;
  isPressable = !isShort && !IsCooling();
  mp.isReady = mp.isLimited && !isShort;
  mp.isNegative = m_player->Attr->FinalAttr.MinMp < Fp::Zero && mp.now < 0;
  // Hands over the MP of the last frame and stores the new one in the same step. Effects and text
  // both need the difference.
  mp.before = std::exchange(m_lastMp, mp.now);
  ShowState(mp);
  PlayMpEffects(mp);
  ShowMpValues(mp);
}

void BattleSkillBtn::ShowSkill(const Ref<PlayerSkill>& skill) {
  // Kept even when there is no skill, so one that comes back later is drawn again.
  m_LastSkill = skill;
  if (!skill) return;
  showIcon(*skill, RoundHalfEven(PvpDefine::GetFloatSafe(skill->Level)));
  if (Prompt && AutoRefreshPrompt) Prompt->InitPrompter(skillPrompt, skill->GetJson());
}

void BattleSkillBtn::showIcon(const PlayerSkill& skill, int32_t quality) {
  const auto pictures = skill.SkillActivate->Icon();
  for (const IconAndIndex& icon : Icon) {
    // An image whose index the skill has no picture for is skipped and keeps its old one.
    if (!icon.Icon || icon.Index < 0 || icon.Index >= pictures.Count()) continue;
    const auto picture = pictures[icon.Index];
    Parts::Picture(icon.Icon,
                   Ref<Sprite>(Moxa::Asset::AssetHelper::LoadSubAsset<Sprite>(picture->Atlas(), picture->Sprite(), this)));
  }
  if (Quality) Parts::Picture(Quality, Parts::SpriteOf("Fight", "ImgSkillQuality_" + std::to_string(quality), this));
}

bool BattleSkillBtn::IsCooling() const {
  // Short cooldowns don't block: with a total of 0.8 the button stays pressable whatever remains.
  return m_skillChain && m_skillChain->CoolDownRemain > Fp::Zero && m_skillChain->CoolDownTotal > leastCooldownShown;
}

void BattleSkillBtn::ShowState(const Mp& mp) const {
  // Not pressable beats pressed, and pressed beats full MP, so holding a button that is cooling
  // still shows 3. State 2 is left for skills without an MP limit.
  if (SwitchState) SwitchState->SetState(!isPressable ? 3 : IsPressing() ? 1 : mp.isReady ? 0 : 2);
}

void BattleSkillBtn::PlayMpEffects(const Mp& mp) {
  // Stored before any return, so readiness is followed even when no effect is set.
  const bool wasReady = std::exchange(m_lastFrameMpReady, mp.isReady);
  // Judged by the gain in one frame: at a threshold of 1, going from 40 to 41.5 plays it, while a
  // slow 0.2 doesn't.
  if (!mp.isReady && mp.now - mp.before >= FxMpGrowDeltaThreshold) Parts::Restart(FXMpGrow);
  if (!FXMpReady || !mp.isReady || wasReady || Icon.empty()) return;
  FXMpReady->RestartEffect();
  const auto effect = FXMpReady->Effect();
  const auto mesh = effect ? TransQuery::Query<UIMesh>(&effect->transform(), "icon") : nullptr;
  // Puts the button's first picture into the effect, so that it shows the current skill.
  if (mesh && Icon[0].Icon) VFXUtils::SetSpriteToMeshMaterial(Icon[0].Icon->sprite(), mesh->material());
}

void BattleSkillBtn::ShowMpValues(const Mp& mp) {
  // Below zero the bar measures the debt: -20 of a lowest -50 fills 0.4, since both signs cancel
  // out. A whole of 0 gives an empty bar instead of a division by zero.
  const float whole = mp.isNegative ? PvpDefine::GetFloatSafe(m_player->Attr->FinalAttr.MinMp) : m_mpMaxCached;
  const float ratio = whole != 0 ? std::clamp(mp.now / whole, 0.0f, 1.0f) : 0;
  for (const FilledImageAndRange& image : ImageMP) {
    if (!Parts::IsSeen(image.MPIcon)) continue;
    // For a range of 0.1 to 0.9, a ratio of 0.4 fills 0.42.
    const float fill = image.RemapMin + ratio * (image.RemapMax - image.RemapMin);
    image.MPIcon->SetFillAmount(mp.isReady ? 0 : fill);
    image.MPIcon->SetColor(mp.isNegative ? image.NegetiveColor : image.PositiveColor);
  }
  // The text is left alone while MP hardly moves, which saves rewriting it in every frame.
  if (ImageMP.empty() || !Parts::IsSeen(TextMp) || std::abs(mp.now - mp.before) <= 0.01f) return;
  // Rounded down, so 39.9 shows as 39 and never promises MP that isn't there yet.
  const int32_t shown = Floor(mp.now);
  TextMp->SetColor(mp.isNegative ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1});
  Parts::Write(TextMp, mp.isReady || shown == 0 ? "" : std::to_string(shown));
}

// ---- The list

void BattleSkillBtnList::Init(Ptr<PlayerObj> player) {
  if (!player) return;
  m_player = player;
  // One slot for each group; those without a button stay null, which is why the loops test for it.
  SkillBtns.resize(static_cast<size_t>(PlayerSkillGroup::Count));
  // Inactive buttons are included, as hidden ones must be found too.
  for (const Ptr<BattleSkillBtn>& button : GetComponentsInChildren<BattleSkillBtn>(true)) {
    const auto slot = static_cast<size_t>(button->SkType);
    // A negative group turns into a huge number here, so this one test covers both ends. Of two
    // buttons with the same group, the later one keeps the slot.
    if (slot >= SkillBtns.size()) continue;
    SkillBtns[slot] = button;
    button->Init({}, player);
  }
  // Has to follow the buttons' own Init, which also switches them on or off.
  RefreshInputBlockState();
}

void BattleSkillBtnList::RefreshInputBlockState() {
  const auto input = m_player ? Cast<PlayerInput>(Ptr<IInput>(m_player->Input)) : nullptr;
  if (!input || !AutoActiveByInputBlockState) return;
  for (const Ptr<BattleSkillBtn>& button : SkillBtns) {
    if (button) button->gameObject().SetActive(!input->IsInputCmdBlock(button->InputCmd) && MayShow(*button));
  }
}

Ptr<BattleSkillBtn> BattleSkillBtnList::FindBySkillType(PlayerSkillGroup group) const {
  const auto found =
      std::ranges::find_if(SkillBtns, [group](const auto& button) { return button && button->SkType == group; });
  return found != SkillBtns.end() ? *found : nullptr;
}

Ptr<BattleSkillBtn> BattleSkillBtnList::operator[](int32_t index) const {
  return index >= 0 && index < SkillBtns.Count() ? SkillBtns[index] : nullptr;
}

void BattleSkillBtnList::Update() {
  // The request is used up only once there is a player; until then it waits. Several marks before
  // that make one rebuild.
  if (m_player && std::exchange(m_ForceRebuild, false)) Init(m_player);
}

void BattleSkillBtnList::LateUpdate() {
  if (!IsUsable(m_player)) return;
  for (const Ptr<BattleSkillBtn>& button : SkillBtns) {
    if (button) button->UpdateCtrls();
  }
  SwitchUltra();
}

// Some heroes have one place for both.
void BattleSkillBtnList::SwitchUltra() {
  using Method = BattleSkillBtnListAutoSwitchMethod;
  const Ptr<BattleSkillBtn> ultra = (*this)[static_cast<int32_t>(PlayerSkillGroup::Ultra)];
  const Ptr<BattleSkillBtn> skill = (*this)[static_cast<int32_t>(PlayerSkillGroup::Skill1)];
  if (!ultra) return;
  if (m_player->SkillButtonSwitch == Method::None) {
    const Ptr<PlayerSkillChain> chain = (*m_player->SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Ultra)];
    Parts::Show(ultra, chain && chain->Count() > 0 && MayShow(*ultra));
  } else if (m_player->SkillButtonSwitch == Method::UltraReplaceSkill && skill) {
    // Ultra takes the place while it can be pressed, and the skill has it otherwise. The list
    // updates hidden buttons as well, so a hidden ultra still notices when it becomes pressable
    // and returns.
    Parts::Show(ultra, ultra->IsPressable() && MayShow(*ultra));
    Parts::Show(skill, !ultra->IsPressable() && MayShow(*skill));
  }
}

}  // namespace zarn
