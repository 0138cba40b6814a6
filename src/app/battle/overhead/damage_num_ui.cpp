/*
 * Floats damage and MP numbers over the battle, using objects made in advance. The root turns a
 * hit into calls on the category that suits it; the category absorbs a young number of the same
 * target, takes a waiting object or the oldest flying one, and starts it. The number then moves
 * itself along the category's curves and hands itself back when its time is over. A pooled number
 * is in one of the category's two lists at a time, and Take and Merge rely on the flying ones
 * being sorted by age.
 */
#include "app/battle/overhead/damage_num_ui.h"

#include <algorithm>
#include <random>

#include "app/battle/actor/actor_base.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_define.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/gauges/ui_number_image.h"
#include "engine/core/frame_time.h"
#include "engine/core/number.h"
#include "engine/core/random.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::UI::UIUtility;

// Hits must exceed this, so none of them is rounded to a "0": 0.5 itself would round to 0, while
// 0.6 shows as 1.
constexpr float leastShown = 0.5f;
const Color heldOffColor{0.62f, 0.66f, 0.74f, 1};

// A range of 0 or less gives no jitter; the distribution needs its lower bound not to exceed the
// upper.
float DrawWithin(float range) { return range > 0 ? std::uniform_real_distribution(-range, range)(engineRandom) : 0; }

}  // namespace

// ---- One number

void DamageNumUI::Awake() {
  if (Num) m_NumOriPos = Num->transform().localPosition();
  if (imBG) m_BGPicOriPos = imBG->transform().localPosition();
}

void DamageNumUI::InitAndStart(Ptr<DamageNumUICatogory> category, const std::string& text, float face, float x, float y,
                               float z, float externScale) {
  if (!category) return;
  m_Parent = category;
  // The object may have been tinted in its last use. Callers that want a tint set it after the
  // number has started.
  EnableTint = false;
  m_TimeEllaps = 0;
  m_Face = face;
  m_ExternScale = externScale;
  const Vector2 offset = category->WorldSpawnOffset, range = category->RamdonSpawnRange;
  const float jitterX = DrawWithin(range.x), jitterY = DrawWithin(range.y);
  // Only the fixed offset is mirrored: an offset of 0.5 with face -1 moves the number 0.5 to the
  // left, and the jitter is added as drawn.
  m_WorldPos = {x + offset.x * face + jitterX, y + offset.y + jitterY, z};
  if (Num) {
    Num->transform().SetLocalPosition(m_NumOriPos);
    Num->SetText(text);
  }
  if (imBG) imBG->transform().SetLocalPosition(m_BGPicOriPos);
}

void DamageNumUI::DoUpdateFlight() {
  const Ptr<Camera> camera = m_Parent && m_Parent->Root() ? m_Parent->Root()->CamCached() : nullptr;
  if (!camera) return;
  const DamageNumUICatogory& kind = *m_Parent;
  // The curves move the number in world space before it is projected, so it stays with its place
  // in the battle when the camera moves.
  const Vector3 place =
      m_WorldPos + Vector3(kind.OffsetXCurve.Evaluate(m_TimeEllaps) * m_Face, kind.OffsetYCurve.Evaluate(m_TimeEllaps), 0);
  transform().SetLocalPosition(Vector3(UIUtility::WorldToUIPos(camera, place, RectOf(kind)), 0));
  const float scale = kind.ScaleCurve.Evaluate(m_TimeEllaps) * m_ExternScale;
  transform().SetLocalScale({scale, scale, scale});
  const Color color = kind.ColorCurve.Evaluate(m_TimeEllaps);
  // The tint multiplies the gradient's colour, so a tint with alpha 1 leaves the fading intact.
  if (Num) Num->SetColor(EnableTint ? color * TintColor : color);
}

