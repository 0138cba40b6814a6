/*
 * Plays small films over a running battle and checks what they take from it and what they give
 * back: actors, the hold on the battle's logic, the camera and their own name in the manager. Most
 * tests describe a timeline as lenient JSON, start it with Play from the fixture, step frames and
 * read the notes of the finish listener. The last test builds a fresh battle for each run and
 * compares how the battle goes on after the film was skipped at different moments.
 */
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_state.h"
#include "app/battle/player/player_input.h"
#include "app/cinema/cinema_camera.h"
#include "app/cinema/film_world.h"
#include "app/cinema/tracks/actor_track.h"
#include "app/cinema/tracks/dialog_track.h"
#include "app/cinema/tracks/text_track.h"
#include "app/cinema/wait_marker.h"
#include "app/hud/adapt/adapt_screen.h"
#include "engine/ui/graphics/mesh_text.h"
#include "math/online_battle.h"

namespace zarn {
namespace {

using namespace CustomTimeline;

// The track "hero_body" acts on the target whose UniqueName is "hero", which withHero supplies.
// Its one clip loops for the whole second of the film.
constexpr const char* heroActs = R"({duration: 1, tracks: [{$type: "TLActorTrack", name: "hero_body", clips: [
  {$type: "TLActorClip", start: 0, duration: 1, m_clipCaps: "Looping", template: {name: "run", isAction: true}}]}]})";
// Begins with a comma because Play puts it behind the last field of the CinemaControl.
constexpr const char* withHero = R"(, DestroyWhenEnd: true, DynamicTargets: [{Type: "Player", UniqueName: "hero"}],
  logicControl: {closeWhenStart: true, openAfterFinish: true}, logicControlType: "HoldLogic")";

TEST_F(Films, TakeActorsAndGiveThemBack) {
  const auto hero = battle.Hero(0);
  // Turned away from the direction the film gives him, so that the check for Fp::One below proves
  // something.
  hero->SetDirFp(-Fp::One);
  battle.Frame();
  const auto control = Play(heroActs, withHero);
  EXPECT_TRUE(hero->CinemaControl);
  EXPECT_EQ(battle.battle->HoldLogic, BattleHoldLogicLevel::HoldLogic);
  EXPECT_EQ(hero->DirFp(), Fp::One);
  battle.Frame(30);
  EXPECT_EQ(hero->gameObject()->GetComponent<TLActorData>()->m_action->Name, "run");

  // Only the model is changed here, not the actor in the battle. At its end the film carries the
  // model's place and mirroring over to the actor: x becomes 2 and the negative scale becomes the
  // direction -1.
  hero->ActorModel->transform().SetPosition({2, 1, 0});
  hero->ActorModel->transform().SetLocalScale({-1, 1, 1});
  battle.Until([&] { return manager->IsCinemaEnd("film"); });
  EXPECT_EQ(Bench::TakeNotes(), "end:film");
  EXPECT_FALSE(hero->CinemaControl);
  EXPECT_NEAR(hero->Position().x, 2, 0.1);
  EXPECT_EQ(hero->DirFp(), -Fp::One) << "it was mirrored";
  EXPECT_EQ(battle.battle->HoldLogic, BattleHoldLogicLevel::None);
  // The film's object goes only after its end has been told, so it takes one more frame until the
  // pointer tests as empty.
  battle.Frame();
  EXPECT_FALSE(control) << "destroyed with its end";
}

TEST_F(Films, LeaveAloneWhoIsSomebodyElseByNow) {
  const auto hero = battle.Hero(0);
  Play(heroActs, withHero);
  battle.Frame(5);
  // Stands for an object that now serves another actor. The film must notice the changed id at its
  // end and leave him at 0, though the model was moved to 2.
  hero->UniqueId += 100;
  hero->ActorModel->transform().SetPosition({2, 1, 0});
  manager->StopCinema("film");
  EXPECT_NEAR(hero->Position().x, 0, 0.1);
  EXPECT_EQ(Bench::TakeNotes(), "end:film");
}

