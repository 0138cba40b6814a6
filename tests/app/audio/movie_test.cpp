/*
 * Exercises movies from the catalogue that picks a file, through the manager that lends a limited
 * number of players, to the screen component that prepares, plays, seeks and lists them, and the
 * subtitles. MovieWorld writes its movies before the world starts, StartMovies sets up the
 * manager, and Screen makes an object with renderer, sound and movie component. Opening a movie
 * takes some steps, so a request made right after PrepareAndPlay meets a screen that isn't ready
 * yet. Several tests aim at just that gap, others at what remains after a stop, a failure or the
 * end.
 */
#include "app/audio/movie/sonavox_movie_assist.h"
#include "app/audio/movie/sonavox_movie_manager.h"
#include "app/audio/movie/subtitle_collection.h"
#include "app/audio/movie/subtitle_show.h"
#include "app/audio/sound_world.h"
#include "engine/audio/movie_player.h"
#include "engine/gfx/renderer.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::Sonavox {
namespace {

// Movies of 50 frames a second, so that each frame of the test shows the next one.
class MovieWorld : public SoundWorld {
 protected:
  MovieWorld() {
    // Twenty frames at 50 a second last 0.4 s, as long as the sound "long". The 40 frames of
    // "other" last 0.8 s.
    Author("Movie/short.usm", R"({"width": 16, "height": 8, "frames": 20, "fps": 50})");
    Author("Movie/other.usm", R"({"width": 4, "height": 2, "frames": 40, "fps": 50})");
    Author("Rendering/Movie.material.json", R"({"shader": "Movie"})");
    // "talk" is there twice on purpose, and the later list is the one that is shown. Its two lines
    // overlap between 0.1 and 0.2.
    Author("Data/SubtitleCollection.json", R"({"$type": "SubtitleCollection", "List": [
        {"Name": "talk", "List": [{"Start": 9}]},
        {"Name": "talk", "List": [{"Start": 0, "Duation": 0.2, "AdditionalLocale": "one"}, {"Start": 0.1, "Duation": 0.2}]},
        {"Name": "short", "List": [{"Start": 0, "Duation": 9}]}]})");
  }

  // Starts the world and then the manager. Content that a test adds has to be written before this
  // call, and so does the key, whose presence switches encryption on.
  void StartMovies(int limit = 8) {
    Start();
    // The limit is read from a component in the scene, so this object is made before the manager
    // begins.
    Bench::Make("{name: 'LibraryInitializer', components: [{$type: 'MovieLimit', maxEntries: " + std::to_string(limit) +
                "}]}");
    const auto movie = assets->LoadAsset<Material>("Rendering/Movie", assets);
    movies = GameObject::Create("Movies")->AddComponent<SonavoxMovieManager>();
    movies->MaterialMovieScene = Ref<Material>(movie);
    movies->EnableEncryption = std::filesystem::exists(folder / "content/Data/MovieKey.txt");
    movies->Init();
    Bench::Step(2);
  }
  // Puts the settings into the JSON of the movie component and links it to the renderer and the
  // sound on the same object. Visibility is reported by hand, and a test can leave that out with
  // isSeen.
  static Ptr<SonavoxMovieAssistScene> Screen(const std::string& settings, bool isSeen = true) {
    const auto screen =
        Bench::Make(
            "{components: [{$type: 'MeshRenderer'}, {$type: 'SonavoxAudioAssist'}, {$type: 'SonavoxMovieAssistScene', " +
            settings + "}]}")
            ->GetComponent<SonavoxMovieAssistScene>();
    screen->Target = screen->GetComponent<MeshRenderer>();
    screen->Audio = screen->GetComponent<SonavoxAudioAssist>();
    if (isSeen) screen->OnBecameVisible();
    return screen;
  }

  Ptr<SonavoxMovieManager> movies;
};

// ---- The manager

