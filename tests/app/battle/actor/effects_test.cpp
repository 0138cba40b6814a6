/*
 * Plays effects on actors of a test battle and checks when they end, to whom they belong and how
 * they look. Ended effects return to a pool and the same instance may then play for another actor,
 * so a manager or a buff that still remembers it must not stop it there. Other cases cover the
 * sounds chosen by the actor's name, replaced names, scale and side, and the leaving out of
 * effects beyond the view. Three registered effects that last 1 each serve nearly all of them.
 */
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/battle_effects.h"
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/vfx/effect_audio.h"

namespace zarn {
namespace {

class ActorEffects : public testing::Test {
 protected:
  ActorEffects() {
    for (const char* name : {"spark", "glow", "hit/spark"}) {
      effects.Add(name, "{components: [{$type: 'VFXEffectHub', m_isRoot: true, m_duration: 1}]}");
    }
  }
  // The effect is bound to its actor, and unless a case says otherwise it ends with that actor.
  static Ref<EffectObjectData> Conf(const std::string& name, EffectKillMode mode = EffectKillMode::OnActorDestroy) {
    const auto conf = MakeRef<EffectObjectData>();
    conf->NameEx.Set(name);
    conf->KillMode = mode;
    conf->Binding = true;
    return conf;
  }
  ActorEffectMgr& Of(const Ptr<PlayerObj>& actor) const { return *actor->EffectMgr(); }