TEST_F(Films, OutliveTheirActors) {
  const auto fox = battle.Monster(3, Fp::Point05, "fox");
  fox->TagMgr->AppendTag("fox");
  Play(heroActs, R"(, DynamicTargets: [{Type: "Npc", Name: "fox", UniqueName: "hero"}])");
  EXPECT_TRUE(fox->CinemaControl);
  battle.Frame(5);
  // Removed 5 frames into a film of one second, which has to run on to its end without him.
  battle.battle->RemoveNpc(fox);
  battle.Until([&] { return manager->IsCinemaEnd("film"); });
  EXPECT_FALSE(battle.Monster(1)->CinemaControl) << "the same object, perhaps";
  Bench::TakeNotes();
}

TEST_F(Films, MoveTheirActorsAlsoAfterOneThatEndedInAPause) {
  const auto hero = battle.Hero(0);
  Play(heroActs, withHero);
  battle.Frame(5);
  // The pause already gives the hero back, and the film is then stopped while it still holds. The
  // second film must start without that pause, which shows in m_actualTime passing 0.1.
  manager->ToggleTLActorUpdatePause("film", true);
  EXPECT_FALSE(hero->CinemaControl);
  manager->StopCinema("film");
  battle.Frame();
  Play(heroActs, withHero);
  battle.Until([&] { return hero->gameObject()->GetComponent<TLActorData>()->m_actualTime > 0.1f; });
  manager->StopCinema("film");
  Bench::TakeNotes();
}

TEST_F(Films, FreeTheirNameWhateverListenersDo) {
  // Added after the fixture's own listener, so "end:film" is still noted. The exception doesn't
  // come out of StopCinema but ends up among the errors of the battle.
  manager->FinishCallback.Add([](std::string) { throw InvalidOperationError("no popcorn"); });
  const auto control = Play("{duration: 5}");
  // The name is taken as long as the first film has it, so a second registration is refused.
  EXPECT_FALSE(manager->RegisterCinema("film", control));
  EXPECT_TRUE(manager->IsCinemaExist(""));
  manager->StopCinema("film");
  EXPECT_FALSE(manager->IsCinemaExist(""));
  EXPECT_NE(battle.TakeErrors().find("no popcorn"), std::string::npos);
  EXPECT_EQ(Bench::TakeNotes(), "end:film");
  // Play itself expects the registration to succeed, which proves that the name is free again.
  Play("{duration: 5}");
  battle.Frame();
  manager->StopCinema("film");
  // The listener is still there and has thrown a second time.
  EXPECT_NE(battle.TakeErrors(), "");
}

TEST_F(Films, CanBeginAgainAtTheirEnd) {
  int shows = 0;
  // Starts the film anew from within its own end, though it is set to be destroyed then. Only the
  // first end does so, otherwise the showings would go on for good.
  manager->FinishCallback.Add([&](std::string name) {
    if (++shows > 1) return;
    manager->InitCinemaControl(name);
    manager->InitCinemaDirector(name);
    manager->PlayCinema(name);
  });
  Play("{duration: 0.1}", ", DestroyWhenEnd: true");
  // The film lasts 0.1 seconds, about 6 frames, so after 8 frames it is the second showing that
  // plays.
  battle.Frame(8);
  EXPECT_TRUE(manager->IsPlaying("film"));
  battle.Until([&] { return manager->IsCinemaEnd("film"); });
  EXPECT_EQ(shows, 2);
  EXPECT_EQ(Bench::TakeNotes(), "end:film end:film");
}

TEST_F(Films, MayBeDestroyedAtTheirEnd) {
  // Destroys the film while the manager is still busy ending it. The second round of the loop
  // shows that the name can be registered again afterwards.
  manager->FinishCallback.Add([&](std::string) { NamedObject::DestroyImmediate(GameObject::Find("Film")); });
  for (int show = 0; show < 2; ++show) {
    Play("{duration: 0.1}", ", DestroyWhenEnd: true");
    battle.Until([&] { return manager->IsCinemaEnd("film"); });
    EXPECT_EQ(Bench::TakeNotes(), "end:film");
  }
}

