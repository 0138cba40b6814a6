/*
 * Carries out lines of text as commands upon a running client. Do splits a line into a name and
 * its arguments, finds the name in a table and calls the method that stands there. Methods that
 * need time let frames pass through Step, which also seeds new scripts, reports sounds and keeps
 * the pace. As long as a HandPlay lives, the machine's clocks are replaced by ones that follow the
 * frames, so it must outlive the clients that read them.
 */
#include "by_hand/hand_play.h"

#include <SDL2/SDL_events.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <istream>
#include <sstream>
#include <thread>

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_state.h"
#include "app/battle/core/battle_utils.h"
#include "app/vfx/vfx_manager.h"
#include "by_hand/screen_text.h"
#include "by_hand/shortcuts.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/audio/sound_recording.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/json.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/workers.h"
#include "engine/gfx/gles_device.h"
#include "engine/gfx/png.h"
#include "engine/gfx/screen.h"
#include "engine/input/standard_elements.h"
#include "engine/scene/scene.h"
#include "framework/native/host_info.h"
#include "framework/time/clocks.h"
#include "host/script/js_manager.h"
#include "net/transport/http_request.h"

namespace zarn {
namespace {

constexpr double frameSeconds = 1.0 / 60;
// 3600 frames of a 60th of a second are one minute of game time, as the message of WaitUntil says.
constexpr int patience = 60 * 60;  // frames that a condition may take

// Clocks that stand still between frames
int64_t PassedTicks() { return static_cast<int64_t>(FrameTime::realtimeSinceStartup * ticksPerSecond); }
// A fixed start plus the time of the frames so far, so that each run sees the same dates. A tick
// counts as 100 nanoseconds.
MachineClock::WallTime Now() {
  constexpr std::chrono::system_clock::time_point start{std::chrono::hours(24 * 365 * 50)};
  return start + std::chrono::duration_cast<MachineClock::WallTime::duration>(std::chrono::nanoseconds(100 * PassedTicks()));
}

// Looks the environment up on each call rather than keeping it, as another player's client brings
// one of its own.
ScriptEnv& Scripts() {
  const Ptr<JsManager> manager = JsManager::Instance();
  if (!manager || !manager->Env()) throw InvalidOperationError("the scripts don't run yet");
  return *manager->Env();
}

// Bodies don't move while nobody sees them, and between two pictures nobody does.
void ShowPose(SkeletonAnimation& body) {
  body.BuildMesh();  // it finds out that it is seen
  // Zero seconds, so that taking a picture doesn't move the animation on.
  body.Advance(0);
  body.BuildMesh();
}

// Some keys have another name on the screen than in the list of keys.
std::string KeyNamed(const std::string& name) {
  static const std::map<std::string_view, std::string_view> shown = {
      {"ENTER", "Return"}, {"ESC", "Escape"},       {"SPACE", "Space"},       {"TAB", "Tab"},     {"BACK", "Backspace"},
      {"DEL", "Delete"},   {"SHIFT", "Left Shift"}, {"CTRL", "Left Control"}, {"ALT", "Left Alt"}};
  // A name that isn't in the table stays as it is, so ENTER and Return both lead to Return.
  const auto found = shown.find(name);
  return found == shown.end() ? name : std::string(found->second);
}

std::string NamesOf(const List<Plexin::Element>& elements) {
  std::vector<std::string> names;
  for (const Plexin::Element& element : elements) names.push_back(element.name);
  return Join(names, ", ");
}

// Cuts the first word off the text and returns it; the text keeps the rest without the blanks
// between. "window Login" returns "window" and leaves "Login"; a single word leaves an empty text.
std::string TakeWord(std::string& text) {
  const size_t end = std::min(text.find(' '), text.size());
  std::string word = text.substr(0, end);
  text.erase(0, std::min(text.find_first_not_of(' ', end), text.size()));
  return word;
}

}  // namespace

// A row of the table. The arguments are only text for the help; each method reads and checks its
// own.
struct HandPlay::Command {
  std::string_view name, arguments;
  void (HandPlay::*run)(const std::string& arguments);
};

// Help prints the rows in this order. Each method gets all that follows the name as one string,
// even if it has no use for it.
const HandPlay::Command HandPlay::commands[] = {
    {"help",
     "prints this. A KEY is called as on the screen, ENTER, or as in the list of keys, Return; "
     "a PLACE is a part of a window, Menu/Fight, or a point of the picture, 640,360",
     &HandPlay::PrintHelp},
    {"enter", "PLACE: from the title or the lobby; lib/places names them", &HandPlay::Enter},
    {"room", "NAME: a run through the fens, in a room whose stage begins so, like Fens/Pools", &HandPlay::GoToRoom},
    {"oil", "ID [LEVEL]: the hero gets it", &HandPlay::PourOil},
    {"foe", "ID [DISTANCE]: one comes, before the hero", &HandPlay::SendFoe},
    {"host", "FILE [SCENE]: a match for two, whose code goes to the file; it begins once the other has come",
     &HandPlay::OpenRoom},
    {"join", "FILE: the match whose code stands there", &HandPlay::JoinRoom},
    {"press", "KEY | pad BUTTON: for a moment", &HandPlay::Press},
    {"hold", "KEY | pad BUTTON | pad AXIS VALUE", &HandPlay::Hold},
    {"release", "KEY | pad BUTTON | pad AXIS", &HandPlay::Release},
    {"type", "TEXT: on a keyboard, where a field is chosen", &HandPlay::Type},
    {"touch", "PLACE", &HandPlay::Touch},
    {"move", "PLACE PLACE: the finger that was put down at the first", &HandPlay::Move},
    {"lift", "PLACE: the finger that was put down there", &HandPlay::Lift},
    {"tap", "PLACE", &HandPlay::Tap},
    {"size", "WIDTH HEIGHT: of the picture; 1280 720 at first, 1600 720 like a phone's, 960 720 like a tablet's",
     &HandPlay::SetSize},
    {"wait", "FRAMES | window NAME | scene NAME | until SCRIPT", &HandPlay::Wait},
    {"pace", "real | quick: a match with other devices needs real time", &HandPlay::SetPace},
    {"run", "SCRIPT: prints its value", &HandPlay::RunScript},
    {"services", "ORDER: what tests/service is to do, as JSON; without one it tells what came", &HandPlay::TellServices},
    {"picture", "FILE.png", &HandPlay::SavePicture},
    {"record", "[FILE.wav]: from now on what is heard goes there; without a name it ends", &HandPlay::Record},
    {"screen", "prints windows, texts and buttons", &HandPlay::PrintScreen},
    {"battle", "prints the actors", &HandPlay::PrintBattle},
    {"sounds", "[each]: prints what sounds, how loud and for whom; or from now on each sound when it begins",
     &HandPlay::PrintSounds},
    {"state", "prints all that the battle goes on from, to compare it with another play", &HandPlay::PrintState},
    {"unseen", "from now on nobody sees or hears the battle, which must be the same", &HandPlay::SeeNothing},
    {"anew", "[NUMBER]: ends the game; another player begins one, whose luck hangs on the number", &HandPlay::BeginAnew},
};

HandPlay::HandPlay(std::ostream& out)
    : out(out),
      graphics(std::make_shared<GlesDevice>()),
      wallClock(std::exchange(MachineClock::now, &Now)),
      stopwatch(std::exchange(MachineClock::stopwatch, &PassedTicks)) {
  graphics.isSeen = false;
  // Threads finish in no fixed order, which could make two plays of the same lines differ.
  Workers::areUsed = false;
}

HandPlay::~HandPlay() {
  Workers::areUsed = true;
  // The clocks are function pointers for the whole process, so those found at construction go
  // back.
  MachineClock::now = wallClock;
  MachineClock::stopwatch = stopwatch;
}

void HandPlay::Play(std::istream& lines, const std::string& file) {
  if (lines.tellg() == 0) lineNumber = 0;  // else it goes on with another player
  // The exit code is asked before a line is read. The other way round, the line after `anew` would
  // be taken from the stream and lost to the next player.
  for (std::string line; !MainLoop::ExitCode() && std::getline(lines, line);) {
    ++lineNumber;
    try {
      Do(line);
    } catch (const std::exception& error) {
      // Unlike at the console, the first failure ends the play, since later lines count on what
      // this one should have done.
      throw Error(file + ":" + std::to_string(lineNumber) + ": " + error.what());
    }
  }
}

void HandPlay::Do(const std::string& line) {
  // A line of blanks only becomes empty here and does nothing, like a comment with #.
  std::string arguments = line.substr(std::min(line.find_first_not_of(' '), line.size()));
  if (arguments.empty() || arguments.front() == '#') return;
  const std::string name = TakeWord(arguments);
  // "press pad A" finds press and leaves "pad A" as its arguments.
  const auto command = std::ranges::find(commands, name, &Command::name);
  if (command != std::end(commands)) return (this->*command->run)(arguments);
  throw ArgumentError("there is no command " + name + "; help lists them");
}

void HandPlay::PrintHelp(const std::string&) {
  for (const Command& command : commands) out << command.name << " " << command.arguments << "\n";
}

// Whatever draws by chance. The scripts have a chance of their own.
void HandPlay::Seed(ScriptEnv& scripts) {
  // Each number is the last one times 48271, modulo 2147483647, then divided by that: luck 1 gives
  // 48271 / 2147483647 first, about 0.00002. The products stay below 2^53, so the doubles of a
  // script hold them exactly. The block hides the seed from other scripts.
  scripts.Eval("{ let seed = " + std::to_string(luck) +
               "; Math.random = () => (seed = seed * 48271 % 2147483647) / 2147483647; }");
  engineRandom.seed(static_cast<uint32_t>(luck));
  BattleUtils::InitBattleRandom(luck);
}

// One frame of the game. Whatever lets time pass in a command comes through here, so seeding,
// hiding and telling of sounds can't be left out.
void HandPlay::Step() {
  const Ptr<JsManager> manager = JsManager::Instance();
  // Compared with the environment seeded last, so each gets its seed once, before the next frame
  // runs. Seeding in every frame would repeat the same numbers.
  if (const Ref<ScriptEnv> scripts = manager ? manager->Env() : nullptr; scripts && scripts != seeded) {
    Seed(*scripts);
    seeded = scripts;
  }
  // Done again for each frame, to reach actors who have come since the last one.
  if (isUnseen && BattleBase::Cur) HideActors(*BattleBase::Cur);
  MainLoop::Step(frameSeconds);
  TellNewSounds();
  if (!isPaced) return;
  using Clock = std::chrono::steady_clock;
  // Counts from the time when the last frame was due, so small delays even out. After a long one
  // it counts from now instead of hurrying: due at 100 ms, the next frame is due at 117, but at
  // 150 if it is 150 already.
  nextFrame = std::max(nextFrame + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(frameSeconds)),
                       Clock::now());
  std::this_thread::sleep_until(nextFrame);
}

