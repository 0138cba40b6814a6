#pragma once

#include <functional>
#include <string_view>

#include "engine/anim/animation_frame.h"
#include "engine/audio/audio_engine.h"
#include "engine/core/marks.h"
#include "engine/scene/named_object.h"
#include "engine/scene/scene_frame.h"
#include "engine/ui/ui_frame.h"

namespace zarn {

// The running game, from its first scene on. The folders must be known; see HostFolders. Frames are made by
// MainLoop::Step, until MainLoop::ExitCode has a value.
class Client {
 public:
  static inline bool PlaysItself = false;  // scripts then play what a player would

  HIDDEN explicit Client(AudioOutput sound);
  ~Client();

 private:
  static void UseFile(std::string_view name, const std::function<void(Ptr<NamedObject>)>& use);
  static void OpenPipeline();  // draws from the first frame on
  static void OpenFirstScene();

  SceneFrame scenes;
  AnimationFrame animation;
  UIFrame interface;
  AudioEngine audio;
};

}  // namespace zarn