TEST_F(Films, GiveTheBattleBackWhenTheyAreNeverShown) {
  const auto hero = battle.Hero(0);
  // Prepared but not played: the hero is taken over already in the preparation, so destroying the
  // film has to return him and the logic and tell the end.
  const auto control = Play(heroActs, withHero, false);
  EXPECT_TRUE(hero->CinemaControl);
  NamedObject::DestroyImmediate(&control->gameObject());
  EXPECT_FALSE(hero->CinemaControl);
  EXPECT_EQ(battle.battle->HoldLogic, BattleHoldLogicLevel::None);
  EXPECT_EQ(Bench::TakeNotes(), "end:film");
}

TEST_F(Films, GoOnWithoutWhatIsMissing) {
  std::string told;
  // The sink refers to the local text, so the former one is put back before the test ends.
  const LogSink before =
      SetLogSink([&](LogLevel, std::string_view, std::string_view message) { (told += message) += "\n"; });
  battle.Hero(0);
  // Two gaps in one film: no actor "moon" is in the battle, and the hero has no action "fly". Each
  // is told in the log and the film still reaches its end.
  Play(R"({duration: 0.2, tracks: [
    {$type: "TLActorTrack", name: "moon_body", clips: [{$type: "TLActorClip", duration: 1, template: {name: "run", isAction: true}}]},
    {$type: "TLActorTrack", name: "hero_body", clips: [{$type: "TLActorClip", duration: 1, template: {name: "fly", isAction: true}}]}]})",
       R"(, DynamicTargets: [{Type: "Player", UniqueName: "hero"}, {Type: "Npc", Name: "moon", UniqueName: "moon"}])");
  battle.Until([&] { return manager->IsCinemaEnd("film"); });
  // A control without a director has nothing to play, so playing it ends it at once, and its end
  // is told like that of other films.
  const auto empty = Bench::Make("{name: 'Nothing', components: [{$type: 'CinemaControl'}]}")->GetComponent<CinemaControl>();
  manager->RegisterCinema("nothing", empty);
  manager->PlayCinema("nothing");
  EXPECT_TRUE(manager->IsCinemaEnd("nothing"));
  SetLogSink(before);
  for (const char* name : {"without moon", "no action fly", "nothing has nothing to play"})
    EXPECT_NE(told.find(name), told.npos) << name;
  EXPECT_EQ(Bench::TakeNotes(), "end:film end:nothing");
}

TEST_F(Films, ChangeNoBattleOfOthers) {
  const auto hero = battle.Hero(0);
  battle.Frame(30);
  // Lives until the end of the test, so the film is prepared, played and stopped under it and
  // takes neither the hero nor the logic.
  const OnlineBattle online;
  Play(heroActs, withHero);
  battle.Frame(5);
  EXPECT_FALSE(hero->CinemaControl);
  EXPECT_EQ(battle.battle->HoldLogic, BattleHoldLogicLevel::None);
  manager->StopCinema("film");
  EXPECT_EQ(hero->PositionFp().x, 0);
  Bench::TakeNotes();
}

TEST_F(Films, ShowTheHeaviestOfTheirTexts) {
  const auto shown =
      Bench::Make("{name: 'Panel', components: [{$type: 'MeshText'}, {$type: 'TLTextData', Text: '@Panel'}]}");
  // The clips overlap from 1 to 2 seconds, where the weight passes from the first to the second.
  // At 1.2 the first is still the heavier, at 1.8 the second.
  const auto control = Play(R"({duration: 9, tracks: [{$type: "TLTextTrack", name: "words", clips: [
    {$type: "TLTextClip", start: 0, duration: 2, template: {localizationKey: "first"}},
    {$type: "TLTextClip", start: 1, duration: 2, template: {localizationKey: "second"}}]}]})");
  control->BindTrack("words", shown);
  const struct {
    double time;
    const char* text;
  } cases[] = {{0.5, "first"}, {1.2, "first"}, {1.8, "second"}, {2.5, "second"}};
  // Paused, the director has just the time that SetTime gives it. The frame after it brings the
  // text to the panel.
  control->Director->Pause();
  for (const auto& [time, text] : cases) {
    control->Director->SetTime(time);
    battle.Frame();
    EXPECT_EQ(shown->GetComponent<MeshText>()->text(), text) << time;
  }
}

