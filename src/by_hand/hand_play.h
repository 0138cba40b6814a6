#pragma once

#include <chrono>
#include <functional>
#include <iosfwd>
#include <map>
#include <memory>
#include <string>

#include "engine/audio/audio_engine.h"
#include "engine/core/frame_time.h"
#include "engine/gfx/graphics.h"
#include "engine/input/devices.h"

namespace zarn {

class ScriptEnv;
class SoundRecording;

// Plays the client as a player would, by lines of text; `commands` in the source lists them. It steps the clock
// itself and leaves nothing to chance, so the same lines lead to the same game. Made before the clients that it plays;
// ends after them.
class HandPlay {
 public:
  explicit HandPlay(std::ostream& out);
  ~HandPlay();
  HandPlay(const HandPlay&) = delete;
  HandPlay& operator=(const HandPlay&) = delete;

  // Until the lines or the game end, also by the line `anew`. An Error names place and line of what can't be done.
  void Play(std::istream& lines, const std::string& file);
  void Do(const std::string& line);

  bool beginsAnew = false;  // another player shall

 private:
  struct Finger {
    int64_t id = 0;
    Vector2 place;
  };
  struct Command;
  static const Command commands[];

  void ReachLobby();
  void Enter(const std::string& place);
  void GoToRoom(const std::string& name);
  void PourOil(const std::string& which);
  void SendFoe(const std::string& which);
  void OpenRoom(const std::string& what);
  void JoinRoom(const std::string& file);
  void Press(const std::string& what);
  void Hold(const std::string& what);
  void Release(const std::string& what);
  void Type(const std::string& text);
  void Touch(const std::string& place);
  void Move(const std::string& places);
  void Lift(const std::string& place);
  void Tap(const std::string& place);
  void SetSize(const std::string& size);
  void Wait(const std::string& what);
  void SetPace(const std::string& pace);
  void RunScript(const std::string& text);
  void TellServices(const std::string& order);
  void SeeNothing(const std::string&);
  void BeginAnew(const std::string& number);
  void SavePicture(const std::string& file);
  void PrintHelp(const std::string&);
  void PrintScreen(const std::string&);
  void PrintBattle(const std::string&);
  void PrintSounds(const std::string& which);
  void Record(const std::string& file);
  void PrintState(const std::string&);

  void Seed(ScriptEnv& scripts);
  void CallScript(const char* function, const std::string& words);
  void Step();
  void WaitUntil(const std::function<bool()>& isReached, const std::string& what);
  void TellNewSounds();
  void SendFinger(uint32_t event, const Finger& finger);
  void SetElement(const std::string& name, float value);

  std::ostream& out;
  Graphics graphics;  // draws only when a picture is asked for
  Plexin::DeviceLink devices;
  Ref<Plexin::Controller> pad;
  std::map<std::string, Finger> fingers;  // by the place where they were put down, as it was written
  int64_t fingerCount = 0;
  int lineNumber = 0, luck = 1;
  bool isPaced = false, isUnseen = false, tellsSounds = false;
  PlaybackId latestSound = 0;  // that was told
  std::unique_ptr<SoundRecording> recording;
  std::chrono::steady_clock::time_point nextFrame;  // when it is due
  Ptr<ScriptEnv> seeded;
  MachineClock::WallTime (*const wallClock)();
  int64_t (*const stopwatch)();
};

}  // namespace zarn
