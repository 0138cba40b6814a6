/*
 * Loads story models, shows one at a time, turns it with the player's input and plays its timeline
 * with voice and subtitles. SetPreview starts the old model's exit, loads the new one and hands it
 * to DoInstance, which swaps them. _loading holds the request in progress and _loaded what stands
 * there now; comparing paths with them drops outdated results. PlayTimeline works on the timeline
 * of the model shown, so a model has to be in place first; it binds the tracks, refills their
 * clips and then plays.
 */
#include "app/cinema/plot/fragment_preview.h"

#include <algorithm>

#include "app/audio/sonavox_audio_manager.h"
#include "app/cinema/plot/audio_wave_texture.h"
#include "app/cinema/plot/subtitle_lines.h"
#include "app/cinema/tracks/audio_track.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/groups/input_action.h"
#include "config/xlsx/i18n.h"
#include "config/xlsx/plot_conf.h"
#include "engine/anim/clip/animator.h"
#include "engine/anim/timeline/stock_tracks.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "framework/asset/asset_manager.h"
#include "framework/extension/extension.h"
#include "framework/locale/localization_manager.h"

namespace zarn::Plot {

using namespace CustomTimeline;
using Moxa::Sonavox::SonavoxAudioAssist;
using Moxa::Sonavox::SonavoxAudioManager;
using Moxa::Sonavox::SonavoxAudioWave;
using Moxa::UI::UIExtensions;

void FragmentPreview::Awake() {
  if (_virtualCam) {
    // The copy is made before the original is switched off, so it starts out active and serves
    // until the first SetPreview chooses between the two.
    _defaultVirtualCam = NamedObject::Instantiate(_virtualCam, _virtualCam->transform().parent());
    _defaultVirtualCam->SetName("Default Virtual Camera");
    _virtualCam->SetActive(false);
  }
  if (!_audioWave) _audioWave = GetComponent<SonavoxAudioWave>();
  gameObject().GetOrAddComponent<AudioWaveTextureGenerator>();
}

Ptr<MeshRenderer> FragmentPreview::GetPlotModel(int32_t index) const {
  return index >= 0 && index < _cache.Count() ? _cache[static_cast<size_t>(index)] : nullptr;
}

// ---- Showing

std::string FragmentPreview::GetPath(PlotPrefabType type, const std::string& id) {
  // Scenes share one prefab whatever the id; Plot with id "12" gives
  // "Plot/PointCloud/PlotView/Plot-12". For the remaining type the id is itself the path.
  const std::string folder = "Plot/PointCloud/PlotView/";
  switch (type) {
    case PlotPrefabType::Scene: return folder + "Scene-tpl";
    case PlotPrefabType::Fragments: return folder + "Fragments-" + id;
    case PlotPrefabType::Plot: return folder + "Plot-" + id;
    default: return id;
  }
}

Task<> FragmentPreview::SetPreview(PlotPrefabType type, std::string id) {
  // The component can be destroyed while this coroutine waits, so self is tested before the later
  // steps.
  const Ref<FragmentPreview> self(this);
  const std::string path = GetPath(type, id);
  const bool isScene = type == PlotPrefabType::Scene;
  self->TryPlayOut(type);
  if (self->_defaultVirtualCam) self->_defaultVirtualCam->SetActive(!isScene);
  if (self->_virtualCam) self->_virtualCam->SetActive(isScene);
  // The wanted model is already there: it is announced again without loading. ClearLoading also
  // empties _loading, so a different model still on its way is dropped when it arrives.
  if (path == self->_loaded.RefPath) {
    if (self->_root) {
      self->_root->SetActive(true);  // the scene may have hidden it on its way
      self->OnModelLoaded(&self->_root->transform(), self->_loaded.ModelType);
    }
    self->ClearLoading(self->_loaded.ModelType);
    co_return;
  }
  // From here on this path is the valid request; a later call overwrites it.
  self->_loading = {nullptr, path, type};
  if (!path.empty()) self->OnLoading(true);
  const Ptr<GameObject> original = co_await self->LoadAsync(path);
  // Holds the swap back until "Plot-out" has been reached and played to its end. To or from the
  // scene there is nothing to wait for, because TryPlayOut hides the model at once in these cases.
  const auto isStillLeaving = [&] {
    if (isScene || self->_loaded.ModelType == PlotPrefabType::Scene || !self->AnimationRoot) return false;
    if (!self->AnimationRoot->HasState("Plot-out")) return false;
    return self->AnimationRoot->stateName() != "Plot-out" || self->AnimationRoot->normalizedTime() < 1;
  };
  while (self && isStillLeaving()) co_await Delay(10);
  if (self) self->DoInstance(path, original);
}

void FragmentPreview::TryPlayOut(PlotPrefabType target) {
  if (target == PlotPrefabType::Scene || _loaded.ModelType == PlotPrefabType::Scene || !AnimationRoot) {
    if (_root) _root->SetActive(false);
    return;
  }
  // Cleared before the exit is triggered; ClearLoading sets it again when the new model stands.
  AnimationRoot->SetBool("LoadingFinished", false);
  AnimationRoot->SetTrigger("Out");
}

Task<Ptr<GameObject>> FragmentPreview::LoadAsync(std::string path) {
  const Ref<FragmentPreview> self(this);
  // The delay comes before the look into the cache, so known models wait as well.
  if (self->LoadDelayMs > 0) co_await Delay(self->LoadDelayMs);
  if (const Ptr<GameObject>* known = self->Cache.Find(path)) co_return *known;
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const Ptr<GameObject> loaded = assets && self ? co_await assets->LoadAssetAsync<GameObject>(path, self) : nullptr;
  self->Cache[path] = loaded;
  co_return loaded;
}

// Another model may have been asked for meanwhile.
void FragmentPreview::DoInstance(const std::string& path, Ptr<GameObject> original) {
  if (path != _loading.RefPath) return;
  _loading.Asset = original;
  // Kept because ReleaseOld resets _loaded, while ClearLoading needs the former type to choose the
  // fade.
  const PlotPrefabType former = _loaded.ModelType;
  Guarded([&] {
    ReleaseOld();
    // When loading failed, the old model is gone and _loaded stays empty, so nothing is shown.
    if (!original) return;
    _root = NamedObject::Instantiate(original, AnimationRoot ? Ptr<Transform>(&AnimationRoot->transform()) : nullptr);
    _angle = {};
    Moxa::Core::Extension::SetDefault(_root->transform());
    // Inactive children are included, so the indices of GetPlotModel don't depend on what is
    // visible.
    for (const Ptr<MeshRenderer>& model : _root->GetComponentsInChildren<MeshRenderer>(true)) _cache.push_back(model);
    _loaded = _loading;
    OnModelLoaded(&_root->transform(), _loaded.ModelType);
  });
  // Stands outside the guarded part, so that the loading state ends even if there was nothing to
  // set up.
  ClearLoading(former);
}

void FragmentPreview::ReleaseOld() {
  if (_root) NamedObject::Destroy(_root);
  _root = nullptr;
  _cache.clear();
  _loaded = {};
}

void FragmentPreview::ClearLoading(PlotPrefabType former) {
  _loading = {};
  OnLoading(false);
  if (AnimationRoot) AnimationRoot->SetBool("LoadingFinished", true);
  // Fades in only when a story follows the scene. A repeated request passes the present type as
  // the former one and so never fades.
  if (former == PlotPrefabType::Scene && _loaded.ModelType == PlotPrefabType::Plot) PlayAnimation("Fade-In");
}

void FragmentPreview::PlayAnimation(const std::string& state) {
  const auto animator = _root ? _root->GetComponent<Animator>() : nullptr;
  if (animator) animator->Play(state);
}

// ---- Turning

void FragmentPreview::BindRotate(Ptr<Axis2DAction> input) {
  if (input) UIExtensions::BindAxis2DEvent(&input->transform(), {this, &FragmentPreview::Rotate});
}

void FragmentPreview::BindRotate(Ptr<AxisAction> input, Vector2 direction) {
  if (input)
    UIExtensions::BindAxisEvent(&input->transform(), {this, [this, direction](float value) { Rotate(direction * value); }});
}

void FragmentPreview::Update() {
  // Input is stored by Rotate and goes on turning the model each frame until a zero arrives.
  if (!_root || _cachedRotate == Vector2()) return;
  const float step = RotateSensitivity * FrameTime::deltaTime;
  // Sideways input turns about y, upward input about x. With a sensitivity of 30 and a frame of
  // 0.1 seconds, full input adds 3 degrees; from 18 that would be 21, and a limit of 20 cuts it to
  // 20.
  _angle.x = std::clamp(_angle.x + _cachedRotate.y * step, -AngleLimit, AngleLimit);
  _angle.y = std::clamp(_angle.y + _cachedRotate.x * step, -AngleLimit, AngleLimit);
  _root->transform().SetEulerAngles({_angle.x, _angle.y, 0});
}

// ---- Telling

namespace {

void AddCue(TimelineTrack& track, const std::string& cue, double start, bool playsToItsEnd) {
  const auto clip = Cast<TLAudioClip>(track.CreateClip(&TypeOf<TLAudioClip>()));
  const auto audio = SonavoxAudioManager::Instance();
  // -1 stands for an unknown length, also when there is no audio manager; such a cue gets half a
  // second.
  const float length = audio ? audio->GetCueDuration(cue) : -1;
  clip->start = start;
  clip->duration = length == -1 ? 0.5 : static_cast<double>(length);
  clip->clipTemplate->CueName = cue;
  clip->clipTemplate->Type = AudioSourceType::TwoD;
  clip->clipTemplate->PlayUntilEnd = playsToItsEnd;
}

// Languages without a column take the first one, here and below.
int TextColumn() {
  const auto texts = Localization::LocalizationManager::Instance();
  int column = 0;
  // The column is the position of the language's row in the table, so the order of the rows there
  // must match that of the text columns.
  for (const i18nRow& row : Xlsx::i18n()) {
    if (texts && row.Language() == texts->Language()) return column;
    ++column;
  }
  return 0;
}

}  // namespace

int FragmentPreview::VoiceColumn() const {
  const auto audio = SonavoxAudioManager::Instance();
  if (!audio) return 0;
  // The position in the list is the column: with the default list "jpn" gives 2.
  const auto found = std::ranges::find(m_lanOrdersInXlsx, audio->GetVoiceSettingStr("PCPlot"));
  return found == m_lanOrdersInXlsx.end() ? 0 : static_cast<int>(found - m_lanOrdersInXlsx.begin());
}

void FragmentPreview::PlayTimeline(int32_t plotId, Ptr<TLDialogData> subtitle, Ptr<SonavoxAudioAssist> voice,
                                   Ptr<SonavoxAudioAssist> background, float movieDuration,
                                   Delegate<void(Ptr<TimelineDirector>)> onEnd) {
  const auto director = _root ? _root->GetComponent<TimelineDirector>() : nullptr;
  // The callback is neither stored nor called in this case, so a caller mustn't wait for it.
  if (!director || !director->asset) {
    Log(LogLevel::Error, "Plot", Format("story {0} has no timeline", plotId));
    return;
  }
  // Removed before Stop, so that breaking off an earlier story doesn't report its end to the
  // earlier caller.
  director->stopped.Remove(whenTold);
  director->Stop();
  whenTold = onEnd;
  // The clips have to be in place before the director plays.
  Tell(BindTracks(*director, subtitle, voice, background, movieDuration), static_cast<uint32_t>(plotId));
  director->stopped.Add(whenTold);
  director->Play();
}

FragmentPreview::Tracks FragmentPreview::BindTracks(TimelineDirector& director, Ptr<TLDialogData> subtitle,
                                                    Ptr<SonavoxAudioAssist> voice, Ptr<SonavoxAudioAssist> background,
                                                    float movieDuration) {
  Tracks found;
  bool hasCamera = false, hasSound = false;
  for (const Ref<TimelineTrack>& track : director.asset->tracks) {
    if (hasCamera && hasSound) break;
    if (!track) continue;
    if (track->name == "Camera") {
      director.Bind(*track, Camera);
      hasCamera = true;
    } else if (track->name == "MovieDuration" && Cast<ActivationTrack>(track)) {
      // Only the first clip is stretched to the film's length, which the caller knows.
      if (!track->clips.empty()) track->clips[0]->duration = static_cast<double>(movieDuration);
    } else if (Cast<TLDialogTrack>(track)) {
      director.Bind(*track, subtitle);
      found.dialog = track;
    } else if (Cast<TLAudioTrack>(track)) {
      const bool isVoice = track->name == "Voice";
      if (isVoice) found.voice = track;
      if (track->name == "Background") found.background = track;
      if (isVoice || found.background == track) director.Bind(*track, isVoice ? voice : background);
      hasSound = true;
      if (_audioWave) _audioWave->SetSource(voice);
    }
  }
  return found;
}

// The clips stand in the model's timeline, and take the place of those of the last time.
void FragmentPreview::Tell(const Tracks& tracks, uint32_t plotId) const {
  // A model may lack some of these tracks; their pointers are then null and their share is left
  // out.
  for (const Ptr<TimelineTrack>& track : {tracks.dialog, tracks.voice, tracks.background}) {
    if (track) track->clips.clear();
  }
  const PlotConfRow plot = Xlsx::PlotConf().Get(plotId);
  if (tracks.background) AddCue(*tracks.background, "se_story_" + (plot ? plot.StorySuffix() : ""), 0, false);
  for (const SimpleSubInfo& line : LayOut(ReadSubtitles(plotId, VoiceColumn(), TextColumn()))) {
    // Subtitle times are in milliseconds, clips in seconds: 1500 becomes 1.5.
    const double start = static_cast<double>(line.start) / 1000;
    if (tracks.dialog) {
      const auto clip = Cast<TLDialogClip>(tracks.dialog->CreateClip(&TypeOf<TLDialogClip>()));
      clip->start = start;
      clip->duration = static_cast<double>(line.dur) / 1000;
      clip->clipTemplate->localeTag = line.localeKey;
      clip->clipTemplate->typeWriter = false;
    }
    // Voice starts together with its subtitle but takes its length from the cue, so the two may
    // end at different times.
    if (tracks.voice) AddCue(*tracks.voice, line.voice, start, true);
  }
}

}  // namespace zarn::Plot