TEST_F(Films, WaitAtMarkers) {
  // The marker at 1 waits for an event, the one at 3 has no events, and the one at 5 goes on by
  // itself after one second.
  const auto control = Play(R"({duration: 9, markers: [
    {$type: "WaitMarker", time: 1, waitEvent: [{eventName: "go", func: "Jump", m_time: 5}, {eventName: "ask", func: "Dynamic"}]},
    {$type: "WaitMarker", time: 3}, {$type: "WaitMarker", time: 5, m_waitTime: 1, timeOutEvent: {func: "Continue"}}]})");
  const auto receiver = control->WaitReceiver;
  const auto director = control->Director;
  // 90 frames are 1.5 seconds, so a time of about 1 means that the film was held at the marker.
  battle.Frame(90);
  ASSERT_TRUE(receiver->CurrentMarker);
  EXPECT_NEAR(director->time(), 1, 0.05);
  EXPECT_FALSE(receiver->TriggerEvent("unknown"));
  bool isAsked = false;
  // A "Dynamic" event runs the function given with it and doesn't end the waiting.
  EXPECT_TRUE(receiver->TriggerEvent("ask", [&] { isAsked = true; }));
  EXPECT_TRUE(isAsked && director->state() == TimelineState::Paused);

  receiver->TriggerEvent("go");
  battle.Frame(2);
  ASSERT_TRUE(receiver->CurrentMarker) << "the marker between doesn't count, the one there does";
  EXPECT_EQ(receiver->CurrentMarker->time, 5);
  // About 60 of these frames pass in waiting at 5. The other half second brings the time to about
  // 5.5.
  battle.Frame(90);
  EXPECT_FALSE(receiver->CurrentMarker);
  EXPECT_GT(director->time(), 5.2);
}

TEST_F(Films, BeginAnewAfterTheyWereStoppedAtAMarker) {
  const auto control = Play(R"({duration: 9, markers: [
    {$type: "WaitMarker", time: 0.1, m_waitTime: 0.5, timeOutEvent: {func: "Jump", m_time: 5}}]})");
  // The film reaches its marker after about 6 frames and would wait there for 30 more, so after 20
  // it is in the middle of the wait.
  battle.Frame(20);
  ASSERT_TRUE(control->WaitReceiver->CurrentMarker);
  manager->StopCinema("film");
  // Long enough for the wait to run out. If stopping had left it pending, it would now jump to 5
  // instead of staying at 0.
  battle.Frame(60);
  EXPECT_EQ(control->Director->time(), 0);
  Bench::TakeNotes();
}

TEST_F(Films, AreSeenFromFartherOnNarrowScreens) {
  const Ptr<CameraDirector> camera = CameraDirector::Cur;
  const auto shape = camera->GetComponentInChildren<AdaptScreenCam>();
  // With both ends of the range at 1.2 the factor is 1.2 for any shape of screen, so a lens at -10
  // puts the camera at -12.
  shape->ZScale->ValueRange = {1.2f, 1.2f};
  shape->Refresh(true);
  battle.Frame(5);
  const Vector3 before = camera->transform().position();
  camera->Toggle(false);
  const auto lens = Bench::Make("{name: 'Lens', components: [{$type: 'CinemaCamera', StartPosCur: true, BlendWeight: 1}]}")
                        ->GetComponent<CinemaCamera>();
  lens->transform().SetPosition({3, 2, -10});
  lens->Init(nullptr);
  battle.Frame(2);
  // The place in the battle already has the factor in it, so at full weight it must not be scaled
  // once more.
  EXPECT_NEAR(camera->transform().position().z, before.z, 1e-4) << "they begin where the battle was";
  lens->BlendWeight = 0;
  battle.Frame();
  EXPECT_EQ(camera->transform().position().x, 3);
  EXPECT_NEAR(camera->transform().position().z, -12, 1e-4);
}

