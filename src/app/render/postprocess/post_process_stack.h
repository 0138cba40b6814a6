#pragma once

#include "app/render/postprocess/post_process_base.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/gfx/picture_pass.h"

namespace zarn {

namespace Moxa::VFXInterpolator {
class InterpolatorSet;
}
class PostProcessStack;

// An effect in a stack. It is drawn while it is enabled, and while something animates it.
class PostProcessEntry : public Object {
 public:
  using InterpolatorSet = Moxa::VFXInterpolator::InterpolatorSet;

  Ref<PostProcessBase> Process;
  bool Enable = false;

  void Register(const std::string& trackTag, Ptr<InterpolatorSet> set) { _interpolatorSets[trackTag] = std::move(set); }
  void Unregister(const std::string& trackTag, Ptr<InterpolatorSet> set);
  PROPERTY int32_t _activeIppCount() const;
  PROPERTY bool EnabledInRendering() const { return Enable || _activeIppCount() > 0; }

 private:
  OrderedMap<std::string, Ptr<InterpolatorSet>> _interpolatorSets;
};

// Draws the effects of a stack that can share one pass.
class HIDDEN UberPostRenderer {
 public:
  explicit UberPostRenderer(PostProcessStack& host) : host(host) {}
  bool Prepare(CommandBuffer& buffer, const RenderTarget& source, int width, int height);
  void DoRender(CommandBuffer& buffer, const RenderTarget& source, const RenderTarget& destination);
  void Cleanup(CommandBuffer* buffer = nullptr);

 private:
  PostProcessStack& host;
  std::vector<Ref<PostProcessBase>> _preparedUber;
  Ref<Material> _uberMat;
};

// Effects over what a camera has drawn, one after the other or together in one pass. It stands on the camera's
// object, or serves a picture of the interface.
class PostProcessStack : public PicturePass {
 public:
  enum class Mode : int32_t { Uber = 0, Layer = 1 };

  std::optional<TextureFormat> format;  // none: that of the pipeline
  Mode RenderMode = Mode::Layer;
  int32_t Priority = 0;
  List<Ref<PostProcessEntry>> postProcesses;

  PROPERTY static Ptr<PostProcessStack> Current();  // the enabled one with the highest priority

  HIDDEN void Render(CommandBuffer& buffer, RenderTarget source, RenderTarget destination, int width, int height) override;
  PROPERTY bool IsUber() const { return RenderMode == Mode::Uber; }
  HIDDEN zarn::UberPostRenderer& UberRenderer();

  void BindTarget(Ptr<Transform> target);  // the centres of the effects follow it
  int32_t ScanActive();
  Ref<PostProcessBase> FindProcess(const std::string& tag) const;
  Ref<PostProcessEntry> FindEntry(const std::string& tag) const;
  void ToggleProcess(const std::string& tag, bool enabled);
  template <class T> Ref<PostProcessEntry> FindEntry() const {
    for (const auto& entry : postProcesses)
      if (entry && dynamic_cast<T*>(entry->Process.Get()) != nullptr) return entry;
    return nullptr;
  }
  template <class T> Ref<T> FindProcess() const {
    const auto entry = FindEntry<T>();
    return entry ? Ref<T>(dynamic_cast<T*>(entry->Process.Get())) : nullptr;
  }

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;

 private:
  bool LayerRender(CommandBuffer& buffer, const RenderTarget& source, const RenderTarget& destination, int width,
                   int height);

  int32_t _priority = 0;
  std::unique_ptr<zarn::UberPostRenderer> _uberRenderer;
  std::vector<Ref<PostProcessBase>> _activePostprocess;
  Ptr<Transform> _target;
  Ptr<Camera> _cam;
};

}  // namespace zarn
