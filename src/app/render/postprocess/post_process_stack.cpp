/*
 * Draws a list of effects over a picture in one of two ways. In layer mode the active effects run
 * one after the other, each reading what the last successful one wrote. In uber mode the effects
 * that support it switch on their parts of one material, and a single pass draws them all. If
 * neither way draws anything, the source is copied, so the destination is filled in any case.
 * Enabled stacks also sit in a common map, from which the current one is picked.
 */
#include "app/render/postprocess/post_process_stack.h"

#include <map>

#include "app/render/animation/interpolator_set.h"
#include "app/render/pipeline/command_buffer_extensions.h"
#include "app/render/pipeline/shader_id.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "engine/scene/game_object.h"

namespace zarn {

namespace {

const PropertyId SwapRtId = PropertyToID("_PostProcess");

// The enabled ones by priority.
std::map<int32_t, Ptr<PostProcessStack>>& Stacks() {
  // Built on first use, so it exists however early a stack asks for it.
  static std::map<int32_t, Ptr<PostProcessStack>> stacks;
  return stacks;
}

IUberPostProcessComponent* AsUber(const Ref<PostProcessBase>& effect) {
  return effect ? dynamic_cast<IUberPostProcessComponent*>(effect.Get()) : nullptr;
}

template <class Fits> Ref<PostProcessEntry> FindFirst(const List<Ref<PostProcessEntry>>& entries, Fits fits) {
  for (const Ref<PostProcessEntry>& entry : entries) {
    if (entry && entry->Process && fits(*entry->Process)) return entry;
  }
  return nullptr;
}

}  // namespace

void PostProcessEntry::Unregister(const std::string& trackTag, Ptr<InterpolatorSet> set) {
  const Ptr<InterpolatorSet>* present = _interpolatorSets.Find(trackTag);
  // Another set may have been registered under the same tag since; only the caller's own is
  // removed.
  if (present != nullptr && *present == set) _interpolatorSets.erase(trackTag);
}

int32_t PostProcessEntry::_activeIppCount() const {
  int32_t count = 0;
  for (const auto& [tag, set] : _interpolatorSets) count += set ? set->activeCount() : 0;
  return count;
}

// The key in the map is a separate copy, so changing Priority later can't make OnDisable erase the
// wrong entry.
void PostProcessStack::Awake() { _priority = Priority; }

// Moves up to the next free key, as each key holds one stack: if 0 and 1 are taken, a stack with
// priority 0 gets 2. It keeps that as its starting point when enabled again.
void PostProcessStack::OnEnable() {
  while (Stacks().contains(_priority)) ++_priority;
  Stacks()[_priority] = this;
}

void PostProcessStack::OnDisable() {
  Stacks().erase(_priority);
  if (_uberRenderer) _uberRenderer->Cleanup();
}

// The map is sorted by key, so its last entry has the highest priority.
Ptr<PostProcessStack> PostProcessStack::Current() { return Stacks().empty() ? nullptr : Stacks().rbegin()->second; }

void PostProcessStack::BindTarget(Ptr<Transform> target) {
  _target = std::move(target);
  _cam = GetComponent<Camera>();
}

void PostProcessStack::LateUpdate() {
  // Without a target or camera the effects keep the centre they had.
  if (!_target || !_cam) return;
  const Vector2 center = _cam->WorldToViewportPoint(_target->position()).XY();
  for (const Ref<PostProcessEntry>& entry : postProcesses)
    if (entry && entry->Process) entry->Process->center = center;
}

int32_t PostProcessStack::ScanActive() {
  _activePostprocess.clear();
  for (const Ref<PostProcessEntry>& entry : postProcesses) {
    if (entry && entry->Process && entry->EnabledInRendering()) _activePostprocess.push_back(entry->Process);
  }
  return static_cast<int32_t>(_activePostprocess.size());
}

Ref<PostProcessEntry> PostProcessStack::FindEntry(const std::string& tag) const {
  return FindFirst(postProcesses, [&](PostProcessBase& effect) { return effect.Tag() == tag; });
}

Ref<PostProcessBase> PostProcessStack::FindProcess(const std::string& tag) const {
  const Ref<PostProcessEntry> entry = FindEntry(tag);
  return entry ? entry->Process : nullptr;
}

void PostProcessStack::ToggleProcess(const std::string& tag, bool enabled) {
  if (const Ref<PostProcessEntry> entry = FindEntry(tag)) entry->Enable = enabled;
}

zarn::UberPostRenderer& PostProcessStack::UberRenderer() {
  if (!_uberRenderer) _uberRenderer = std::make_unique<zarn::UberPostRenderer>(*this);
  return *_uberRenderer;
}

void PostProcessStack::Render(CommandBuffer& buffer, RenderTarget source, RenderTarget destination, int width, int height) {
  if (!IsUber()) {
    if (LayerRender(buffer, source, destination, width, height)) return;
  } else if (UberRenderer().Prepare(buffer, source, width, height)) {
    return UberRenderer().DoRender(buffer, source, destination);
  }
  // Reached when no effect drew; the destination still needs the picture.
  CommandBufferExtensions::TriangleBlit(buffer, source, destination);
}

// Alternates between two spare targets so that no effect reads the one it writes. Three effects
// that all draw go source to first spare, first to second spare, second spare to destination. An
// effect that returns false changes neither current nor next, so the following one reads the same
// picture and may write to the same spare.
bool PostProcessStack::LayerRender(CommandBuffer& buffer, const RenderTarget& source, const RenderTarget& destination,
                                   int width, int height) {
  const int32_t count = ScanActive();
  if (count < 1) return false;
  const Ptr<ZarnRenderPipeline> pipeline = ZarnRenderPipeline::Current();
  // The stack's own format comes first, then the pipeline's, then RGBA32.
  const TextureFormat used = format ? *format : pipeline ? pipeline->Format : TextureFormat::RGBA32;

  // The source stays as it is: others may still need it. So a third effect takes a second target of its own.
  static const PropertyId spares[] = {SwapRtId, PropertyToID("_PostProcess2")};
  bool isTaken[2] = {};
  int next = 0;
  RenderTarget current = source;
  bool hasRendered = false;
  for (int32_t i = 0; i < count; ++i) {
    const bool isLast = i + 1 == count;
    // The exchange marks the spare as taken and tells whether it already was, so each is requested
    // once at most. A single effect needs none.
    if (!isLast && !std::exchange(isTaken[next], true)) {
      buffer.GetTemporary(spares[next], width, height, 0, FilterMode::Bilinear, used);
    }
    const RenderTarget target = isLast ? destination : RenderTarget(spares[next]);
    const Ref<PostProcessBase> effect = _activePostprocess[static_cast<size_t>(i)];
    effect->SetBuffer(buffer);
    if (effect->Render(current, target, width, height, used)) {
      hasRendered = true;
      current = target;
      next = 1 - next;
    } else if (isLast && hasRendered) {
      CommandBufferExtensions::TriangleBlit(buffer, current, destination);
    }
  }
  _activePostprocess.clear();
  for (int i = 0; i < 2; ++i)
    if (isTaken[i]) buffer.ReleaseTemporary(spares[i]);
  return hasRendered;
}

bool UberPostRenderer::Prepare(CommandBuffer& buffer, const RenderTarget& source, int width, int height) {
  // First undoes the previous picture's effects; their keywords would otherwise stay on for
  // effects that have since been disabled.
  Cleanup(&buffer);
  if (!_uberMat) _uberMat = MakeRef<Material>("Hidden/Zarn/UberPost");
  // Without the shader the stack falls back to a plain copy.
  if (!_uberMat->shader) return false;
  for (const Ref<PostProcessEntry>& entry : host.postProcesses) {
    IUberPostProcessComponent* component = entry ? AsUber(entry->Process) : nullptr;
    if (component == nullptr || !entry->EnabledInRendering()) continue;
    // Prepare may already record commands, so the buffer has to be set before it.
    entry->Process->SetBuffer(buffer);
    if (!component->Prepare(source, width, height)) continue;
    if (!component->Keyword().empty()) _uberMat->EnableKeyword(component->Keyword());
    component->UpdateProperties(*_uberMat);
    // Only effects that changed the material are noted, and Cleanup goes by this list.
    _preparedUber.push_back(entry->Process);
  }
  return !_preparedUber.empty();
}

void UberPostRenderer::DoRender(CommandBuffer& buffer, const RenderTarget& source, const RenderTarget& destination) {
  buffer.SetGlobal(ShaderID::SourceTex, source);
  buffer.SetTarget(destination, LoadAction::DontCare);
  buffer.DrawFullScreen(_uberMat, -1);
}

// Effects let go of their targets through a buffer; without one it is the next picture that does so.
void UberPostRenderer::Cleanup(CommandBuffer* buffer) {
  for (const Ref<PostProcessBase>& effect : _preparedUber) {
    IUberPostProcessComponent* component = AsUber(effect);
    if (component == nullptr) continue;
    if (!component->Keyword().empty()) _uberMat->DisableKeyword(component->Keyword());
    CommandBuffer own("Cleanup");
    effect->SetBuffer(buffer != nullptr ? *buffer : own);
    component->CleanUp(*_uberMat);
    if (buffer == nullptr) CommandBufferExtensions::ExecuteImmediate(own);
  }
  // Emptying the list makes a second call do nothing.
  _preparedUber.clear();
}

}  // namespace zarn
