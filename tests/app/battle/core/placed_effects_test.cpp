/*
 * Builds effect components from short texts, drives them by calling LateUpdate or Update directly
 * and checks the transforms, trails, texts and particles that result. Time passes only as the
 * tests set it through FrameTime::deltaTime, which makes the steps exact. The hero and the monster
 * of the fixture serve as ends of links and as owners of effects.
 */
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/battle_effects.h"
#include "app/battle/bench.h"
#include "app/battle/effect/effect_links.h"
#include "app/battle/effect/effect_placing.h"
#include "app/battle/map/number_displays.h"
#include "app/battle/map/scene_effect.h"
#include "app/battle/map/vfx_utils.h"
#include "app/render/line/line_renderer2d_ex.h"
#include "engine/anim/particles/trail_renderer.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn {
namespace {

class PlacedEffects : public testing::Test {
 protected:
  // Makes the object described by the text and returns its component of the given type, so the
  // text must contain that component.
  template <class T> static Ptr<T> Part(std::string_view text) { return Bench::Make(text)->GetComponent<T>(); }

  BattleBench battle;
  const Ptr<PlayerObj> hero = battle.Hero(0), monster = battle.Monster(4);
};

TEST_F(PlacedEffects, LinksReachFromOneActorToTheOther) {
  const auto link = Part<VFXActorLink>("{components: [{$type: 'VFXActorLink'}]}");
  const Transform& shown = link->transform();
  using enum ActorBindPos;
  link->SetLink_RotateAndScale(hero, Origin, {}, monster, Origin, {}, 2, false);
  link->LateUpdate();
  EXPECT_EQ(shown.position(), Vector3(hero->Position()));
  EXPECT_NEAR(shown.localScale().x, 2, 0.01f);
  EXPECT_NEAR(shown.localEulerAngles().z, 0, 0.01f);
  hero->SetScale(2);  // it is part of him, and grows with him
  link->LateUpdate();
  // The link inherits the hero's scale of 2, so its own drops from 2 to 1. Otherwise it would
  // reach twice as far as the monster.
  EXPECT_NEAR(shown.localScale().x, 1, 0.01f);

  const auto line = GameObject::Create("Line", &link->transform())->AddComponent<LineRenderer2DEx>();
  // Without a target actor the second offset is a point of the world. The line stores it relative
  // to the hero.
  link->SetLink_LineRenderer(hero, Origin, {}, nullptr, Origin, {3, 2}, true);
  link->LateUpdate();
  ASSERT_EQ(line->Positions.Count(), 2);
  EXPECT_EQ(line->Positions[1], Vector2(3, 2) - hero->Position());
  link->transform().SetLocalScale({2, 2, 1});
  link->LateUpdate();
  // The line is a child of the link, which is now twice as large, so its points are halved to keep
  // the end where it was.
  EXPECT_EQ(line->Positions[1], (Vector2(3, 2) - hero->Position()) / 2.0f);
  // Disabling the component switches off the whole object and clears the started state.
  link->SetEnabled(false);
  EXPECT_FALSE(link->gameObject().activeSelf());
  EXPECT_FALSE(link->m_Start);
}

// The first instance has ended, and plays for the hero by then.
TEST_F(PlacedEffects, OfStagesPlayAgainWhenTheyAreSeenAgain) {
  BattleEffects effects;
  effects.Add("spark", "{components: [{$type: 'VFXEffectHub', m_isRoot: true, m_duration: 1}]}");
  const auto placed = Part<SceneEffect>("{components: [{$type: 'SceneEffect', Res: 'spark'}]}");
  ASSERT_TRUE(placed->EfObj);
  const Ptr<VFXEffectHub> first = placed->EfObj;
  // Stopping gives the instance back, and the next start of the same effect takes it again, here
  // for the hero.
  first->Stop(true);
  EXPECT_EQ(hero->EffectMgr()->StartEffectSimple("spark", Vector2()), first);
  placed->gameObject().SetActive(false);
  placed->gameObject().SetActive(true);
  // The stage effect still refers to the first instance, which belongs to the hero by now. Shown
  // again, it must start another one and leave his alone, so two are playing.
  EXPECT_EQ(effects.Playing("spark"), 2);
}

TEST_F(PlacedEffects, TrailsOfFastOnesAreShort) {
  const auto limit = Part<VFXLimitTrailLengthBySpeed>(
      "{components: [{$type: 'TrailRenderer', time: 4}, {$type: 'VFXLimitTrailLengthBySpeed'}]}");
  const auto trail = limit->GetComponent<TrailRenderer>();
  FrameTime::deltaTime = 0.1f;
  // The object moves by 2, 1 and 4 units in 0.1 seconds each, at speeds of 20, 10 and 40. Time
  // multiplied by speed is 40 in all three cases, so the visible length stays the same.
  for (const auto& [x, time] : {std::pair(2.0f, 2.0f), {3.0f, 4.0f}, {7.0f, 1.0f}}) {
    limit->transform().SetPosition({x, 0, 0});
    limit->LateUpdate();
    EXPECT_EQ(trail->time, time) << "at " << x;
  }
}

TEST_F(PlacedEffects, StandBetweenTwoPoints) {
  const auto from = GameObject::Create("From"), to = GameObject::Create("To");
  to->transform().SetLocalPosition({4, 0, 0});
  const auto between = Part<VFXLerpPosition>("{components: [{$type: 'VFXLerpPosition'}]}");
  between->FromTransform = &from->transform();
  between->ToTransform = &to->transform();
  // The first value lies a quarter of the way to 4, at 1. Values above 1 or below 0 stop at the
  // end points.
  for (const auto& [value, x] : {std::pair(0.25f, 1.0f), {1.5f, 4.0f}, {-0.2f, 0.0f}}) {
    between->LerpValue = value;
    between->LateUpdate();
    EXPECT_EQ(between->transform().localPosition().x, x) << value;
  }
}

TEST_F(PlacedEffects, NumbersCountToTheirEnd) {
  using GamePlay::StagePart::ChangeNumberShow;
  const auto number = Part<ChangeNumberShow>(
      "{components: [{$type: 'MeshText'}, {$type: 'ChangeNumberShow', FixCount: 3, TimeInterval: 0.25}]}");
  number->Text = number->GetComponent<MeshText>();
  // The sign counts as one of the three places, so -7 becomes "-07". Longer numbers are shown in
  // full.
  for (const auto& [value, text] : {std::pair(7, "007"), {-7, "-07"}, {1234, "1234"}}) {
    number->ShowStatic(value);
    EXPECT_EQ(number->Text->text(), text);
  }
  number->SetAndPlay(0, 100, 1);
  FrameTime::deltaTime = 0.1f;
  std::string shown;
  for (int i = 0; i < 12; ++i) {
    // The text is kept before Update runs, and the comma operator makes Update run before the
    // comparison. Only frames that change the text are recorded.
    if (const std::string before = number->Text->text(); number->Update(), number->Text->text() != before)
      shown += number->Text->text() + " ";
  }
  // With frames of 0.1 the interval of 0.25 is first passed at 0.3, and waiting starts anew from
  // there. So changes come at 0.3, 0.6 and 0.9, and the last one shows exactly 100. The frames
  // after the end change nothing.
  EXPECT_EQ(shown, "030 060 090 100 ");
}

TEST_F(PlacedEffects, DigitsStandInARow) {
  using GamePlay::StagePart::PictureNumber;
  const auto number = Part<PictureNumber>(R"({components: [{$type: 'PictureNumber', Spacing: 2}], children: [
      {components: [{$type: 'MeshRenderer'}]}, {components: [{$type: 'MeshRenderer'}]}, {components: [{$type: 'MeshRenderer'}]}]})");
  number->ShowStatic(-42);
  std::string row;
  for (int i = 0; i < 3; ++i) {
    const Ptr<Transform> digit = number->transform().GetChild(i);
    row += digit->gameObject().activeSelf() ? std::to_string(static_cast<int>(digit->localPosition().x)) + " " : "- ";
  }
  // Two digits with a spacing of 2 are centred on the object at -1 and 1. The sign takes no place,
  // and the third renderer is hidden.
  EXPECT_EQ(row, "-1 1 - ");
}

TEST_F(PlacedEffects, ParticlesMoveToAnotherSystem) {
  const auto make = [] {
    // It does not play by itself, so only particles emitted by the test are counted.
    return Part<ParticleSystem>("{components: [{$type: 'ParticleSystem', maxParticles: 1000, playOnAwake: false}]}");
  };
  const Ptr<ParticleSystem> from = make(), to = make();
  Particle particle;
  particle.position = {3, 0, 0};
  for (int i = 0; i < 300; ++i) from->EmitParticle(particle);
  to->startLifetime = 7;
  const auto buffer = MakeRef<VFXParticleBuffer>();
  buffer->AppendFromParticleSystem(from);
  // The buffer takes 128 particles at most and leaves out the rest of the 300.
  EXPECT_EQ(buffer->Count(), 128);
  VFXUtils::EmitParticles(to, buffer);
  EXPECT_EQ(to->particleCount(), 128);
  EXPECT_EQ(to->GetParticles(1)[0].position.x, 3);
  // Position comes from the buffered particle, but lifetime comes from the system that receives
  // it.
  EXPECT_EQ(to->GetParticles(1)[0].startLifetime, 7);
}

}  // namespace
}  // namespace zarn