void HandPlay::SetElement(const std::string& name, float value) {
  using namespace Plexin;
  const Ptr<Package> package = Package::Instance();
  if (!package) throw InvalidOperationError("the game takes no input yet");
  const bool isPad = name.starts_with("pad ");
  // The pad is connected when first used, and a new one when the present package doesn't know it,
  // as after a change of client.
  if (isPad && (!pad || !package->controllers().Contains(pad))) {
    pad = MakeRef<Controller>();
    pad->identity.controllerType = ControllerType::Joystick;
    pad->name = "Controller";
    pad->elements = GamepadElements();
    pad->sticks = GamepadSticks();
    package->Connect(pad);
  }
  const Ref<Controller> controller = isPad ? pad : package->keyboard();
  // "pad " is four characters long; what follows is the name of the element.
  const Element* element = controller->FindElement(isPad ? name.substr(4) : KeyNamed(name));
  if (element == nullptr) throw ArgumentError("there is no " + name + ", but " + NamesOf(controller->elements));
  // An axis takes the value itself; for a button everything but 0 means down. So release with its
  // 0 also brings an axis back to the middle.
  if (element->type == ElementType::Axis) controller->SetAxis(element->id, value);
  else controller->SetButton(element->id, value != 0);
}

void HandPlay::CallScript(const char* function, const std::string& words) {
  // The function is source text, called with each word as an argument of its own: "12 3" passes
  // '12' and '3', an empty text nothing. Writing the words as JSON keeps quotes in them from
  // ending the string.
  Scripts().Eval("(" + std::string(function) + ")(..." + Json(words).Write() + ".split(' ').filter(Boolean))");
}

