#pragma once

#include "app/vfx/auto_registerable_vfx.h"
#include "app/vfx/interpolator_extend.h"
#include "engine/gfx/renderer.h"

namespace zarn::Moxa::VFX {

// Animates all materials of a tree of objects. Proxies with its tag do so with those of all trees that bear it.
class BatchMaterialTinter : public AutoRegisterableVFXList<BatchMaterialTinter> {
 public:
  std::string m_tag;
  bool m_instanceMaterial = false;  // copies of its own instead of those that the renderers share
  Ptr<GameObject> m_target;         // the tree; its own object
  InterpolatorList MaterialInterpolators;

  PROPERTY std::string Tag() const override { return m_tag; }
  void SetTag(const std::string& tag) override;
  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(m_innerInterpolators); }
  PROPERTY const List<Ref<Material>>& distinctMaterials();
  void Play(const InterpolatorList& interpolators);
  void Restart(Ptr<IEffectContext>) override { Play({}); }
  using VFXEffectBase::Stop;
  void Stop(const InterpolatorList& interpolators);  // only what was played last
  void Pause(bool pause) override;
  void Kill() override;
  void UpdateTimeScale() override;

  // Of all trees with the tag; kept until the effect manager releases its caches.
  static const List<Ref<Material>>& GetDistinctMaterials(const std::string& tag);
  static void ClearDistinctMaterials();
  // Gives everything in a tree materials of its own, which it shares as before.
  static void InstantiateMaterials(Ptr<GameObject> root);
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

  HIDDEN void Awake() override;

 private:
  List<Ref<Material>> m_distinctMaterials;
  bool m_hasMaterials = false;
  InterpolatorList m_innerInterpolators;
  std::vector<Ref<VFXInterpolator::InterpolatorSet>> m_interpolatorSets;
};

class BatchMaterialTinterProxy : public VFXEffectBase {
 public:
  std::string m_tag;
  InterpolatorList MaterialInterpolators;

  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(MaterialInterpolators); }
  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
  void Pause(bool pause) override;
  void Kill() override { Stop(); }
  void UpdateTimeScale() override;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction() { return BatchMaterialTinter::CustomAddFunction(); }

 private:
  std::vector<Ref<VFXInterpolator::InterpolatorSet>> m_interpolatorSets;
};

}  // namespace zarn::Moxa::VFX
