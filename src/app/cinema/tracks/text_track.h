#pragma once

#include <string>

#include "app/cinema/tracks/track_clips.h"

namespace zarn {
class MeshText;
}

// One text on the screen, which changes with the clips
namespace zarn::CustomTimeline {

class TLTextBehaviour : public TLBehaviour {
 public:
  std::string localizationKey;
  UNSAVED ClipCaps mode = ClipCaps::None;
};

class TLTextClip : public TLClipWithCaps<TLTextBehaviour> {};

class TLTextTrack : public TimelineTrack {
 public:
  PROPERTY const Type* outputKind() const override;
  HIDDEN Ref<TimelineMixer> CreateMixer(TimelineDirector& director) override;
};

class TLTextData : public Component {
 public:
  std::string Content;   // for authors
  Ptr<GameObject> Root;  // shown while there is a clip
  Ptr<MeshText> Text;
  UNSAVED std::string _cachedKey;

  void UpdateContent(bool enable, const std::string& key);
};

}  // namespace zarn::CustomTimeline