TEST_F(Films, BindTracksThatSpeakLast) {
  const auto control =
      Play(R"({duration: 1, tracks: [{$type: "TLEventTrack", name: "a"}, {$type: "TLDialogTrack", name: "b_dialog_dynamic"},
    {$type: "TLDialogTrack", name: "c", clips: [{$type: "TLDialogClip", duration: 1}]}, {$type: "TLDialogTrack", name: "d_dialog_dynamic"}]})");
  // Tracks with the ending "_dialog_dynamic" go behind the others, the last of them first. The
  // dialogue track "c" lacks the ending and keeps its place.
  EXPECT_EQ(control->m_listOrderedTrack, (List<std::string>{"a", "c", "d_dialog_dynamic", "b_dialog_dynamic"}));
  control->SetDialogClipContent("c", 0, "no");
  // Clips are counted from 1 here: 1 reaches clips[0].
  control->SetDialogClipContent("c", 1, "Hello");
  EXPECT_EQ(Cast<TLDialogClip>(control->GetTrackAssetByName("c")->clips[0])->clipTemplate->strScriptSet, "Hello");
  // The length comes back in milliseconds, 1000 for a film of one second.
  EXPECT_EQ(control->Play(), 1000);
}

// The film of the fens, to its end or stopped after so many frames: how the battle goes on.
std::string PlayMeeting(std::optional<int> shown) {
  // Each call has its own bench, manager and camera, so that nothing but the length of the film
  // differs between two runs.
  const AnimationFrame animation;
  BattleBench battle(7);
  Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Logic/CameraRoot");
  const auto films = GameObject::Create("Films")->AddComponent<CinemaManager>();
  const auto hero = battle.Hero(0);
  const auto brute = battle.battle->CreateNpc(900002, "Brute", 6, Fp::Point05);
  brute->SetDirFp(-Fp::One);
  brute->TagMgr->AppendTag("met");
  battle.battle->BattleStart();
  battle.Frame(60);
  films->LoadCinema("Meeting", true);
  films->InitCinemaControl("Meeting");
  films->InitCinemaDirector("Meeting");
  films->PlayCinema("Meeting");
  EXPECT_TRUE(hero->CinemaControl && brute->CinemaControl);
  if (shown) {
    battle.Frame(*shown);
    films->StopCinema("Meeting");
    battle.Frame();
  } else {
    // Until gives the number of frames it took. The longest skipped run stops after 6 * 29 = 174
    // frames, so each of them is cut off before this end.
    EXPECT_EQ(battle.Until([&] { return films->IsCinemaEnd("Meeting"); }), 222);  // it rests at a marker
  }

  const Ptr<CameraDirector> camera = CameraDirector::Cur;
  // What a film may leave changed comes first: control of the actors, the hold, the camera mode
  // and the time scale.
  std::string state = Format("{0} {1} {2} {3}\n", hero->CinemaControl || brute->CinemaControl, battle.battle->HoldLogic,
                             camera->Mode, FrameTime::timeScale) +
                      StateOf(*battle.battle);
  auto& input = dynamic_cast<PlayerInput&>(*hero->Input);
  input.ForceSetMoveDir({1, 0});
  // Plays on for 200 frames, with attack pressed in the even parts and released in the odd ones,
  // so that a hidden difference has time to show.
  for (int part = 0; part < 20; ++part) {
    input.OnInputCmdChange(0, InputCmd::Attack, part % 2 == 0, {});
    battle.Frame(10);
    state += StateOf(*battle.battle);
  }
  battle.TakeLog();
  return state;
}

TEST(Meeting, LeavesTheSameBattleWheneverItIsSkipped) {
  const std::string whole = PlayMeeting({});
  for (int tenth = 0; tenth < 30; ++tenth)
    ASSERT_EQ(PlayMeeting(6 * tenth), whole) << "skipped after " << tenth << " tenths of a second";
}

}  // namespace
}  // namespace zarn
