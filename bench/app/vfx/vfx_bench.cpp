/*
 * Keeps 1,000 effects playing on as many targets and checks that, once warmed up, 100 frames with
 * them allocate no more than 100 frames without. Then it compares the time of 1,000 with that of
 * 100. Both sets take their effects from one VFXManager, which has to exist before they are built,
 * since they register their prototypes with it.
 */
#include <vector>

#include "allocations.h"
#include "app/render/animation/material_interpolators.h"
#include "app/vfx/tinter/material_tinter.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/frame_time.h"
#include "engine/core/main_loop.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "ratio.h"

namespace zarn {
namespace {

using Moxa::VFX::EffectPlayParam;
using Moxa::VFX::MaterialTinterProxy;
using Moxa::VFX::VFXEffectHub;
using Moxa::VFX::VFXManager;

// Stands in for an actor: it hands out the same tinter whatever name is asked for, and the tinter
// is set after the component was added.
class Target : public Moxa::VFX::IEffectContext {
 public:
  Ptr<Moxa::VFX::MaterialTinter> GetMaterialTinter(const std::string&) override { return tinter; }
  Ptr<Moxa::VFX::MaterialTinter> tinter;
};

// A flash with some dust, for half a second.
Ptr<GameObject> MakeEffect() {
  const Ptr<GameObject> effect = GameObject::Create("Effect");
  effect->SetActive(false);
  const auto hub = effect->AddComponent<VFXEffectHub>();
  const auto dust = effect->AddComponent<ParticleSystem>();
  dust->playOnAwake = dust->loop = false;
  dust->startLifetime = 0.2f;
  // With no steady rate, the burst is all that emits.
  dust->emission.rateOverTime = 0;
  dust->emission.bursts.push_back({0, 5});
  const auto flash = effect->AddComponent<MaterialTinterProxy>();
  const auto tint = MakeRef<Moxa::VFXInterpolator::MaterialColorInterpolator>();
  tint->propName = "_Color";
  // As short as the dust's lifetime, so both fit into the hub's duration of 0.5.
  tint->duration = 0.2f;
  tint->restore = true;
  flash->MaterialInterpolators.push_back(tint);
  hub->m_isRoot = true;
  hub->m_duration = 0.5f;
  hub->m_vfxEffects.push_back(flash);
  hub->m_particles.push_back(dust);
  hub->m_particleRenderers.push_back(effect->AddComponent<ParticleSystemRenderer>());
  return effect;
}

// So many effects play all the time: each begins anew when it has ended.
class Fireworks {
 public:
  // The slots start out null and are filled by Run. Slots and targets have the same length and
  // share an index.
  Fireworks(const std::string& name, size_t count) : playing(count) {
    VFXManager::Instance()->AppendGroup({{name, MakeEffect()}});
    param.name = name;
    for (size_t i = 0; i < count; ++i) {
      const Ptr<GameObject> actor = GameObject::Create("Target");
      actor->AddComponent<MeshRenderer>()->SetSharedMaterial(MakeRef<Material>("Sprite"));
      const auto target = actor->AddComponent<Target>();
      target->tinter = actor->AddComponent<Moxa::VFX::MaterialTinter>();
      targets.push_back(&actor->transform());
    }
  }

  void Run(int frames) {
    // A 25th of the slots is looked at in a frame: 40 of 1,000, so each slot has its turn every 25
    // frames. Fewer than 25 effects would make the share 0 and start none.
    const size_t share = playing.size() / 25;
    for (int frame = 0; frame < frames; ++frame) {
      // The position is kept between calls, so the next Run goes on where the last one ended.
      for (size_t i = 0; i < share; ++i, next = (next + 1) % playing.size()) {
        if (playing[next] && playing[next]->gameObject().activeSelf()) continue;
        param.target = targets[next];
        playing[next] = VFXManager::Instance()->PlayEffect(param);
      }
      MainLoop::Step(FrameTime::fixedDeltaTime);
      // Comes after the step, so it advances by the times of the frame just made.
      Tweens::AdvanceManual(FrameTime::deltaTime, FrameTime::unscaledDeltaTime);
    }
  }
  void Rest() {
    // The exchange empties the slot before the effect is stopped, so the next Run finds it free
    // and starts a new one.
    for (auto& hub : playing) VFXManager::Instance()->StopEffect(std::exchange(hub, nullptr), true);
  }

 private:
  EffectPlayParam param;
  std::vector<Ptr<Transform>> targets;
  std::vector<Ptr<VFXEffectHub>> playing;
  size_t next = 0;
};

void Run() {
  SceneFrame scenes;
  const auto manager = GameObject::Create("Effects")->AddComponent<VFXManager>();
  manager->m_recycleRoot = &manager->transform();
  Fireworks many("many", 1000), few("few", 100);
  const auto measured = [](Fireworks& effects) {
    // Warms up at once, when the run is made and not when it is called. With the call below, 200
    // frames have passed before allocations are counted.
    effects.Run(100);
    return [&effects] { effects.Run(100); };
  };
  const auto runMany = measured(many);
  runMany();
  const auto allocationsOf = [](auto&& run) {
    const size_t before = allocations;
    run();
    return allocations - before;
  };
  const size_t taken = allocationsOf(runMany);
  // Stops the effects, so that the frames counted next show what the loop allocates by itself.
  many.Rest();
  const size_t ofFrames = allocationsOf([] {
    for (int i = 0; i < 100; ++i) MainLoop::Step(FrameTime::fixedDeltaTime);
  });
  std::printf("1,000 effects: %zu allocations in 100 frames, %zu without effects\n", taken, ofFrames);
  CheckAim(taken <= ofFrames);
  CompareRuns(
      "1,000 playing effects / 100",
      [&] {
        many.Run(100);
        // Part of the run, so each one starts with no effect playing and pays for starting and
        // stopping them. Ten times the effects may take twelve times as long.
        many.Rest();
      },
      [&] {
        few.Run(100);
        few.Rest();
      },
      12);
  // The manager is shut down while its scene still exists.
  manager->Uninit();
  Scene::Clear();
  MainLoop::Shutdown();
}

}  // namespace
}  // namespace zarn

int main() { zarn::Run(); }
