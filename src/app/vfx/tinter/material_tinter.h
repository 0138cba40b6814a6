#pragma once

#include "app/vfx/interpolator_extend.h"
#include "app/vfx/tinter/material_collector.h"
#include "app/vfx/vfx_effect_base.h"

namespace zarn::Moxa::VFX {

class MaterialTinterProxy;

// Decides between the tinters of an object: only those of the highest priority write to its materials.
class RefuseMaterialTinter : public Component {
 public:
  static constexpr int32_t DefaultPriority = 0;

  PROPERTY int32_t Priority() const { return m_priority; }
  void UpdatePriority();

  HIDDEN void Awake() override;

 private:
  int32_t m_priority = DefaultPriority;
};

// Animates the materials that its object is drawn with. One that waits for another of a higher priority goes on
// unseen, and shows again where it stands by then.
class MaterialTinter : public VFXEffectBase, public ITagedTinter {
 public:
  std::string m_tag;
  UNSAVED Ptr<VFX::MaterialCollector> MaterialCollector;
  Ref<Material> m_IsoShadredMaterial;  // is tinted as well
  InterpolatorList MaterialInterpolators;
  UNSAVED int32_t Priority = 0;  // of what plays
  UNSAVED Ptr<RefuseMaterialTinter> RefuseHelper;

  PROPERTY std::string Tag() const override { return m_tag; }
  void SetTag(const std::string& tag) override { m_tag = tag; }
  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(MaterialInterpolators); }
  void Restart(Ptr<IEffectContext> context) override;
  // False when something of a higher priority plays, or there is no material.
  bool Play(const InterpolatorList& interpolators, Ptr<MaterialTinterProxy> proxy = nullptr);
  void Stop() override;
  void Pause(bool pause) override;
  void Kill() override { Stop(); }
  void UpdateTimeScale() override;
  void CleanUp();
  void ResetValidMaterials();
  PROPERTY const List<Ref<Material>>& validMaterials();
  PROPERTY Ref<Material> FirstMaterial();
  void UpdateRefuseStatus(int32_t priority);
  bool CheckInterpolatorSetsCacheValid(const List<Ref<Material>>& materials) const;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void CreateSets(const InterpolatorList& interpolators, const List<Ref<Material>>& materials);
  template <class F> void ForSets(F&& call) const;

  // One for each material. Only the first ones belong to the present play; the others wait for larger ones.
  std::vector<Ref<VFXInterpolator::InterpolatorSet>> _interpolatorSets;
  size_t m_setCount = 0;
  List<Ref<Material>> m_validMaterials;
  bool m_materialsInited = false;
  bool m_refuseWait = false;
};

// In an effect: plays on a tinter of the effect's target.
class MaterialTinterProxy : public VFXEffectBase {
 public:
  std::string m_tag;
  InterpolatorList MaterialInterpolators;
  int32_t Priority = 0;

  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(MaterialInterpolators); }
  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
  void Pause(bool pause) override;
  void Kill() override { Stop(); }
  void UpdateTimeScale() override;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction() { return MaterialTinter::CustomAddFunction(); }

 private:
  bool Drives() const;

  Ptr<MaterialTinter> m_tinter;
};

}  // namespace zarn::Moxa::VFX