TEST(MovieCatalogue, FindsTheFileForLanguageAndDevice) {
  constexpr const char* list = R"({"List": [
      {"Name": "Mobile/intro", "Linguals": [{"LingualTag": "enu", "Path": "small"}]},
      {"Name": "intro", "Linguals": [{"LingualTag": "jpn", "Path": "j"}, {"LingualTag": "enu", "Path": "e", "FPS": 25}]},
      {"Name": "end", "Linguals": [{"LingualTag": "jpn", "Path": "j2"}, {"LingualTag": "fra", "Path": "f2"}]},
      {"Name": "Mobile/only", "Linguals": [{"LingualTag": "enu", "Path": "o"}]}, {"Name": "empty"}]})";
  // The device goes before the language: with Mobile even "jpn" gets "small", which is listed for
  // "enu" only. Without the wanted language "enu" is taken, and without that the first one listed,
  // as "j2" for "chs". "only" exists just for Mobile and is found without a platform too. An entry
  // without files gives nothing, like an unknown name.
  struct {
    const char *language, *platform, *name, *file;
  } cases[] = {
      {"chs", "", "intro", "e"},     {"jpn", "", "intro", "j"},    {"jpn", "Mobile", "intro", "small"},
      {"", "", "intro", "e"},        {"chs", "", "end", "j2"},     {"chs", "", "only", "o"},
      {"chs", "", "empty", nullptr}, {"chs", "", "none", nullptr},
  };
  for (const auto& one : cases) {
    const auto found = MovieJsonData::Parse(list, one.language, one.platform).GetMovieRealName(one.name);
    EXPECT_EQ(found, one.file ? std::optional<std::string>(one.file) : std::nullopt) << one.name << " " << one.language;
  }
  // This goes the other way, from the file back to its entry.
  EXPECT_EQ(MovieJsonData::Parse(list, "", "").FindFile("e")->FPS, 25);
}

TEST_F(MovieWorld, PlayersAreLimited) {
  StartMovies(2);
  std::vector<Ref<PlayerEx>> players;
  for (int i = 0; i < 3; ++i) {
    // HaveFreePlayer turns false as soon as two players are out, but GetPlayer still grants a
    // third. Only the fourth request is refused with an error.
    EXPECT_EQ(movies->HaveFreePlayer(), i < 2);
    players.push_back(movies->GetPlayer());
    EXPECT_TRUE(players.back());
  }
  EXPECT_FALSE(movies->GetPlayer());
  EXPECT_EQ(bench.TakeErrors(), "max link count reached.2\n");
  for (const Ref<PlayerEx>& player : players) movies->ReturnPlayer(player);
  EXPECT_TRUE(movies->HaveFreePlayer());
  Bench::Step(2);
  EXPECT_FALSE(GameObject::Find("/Movies/PlayerHolder")) << "their objects go with them";
}

TEST_F(MovieWorld, WithoutACatalogueThereAreNoMovies) {
  // Init isn't called here, so there is no catalogue. Questions get -1, a zero size or an empty
  // list, and the screen reports its error without waiting for a step.
  const auto alone = GameObject::Create("Movies")->AddComponent<SonavoxMovieManager>();
  EXPECT_EQ(alone->GetMovieDuration("short", false), -1);
  EXPECT_EQ(alone->GetMovieWH("short", false), Vector2());
  EXPECT_TRUE(alone->GetAllMovies().empty());
  const auto screen = Screen("List: [{Movie: 'short'}]");
  screen->PrepareAndPlay();
  EXPECT_TRUE(screen->Error);
}

// ---- The component

TEST_F(MovieWorld, ThreeTimesRestartTheSoundTwice) {
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'short', Times: 3, CueName: 'long', Type: 'TwoD'}]");
  int ended = 0;
  // The code is added up, so the 1 expected below stands for a single call with code 1. A second
  // call at the end would show.
  screen->PrepareAndPlay([] { Bench::Note("begins"); }, [&](int32_t code) { ended += code; });
  PlaybackId latest = invalidPlayback;
  int sounds = 0, frames = 0;
  for (; ended == 0 && frames < 200; ++frames) {
    Bench::Step();
    for (PlaybackId id = 1; id < 9; ++id) {
      // Ids grow with each playback, so a living id above the latest one is a new start of the
      // sound.
      const bool isNew = SonavoxAudioManager::IsAudioAlive(id) && (latest == invalidPlayback || id > latest);
      if (isNew) latest = id, ++sounds;
    }
  }
  EXPECT_EQ(sounds, 3);
  // Three times 20 frames are 60, and the rest is the time for opening.
  EXPECT_NEAR(frames, 62, 4);
  EXPECT_TRUE(screen->PlayEnd());
  // Further steps show that neither callback is called again.
  Bench::Step(10);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(Bench::TakeNotes(), "begins");
}

