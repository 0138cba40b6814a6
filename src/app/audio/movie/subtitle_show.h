#pragma once

#include <string>

#include "engine/core/list.h"
#include "engine/scene/component.h"

namespace zarn {
class MeshText;
}

namespace zarn::Moxa::Sonavox {

struct SubtitleData;

// Shows the lines of a movie or voice at their times. Each run has a mark, so that who began one ends no other.
class SubtitleShow : public Component {
 public:
  static constexpr int64_t anyRun = -1;

  Ptr<MeshText> TextComponent;
  UNSAVED std::string Name;           // of the record
  List<Ptr<GameObject>> HideIfEmpty;  // shown while there is text
  // Those who seek set these.
  UNSAVED float m_passTime = -1;      // of the run, in seconds; below 0 there is none
  UNSAVED int32_t m_index = -1;       // of the line
  UNSAVED bool m_pause = false;

  int64_t Prepare(const std::string& name);  // the mark
  int64_t Play(const std::string& name);
  void PlayImmediate();                      // what was prepared
  void Jump(float time);
  void Stop(int64_t mark);
  void Pause(bool pause) { m_pause = pause; }
  void Refresh(float time);
  void UpdateText(const std::string& text);
  void EditorPlay(const std::string&, int64_t) {}

  HIDDEN void Awake() override;

 private:
  void Update() override;

  Ref<SubtitleData> m_subtitle;
  int64_t m_mark = 0;
};

}  // namespace zarn::Moxa::Sonavox
