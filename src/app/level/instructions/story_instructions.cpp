// Films, movies and narration. Online nobody waits for them: each client shows them at its own pace.
#include "app/audio/movie/sonavox_movie_assist.h"
#include "app/battle/map/map_element.h"
#include "app/cinema/aside/aside_manager.h"
#include "app/cinema/cinema_manager.h"
#include "app/level/instructions/level_instructions.h"
#include "app/level/instructions/line_tools.h"
#include "engine/core/random.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using CustomTimeline::CinemaControl;
using CustomTimeline::CinemaManager;
using Moxa::Sonavox::SonavoxMovieAssist;
using Status = BLLInstructionStatus;

// Every wait of these instructions passes through here, so online none of them returns Running.
Status WaitWhile(bool isBusy) { return isBusy && !PvpDefine::IsOnlineMode() ? Status::Running : Status::Succ; }

// Null if the stage lacks the element or the element lacks the component; callers needn't tell the
// two apart.
template <class T> Ptr<T> PartOf(Line line, const char* element) {
  const Ptr<MapElement> found = ElementInStage(line, line.GetParamString(element));
  return found ? found->GetComponent<T>() : nullptr;
}

// ---- Films

Status WaitForFilm(Line line) {
  const auto films = CinemaManager::Instance();
  // The wait lasts as long as the manager knows the film, not just while it plays. Without a
  // manager there is nothing to wait for.
  return WaitWhile(films && films->IsCinemaExist(line.GetParamString("Name")));
}

Status PlayFilm(Line line) {
  const std::string name = line.GetParamString("Name");
  const auto control = PartOf<CinemaControl>(line, "Name");
  const auto films = CinemaManager::Instance();
  if (!control || !films) return Status::Fail;
  // The calls below find the film by its name alone, so it has to be registered before them.
  films->RegisterCinema(name, control);
  // A film that is already playing isn't started over; the line just joins the wait for its end.
  if (!films->IsPlaying(name)) {
    films->InitCinemaControl(name);
    films->InitCinemaDirector(name);
    films->PlayCinema(name);
  }
  return WaitForFilm(line);
}

// ---- Movies

enum MovieAction { Prepare = 0, Play = 1, PrepareAndPlay = 2, Release = 3 };

Status ControlMovie(Line line) {
  const auto movie = PartOf<SonavoxMovieAssist>(line, "Element");
  if (!movie) return Status::Fail;
  switch (line.GetParamInt("Action")) {
    case Prepare: movie->Prepare(); break;
    case Play: movie->Play(); break;
    case PrepareAndPlay: movie->PrepareAndPlay(); break;
    // Ends at once whatever WaitFinish says, since a released movie has no end to wait for.
    case Release: movie->Release(); return Status::Succ;
    // An unknown action gives the movie no command, but offline it still waits.
    default: return WaitWhile(true);
  }
  return WaitWhile(line.GetParamInt("WaitFinish") != 0);
}

Status WaitForMovie(Line line) {
  const auto movie = PartOf<SonavoxMovieAssist>(line, "Element");
  // A movie that is missing or broken would never report its end, so it counts as finished and the
  // script goes on.
  if (!movie || movie->Error) return Status::Succ;
  // Prepare waits until the movie is ready, every other action until it has played to its end.
  return WaitWhile(!(line.GetParamInt("Action") == Prepare ? movie->PrepareReady() : movie->PlayEnd()));
}

// ---- Narration

bool Narrate(const std::string& name) {
  const auto narration = AsideManager::Instance();
  return narration && narration->StartAside(name);
}

bool NarrateOneOf(Line line) {
  const List<std::string> names = line.GetParamNames("Group", true);
  // Also protects the draw below: with no names, size() - 1 would wrap round to a huge index. Both
  // bounds are inclusive, so 3 names give 0 to 2.
  if (names.empty()) return false;
  return Narrate(names[std::uniform_int_distribution<size_t>(0, names.size() - 1)(engineRandom)]);
}

// Two kinds share a number: a line that names an element plays its dialogue, the other one waits for silence.
Status PlayDialogueOrWait(Line line) {
  const auto narration = AsideManager::Instance();
  if (line.HasParam("Aside")) {
    const auto dialogue = PartOf<AsideManager::Controller>(line, "Aside");
    return dialogue && narration && narration->StartAside(dialogue) ? Status::Succ : Status::Fail;
  }
  const Status status = WaitWhile(narration && narration->isPlaying);
  // The line's value is true once there is silence; online that is at once.
  line.SetReturnValue(status == Status::Succ);
  return status;
}

}  // namespace

void AddStoryInstructions(InstructionKinds& kinds) {
  using Kind = BLLInstructionFunc;
  using Is = InstructionKinds::Is;

  kinds.Do(Kind::PlayCinema, PlayFilm, WaitForFilm).Takes({"Name"});
  kinds.Do(Kind::ControlMovie, ControlMovie, WaitForMovie)
      .Takes({"Element", {"Action", Is::Whole}, {"WaitFinish", Is::Whole}});

  kinds.Do(Kind::PlayAsideByName, [](Line line) { return Narrate(line.GetParamString("AsideName")); }).Takes({"AsideName"});
  kinds.Do(Kind::PlayAsideByNameRandom, NarrateOneOf).Takes({"Group"});
  // The same function serves for start and wait. That can't start a dialogue twice, because its
  // branch never returns Running.
  kinds.Do(Kind::WaitAsideStop, PlayDialogueOrWait, PlayDialogueOrWait).Takes({"Aside"});
  kinds.Do(Kind::RecoverAside, [](Line) {
    const auto narration = AsideManager::Instance();
    return narration && narration->RecoverAside();
  });
}

}  // namespace zarn