TEST_F(MovieWorld, TheLastRequestBeforeItIsReadyCounts) {
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'short'}]");
  screen->PrepareAndPlay();
  screen->Pause(true);
  // All three requests come before the movie is open, so they have to be remembered and applied
  // once it is.
  screen->SetSeekRatio(1.5f, true, true);
  EXPECT_FALSE(screen->Ready());
  Bench::Step(2);
  EXPECT_FALSE(screen->GetMaterial()) << "nothing until it is there";
  Bench::Step(6);
  // The ratio of 1.5 is held to 1, which leads to 18 of the 20 frames. The pause keeps it there,
  // and four steps are then enough to reach the end.
  EXPECT_EQ(screen->PlayedFrameCount(), 18);
  EXPECT_TRUE(screen->GetMaterial());
  screen->Pause(false);
  Bench::Step(4);
  EXPECT_TRUE(screen->PlayEnd());
}

TEST_F(MovieWorld, APauseLosesNoMovie) {
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'short'}, {Movie: 'other'}]");
  const auto minimize = [&] {
    screen->OnApplicationPause(true);
    Bench::Step(3);
    screen->OnApplicationPause(false);
  };
  screen->Prepare();
  Bench::Step(3);
  // Here the movie is prepared but not yet asked to play. It must come back prepared, without
  // starting.
  minimize();
  EXPECT_TRUE(screen->PrepareReady());
  screen->Play();
  Bench::Step(14);
  // At this point two movies are open. After the pause the screen has to go on with the one that
  // was playing, at the same frame, and not with the one that waits.
  const int32_t frame = screen->PlayedFrameCount();  // the next one is prepared by now
  minimize();
  EXPECT_EQ(screen->PlayingMovieFile(), "short");
  EXPECT_EQ(screen->PlayedFrameCount(), frame);
  // The 80 steps are enough for the rest of "short" and the 40 frames of "other", so the end shows
  // that the second movie wasn't lost.
  Bench::Step(80);
  EXPECT_TRUE(screen->PlayEnd());
}

TEST_F(MovieWorld, AFailedMovieLeavesNoRequestBehind) {
  Author("Movie/broken.usm", R"({"width": 4, "height": 2, "frames": 9, "fps": 50})");
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'broken'}]");
  // The file goes only after the start, so the catalogue still knows the movie and the failure
  // comes when it is opened.
  std::filesystem::remove(folder / "package/AssetBundle/Movie/broken.usm");
  screen->PrepareAndPlay();
  Bench::Step(3);
  EXPECT_TRUE(screen->Error);
  bench.TakeErrors();
  screen->ResetMovieInfo();
  screen->SetMovieInfo("short", 1, "", AudioSourceType::None, false);
  screen->Prepare();
  Bench::Step(5);
  // The failed movie had a request to play. If that were kept, the new movie would start by itself
  // instead of waiting.
  EXPECT_TRUE(screen->PrepareReady()) << "nobody has asked it to play";
}

TEST_F(MovieWorld, MayBeginAgainOrGoAtItsEnd) {
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'short'}]");
  int ended = 0;
  // The callback changes the screen that is calling it: twice it begins again, and the third time
  // it destroys its own object. The code after the call must cope with both.
  screen->PrepareAndPlay(nullptr, [&](int32_t) {
    if (++ended < 3) screen->Replay();
    else NamedObject::DestroyImmediate(&screen->gameObject());
  });
  // The pointer turns false once its object is destroyed, which ends the loop early.
  for (int frame = 0; frame < 200 && screen; ++frame) Bench::Step();
  EXPECT_FALSE(screen);
  EXPECT_EQ(ended, 3);
  Bench::Step(5);
  // The player has to go back to the manager even though its screen is gone.
  EXPECT_EQ(movies->transform().childCount(), 0);
}

TEST_F(MovieWorld, StoppedWhileItSeeksItStaysSo) {
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'short', Subtitle: true}]");
  screen->PrepareAndPlay();
  Bench::Step(5);
  screen->SetSeekRatio(0.5f, false, false);
  // The seek is still under way. Its completion must not start the movie again. A frame count
  // below 0 means that nothing plays, and a stop isn't an end, so PlayEnd stays false.
  screen->Stop();
  Bench::Step(5);
  EXPECT_LT(screen->PlayedFrameCount(), 0);
  EXPECT_FALSE(screen->PlayEnd());
}

