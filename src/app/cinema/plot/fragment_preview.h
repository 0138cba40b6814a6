#pragma once

#include <string>

#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_wave.h"
#include "app/cinema/tracks/dialog_track.h"
#include "engine/core/delegate.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "engine/gfx/renderer.h"

namespace zarn {
class Animator;
class AxisAction;
class Axis2DAction;
}

namespace zarn::Plot {

enum class PlotPrefabType : int32_t { None = 0, Plot = 1, Fragments = 2, Scene = 3 };

struct AssetStatus {
  Ptr<GameObject> Asset;
  std::string RefPath;  // empty: none
  PlotPrefabType ModelType = PlotPrefabType::None;
};

// Shows stories and their fragments as models that the player can turn, and tells them with voice and subtitles.
class FragmentPreview : public Component {
 public:
  int32_t LoadDelayMs = 0;
  float RotateSensitivity = 1;  // degrees a second
  float AngleLimit = 20;
  Ptr<Animator> AnimationRoot;  // the model stands below it
  Ptr<GameObject> _virtualCam;  // for the scene; a copy of it serves the others
  Ptr<zarn::Animator> Camera;   // which the stories move
  UNSAVED List<Ptr<MeshRenderer>> _cache;
  UNSAVED Vector2 _cachedRotate, _angle;
  UNSAVED AssetStatus _loading, _loaded;
  UNSAVED Ptr<GameObject> _root, _defaultVirtualCam;
  UNSAVED Delegate<void(Ptr<Transform>, PlotPrefabType)> OnModelLoaded;
  UNSAVED Delegate<void(bool)> OnLoading;
  UNSAVED OrderedMap<std::string, Ptr<GameObject>> Cache;  // by path
  Ptr<Moxa::Sonavox::SonavoxAudioWave> _audioWave;
  List<std::string> m_lanOrdersInXlsx{"none", "enu", "jpn", "chs"};  // columns of the voices in the table

  PROPERTY int32_t Count() const { return _cache.Count(); }
  PROPERTY PlotPrefabType ModelType() const { return _loaded.ModelType; }
  PROPERTY Ptr<GameObject> Root() const { return _root; }
  PROPERTY bool IsLoading() const { return !_loading.RefPath.empty(); }
  Ptr<MeshRenderer> GetPlotModel(int32_t index) const;

  // Showing. The latest request counts.
  Task<> SetPreview(PlotPrefabType type, std::string id);
  static std::string GetPath(PlotPrefabType type, const std::string& id);
  void TryPlayOut(PlotPrefabType target);
  void ClearLoading(PlotPrefabType former);
  void PlayAnimation(const std::string& state);
  Task<Ptr<GameObject>> LoadAsync(std::string path);
  void DoInstance(const std::string& path, Ptr<GameObject> original);
  void ReleaseOld();

  // Turning
  void BindRotate(Ptr<Axis2DAction> input);
  void BindRotate(Ptr<AxisAction> input, Vector2 direction);
  void Rotate(Vector2 input) { _cachedRotate = input; }

  // Telling. The callback comes once, at the end.
  void PlayTimeline(int32_t plotId, Ptr<CustomTimeline::TLDialogData> subtitle, Ptr<Moxa::Sonavox::SonavoxAudioAssist> voice,
                    Ptr<Moxa::Sonavox::SonavoxAudioAssist> background, float movieDuration,
                    Delegate<void(Ptr<TimelineDirector>)> onEnd);

  HIDDEN void Awake() override;

 private:
  struct Tracks {
    Ptr<TimelineTrack> dialog, voice, background;
  };

  void Update() override;
  Tracks BindTracks(TimelineDirector& director, Ptr<CustomTimeline::TLDialogData> subtitle,
                    Ptr<Moxa::Sonavox::SonavoxAudioAssist> voice, Ptr<Moxa::Sonavox::SonavoxAudioAssist> background,
                    float movieDuration);
  void Tell(const Tracks& tracks, uint32_t plotId) const;
  int VoiceColumn() const;

  Delegate<void(Ptr<TimelineDirector>)> whenTold;
};

}  // namespace zarn::Plot
