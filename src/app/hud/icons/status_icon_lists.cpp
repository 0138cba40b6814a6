/*
 * Shows lists of status icons, one kind for talents and one for attributes bought in battle. The
 * common Refresh lets the virtual Collect fill the statuses, adds icons where they are too few and
 * gives each visible icon its status. An icon handles cooldown, count and disabled state in the
 * shared base and leaves its picture and its prompt to ShowPicture and Explain. The list needs a
 * hero and a UIList before Refresh does anything.
 */
#include "app/hud/icons/status_icon_lists.h"

#include "app/battle/actor/actor_util.h"
#include "app/battle/overhead/status_values.h"
#include "app/battle/player/player_obj.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/widgets/prompter.h"
#include "engine/core/json.h"
#include "host/utility/trans_query.h"

namespace zarn {
namespace {

using Moxa::Asset::AssetHelper;

constexpr int32_t talentPrompt = 2, triggerPrompt = 7;

}  // namespace

// ---- Icons

void SimpleStatusIcon::Awake() {
  const auto find = [this]<class T>(Ptr<T>& part, const char* name) { part = TransQuery::Query<T>(&transform(), name); };
  const auto findObject = [this](Ptr<GameObject>& part, const char* name) {
    // A part that is not found leaves its field unchanged.
    if (const Ptr<Transform> found = TransQuery::QueryTransform(&transform(), name)) part = &found->gameObject();
  };
  find(Prompt, "Prompter");
  findObject(Detail, "Detail");
  findObject(Disabled, "Disabled");
  find(Prog, "Prog");
  find(ProgBG, "ProgBG");
  find(HiProg, "HiProg");
  find(Text, "Text");
  find(TextCount, "TextCount");
}

void SimpleStatusIcon::ShowTotalRefresh(const ActorBuffUIShowStatus& status) {
  Parts::Show(Detail, true);
  transform().SetLocalScale({1, 1, 1});
  m_Id = status.Id;
  // Checked here, so the versions of Explain below use Prompt without a check of their own.
  if (Prompt) Explain(status);
  ShowPicture(status);
  Parts::Show(Text, status.Disabled);
  if (ProgBG) ProgBG->SetAllDirty();
  // Ends with the frame part, so bars, count and disabled state fit the new status at once.
  RefreshByFrame(status);
}

void SimpleStatusIcon::RefreshByFrame(const ActorBuffUIShowStatus& status) {
  const float highlight = StatusValues::Remaining(status.HilightCDRemain, status.HilightCDMax);
  Parts::Fill(HiProg, highlight);
  // The highlight takes precedence: while it runs, the cooldown bar is empty. Afterwards the bar
  // shows the share of the cooldown that remains.
  Parts::Fill(Prog, highlight > 0 ? 0 : StatusValues::Remaining(status.CDRemain, status.CDMax));
  Parts::Write(TextCount, status.DisplayCount);
  // Past this point only when the flag differs from the one kept, which spares switching the
  // object each time. Anything that has to run on every call belongs above.
  if (m_lastInActive == static_cast<int32_t>(status.Disabled)) return;
  m_lastInActive = status.Disabled;
  Parts::Show(Disabled, status.Disabled);
}

void SimpleStatusIcon::SetEmpty() { Parts::Show(Detail, false); }

void SimpleStatusIcon::OnClick() {
  // Reports m_Id, the status's own Id, not the BlessID that a talent's prompt receives.
  if (Parent) Parent->OnClick(m_Id);
}

void BattleUITalentIcon::Awake() {
  // The override replaces the base version, so without this call the prompt, the bars and the
  // texts would not be looked up.
  SimpleStatusIcon::Awake();
  BG = TransQuery::Query<Image>(&transform(), "BG");
  Quality = TransQuery::Query<Image>(&transform(), "Quality");
}

void BattleUITalentIcon::ShowPicture(const ActorBuffUIShowStatus& status) {
  // Only the talent list offers this GetSprite. Under another kind of parent, or none, the cast
  // fails and the pictures stay as they are.
  const auto list = Cast<BattleUITalentIconList>(Parent);
  if (!list) return;
  if (BG) BG->SetSprite(list->GetSprite("IconTalent", status.Icon));
  // The frame is chosen by number: quality 3 asks the "Fight" atlas for "ImgTalentQuility_3".
  if (Quality) Quality->SetSprite(list->GetSprite("Fight", "ImgTalentQuility_" + std::to_string(status.Quality)));
}

void BattleUITalentIcon::Explain(const ActorBuffUIShowStatus& status) {
  Prompt->InitPrompter(talentPrompt, Json::Object({{"id", status.BlessID}, {"quality", status.Quality}}).Write());
}

void BattleUIBoughtAttrToResIcon::Awake() {
  SimpleStatusIcon::Awake();
  // A RawImage, unlike the talent's BG, because it takes a whole texture and not a sprite from an
  // atlas.
  BG = TransQuery::Query<RawImage>(&transform(), "BG");
  Quality = TransQuery::Query<Image>(&transform(), "Quality");
}

void BattleUIBoughtAttrToResIcon::ShowPicture(const ActorBuffUIShowStatus& status) {
  // Asks the loader at each full refresh, with the status's icon as the last part of the path.
  if (BG) BG->SetTexture(Ref<Texture>(AssetHelper::LoadAsset<Texture>("UI/Texture/BattleShop/" + status.Icon, Parent)));
}

void BattleUIBoughtAttrToResIcon::Explain(const ActorBuffUIShowStatus& status) {
  // A snapshot of the status: RefreshByFrame does not renew it, so the remaining times in the
  // prompt are those of the last full refresh. Enums are written as plain numbers.
  Prompt->InitPrompter(triggerPrompt, Json::Object({{"Id", status.Id},
                                                    {"Source", static_cast<int32_t>(status.Source)},
                                                    {"Icon", status.Icon},
                                                    {"HilightCDRemain", status.HilightCDRemain},
                                                    {"HilightCDMax", status.HilightCDMax},
                                                    {"CDRemain", status.CDRemain},
                                                    {"CDMax", status.CDMax},
                                                    {"Disabled", status.Disabled},
                                                    {"DisplayCount", status.DisplayCount},
                                                    {"DisplayCountInt", status.DisplayCountInt},
                                                    {"CurrentEffect", status.CurrentEffect},
                                                    {"BlessID", status.BlessID},
                                                    {"Quality", status.Quality},
                                                    {"DisplayQuality", status.DisplayQuality},
                                                    {"PlaceIndex", static_cast<int32_t>(status.PlaceIndex)},
                                                    {"OverrideMpCostFromStrategy", status.OverrideMpCostFromStrategy},
                                                    {"ActionID", status.ActionID}})
                                          .Write());
}

// ---- Lists

void SimpleStatusIconList::Awake() {
  List = GetComponentInChildren<Moxa::UI::UIList>(true);
  if (List) List->Duplicate(0);
  TextCount = TransQuery::Query<Label>(&transform(), "TextCount");
  // Keeps the template's text from showing before the first Refresh.
  Parts::Write(TextCount, "");
}

void SimpleStatusIconList::Refresh() {
  if (!hero || !List) return;
  // Emptied first, so nothing from the last pass remains when Collect fills it.
  m_BuffStatus.clear();
  Collect(m_BuffStatus);
  const int32_t count = m_BuffStatus.Count();
  // Icons are kept for later use: with 5 icons and 3 statuses, the last two are only hidden.
  while (icons.Count() < count) {
    icons.push_back(Parts::AppendTo<SimpleStatusIcon>(*List));
    // Needed before ShowTotalRefresh, since ShowPicture and OnClick go through Parent.
    icons.back()->Parent = this;
  }
  // Stores the new count and rewrites the text only when it differs from the old one.
  if (std::exchange(m_lastCount, count) != count) Parts::Write(TextCount, std::to_string(count));
  for (int32_t i = 0; i < icons.Count(); ++i) {
    Parts::Show(icons[i], i < count);
    // Each visible icon gets the full setup, as a status may have moved to another icon since the
    // last pass.
    if (i < count) icons[i]->ShowTotalRefresh(m_BuffStatus[i]);
  }
}

void BattleUITalentIconList::Collect(zarn::List<ActorBuffUIShowStatus>& status) {
  ActorUtil::GetTalentIconsForDisplay(hero, status);
}

Ref<Sprite> BattleUITalentIconList::GetSprite(const std::string& atlas, const std::string& sprite) {
  // The atlas name serves as folder and file: "Fight" gives "UI/Atlas/Fight/Fight".
  return m_spriteCache.Get("UI/Atlas/" + atlas + "/" + atlas, sprite, this);
}

void BattleUIBoughtAttrToResIconList::Collect(zarn::List<ActorBuffUIShowStatus>& status) {
  ActorUtil::GetAttrToResIconsForDisplay(hero, status);
}

}  // namespace zarn
