/*
 * Plays films of a single track and checks what the track does to sounds, scripts, effects and
 * dialog text. Each test describes its clips as text, Play builds the film, binds an object and
 * starts it, and battle.Frame then moves time on. What happened is read from the sound engine, the
 * effects, the components or the shared notes of Bench.
 */
#include "app/battle/actor/view/actor_effect_context.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/battle_effects.h"
#include "app/battle/battle_sounds.h"
#include "app/cinema/film_world.h"
#include "app/cinema/tracks/effect_track.h"
#include "app/ui/text/text_effect.h"
#include "engine/ui/graphics/mesh_text.h"
#include "host/script/js_manager.h"

namespace zarn {
namespace {

class Tracks : public Films {
 protected:
  // A film of one track that acts on this object.
  Ptr<TimelineDirector> Play(const std::string& track, Ptr<GameObject> bound) {
    // The object is bound before PlayCinema, so the track has it from its first frame. With null
    // the track stays unbound, as the event track does.
    const auto control = Films::Play("{duration: 9, tracks: [{name: 'track', " + track + "}]}", "", false);
    if (bound) control->BindTrack("track", bound);
    manager->PlayCinema("film");
    return control->Director;
  }
  // The notes are shared between tests; taking them here keeps what one test left out of the next.
  ~Tracks() override { Bench::TakeNotes(); }
};

TEST_F(Tracks, SoundOnlyWhileTheFilmRuns) {
  const BattleSounds sounds;
  const auto count = [&] { return sounds.engine.PlayingCount(); };
  const auto director = Play(R"($type: "TLAudioTrack", clips: [
      {$type: "TLAudioClip", start: 0, duration: 4, template: {CueName: "sfx_wind_loop", Type: "TwoD"}}])",
                             Bench::Make("{name: 'Wind'}"));
  battle.Frame(5);
  EXPECT_EQ(count(), 1);
  director->Pause();
  battle.Frame(60);
  EXPECT_EQ(count(), 0);
  director->Resume();
  battle.Frame(5);
  EXPECT_EQ(count(), 1);
  // 5 lies behind the end of the clip at 4 but within the 9 of the film, so it is the clip that
  // ends the sound and not the film.
  director->SetTime(5);
  battle.Frame(60);
  EXPECT_EQ(count(), 0);
}

TEST_F(Tracks, TellScriptsAndWaitForThem) {
  const auto scripts = GameObject::Create("Scripts")->AddComponent<JsManager>();
  // The listener has to be there before the film starts, or the first event could pass unheard.
  scripts->OnCsEvent.Add([](const std::string& name, const std::string& told) { Bench::Note(name + ":" + told); });
  const auto director = Play(R"($type: "TLEventTrack", clips: [
      {$type: "TLEventClip", start: 0.5, duration: 2, template: {Pause: true, events: [{BroadKey: "k", BroadVal: "v"}, {BroadKey: "a"}]}},
      {$type: "TLEventClip", start: 3, duration: 0.09, template: {events: [{BroadKey: "short"}]}}])",
                             nullptr);
  battle.Frame(60);
  // 2.5 is the end of the clip, 0.5 + 2. The event "a" has no value, which leaves two spaces in a
  // row.
  EXPECT_EQ(Bench::TakeNotes(), "CsCinema:Timeline k v 1 2.5 CsCinema:Timeline a  1 2.5");
  EXPECT_EQ(director->state(), TimelineState::Paused);
  director->Resume();
  // Enough frames to pass the short clip at 3 to 3.09 as well, so its silence means that it was
  // skipped.
  battle.Frame(200);
  EXPECT_EQ(Bench::TakeNotes(), "") << "once, and one that is too short never";
}

TEST_F(Tracks, ShowEffectsWithTheirClips) {
  BattleEffects effects;
  // With a duration of 60 the effects outlast the film of 9, so one that is gone was ended by its
  // clip.
  for (const char* name : {"gone", "kept"})
    effects.Add(name, "{components: [{$type: 'VFXEffectHub', m_isRoot: true, m_duration: 60}]}");
  const auto lamp = Bench::Make("{name: 'Lamp'}");
  Play(R"($type: "TLEffectTrack", clips: [
      {$type: "TLEffectClip", start: 0, duration: 1, template: {effects: [{name: "gone"}, {name: "kept", keepWhenOutClipTime: true}]}}])",
       lamp);
  battle.Frame(30);
  EXPECT_EQ(effects.Playing("gone") + effects.Playing("kept"), 2);
  battle.Frame(120);
  EXPECT_EQ(effects.Playing("gone"), 0);
  EXPECT_EQ(effects.Playing("kept"), 1);

  manager->StopCinema("film");
  Play(R"($type: "TLEffectTrack", clips: [
      {$type: "TLEffectClip", start: 0, duration: 1, template: {effects: [{name: "gone"}, {name: "gone"}]}}])",
       lamp);
  battle.Frame(30);
  // Two entries with the same name are two effects, and both have to end with the clip.
  EXPECT_EQ(effects.Playing("gone"), 2);
  battle.Frame(120);
  EXPECT_EQ(effects.Playing("gone"), 0) << "this film keeps none";
}

TEST_F(Tracks, LeadEffectsToThePartsOfActors) {
  BattleEffects effects;
  effects.Add("glow", "{components: [{$type: 'VFXEffectHub', m_isRoot: true, m_duration: 60}]}");
  const auto hero = battle.Hero(0);
  Play(
      R"($type: "TLEffectTrack", clips: [{$type: "TLEffectClip", start: 0, duration: 1, template: {effects: [{name: "glow"}]}}])",
      hero->gameObject());
  battle.Frame(5);
  ASSERT_EQ(effects.Playing("glow"), 1);
  // Compares addresses: the effect must follow the very transform of the actor's effect context,
  // not just some place near the hero.
  EXPECT_EQ(hero->gameObject()->GetComponent<CustomTimeline::TLEffectData>()->Target().Get(),
            &hero->EffectMgr()->EffectContext->transform());
}

TEST_F(Tracks, TypeLinesInTheTimeOfTheirClips) {
  // '@Stone' points back to this same object, which carries the text, its typing effect and the
  // dialog data together.
  const auto speaker = Bench::Make(
      "{name: 'Stone', components: [{$type: 'MeshText'}, {$type: 'TextEffect', TextComponent: '@Stone'},"
      "{$type: 'TLDialogData', TextComp: '@Stone', TextEffect: '@Stone'}]}");
  const auto effect = speaker->GetComponent<Moxa::UI::TextEffect>();
  Play(R"($type: "TLDialogTrack", clips: [{$type: "TLDialogClip", start: 0, duration: 3,
      template: {localeTag: "key", strScriptSet: " It is dark. ", speedBaseOnLength: true, fullShowTime: 1}}])",
       speaker);
  battle.Frame(30);
  EXPECT_FALSE(effect->Finish());
  // The clip lasts 3 and the full text is to stand for 1 of it, which leaves 3 - 1 = 2 for typing.
  EXPECT_EQ(effect->Typer->DurationAppoint, 2);
  // The blanks around the text of the clip are cut off.
  EXPECT_EQ(speaker->GetComponent<MeshText>()->text(), "It is dark.");
  battle.Frame(160);
  EXPECT_EQ(speaker->GetComponent<MeshText>()->text(), "");
}

}  // namespace
}  // namespace zarn