void HandPlay::ReachLobby() {
  // Commands may call this at any time before a run; with the lobby open it costs no frame. From
  // elsewhere it counts on the title coming up, or the wait gives up.
  if (IsWindowOpen("Lobby")) return;
  Wait("window Login");
  Tap("Start");
  Wait("window Lobby");
}

void HandPlay::Enter(const std::string& place) {
  ReachLobby();
  CallScript(shortcuts::enter, place);
  Wait("window Fight");
}

void HandPlay::GoToRoom(const std::string& name) {
  ReachLobby();
  // The wish has to be told before the run begins, the jump needs the window Fight, for which
  // Enter waits.
  CallScript(shortcuts::wishForRoom, name);
  Enter("fens");
  CallScript(shortcuts::goToRoom, name);
}

void HandPlay::PourOil(const std::string& which) { CallScript(shortcuts::pourOil, which); }
void HandPlay::SendFoe(const std::string& which) { CallScript(shortcuts::sendFoe, which); }

// Two programs meet by a file, as players do by a code that one tells the other.
void HandPlay::OpenRoom(const std::string& what) {
  std::string scene = what;
  // What remains after the file's name is the scene; if nothing remains, the default below is
  // taken.
  const std::string file = TakeWord(scene);
  ReachLobby();
  SetPace("real");
  const std::string mode = scene.empty() ? "ScenePvpBoss" : scene;
  // The stream ends with this statement, so the code is on disk before the wait below, during
  // which the other program needs it.
  std::ofstream(file) << Scripts().Eval<std::string>("require('lib/lounge').openFor('" + mode + "', 2)");
  CallScript("() => require('lib/together').enter()", "");
  Wait("window Fight");
}