  BattleBench battle;
  BattleEffects effects;
  const Ptr<PlayerObj> hero = battle.Hero(0), monster = battle.Monster(2);
};

TEST_F(ActorEffects, EndAsTheirActionSays) {
  using enum EffectKillMode;
  ActorEffectMgr& mine = Of(hero);
  for (const auto mode : {OnActorDestroy, Ignore, OnActionChange, OnDifferentActionChange})
    mine.StartActionEffect(Conf("spark", mode));
  EXPECT_EQ(effects.Playing("spark"), 4);
  // An update to the same action ends only OnActionChange, leaving 3. Going from stand to run also
  // ends OnDifferentActionChange, which leaves the first two: OnActorDestroy at index 0 and Ignore
  // at index 1.
  mine.OnNewActionUpdated("stand", "stand");
  EXPECT_EQ(mine.ActionEffectList().Count(), 3);
  mine.OnNewActionUpdated("stand", "run");
  EXPECT_EQ(mine.ActionEffectList().Count(), 2);

  // The one that nobody's end concerns plays on, where he was.
  const Ptr<VFXEffectHub> left = mine.ActionEffectList()[1]->FXObj(), ended = mine.ActionEffectList()[0]->FXObj();
  // Both effects leave the list, but only the one tied to the actor begins to fade. The ignored
  // one is taken off the hero's transform, so it no longer follows him or goes away with him.
  mine.StopAll(false);
  EXPECT_TRUE(mine.ActionEffectList().empty());
  EXPECT_GT(left->LifeTime(), 0);
  EXPECT_FALSE(left->IsDelayDeactivateEnabled());
  EXPECT_TRUE(ended->IsDelayDeactivateEnabled());
  EXPECT_FALSE(left->transform().IsChildOf(&hero->gameObject()->transform()));
}

// An instance goes from one actor to the next through its pool.
TEST_F(ActorEffects, BelongToOneActorAtATime) {
  const Ptr<VFXEffectHub> effect = Of(monster).StartEffectSimple("spark", Vector2());
  // Stopping at once puts the instance back into the pool, which is why the hero is given the very
  // same one next.
  effect->Stop(true);
  EXPECT_EQ(Of(hero).StartEffectSimple("spark", Vector2()), effect);
  // The monster once played this instance under this name, yet neither call may touch it now that
  // it belongs to the hero.
  Of(monster).StopEffect("spark", true);
  Of(monster).StopAll(true);
  EXPECT_TRUE(effect->isActiveAndEnabled());
  EXPECT_EQ(Of(hero).FindEffectByName("spark"), effect);
  EXPECT_FALSE(Of(monster).FindEffectByName("spark"));
}

// Also of those that nobody plays on a target: it is enough that they hang on the actor.
TEST_F(ActorEffects, SoundAsTheirActorIsCalled) {
  const BattleSounds sounds;
  // The name fills the gap in the cue, so the hero's effect asks for sfx_ui_03.
  hero->ActorSettings->Name = "ui";
  // The effect gets no target; its parent is the only link to an actor.
  const auto begun = [&](const Ptr<GameObject>& parent) {
    const auto audio =
        GameObject::Create("Effect", parent ? &parent->transform() : nullptr)->AddComponent<Moxa::Sonavox::EffectAudio>();
    audio->ListAudio.emplace_back().CueName = "sfx_{0}_03";
    const int before = sounds.Begun();
    audio->Restart(nullptr);
    return sounds.Begun() - before - 1;  // without the one that counted them
  };
  EXPECT_EQ(begun(hero->gameObject()), 1);
  // Without a parent no name is found, the gap stays open, and the cue with its braces is reported
  // as missing.
  EXPECT_EQ(begun(nullptr), 0);
  EXPECT_EQ(battle.TakeErrors(), "there is no cue sfx_{0}_03\n");
}

// A buff may last longer than what is seen of it.
TEST_F(ActorEffects, OfBuffsEndOnlyForTheirActor) {
  BuffConfigAsset buffs;
  const auto conf = MakeRef<BuffConfig>();
  conf->Idx = "lit";
  conf->AddEffects = {MakeRef<BuffAddEffectConf>()};
  conf->AddEffects[0]->Res = "spark";
  buffs.BuffList.push_back(conf);
  // The buff is looked up by its id when it is added, so the configuration has to be taken in
  // before that.
  BuffConfigMgr::Instance()->TakeConfigs(buffs);
  monster->BuffMgr->AddBuff("lit", 9, 1, 1, {});
  const Ptr<VFXEffectHub> effect = Of(monster).FindEffectByName("spark");
  ASSERT_TRUE(effect);
  // This stands for an effect that runs out long before its buff does. The hero then receives the
  // instance while the buff still remembers it.
  effect->Stop(true);
  EXPECT_EQ(Of(hero).StartEffectSimple("spark", Vector2()), effect);
  // Removing the buff ends its own effects, but this one has moved on: it stays active and does
  // not even begin to fade.
  monster->BuffMgr->Remove("lit");
  EXPECT_TRUE(effect->isActiveAndEnabled());
  EXPECT_FALSE(effect->IsDelayDeactivateEnabled());
}

TEST_F(ActorEffects, AreForgottenOnceTheyHaveEnded) {
  Of(hero).StartActionEffect(Conf("spark"));
  // The hit effect hangs on the monster, yet the hero who started it keeps it in his list.
  Of(hero).StartHitEffect(Conf("hit/spark"), {}, ActionLogicHitEffectDirType::BindToTarget, 1, monster);
  EXPECT_EQ(Of(hero).m_hitEffectList.Count(), 1);
  // The 70 frames outlast the effects' duration of 1, so both lists must empty by themselves,
  // without any call to stop.
  battle.Frame(70);
  EXPECT_TRUE(Of(hero).ActionEffectList().empty());
  EXPECT_TRUE(Of(hero).m_hitEffectList.empty());
  EXPECT_EQ(effects.Playing("spark") + effects.Playing("hit/spark"), 0);
}

TEST_F(ActorEffects, OfHitsAreAsLargeOnGiants) {
  // A child of an actor of scale 2 needs a local scale of 0.5 to appear in its normal size.
  monster->SetScale(2);
  const auto conf = Conf("hit/spark");
  // The same effect is asked for again while an earlier one may still be playing. Each call must
  // return an effect and set its scale outright: dividing the existing scale again would give 0.25
  // on the second hit.
  conf->CheckExistingByName = true;
  for (int i = 0; i < 5; ++i) {
    const auto effect = Of(monster).StartHitEffect(conf, {}, ActionLogicHitEffectDirType::BindToTarget, 1, hero);
    ASSERT_TRUE(effect) << "hit " << i;
    EXPECT_EQ(effect->transform().localScale(), Vector3(0.5f, 0.5f, 0.5f));
    battle.Frame(10);  // hits in between show nothing
  }
}

TEST_F(ActorEffects, KeepTheirSideWhenTheActorTurns) {
  const auto conf = Conf("spark");
  conf->BindDirType = ActorEffectDirType::LockDirLeft;
  conf->Scale = {2, 1};
  const Ptr<VFXEffectHub> effect = Of(hero).StartActionEffect(conf);
  for (const int dir : {1, -1}) {
    hero->SetDirFp(dir);
    Of(hero).SetRotation(dir, 0);
    // Locked to the left, the effect keeps a world scale of -2 in x whichever way the hero looks,
    // so SetRotation has to make up for the actor's own turn.
    EXPECT_EQ(effect->transform().lossyScale().x, -2) << dir;
  }
}

TEST_F(ActorEffects, AreReplacedByName) {
  hero->ReplaceMgr->EffReplace.AddItem("spark", "glow");
  const Ptr<VFXEffectHub> effect = Of(hero).StartActionEffect(Conf("spark"));
  // The instance carries the name of the replacement, while the manager finds and stops it under
  // the name that was asked for.
  EXPECT_EQ(effect->NameCached, "glow");
  EXPECT_EQ(Of(hero).FindEffectByName("spark"), effect);
  Of(hero).StopEffect("spark", true);
  EXPECT_FALSE(effect->isActiveAndEnabled());
}

// The first one tells how long they last.
TEST_F(ActorEffects, ShortOnesFarAwayAreLeftOut) {
  ASSERT_TRUE(battle.battle->CameraDirector());
  const Rect view = battle.battle->CameraDirector()->GetCurrentViewportRange();
  ActorEffectMgr& mine = Of(hero);
  mine.DisableOutboundsFx = true;
  // The place lies the given distance to the right of the view's edge.
  const auto plays = [&](float beyond) {
    return static_cast<bool>(mine.StartEffectSimple("spark", Vector2(view.xMax() + beyond, view.y)));
  };
  // At a distance of 4 the first call still plays, as the length is unknown until then. The second
  // is left out, and 2.5 plays again, so the limit lies between the two distances.
  EXPECT_TRUE(plays(4));
  EXPECT_FALSE(plays(4));
  EXPECT_TRUE(plays(2.5f));
}

TEST_F(ActorEffects, AMissingOneIsToldOnce) {
  std::string told;
  const LogSink before =
      SetLogSink([&](LogLevel, std::string_view, std::string_view message) { (told += message) += "\n"; });
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(Of(hero).StartEffectSimple("nobody/drew_it", Vector2()));
  // The sink writes into a local string, so the former one must be back before that string goes.
  SetLogSink(before);
  // Three attempts leave a single line, which also names the object that wanted the effect.
  EXPECT_EQ(told, "There is no effect nobody/drew_it, which /ActorWithBones/VisualOfBones/EffectsOfBones plays\n");
}

}  // namespace
}  // namespace zarn