void DamageNumUI::LateUpdate() {
  if (!m_Parent) return;
  m_TimeEllaps += FrameTime::deltaTime;
  DoUpdateFlight();
  // Comes last, because the callback puts this object aside and switches it off.
  if (m_TimeEllaps > m_Parent->Duration) m_Parent->OnNumberEndCallBack(this);
}

// ---- Numbers of one kind

void DamageNumUICatogory::Awake() {
  m_Root = GetComponentInParent<DamageNumUIRoot>(true);
  m_maxCountReal = MaxCount;
  switch (static_cast<PerformanceOccasionLevel>(BattleDefine::GetPerformanceOccasionLevel())) {
    // Whole-number division: a MaxCount of 25 becomes 12 here and 16 in the next case.
    case PerformanceOccasionLevel::MobileLow: m_maxCountReal = MaxCount / 2; break;
    case PerformanceOccasionLevel::MobileHigh: m_maxCountReal = MaxCount * 2 / 3; break;
    default: break;
  }
  Parts::Show(DuplicateFrom, false);
}

void DamageNumUICatogory::Start() {
  // All objects are made here. Without a template both lists stay empty, and ShowNumber returns
  // null.
  for (int32_t i = 0; DuplicateFrom && i < m_maxCountReal; ++i) {
    const Ptr<GameObject> made = Instantiate(DuplicateFrom, &transform());
    made->transform().SetLocalPosition({});
    made->transform().SetLocalScale({1, 1, 1});
    if (const auto number = made->GetComponent<DamageNumUI>()) m_RecycleList.push_back(number);
  }
}

// The oldest one makes room when all fly.
Ptr<DamageNumUI> DamageNumUICatogory::Take() {
  List<Ptr<DamageNumUI>>& from = m_RecycleList.empty() ? m_ItemList : m_RecycleList;
  if (from.empty()) return {};
  const Ptr<DamageNumUI> number = from[0];
  from.erase(from.begin());
  // A number taken from the front of the flying list goes to its end as the youngest, which keeps
  // the list sorted.
  m_ItemList.push_back(number);
  number->gameObject().SetActive(true);
  return number;
}

void DamageNumUICatogory::PutAside(const Ptr<DamageNumUI>& number) {
  std::erase(m_ItemList, number);
  m_RecycleList.push_back(number);
  number->gameObject().SetActive(false);
}

void DamageNumUICatogory::OnNumberEndCallBack(Ptr<DamageNumUI> number) {
  // A number that no longer flies is ignored, or it would enter the waiting list twice.
  if (number && m_ItemList.Contains(number)) PutAside(number);
}

// What a young number of the same target and element shows, which goes.
float DamageNumUICatogory::Merge(int32_t targetUniqueId, EAttrElementType element) {
  // Target 0 means none, so numbers from ShowNumberSimple don't merge. The default interval of -1
  // turns merging off.
  if (targetUniqueId == 0 || MergeDamageNumberMinInterval <= 0) return 0;
  for (int32_t i = m_ItemList.Count(); i-- > 0;) {
    const Ptr<DamageNumUI> number = m_ItemList[i];
    // The search runs from the youngest, so those before the first one that is too old are at
    // least as old.
    if (number->TimeEllaps() > MergeDamageNumberMinInterval) break;
    if (number->HitRec.UniqueId != targetUniqueId || number->HitRec.Elem != element) continue;
    PutAside(number);
    return number->HitRec.Dam;
  }
  return 0;
}

Ptr<DamageNumUI> DamageNumUICatogory::ShowNumber(float value, float face, float x, float y, bool isBig,
                                                 int32_t targetUniqueId, EAttrElementType element) {
  // Merging before Take also frees an object. If 30 is showing and 12 follows in time, the 30 goes
  // and 42 appears; the sum is stored in HitRec, so a further 5 makes 47.
  value += Merge(targetUniqueId, element);
  const Ptr<DamageNumUI> number = Take();
  if (!number) return {};
  number->InitAndStart(this, UIUtility::GetCacheString(RoundHalfEven(value)) + Mark, face, x, y, 0,
                       isBig ? BigNumberScale : 1);
  number->HitRec = {targetUniqueId, element, value};
  // Places the reused object at once, or it would keep its last position until its next
  // LateUpdate.
  number->DoUpdateFlight();
  return number;
}