void HandPlay::JoinRoom(const std::string& file) {
  ReachLobby();
  SetPace("real");
  std::string code;
  // The file is opened anew before each frame; one that is missing or still empty only means to
  // wait on.
  WaitUntil([&] { return static_cast<bool>(std::ifstream(file) >> code); }, "a code in " + file);
  // A code serves once; if it stayed, a later join would take the old one.
  std::filesystem::remove(file);
  CallScript(shortcuts::joinRoom, code);
  Wait("window Fight");
}

void HandPlay::Press(const std::string& what) {
  constexpr int moment = 3;  // frames
  // Down for three frames, then one more after the release, so that the game gets to see both
  // changes.
  SetElement(what, 1);
  for (int frame = 0; frame < moment; ++frame) Step();
  SetElement(what, 0);
  Step();
}

void HandPlay::Hold(const std::string& what) {
  const size_t blank = what.rfind(' ');
  float value = 0;
  // Only a number after the last blank is a value: "pad AXIS -0.5" sets -0.5, while in "pad
  // BUTTON" the whole text is the name and the value is 1. Nothing lets go by itself; that takes a
  // release.
  const bool hasValue = blank != std::string::npos && std::istringstream(what.substr(blank)) >> value;
  SetElement(hasValue ? what.substr(0, blank) : what, hasValue ? value : 1);
}

void HandPlay::Release(const std::string& what) { SetElement(what, 0); }

void HandPlay::Type(const std::string& text) {
  for (const char32_t letter : ToUtf32(text)) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    // An event has room for a short text only, so each letter gets its own. The last byte stays 0
    // from the initialization and ends the string.
    ToUtf8(std::u32string{letter}).copy(event.text.text, sizeof event.text.text - 1);
    devices.Handle(event);
  }
  Step();
}