TEST_F(MovieWorld, ShortMoviesCanBeSought) {
  Author("Movie/still.usm", R"({"width": 4, "height": 2, "frames": 1, "fps": 50})");
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'still', Times: -1}]");
  screen->Prepare();
  // With a single frame the last frame is also the first, so a seek to the end must give 0 and
  // nothing below it.
  screen->SetSeekRatio(1, true, false);
  Bench::Step(8);
  EXPECT_EQ(screen->PlayedFrameCount(), 0);
}

TEST_F(MovieWorld, AListGoesOnWithoutAGap) {
  StartMovies();
  const auto screen = Screen("IsListLoop: true, List: [{Movie: 'short'}, {Movie: 'other'}]");
  screen->PrepareAndPlay();
  Bench::Step(5);
  std::string order;
  int dark = 0;
  for (int i = 0; i < 130; ++i) {
    Bench::Step();
    const std::string now = screen->PlayingMovieFile();
    // A name is added only when it differs from the last one, so the string shows the changes and
    // not the steps.
    if (!order.ends_with(now)) order += " " + now;
    if (!screen->GetMaterial()) ++dark;
  }
  // One round takes 20 + 40 = 60 frames, so 130 steps reach the third "short". A step without a
  // material would be a gap between two movies.
  EXPECT_EQ(order, " short other short other short");
  EXPECT_EQ(dark, 0);
}

TEST_F(MovieWorld, DisabledWhileOpeningItLeavesNothing) {
  StartMovies();
  const auto screen = Screen("AutoPlay: true, IsListLoop: true, List: [{Movie: 'short'}]");
  // AutoPlay has already begun to open the movie, and these two calls interrupt and repeat that.
  screen->Release();
  screen->Replay();
  EXPECT_EQ(screen->List[0]->Times, -1) << "one movie loops by itself";
  // The opening is still going on. Whatever arrives later must not leave a player or a material
  // behind.
  screen->SetEnabled(false);
  Bench::Step(5);
  EXPECT_TRUE(movies->transform().childCount() == 0);
  EXPECT_FALSE(screen->Target->sharedMaterial());
  screen->SetEnabled(true);
  // 60 steps are three times the length of the movie, so it really loops.
  Bench::Step(60);
  EXPECT_TRUE(screen->Target->sharedMaterial());
  EXPECT_FALSE(screen->PlayEnd());
}

TEST_F(MovieWorld, AnAnimationChoosesTheMovie) {
  StartMovies();
  const auto screen = Screen("IsAnimation: true, AnimationLoop: true, AnimMovies: ['short', 'other']");
  // The list has the places 0 and 1. An index outside of it shows nothing and is no error, and a
  // later valid one brings the movie back.
  for (const auto& [index, movie] : {std::pair(0, "short"), {1, "other"}, {-1, ""}, {5, ""}, {0, "short"}}) {
    screen->AnimationIndex = index;
    Bench::Step(5);
    EXPECT_EQ(screen->GetMaterial() ? screen->PlayingMovieFile() : "", movie);
  }
}

TEST_F(MovieWorld, UnseenItDoesNothing) {
  StartMovies();
  const auto screen = Screen("CloseWhenOutCamera: true, RecoverWhenInCamera: true, List: [{Movie: 'other'}]", false);
  // The request is kept while the screen is out of sight, and it is carried out once it is seen.
  screen->PrepareAndPlay();
  Bench::Step(5);
  EXPECT_FALSE(screen->GetMaterial());
  screen->OnBecameVisible();
  Bench::Step(5);
  EXPECT_TRUE(screen->GetMaterial());
  // Hiding this way takes only the picture off, so showing it again needs no step. Leaving the
  // camera closes the movie, which counts as its end.
  screen->ToggleVisible(false);
  Bench::Step(2);
  EXPECT_FALSE(screen->Target->sharedMaterial());
  screen->ToggleVisible(true);
  EXPECT_TRUE(screen->Target->sharedMaterial());
  screen->OnBecameInvisible();
  EXPECT_FALSE(screen->Target->sharedMaterial());
  EXPECT_TRUE(screen->PlayEnd());
}

