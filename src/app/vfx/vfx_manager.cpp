/*
 * Hands out effect instances from groups kept by name, plays them and takes them back. A play
 * finds or loads the group, acquires a hub, places it, passes on its layer and then reactivates
 * it; UnbindEffect and RecycleFromGroup lead a hub back by its cached name. Separately, limiters
 * hold a countdown for each play reported to AddLimiter. Update runs these down, and the check
 * methods tell from them whether there is room. PlayEffect does not consult the limiters, so that
 * is up to whoever plays.
 */
#include "app/vfx/vfx_manager.h"

#include <bit>

#include "app/render/animation/interpolator_cleaner.h"
#include "app/render/material/vfx_effect_extension.h"
#include "app/render/pipeline/render_manager.h"
#include "app/vfx/tinter/batch_material_tinter.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/native/criteria.h"
#include "framework/time/clocks.h"
#include "math/support/pvp_define.h"

namespace zarn::Moxa::VFX {

using Asset::AssetHelper;

namespace {

std::string seeker;  // who plays the effect that is looked for, for the log

}  // namespace

// ---- Groups

Ref<EffectGroup> VFXManager::AcquireEffectGroup(const std::string& name, bool autoCreate) {
  // An empty name gets this shared group, which is not in m_groups, so callers need no case of
  // their own for it.
  static const Ref<EffectGroup> emptyGroup = MakeRef<EffectGroup>();
  if (name.empty()) return emptyGroup;
  if (const Ref<EffectGroup>* known = m_groups.Find(name)) return *known;
  // Lets callers ask for a group without setting off a load.
  if (!autoCreate) return nullptr;
  const auto group = MakeRef<EffectGroup>();
  group->Init(name, AssetHelper::LoadAsset<GameObject>(m_effectPath + name, group, nullptr, Asset::AssetLogType::None));
  if (!group->Asset()) Log(LogLevel::Error, "VFX", "There is no effect " + name + seeker);
  // Stored even if the asset was not found, so further plays of that name neither load nor log
  // again while the group is kept.
  m_groups[name] = group;
  return group;
}

bool VFXManager::HasEffectGroup(const std::string& name) const { return m_groups.Find(name) != nullptr; }

Ptr<VFXEffectHub> VFXManager::PrepareEffect(const std::string& name) { return AcquireEffectGroup(name)->Acquire(); }

// Groups that exist already win over the templates. As the asset was loaded elsewhere, it is
// retained for the new group here.
void VFXManager::AppendGroup(const OrderedMap<std::string, Ptr<GameObject>>& templates) {
  for (const auto& [name, asset] : templates) {
    if (HasEffectGroup(name)) continue;
    if (!asset) {
      Debug::LogTool::LogError("Preload", "effect gameObject is null. " + name);
      continue;
    }
    const auto group = MakeRef<EffectGroup>(name, asset);
    AssetHelper::RetainAsset(asset, group);
    m_groups[name] = group;
  }
}

// The map also records what is under way: the name goes in before the wait, with an empty pointer,
// so a second call for it returns at once. A failed load takes the name out again, which allows
// another try. The map is held by reference and must outlive the task.
Task<> VFXManager::PreloadEffectAsync(std::string name, OrderedMap<std::string, Ptr<GameObject>>& templates,
                                      Ptr<Object> retainer) {
  if (templates.contains(name)) co_return;
  const Ref<EffectGroup> group = AcquireEffectGroup(name, false);
  const Ptr<GameObject> known = group ? group->Asset() : nullptr;
  templates[name] = known;
  if (known) {
    AssetHelper::RetainAsset(known, retainer);
    co_return;
  }
  const Ptr<GameObject> loaded = co_await AssetHelper::LoadAssetAsync<GameObject>(m_effectPath + name, retainer);
  if (loaded) templates[name] = loaded;
  else templates.erase(name);
}

// ---- Playing

Ptr<VFXEffectHub> VFXManager::PlayEffect(const EffectPlayParam& param, float timeScale, float delay, VFXHubLOD lod) {
  // Set just for the case that the group has to be loaded, which is where the log message can
  // arise.
  if (param.target && !HasEffectGroup(param.name)) seeker = ", which " + param.target->gameObject().Path() + " plays";
  const Ptr<VFXEffectHub> hub = PrepareEffect(param.name);
  seeker.clear();
  if (!hub) return nullptr;
  // Without a delay the hub keeps the one it has.
  if (delay > 0) hub->m_delay = delay;
  PlayEffect(hub, param, timeScale, lod);
  // The hub is asked for again, as it may be gone after playing. An effect out of sight is cleared
  // at once, and the caller gets the same empty result as for a missing one.
  if (hub && IsOutOfSight(param, *hub)) {
    StopEffect(hub, true);
    return nullptr;
  }
  return hub;
}

// Online, what fills the screen is only for those who see where it comes from.
bool VFXManager::IsOutOfSight(const EffectPlayParam& param, VFXEffectHub& hub) const {
  constexpr int interface = static_cast<int>(LayerHelper::ObjectLayer::GUINormal);
  if (!PvpDefine::IsOnlineMode() || !param.target || param.target->gameObject().layer == interface) return false;
  const auto extension = hub.GetComponent<VFXEffectExtension>();
  const Ptr<Camera> camera = RenderManager::BattleCamera;
  return extension && extension->ScreenSpace && param.tag != "sceneEffect" && camera &&
         !PvpDefine::IsPointInCameraView(*camera, param.target->position());
}

// The hub is placed before it is reactivated, so that it does not start at the place of its last
// play. A plain EffectPlayParam carries no sorting, so it goes to MidActor with order 0.
void VFXManager::PlayEffect(Ptr<VFXEffectHub> hub, const EffectPlayParam& param, float timeScale, VFXHubLOD lod) {
  if (lod == byName) lod = GetLOD(hub);
  hub->PrepareTransform(param);
  const auto* sorted = dynamic_cast<const EffectPlayParamEx*>(&param);
  if (sorted != nullptr) OnPostProcessEffect(hub, *sorted, sorted->face, sorted->localRotation.z);
  else OnPostProcessEffect(hub, LayerInfo(LayerHelper::ESortingLayer::MidActor, 0), 0, 0);
  hub->Reactivate(param.localPosition, param.localRotation, param.localScale, param.target, param.bind, param.dontStop,
                  param.tag, param.face, timeScale, lod);
}

Ptr<VFXEffectHub> VFXManager::PlayEffectSimple(const std::string& name, Vector3 localPosition, Vector3 localRotation,
                                               Vector3 localScale, Ptr<Transform> target, bool bind, bool dontStop,
                                               const std::string& tag, LayerHelper::ESortingLayer sortingLayer,
                                               int32_t orderInLayer, int32_t face, float timeScale) {
  const Ptr<VFXEffectHub> hub = PrepareEffect(name);
  if (hub) {
    PlayEffectSimple(hub, localPosition, localRotation, localScale, target, bind, dontStop, tag, sortingLayer, orderInLayer,
                     face, timeScale);
  }
  return hub;
}

// The hub must exist here. Unlike PlayEffect, this neither looks up a level of detail by name nor
// tests whether the effect is in sight.
void VFXManager::PlayEffectSimple(Ptr<VFXEffectHub> hub, Vector3 localPosition, Vector3 localRotation, Vector3 localScale,
                                  Ptr<Transform> target, bool bind, bool dontStop, const std::string& tag,
                                  LayerHelper::ESortingLayer sortingLayer, int32_t orderInLayer, int32_t face,
                                  float timeScale) {
  hub->PrepareTransform(localPosition, localRotation, localScale, target, bind);
  OnPostProcessEffect(hub, LayerInfo(sortingLayer, orderInLayer), face, localRotation.z);
  hub->Reactivate(localPosition, localRotation, localScale, target, bind, dontStop, tag, face, timeScale);
}

// An empty hub is allowed, so callers can pass on what they have without a check.
bool VFXManager::StopEffect(Ptr<VFXEffectHub> hub, bool immediate, bool destroyOnlyEnd) {
  if (hub) hub->Stop(immediate, false, destroyOnlyEnd);
  return false;
}

void VFXManager::PauseEffect(Ptr<VFXEffectHub> hub, bool pause) {
  if (hub) hub->Pause(pause);
}

void VFXManager::SetEffectTimeScale(float scale, const std::string& tag) {
  for (const auto& [name, group] : m_groups) {
    // Holds the group while its hubs are called. The list is walked backwards and its count
    // checked again, as it may shrink meanwhile.
    const Ref<EffectGroup> kept = group;
    for (int i = kept->GetActiveList().Count() - 1; i >= 0; --i) {
      if (i >= kept->GetActiveList().Count()) continue;
      const Ptr<VFXEffectHub> hub = kept->GetActiveList()[i];
      if (hub && hub->gameObject().activeSelf() && hub->Param()->tag == tag) hub->SetTimeScale(scale);
    }
  }
}

// ---- Returning instances

void VFXManager::UnbindEffect(Ptr<VFXEffectHub> hub) {
  // The group is looked up without creating it, since taking an instance back must not load an
  // asset. If the group is gone, the hub moves to the recycle root and no longer hangs on its
  // target.
  if (!hub) return;
  if (const Ref<EffectGroup> group = AcquireEffectGroup(hub->NameCached, false)) group->Recycle(hub);
  else hub->transform().SetParent(m_recycleRoot);
}

bool VFXManager::RecycleFromGroup(Ptr<VFXEffectHub> hub) {
  const Ref<EffectGroup> group = AcquireEffectGroup(hub->NameCached, false);
  return group && group->Recycle(hub);
}

bool VFXManager::DestroyFromGroup(Ptr<VFXEffectHub> hub) {
  const Ref<EffectGroup> group = AcquireEffectGroup(hub->NameCached, false);
  return group && group->Remove(hub);
}

// Reaches hubs that are back in their group's inactive list but still switched on.
void VFXManager::ForceStopRecycles() {
  for (const auto& [name, group] : m_groups) {
    const List<Ptr<VFXEffectHub>> idle = group->GetInactiveList();  // those who are told of a stop may play others
    for (const Ptr<VFXEffectHub>& hub : idle) {
      if (hub && hub->isActiveAndEnabled()) hub->StopImpl(true, true, false);
    }
  }
}

void VFXManager::StopEffectsIn(const Ptr<zarn::Scene>& scene) {
  for (const auto& [name, group] : m_groups) {
    // A copy, since a stop can move hubs out of the active list during the loop.
    const List<Ptr<VFXEffectHub>> playing = group->GetActiveList();
    for (const Ptr<VFXEffectHub>& hub : playing) {
      const Ptr<Transform> target = hub ? hub->Param()->target : nullptr;
      if (target && target->gameObject().scene() == scene) hub->Stop(true);
    }
  }
}

// ---- How much is shown

VFXHubLOD VFXManager::GetLOD(const std::string& path) const {
  // The order of the tests matters: films get L0 even without render settings, and everything else
  // gets Max in that case. Case is ignored, so "Role/x" follows the role setting.
  const Ptr<ZarnRenderAsset> picture = ZarnRenderAsset::Current();
  if (StartsWithIgnoreCase(path, "movie/")) return VFXHubLOD::L0;
  if (!picture) return VFXHubLOD::Max;
  const ZarnRenderAsset::Settings& settings = *picture->settings;
  if (StartsWithIgnoreCase(path, "role/")) return settings.RoleEffectLevel;
  if (IsHitEffect(path)) return settings.HitEffectLevel;
  if (StartsWithIgnoreCase(path, "benediction/")) return settings.BenedictionEffectLevel;
  return settings.EffectLevel;
}
VFXHubLOD VFXManager::GetLOD(Ptr<VFXEffectHub> hub) const { return hub ? GetLOD(hub->NameCached) : VFXHubLOD::Max; }
bool VFXManager::IsHitEffect(const std::string& path) { return StartsWithIgnoreCase(path, "hit/"); }

// With a teammate level below Max, "hit/x" is hidden and "role/x" is shown at L0. If nothing is
// reduced, lod becomes byName, which PlayEffect resolves from the hub's name.
void VFXManager::GetLODForTeammate(const std::string& path, VFXHubLOD& lod, bool& hide) const {
  const Ptr<ZarnRenderAsset> picture = ZarnRenderAsset::Current();
  const bool areHidden = picture && picture->settings->PveTeammateEffectHide >= 1;
  const bool areWhole = !picture || picture->settings->PveTeammateEffectLevel == VFXHubLOD::Max;
  hide = areHidden || (!areWhole && IsHitEffect(path));
  lod = areHidden || !areWhole ? VFXHubLOD::L0 : byName;
}

// At L0 the third count of the platform's list applies, provided that the list is long enough.
// With no counts at all the result is 0.
uint32_t VFXManager::EffectLimiter::MaxCount() const {
  constexpr int simplest = 2;
  const auto usual = Conf.MaxCountPc();
  const auto ofPlatform = Criteria::MobileOptimize ? Conf.MaxCountMobile() : Conf.MaxCountPc();
  if (EffectLod == VFXHubLOD::L0 && ofPlatform.Count() > simplest) return ofPlatform[simplest];
  return usual.Count() > 0 ? usual[0] : 0;
}

// The chance that a play passes, not that it is refused. With a maximum of 10 it is 1 up to 10
// alive, then (15 - 11) / 10 = 0.4 at 11, 0.3 at 12 and 0 at 15. Beyond that it is negative, which
// no draw lies below.
float VFXManager::EffectLimiter::OverloadProbability() const {
  const auto alive = static_cast<float>(AliveEffect.Count());
  const auto most = static_cast<float>(MaxCount());
  if (alive <= most) return 1;
  constexpr float none = 1.5f;  // times as many
  return most > 0 ? (none * most - alive) / most : 0;
}

void VFXManager::AddLimiter(const std::string& effectName) {
  Ref<EffectLimiter>* limiter = EffectLimiters.Find(effectName);
  if (limiter == nullptr) {
    if (Xlsx::EffectLimiterConf().Count() == 0) return;  // nothing is limited
    const auto made = MakeRef<EffectLimiter>();
    // A name without a limiter of its own takes the first row of the table.
    made->Conf = Xlsx::EffectLimiterConf()[0];
    made->EffectLod = GetLOD(effectName);
    limiter = &(EffectLimiters[effectName] = made);
  }
  (*limiter)->AliveEffect.push_back((*limiter)->Conf.AliveTime());
  // Counted at once, so that CheckAllLimiterCount sees the play before the next Update counts
  // afresh.
  ++m_lastUpdateFxCountCached;
}

bool VFXManager::CheckGroupLimiter(const std::string& effectName) {
  const Ref<EffectLimiter>* limiter = EffectLimiters.Find(effectName);
  if (limiter == nullptr) return true;
  constexpr uint32_t one = 0x3F800000;
  // The upper 23 bits become the fraction of a float from 1 to below 2, and taking 1 away leaves 0
  // to below 1. For 0x80000000 that is 1.5 - 1 = 0.5.
  const float drawn = std::bit_cast<float>(one | limiterRnd >> 9) - 1;
  // A xorshift step for the next draw. The state must not be 0, as it would stay 0 for good.
  limiterRnd ^= limiterRnd << 13;
  limiterRnd ^= limiterRnd >> 17;
  limiterRnd ^= limiterRnd << 5;
  // The draw stays below 1, so a chance of 1 passes without fail, and a chance of 0 cannot pass,
  // as the comparison is strict.
  return (*limiter)->OverloadProbability() > drawn;
}

// Refusal by the limiter does not prevent a play; it gives up the oldest instance of the group
// instead.
void VFXManager::MakeRoomInGroup(const std::string& effectName) {
  const Ref<EffectGroup> group = CheckGroupLimiter(effectName) ? nullptr : AcquireEffectGroup(effectName, false);
  if (group) group->AutoRecycleOldest();
}

bool VFXManager::CheckAllLimiterCount() const {
  constexpr int32_t most = 10;
  return m_lastUpdateFxCountCached < most;
}

// Recounts over all limiters, replacing what AddLimiter has added since. A countdown at exactly 0
// is kept until the next update.
void VFXManager::Update() {
  const float passed = GameTime::deltaTime();
  m_lastUpdateFxCountCached = 0;
  for (const auto& [name, limiter] : EffectLimiters) {
    List<float>& alive = limiter->AliveEffect;
    for (float& left : alive) left -= passed;
    std::erase_if(alive, [](float left) { return left < 0; });
    m_lastUpdateFxCountCached += alive.Count();
  }
}

// ---- Life

void VFXManager::InitSingleton() {
  SingletonBehaviour::InitSingleton();
  // The handle is stored because the hook is given up through it in UninitSingleton.
  tweens = MainLoop::AddHook(FramePhase::Effects, 0,
                             [] { Tweens::AdvanceManual(FrameTime::deltaTime, FrameTime::unscaledDeltaTime); });
  for (const EffectLimiterConfRow& row : Xlsx::EffectLimiterConf().All()) {
    const auto limiter = MakeRef<EffectLimiter>();
    limiter->Conf = row;
    // Looked up once, when the limiter is made, and used by MaxCount from then on.
    limiter->EffectLod = GetLOD(row.Effect());
    EffectLimiters[row.Effect()] = limiter;
  }
}

void VFXManager::UninitSingleton() {
  // Goes first, so that no tween is advanced while the cache is being released.
  tweens = nullptr;
  ReleaseCache();
  SingletonBehaviour::UninitSingleton();
}

void VFXManager::ReleaseCache() {
  // Names are collected first, as erasing from the map would disturb the loop over it.
  List<std::string> unused;
  for (const auto& [name, group] : m_groups) {
    if (group->ReleaseCache()) unused.push_back(name);
  }
  for (const std::string& name : unused) m_groups.erase(name);
  BatchMaterialTinter::ClearDistinctMaterials();
  VFXInterpolator::InterpolatorCleaner::ClearReferenceCounterMap();
  EffectLimiters.clear();
  SingletonBehaviour::ReleaseCache();
}

}  // namespace zarn::Moxa::VFX