void HandPlay::SendFinger(uint32_t type, const Finger& finger) {
  SDL_Event event{};
  event.type = type;
  event.tfinger.fingerId = finger.id;
  // SDL gives a finger's place as a share of the window: 640,360 in a picture of 1280 by 720
  // becomes 0.5,0.5.
  event.tfinger.x = finger.place.x / static_cast<float>(Screen::width());
  event.tfinger.y = finger.place.y / static_cast<float>(Screen::height());
  devices.Handle(event);
}

void HandPlay::Touch(const std::string& place) {
  // Found before the finger is entered, so that a place that doesn't exist leaves no finger
  // behind.
  const Vector2 point = FindPlace(place);
  const auto [finger, isNew] = fingers.emplace(place, Finger{++fingerCount, point});
  if (!isNew) throw ArgumentError("a finger is there already");
  SendFinger(SDL_FINGERDOWN, finger->second);
}

void HandPlay::Move(const std::string& places) {
  std::string to = places;
  // A finger keeps the name of the place where it was put down: after "touch A" and "move A B",
  // the next is "move A C" or "lift A".
  const auto finger = fingers.find(TakeWord(to));
  if (finger == fingers.end()) throw ArgumentError("no finger was put down there");
  finger->second.place = FindPlace(to);
  SendFinger(SDL_FINGERMOTION, finger->second);
}

void HandPlay::Lift(const std::string& place) {
  // Taken out of the map, so the place can be touched again. The finger goes up where it was last
  // moved to.
  const auto finger = fingers.extract(place);
  if (!finger) throw ArgumentError("no finger was put down there");
  SendFinger(SDL_FINGERUP, finger.mapped());
}

void HandPlay::Tap(const std::string& place) {
  Touch(place);
  // A frame between down and up, or both would reach the game at once.
  Step();
  Lift(place);
  Step();
}

void HandPlay::SetSize(const std::string& size) {
  int width = 0, height = 0;
  if (!(std::istringstream(size) >> width >> height) || width < 1 || height < 1)
    throw ArgumentError("which WIDTH and HEIGHT?");
  Screen::SetResolution(width, height, false);
}

void HandPlay::Wait(const std::string& what) {
  std::string name = what;
  const std::string kind = TakeWord(name);
  // Only a number that stands alone counts frames; with a second word the first has to be one of
  // the kinds below.
  if (int frames = 0; name.empty() && std::istringstream(kind) >> frames) {
    while (frames-- > 0 && !MainLoop::ExitCode()) Step();
    return;
  }
  // The conditions refer to name, which lives until WaitUntil returns.
  std::function<bool()> isReached;
  if (kind == "window") isReached = [&] { return IsWindowOpen(name); };
  else if (kind == "scene") isReached = [&] { return Scene::Active()->name() == name; };
  else if (kind == "until") isReached = [&] { return Scripts().Eval<bool>("!!(" + name + ")"); };
  else throw ArgumentError("wait for what? FRAMES, window NAME, scene NAME or until SCRIPT");
  WaitUntil(isReached, what);
}

void HandPlay::WaitUntil(const std::function<bool()>& isReached, const std::string& what) {
  // The condition is asked before each frame, so one that holds already lets no time pass.
  for (int frame = 0; !isReached(); ++frame) {
    if (frame == patience)
      throw InvalidOperationError("a minute has passed without " + what + ", and there is\n" + DescribeScreen());
    // Without this a game that has quit would be stepped on until patience ends.
    if (MainLoop::ExitCode()) throw InvalidOperationError("the game has ended without " + what);
    Step();
  }
}

void HandPlay::SetPace(const std::string& pace) {
  if (pace != "real" && pace != "quick") throw ArgumentError("there is no pace " + pace);
  isPaced = pace == "real";
}

void HandPlay::RunScript(const std::string& text) {
  // Called in this indirect way, eval works in the global scope, so what one line declares with
  // var is there for the next. String makes any value printable.
  out << Scripts().Eval<std::string>("String((0, eval)(" + Json(text).Write() + "))") << "\n";
}