TEST_F(MovieWorld, ABuildWithAKeyEncryptsItsMovies) {
  // StartMovies looks for this file, so it has to be written first.
  Author("Data/MovieKey.txt", "12345678901234567\n");
  StartMovies();
  // No file with the plain name is left in the package, yet the screen still asks for the movie by
  // that name.
  EXPECT_FALSE(std::filesystem::exists(folder / "package/AssetBundle/Movie/short.usm"));
  const auto screen = Screen("List: [{Movie: 'short'}]");
  screen->PrepareAndPlay();
  Bench::Step(5);
  EXPECT_TRUE(screen->GetMaterial());
}

TEST_F(MovieWorld, AMissingMovieIsAnError) {
  StartMovies();
  const auto screen = Screen("List: [{Movie: 'short'}, {Movie: 'none'}]");
  std::string told;
  // The messages are collected for this one call. The former sink is put back before the checks.
  const LogSink before = SetLogSink([&](LogLevel, std::string_view, std::string_view message) { told += message; });
  screen->PrepareAndPlay();
  SetLogSink(before);
  // The whole list is looked up at once, so the missing second movie stops the first one too.
  EXPECT_TRUE(screen->Error);
  EXPECT_NE(told.find("there is no movie none"), told.npos);
  screen->ResetMovieInfo();
  screen->SetMovieInfo("short", 1, "", AudioSourceType::None, false);
  screen->FixSize(true, 200);
  // The movie is 16 by 8, so a width of 200 gives a height of 100.
  EXPECT_EQ(screen->transform().localScale(), Vector3(200, 100, 1));
  screen->PrepareAndPlay();
  EXPECT_FALSE(screen->Error);
}

// ---- Subtitles

TEST_F(MovieWorld, SubtitlesComeAtTheirTimes) {
  StartMovies();
  const auto show = Bench::Make(R"({components: [{$type: 'MeshText'}, {$type: 'SubtitleShow', HideIfEmpty: ["@Frame"]}],
                                    children: [{name: 'Frame'}]})")
                        ->GetComponent<SubtitleShow>();
  show->TextComponent = show->GetComponent<MeshText>();
  const auto text = [&] { return show->TextComponent->text(); };
  const int64_t first = show->Play("talk");
  struct {
    float time;
    const char* text;
  } cases[] = {{0, "one"}, {0.19f, "one"}, {0.2f, "Subtitle_talk_2"}, {0.3f, ""}};
  // At 0.19 both lines are due and the earlier one is shown. A line is gone at its very end, at
  // 0.2 and at 0.3. Without a text of its own the second line gets a name made of the list and its
  // number, counted from 1.
  for (const auto& one : cases) {
    show->Jump(one.time);
    EXPECT_EQ(text(), one.text) << one.time;
    EXPECT_EQ(show->HideIfEmpty[0]->activeSelf(), !text().empty());
  }
  const int64_t second = show->Play("talk");
  EXPECT_GT(second, first);
  // Each Play returns a higher number, and Stop ends only the run it belongs to.
  show->Stop(first);
  EXPECT_EQ(text(), "one") << "a newer run survives the end of an older one";
  show->Pause(true);
  // 0.6 s would be past the whole list. After the pause 12 steps lead to 0.24, where only the
  // second line is due.
  Bench::Step(30);
  EXPECT_EQ(text(), "one");
  show->Pause(false);
  Bench::Step(12);
  EXPECT_EQ(text(), "Subtitle_talk_2");
  show->Pause(true);
  // A new run starts unpaused, or "one" would still be there 12 steps later.
  const int64_t third = show->Play("talk");
  Bench::Step(12);
  EXPECT_EQ(text(), "Subtitle_talk_2") << "the pause was that of the second";
  show->Stop(third);
  EXPECT_EQ(text(), "");
  for (int round = 0; round < 2; ++round) {
    // No list is named, so the last one is shown again from its first line, also after it has been
    // stopped.
    show->PlayImmediate();
    EXPECT_EQ(text(), "one");
    show->Stop(third);
  }
}

}  // namespace
}  // namespace zarn::Moxa::Sonavox
