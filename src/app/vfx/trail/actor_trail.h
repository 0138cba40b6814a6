#pragma once

#include "app/vfx/interpolator_extend.h"
#include "app/vfx/tinter/material_collector.h"
#include "app/vfx/trail/actor_trail_pool.h"
#include "app/vfx/vfx_effect_base.h"

namespace zarn::Moxa::VFX {

// Leaves afterimages of its object, and of what its TinterTargets name.
class ActorTrail : public VFXEffectBase, public ITagedTinter {
 public:
  struct PlayParam {
    float lifeTime = 0;        // seconds; 0: until it is stopped
    float trailDeltaTime = 0;  // seconds between two afterimages
    bool bind = false;         // they move with the object
  };

  std::string m_tag;

  PROPERTY std::string Tag() const override { return m_tag; }
  void SetTag(const std::string& tag) override { m_tag = tag; }
  // The lists are played on the material and on the transform of each afterimage.
  void Play(const PlayParam& param, const InterpolatorList& material, const InterpolatorList& transform);
  void Stop() override;
  void Pause(bool pause) override;
  void Kill() override { Stop(); }
  void UpdateTimeScale() override;

  HIDDEN void Update() override;
  HIDDEN void OnDisable() override { Stop(); }

 private:
  void Advance();
  void Emit();
  void OnFinished(Ref<TrailContext> context);
  void ReturnFinished();

  List<Ref<TrailContext>> m_workingList;
  List<Ref<TrailContext>> _waitToRemove;  // those of them that have ended
  std::vector<TinterTargets::ShownMesh> _tuples;
  bool _finished = true;
  float _elapsed = 0;
  float _nextEmitTime = 0;
  PlayParam _playParam;
  InterpolatorList _materialIpp, _transformIpp;
  const TrailContext::Callback _onFinished{this, &ActorTrail::OnFinished};
};

// In an effect: lets the effect's target leave afterimages.
class ActorTrailProxy : public VFXEffectBase {
 public:
  float m_lifeTime = 0;
  float m_trailDeltaTime = 0.1f;
  bool m_bind = false;
  std::string m_tag;
  InterpolatorList MaterialInterpolators;
  InterpolatorList TransformInterpolators;

  PROPERTY float Duration() const override { return m_lifeTime; }
  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
  void Pause(bool pause) override;
  void Kill() override { Stop(); }
  void UpdateTimeScale() override;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunctionM();
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunctionT();

 private:
  bool Drives() const;

  Ptr<ActorTrail> m_trail;
};

}  // namespace zarn::Moxa::VFX