Ptr<DamageNumUI> DamageNumUICatogory::ShowNumberSimple(float value, float x, float y) {
  // Face 0 cancels the sideways offset and the x curve, leaving only the jitter.
  return ShowNumber(value, 0, x, y, false, 0, EAttrElementType::None);
}

// ---- All kinds

void DamageNumUIRoot::OnDestroy() {
  // Another root may have taken over in the meantime, and its entry must stay.
  if (s_Instance == this) s_Instance = nullptr;
}

Ptr<Camera> DamageNumUIRoot::CamCached() {
  // Asked for again until a camera is found, as there may be no director yet.
  if (!m_camCached && CameraDirector::Cur) m_camCached = CameraDirector::Cur->MainCamera();
  return m_camCached;
}

void DamageNumUIRoot::ShowHitResult(Ptr<ActorHitResult> hit) {
  if (!hit || !hit->Target) return;
  const ActorHitResultDamageDetail& damage = *hit->DamageDetail;
  const float physical = PvpDefine::GetFloatSafe(damage.PhsycalDamageTotal),
              elemental = PvpDefine::GetFloatSafe(damage.ElementDamage);
  const float face = PvpDefine::GetFloatSafe(hit->AttackFace);
  const auto show = [&](const Ptr<DamageNumUICatogory>& kind, float value, bool isBig, EAttrElementType element) {
    if (kind && value > leastShown)
      kind->ShowNumber(value, face, hit->HitEff.HitPos.x, hit->HitEff.HitPos.y, isBig, hit->Target->UniqueId, element);
  };
  if (hit->Target->Faction == static_cast<int32_t>(ActorFaction::Player)) {
    // A player gets one number, the larger part and not the sum: 30 physical and 12 elemental show
    // 30.
    return show(BeHit, std::max(physical, elemental), false, EAttrElementType::None);
  }
  // Without a Critical category, critical hits show as normal ones.
  const bool isCritical = hit->DamageType == ActorCriticalDamageType::Critical && Critical;
  show(isCritical ? Critical : Normal, physical, false, EAttrElementType::None);
  const auto& buffs = hit->Target->BuffMgr;
  const auto element = static_cast<size_t>(damage.ElementType);
  // Drawn in addition to the physical number, and larger when the target is weak to the element.
  // The element serves as index, so it must lie within ElementWeakness.
  show(Element, elemental, buffs && buffs->BuffAttr.ElementWeakness[element], damage.ElementType);
}

// A shield has taken it all: he has lost nothing.
void DamageNumUIRoot::ShowHeldOff(const ActorHitResult& hit) {
  // Calls the category directly, since a 0 would not pass the threshold in ShowHitResult.
  const Ptr<DamageNumUI> number = Normal ? Normal->ShowNumberSimple(0, hit.HitEff.HitPos.x, hit.HitEff.HitPos.y) : nullptr;
  if (!number) return;
  number->EnableTint = true;
  number->TintColor = heldOffColor;
}

void DamageNumUIRoot::ShowElementDamageSimple(float value, EAttrElementType, float x, float y) {
  if (Element) Element->ShowNumberSimple(value, x, y);
}

void DamageNumUIRoot::ShowMpAdd(int32_t amount, float x, float y, bool isSp, bool force) {
  // Shows nothing unless force is set.
  const Ptr<DamageNumUI> number = force && Mp ? Mp->ShowNumberSimple(static_cast<float>(amount), x, y) : nullptr;
  if (!number) return;
  number->EnableTint = true;
  number->TintColor = isSp ? SpColor : MpColor;
}

}  // namespace zarn