void HandPlay::TellServices(const std::string& order) {
  constexpr std::string_view option = "services=", document = "/locale";
  const std::vector<std::string>& arguments = Moxa::Native::HostInfo::arguments;
  const auto found = std::ranges::find_if(arguments, [&](const std::string& one) { return one.starts_with(option); });
  if (found == arguments.end()) throw InvalidOperationError("no services play along");
  // Both ends are cut by their length alone, so the argument must end with /locale:
  // "services=URL/locale" gives "URL/control".
  const std::string url = found->substr(option.size(), found->size() - option.size() - document.size()) + "/control";
  Json orders = order.empty() ? Json::Object() : Json::Parse(order);
  const auto now = std::chrono::duration_cast<std::chrono::seconds>(Now().time_since_epoch());
  // Sent with each order, even an empty one, so the services' clock follows the game's.
  orders.Set("clock", static_cast<int64_t>(now.count()));  // here it goes as fast as the frames
  const auto answer = NetModule::SendHttpRequest("POST", url, orders.Write());
  if (!answer) throw InvalidOperationError("the services refuse that");
  // The empty order above has only set the clock; now the services are asked what has reached
  // them.
  if (order.empty()) out << NetModule::SendHttpRequest("GET", url, "").value_or("") << std::endl;
}

void HandPlay::SavePicture(const std::string& file) {
  // This picture isn't kept; it prepares what the second one shows.
  graphics.RenderFrame();
  // Goes by the renderers, so a body is posed only if something of it can be drawn.
  for (const Ptr<Renderer>& one : Renderer::Enabled()) {
    if (const Ptr<SkeletonAnimation> body = one->GetComponentInParent<SkeletonAnimation>()) ShowPose(*body);
  }
  graphics.RenderFrame();  // a window's backdrop is ready one picture later
  const Ref<RenderTexture> drawn = graphics.Picture();  // the screen may have got another size since
  std::ofstream picture(file, std::ios::binary);
  if (!(picture << EncodePng(graphics.GetDevice().ReadPixels(drawn), drawn->width()))) throw IoError("can't write " + file);
}

void HandPlay::PrintScreen(const std::string&) { out << DescribeScreen(); }
void HandPlay::PrintBattle(const std::string&) { out << DescribeBattle(); }

void HandPlay::PrintSounds(const std::string& which) {
  if (!which.empty() && which != "each") throw ArgumentError("there are no sounds " + which);
  if (which.empty()) out << DescribeSounds();
  else tellsSounds = true;
}

void HandPlay::TellNewSounds() {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  if (!tellsSounds || !engine) return;
  // Only ids above latestSound are described. With 7 told last and 5, 7 and 9 sounding, 9 alone is
  // news and becomes the latest.
  const std::string news = DescribeSounds(latestSound);
  if (!news.empty()) out << Format("{0:F2} s\n", FrameTime::realtimeSinceStartup) << news;
  if (const auto sounds = engine->Sounds(); !sounds.empty()) latestSound = std::max(latestSound, sounds.back().id);
}

void HandPlay::Record(const std::string& file) {
  // The old recording ends before the next one begins, even if both go to the same file.
  recording = nullptr;
  if (!file.empty()) recording = std::make_unique<SoundRecording>(file);
}

void HandPlay::PrintState(const std::string&) { out << (BattleBase::Cur ? StateOf(*BattleBase::Cur) : "no battle\n"); }

void HandPlay::SeeNothing(const std::string&) {
  // The flag lets Step hide the actors from now on; effects and sounds are shut down once, here.
  isUnseen = true;
  if (const auto effects = Moxa::VFX::VFXManager::Instance()) effects->Uninit();
  if (const auto sounds = Moxa::Sonavox::SonavoxAudioManager::Instance()) sounds->Uninit();
}

void HandPlay::BeginAnew(const std::string& number) {
  // A text that is no number throws here, before anything has changed. The luck takes effect when
  // Step meets the next player's scripts.
  luck = number.empty() ? 1 : std::stoi(number);
  beginsAnew = true;
  // This object outlives the client, so whatever belonged to the old player is reset by hand.
  fingers.clear();
  isPaced = isUnseen = tellsSounds = false;
  latestSound = 0;
  // Sets the exit code that ends the loop over the lines; the caller then sees beginsAnew and
  // makes another client.
  MainLoop::Quit();
}

}  // namespace zarn
