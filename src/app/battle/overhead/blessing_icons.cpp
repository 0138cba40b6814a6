/*
 * Shows a hero's blessings as icons: five fixed slots for the trigger groups, then one icon for
 * each blessing of the ungrouped gradation. Each frame the list collects the statuses anew; if the
 * hero's triggers were modified since the last rebuild it refills all icons, otherwise it only
 * moves the bars of those in use. The list creates the icons and sets their Parent at once,
 * because they fetch sprites through its cache. Statuses without a table row are dropped while
 * collecting, and the later grouping and sorting count on that.
 */
#include "app/battle/overhead/blessing_icons.h"

#include <algorithm>

#include "app/battle/actor/actor_util.h"
#include "app/battle/map/vfx_utils.h"
#include "app/battle/overhead/status_values.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/widgets/prompter.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/xlsx/bless_conf.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/ui/graphics/ui_mesh.h"
#include "host/utility/trans_query.h"

namespace zarn {
namespace {

using Moxa::VFX::VFXEffectPlayer;

// Slots 0 to 4 belong to the trigger groups, and extras begin at index 5.
constexpr int32_t blessingPrompt = 4, groupCount = 5;
constexpr uint32_t ungrouped = 4;  // the gradation of blessings that stand alone

// Gives an empty row for an unknown blessing, which CollectBlessings uses as its test.
BlessConfRow RowOf(const ActorBuffUIShowStatus& status) {
  return Xlsx::BlessConf().Get(static_cast<uint32_t>(status.BlessID), XlsxReader::ErrType::Silent);
}

// The atlas "Fight" gives "UI/Atlas/Fight/Fight".
std::string AtlasPath(const std::string& atlas) { return "UI/Atlas/" + atlas + "/" + atlas; }

}  // namespace

// The key is the sprite's name alone. The atlas path matters only at the first request, so a name
// must mean the same picture in each atlas used with one list.
Ref<Sprite> IconSprites::Get(const std::string& atlasPath, const std::string& sprite, const Ptr<Object>& list) {
  const auto known = sprites.find(sprite);
  if (known != sprites.end()) return known->second;
  return sprites[sprite] = Ref<Sprite>(Moxa::Asset::AssetHelper::LoadSubAsset<Sprite>(atlasPath, sprite, list));
}

// ---- One icon

void BattleUIPlayerBuffIcon::Awake() {
  // The type to look for follows from the member passed in, so a member's type and the child's
  // component have to agree.
  const auto find = [this]<class T>(Ptr<T>& part, const char* name) { part = TransQuery::Query<T>(&transform(), name); };
  find(BG, "BG");
  find(Prompt, "Prompter");
  find(Prog, "Prog");
  find(ProgBG, "ProgBG");
  find(HiProg, "HiProg");
  find(TriggerGroup, "TriggerGroup");
  find(GradationImg, "GradationImg");
  find(Gray, "Gray");
  find(DisabledImg, "Disabled");
  find(TextCount, "TextCount");
  find(FXReady, "FX_Refresh");
}

void BattleUIPlayerBuffIcon::ShowTotalRefresh(const ActorBuffUIShowStatus* status,
                                              const List<ActorBuffUIShowStatus>& buffs) {
  // Undoes Hide, which shrinks the icon to nothing.
  transform().SetLocalScale({1, 1, 1});
  Buffs = buffs;
  BuffId = status != nullptr ? status->BlessID : 0;
  Parts::Show(TriggerGroup, status == nullptr);
  if (status != nullptr) ShowBlessing(*status);
  else ShowEmptyGroup();
}

// Draws the parts that stay the same until the next rebuild, then leaves bars, count and disabled
// mark to RefreshByFrame. Parent must be set.
void BattleUIPlayerBuffIcon::ShowBlessing(const ActorBuffUIShowStatus& status) {
  if (BG) BG->SetSprite(Parent->GetSprite(AtlasPath(QualityAtlas), Format(QualitySprite, status.DisplayQuality)));
  const BlessConfRow row = RowOf(status);
  const bool hasRank = row && row.Gradation() != ungrouped;
  Parts::Show(GradationImg, hasRank);
  if (hasRank) {
    // The rank picture follows the number of blessings gathered here: three give
    // "ImgTacticsrRank3", while a single one gives no sprite and so switches the image off.
    SetPicture(GradationImg, Buffs.Count() >= 2
                                 ? Parent->GetSprite(AtlasPath(GradationAtlas), Format(GradationSprite, Buffs.Count()))
                                 : nullptr);
  }
  // The prompter gets all blessings behind the icon with their own Quality, not the DisplayQuality
  // that colours the background.
  Json::Elements blessings;
  for (const ActorBuffUIShowStatus& buff : Buffs)
    blessings.push_back(Json::Object({{"id", buff.BlessID}, {"quality", buff.Quality}}));
  if (Prompt) Prompt->InitPrompter(blessingPrompt, Json::List(std::move(blessings)).Write());
  SetPicture(ProgBG, Parent->GetSprite(BattleUIPlayerBuffIconList::GetAtlasByBlessId(status.BlessID), status.Icon));
  // Keeps a rebuild from playing the ready effect; RefreshByFrame then stores the real state for
  // the next frame.
  m_lastFrameReady = true;
  RefreshByFrame(status);
}

void BattleUIPlayerBuffIcon::ShowEmptyGroup() {
  const auto group = static_cast<int32_t>(m_triggerGroup);
  // With id 0 the quality field carries the number of the trigger group.
  if (Prompt) Prompt->InitPrompter(blessingPrompt, Json::List({Json::Object({{"id", 0}, {"quality", group}})}).Write());
  SetPicture(ProgBG, nullptr);
  if (BG) BG->SetSprite(Parent->GetSprite(AtlasPath(QualityAtlas), Format(QualitySprite, 0)));
  if (TriggerGroup) TriggerGroup->SetSprite(Parent->GetSprite(AtlasPath("PlayerDetail"), Format("ImgTrigger{0}", group)));
  for (const Ptr<Image>& bar : {Prog, HiProg, Gray}) Parts::Fill(bar, 0);
  Parts::Write(TextCount, "");
  Parts::Show(DisabledImg, false);
  Parts::Show(GradationImg, false);
  // Matches neither 0 nor 1, so the next blessing in this slot sets the disabled mark afresh.
  m_lastInActive = -1;
}

void BattleUIPlayerBuffIcon::SetPicture(const Ptr<Image>& image, const Ref<Sprite>& sprite) const {
  if (!image) return;
  image->SetSprite(sprite);
  image->SetEnabled(static_cast<bool>(sprite));  // without one it would be a rectangle
  if (sprite && !PresetSpriteSize) image->SetNativeSize();
}

// The bars fill up while time passes.
void BattleUIPlayerBuffIcon::RefreshByFrame(const ActorBuffUIShowStatus& status) {
  const float highlight = StatusValues::Remaining(status.HilightCDRemain, status.HilightCDMax);
  // The highlight goes first: while it runs, the cooldown counts as 0. A highlight with 0.25
  // remaining fills HiProg to 0.75 and leaves Prog and Gray empty.
  const float cooldown = highlight > 0 ? 0 : StatusValues::Remaining(status.CDRemain, status.CDMax);
  Parts::Fill(HiProg, highlight > 0 ? 1 - highlight : 0);
  Parts::Fill(Prog, cooldown > 0 ? 1 - cooldown : 0);
  Parts::Fill(Gray, cooldown > 0 ? 1 : 0);
  Parts::Write(TextCount, status.DisplayCount);
  if (m_lastInActive != static_cast<int32_t>(status.Disabled)) {
    m_lastInActive = status.Disabled;
    Parts::Show(DisabledImg, status.Disabled);
  }
  const bool isReady = status.CDRemain <= 0 && status.HilightCDRemain <= 0;
  // Plays only on the step from waiting to ready, not in each frame that is ready.
  if (isReady && !m_lastFrameReady) PlayReady();
  m_lastFrameReady = isReady;
}

// Plays the effect and puts the blessing's current picture on its "icon" mesh, so ProgBG must
// already have its sprite.
void BattleUIPlayerBuffIcon::PlayReady() {
  if (!FXReady) return;
  FXReady->PlayEffectOnce();
  const auto effect = FXReady->Effect();
  const auto mesh = effect ? TransQuery::Query<UIMesh>(&effect->transform(), "icon") : nullptr;
  if (mesh && ProgBG && ProgBG->sprite()) VFXUtils::SetSpriteToMeshMaterial(ProgBG->sprite(), mesh->material());
}

// ---- The list

void BattleUIPlayerBuffIconList::Awake() {
  if (!List) List = TransQuery::Query<Moxa::UI::UIList>(&transform(), "IconList");
  if (!List) return;
  // The group icons must exist before anything indexes slots 0 to 4. Without a List none are made,
  // and the refreshing methods return before touching them.
  expandIconCount(groupCount);
  Parts::Write(TextCount, "0");
  for (int32_t slot = 0; slot < groupCount; ++slot) {
    icons[slot]->SetTriggerGroup(GroupAt(slot));
    icons[slot]->Hide();  // until it has something to show
  }
}

// Maps slots to groups 1 to 5. By default they run backwards, slot 0 being group 5 and slot 4
// group 1; with ReverseBaseGroupPos slot 0 is group 1.
EPlayerTriggerGroup BattleUIPlayerBuffIconList::GroupAt(int32_t slot) const {
  return static_cast<EPlayerTriggerGroup>(ReverseBaseGroupPos ? slot + 1 : groupCount - slot);
}

void BattleUIPlayerBuffIconList::SetPlayer(Ptr<PlayerObj> player) {
  if (player != hero) m_lastTotalUpdateTime = -1;  // the icons are another's, however long this one has had his blessings
  hero = player;
}

// Rebuilds at once instead of waiting for Update, which does nothing for a list with StaticalUI
// set. With a null player the old icons stay.
void BattleUIPlayerBuffIconList::SetPlayerAndRefresh(Ptr<PlayerObj> player) {
  hero = player;
  if (!hero || !List) return;
  CollectBlessings();
  totalRefresh();
}

// Without those that the tables don't know.
void BattleUIPlayerBuffIconList::CollectBlessings() {
  m_BuffStatus.clear();
  ActorUtil::GetBlessIconsForDisplay(hero, m_BuffStatus);
  std::erase_if(m_BuffStatus, [](const ActorBuffUIShowStatus& status) { return !RowOf(status); });
}

void BattleUIPlayerBuffIconList::Update() {
  if (!hero || !hero->TriggerMgr || StaticalUI) return;
  CollectBlessings();
  Parts::Write(TextCount, std::to_string(m_BuffStatus.Count()));
  if (!List) return;
  const float modified = hero->TriggerMgr->LastTriggerModifyTime;
  // After SetPlayer has reset the remembered time to -1, a modification time of 0 is already
  // enough for a rebuild.
  if (m_lastTotalUpdateTime >= modified) return RefreshBars();
  m_lastTotalUpdateTime = modified;
  // Has to happen before totalRefresh, since it looks for a status that the icons don't hold yet.
  // The count must have grown too, so swapping one blessing for another plays nothing.
  const auto added = std::ranges::find_if(m_BuffStatus, [this](const auto& status) { return FindIndexById(status.Id) < 0; });
  const int32_t addedId = GetBlessCount() < m_BuffStatus.Count() && added != m_BuffStatus.end() ? added->Id : 0;
  totalRefresh();
  if (addedId > 0) PlayAdded(addedId);
}

void BattleUIPlayerBuffIconList::PlayAdded(int32_t triggerId) {
  // Looked up after the rebuild, because the blessing may have landed in any slot.
  const int32_t index = FindIndexById(triggerId);
  const auto effect = index >= 0 ? TransQuery::Query<VFXEffectPlayer>(&icons[index]->transform(), "FX_Add") : nullptr;
  if (effect) effect->PlayEffectOnce();
}

void BattleUIPlayerBuffIconList::RefreshBars() {
  for (const Ptr<BattleUIPlayerBuffIcon>& icon : icons) {
    if (icon->BuffId == 0) continue;
    // A blessing that is no longer collected leaves its bars as they are until the next rebuild.
    const auto status = std::ranges::find(m_BuffStatus, icon->BuffId, &ActorBuffUIShowStatus::BlessID);
    if (status != m_BuffStatus.end()) icon->RefreshByFrame(*status);
  }
}

void BattleUIPlayerBuffIconList::totalRefresh() {
  for (int32_t slot = 0; slot < groupCount; ++slot) {
    ShowGroup(*icons[slot], GroupAt(slot));
    icons[slot]->gameObject().SetActive(!HideEmptyGroups || icons[slot]->BuffId != 0);
  }
  ShowExtras();
}

// All blessings of a faction show as the lowest one, with the picture of the highest one.
void BattleUIPlayerBuffIconList::ShowGroup(BattleUIPlayerBuffIcon& icon, EPlayerTriggerGroup group) {
  // The first blessing found in the group decides the faction; the loop below then gathers that
  // faction from the whole list.
  const auto first = std::ranges::find_if(m_BuffStatus, [group](const ActorBuffUIShowStatus& status) {
    return static_cast<EPlayerTriggerGroup>(RowOf(status).TriggerGroup()) == group;
  });
  if (first == m_BuffStatus.end()) return icon.ShowTotalRefresh(nullptr, {});
  const uint32_t faction = RowOf(*first).Faction();
  // The qualified name is needed because the member List hides the type.
  zarn::List<ActorBuffUIShowStatus> blessings;
  for (const ActorBuffUIShowStatus& status : m_BuffStatus) {
    const BlessConfRow row = RowOf(status);
    if (row.Faction() == faction && row.Gradation() != ungrouped) blessings.push_back(status);
  }
  // Happens when the first one found stands alone and its faction has no ranked blessing.
  if (blessings.empty()) return icon.ShowTotalRefresh(nullptr, {});
  // Gradations 3, 1, 2 become 1, 2, 3: the icon stands for the first and borrows icon and quality
  // from the third. Equal gradations keep the order in which they were collected.
  std::ranges::stable_sort(blessings, {}, [](const ActorBuffUIShowStatus& status) { return RowOf(status).Gradation(); });
  // Changes the local copy only; m_BuffStatus keeps the blessing's own picture.
  blessings[0].Icon = blessings.back().Icon;
  blessings[0].DisplayQuality = blessings.back().DisplayQuality;
  icon.ShowTotalRefresh(&blessings[0], blessings);
}

void BattleUIPlayerBuffIconList::ShowExtras() {
  zarn::List<ActorBuffUIShowStatus> extras;
  for (const ActorBuffUIShowStatus& status : m_BuffStatus) {
    if (RowOf(status).Gradation() == ungrouped) extras.push_back(status);
  }
  // Three extras need 5 + 3 = 8 icons. The number never shrinks, so surplus icons are switched off
  // below and used again later.
  expandIconCount(groupCount + extras.Count());
  for (int32_t i = groupCount; i < icons.Count(); ++i) {
    const int32_t extra = i - groupCount;
    const bool isUsed = extra < extras.Count();
    icons[i]->gameObject().SetActive(isUsed);
    if (!isUsed) {
      // Cleared so that FindIndexById and GetBlessCount no longer see old blessings, and
      // RefreshBars skips the icon.
      icons[i]->Buffs.clear();
      icons[i]->BuffId = 0;
      continue;
    }
    // Extras with the same BlessID are handed over together, so the icon's prompt and rank picture
    // cover them all.
    zarn::List<ActorBuffUIShowStatus> same;
    for (const ActorBuffUIShowStatus& status : extras) {
      if (status.BlessID == extras[extra].BlessID) same.push_back(status);
    }
    icons[i]->ShowTotalRefresh(&extras[extra], same);
  }
}

// Callers must have checked List, which is dereferenced here.
void BattleUIPlayerBuffIconList::expandIconCount(int32_t count) {
  const int32_t before = icons.Count();
  while (icons.Count() < count) {
    icons.push_back(Parts::AppendTo<BattleUIPlayerBuffIcon>(*List));
    // Set before the icon is first drawn, since it uses Parent without a test.
    icons.back()->Parent = this;
  }
  if (icons.Count() > before) Reposition();
}

void BattleUIPlayerBuffIconList::Reposition() {
  if (PosControlByLayoutGroup || !List) return;
  // At least 1, as it divides below.
  const int32_t perLine = std::max(IconPerLine, 1);
  const Transform& parent = List->transform();
  for (int32_t i = 0; i + 1 < parent.childCount(); ++i) {
    const int32_t line = i / perLine, column = i % perLine;
    const auto place = Cast<RectTransform>(parent.GetChild(i + 1));  // behind the template
    const float x = GridX * static_cast<float>(column) + AdvanceX + (line % 2 == 1 ? AdvanceXEvenLine : 0);
    if (place) place->SetAnchoredPosition({x, GridY * static_cast<float>(line)});
  }
}

// The first series picks the atlas: series 3 gives "UI/Atlas/IconBless_M_3/IconBless_M_3". A
// blessing without a row or series uses "IconBless_M".
std::string BattleUIPlayerBuffIconList::GetAtlasByBlessId(int32_t blessId) {
  const BlessConfRow row = Xlsx::BlessConf().Get(static_cast<uint32_t>(blessId));
  return AtlasPath(row && row.Series().Count() > 0 ? Format("IconBless_M_{0}", row.Series()[0]) : "IconBless_M");
}

// Compares the status Id, not the BlessID that BuffId holds, and searches all blessings gathered
// behind an icon.
int32_t BattleUIPlayerBuffIconList::FindIndexById(int32_t triggerId) const {
  for (int32_t i = 0; i < icons.Count(); ++i) {
    const auto& buffs = icons[i]->Buffs;
    if (std::ranges::find(buffs, triggerId, &ActorBuffUIShowStatus::Id) != buffs.end()) return i;
  }
  return -1;
}

int32_t BattleUIPlayerBuffIconList::GetBlessCount() const {
  int32_t count = 0;
  for (const auto& icon : icons) count += icon->Buffs.Count();
  return count;
}

}  // namespace zarn
