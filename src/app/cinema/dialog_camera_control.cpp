/*
 * Moves the battle camera towards a talk and back with up to four prepared moves. Preparing waits
 * for the camera to settle, stores its position and writes start and end points into the moves; In
 * and Out then play them through the coroutine Moving. Both coroutines hold a Busy guard, so the
 * Waiting flag lets one step run at a time and calls made meanwhile return without effect. Prepare
 * therefore has to finish before In is called, and In before Out.
 */
#include "app/cinema/dialog_camera_control.h"

#include <cmath>

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/map_element.h"
#include "app/battle/player/player_obj.h"
#include "config/xlsx/dialogue_counterpart_conf.h"
#include "engine/core/frame_time.h"
#include "engine/core/wait.h"
#include "framework/asset/asset_manager.h"

namespace zarn::ZarnDialogue {

namespace {

enum CounterpartType { Promotor = 2, Npc = 4 };

// Id 0 means that there is no counterpart; the default row returned for it tests as false, which
// callers rely on.
DialogueCounterpartConfRow CounterpartOf(uint32_t id) {
  return id != 0 ? Xlsx::DialogueCounterpartConf().Get(id) : DialogueCounterpartConfRow();
}

// Controls 0, 1 and 2 take x, y and z. A move that isn't assigned is passed over, so callers
// needn't test for it.
void SetEnds(const Ptr<CameraManualControl>& control, bool isStart, Vector3 place) {
  if (!control) return;
  const float values[] = {place.x, place.y, place.z};
  for (int32_t axis = 0; axis < 3; ++axis) control->SetControlVal(axis, isStart, values[axis]);
}

void SetWay(const Ptr<CameraManualControl>& control, Vector3 from, Vector3 to) {
  SetEnds(control, true, from);
  SetEnds(control, false, to);
}

}  // namespace

// However a step ends, the next one may begin.
struct DialogCameraControl::Busy {
  explicit Busy(Ptr<DialogCameraControl> of) : control(of) { control->Waiting = true; }
  // The component may be gone before the coroutine's frame is, hence the test.
  ~Busy() {
    if (control) control->Waiting = false;
  }
  // A copy would clear Waiting when it dies, while the step is still running.
  Busy(const Busy&) = delete;
  Busy& operator=(const Busy&) = delete;

  const Ptr<DialogCameraControl> control;
};

void DialogCameraControl::Awake() {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  if (assets) m_camDialogConf = Ref<CameraDialogConf>(assets->LoadAsset<CameraDialogConf>("Data/CameraDialogConf", this));
}

// Runs on disable and again on destroy. Control is given back here too, so a talk broken off
// halfway doesn't keep hold of the camera.
void DialogCameraControl::release() {
  for (const Ptr<CameraManualControl>& control : {CameraIn, CameraIn1, CameraIn2, CameraOut}) {
    if (control) control->Stop();
  }
  if (CameraOut) CameraOut->ReleaseControl();
}

void DialogCameraControl::Prepare(const std::string& tag, bool initFromConfig) {
  if (!Waiting) StartCoroutine(Preparing(tag, 0, initFromConfig));
}

void DialogCameraControl::Prepare(uint32_t counterpartId, bool initFromConfig) {
  if (Waiting) return;
  DialogueCounterpartConfRow row;
  // An unknown id falls back to the default tag, yet the id itself is still handed on and stored.
  const bool isKnown = Xlsx::DialogueCounterpartConf().TryGet(counterpartId, row);
  const std::string byDefault = m_camDialogConf ? m_camDialogConf->DefaultTag : "";
  StartCoroutine(Preparing(isKnown ? row.Tag() : byDefault, counterpartId, initFromConfig));
}

Routine DialogCameraControl::Preparing(std::string tag, uint32_t counterpartId, bool initFromConfig) {
  const Busy busy(this);
  // Undoes an earlier SkipOut, which holds only until the next preparation.
  m_restored = false;
  m_counterpartId = counterpartId;
  // Without this step Param keeps what an earlier preparation or a caller put there. A tag without
  // settings takes those of the default tag.
  if (initFromConfig && m_camDialogConf) {
    Param = m_camDialogConf->GetParam(tag);
    if (!Param) Param = m_camDialogConf->GetParam(m_camDialogConf->DefaultTag);
  }
  const Ptr<CameraDirector> camera = CameraDirector::Cur;
  if (!camera || !Param) co_return;

  // At rest means less than 0.01 units between two frames. The wait ends anyway once more than 0.5
  // seconds have passed: with frames of 0.2 seconds the sum goes 0.2, 0.4, 0.6, and the third
  // frame is the last.
  constexpr float still = 0.01f, longest = 0.5f;
  Vector3 before = camera->FinalPos();
  float waited = 0;
  do {
    co_await WaitNextFrame();
    if (!camera || (camera->FinalPos() - before).Magnitude() < still) break;
    before = camera->FinalPos();
    waited += FrameTime::deltaTime;
  } while (waited <= longest);

  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  // The camera is tested again because it may have vanished during the wait. Leaving here keeps
  // the former ways and the former m_cachePos.
  if (!camera || !player) co_return;
  m_cachePos = camera->transform().position();
  SetWays({player->Position().x, player->Position().y, 0});
}

// Needs Param, a current battle and a fresh m_cachePos, which Preparing has made sure of. The
// curves go in first, then the ends are written on them.
void DialogCameraControl::SetWays(Vector3 player) {
  const struct {
    Ptr<CameraManualControl> control;
    const List<Ref<CurvePart>>& curves;
  } all[] = {{CameraIn, Param->In}, {CameraIn1, Param->In1}, {CameraIn2, Param->In2}, {CameraOut, Param->Out}};
  for (const auto& [control, curves] : all) {
    if (control) control->ResetControls(curves);
  }
  // Heights are relative to the player, depth is not: with the player at y 1 and YRelative 2 the
  // camera ends at y 3, wherever he stands in z.
  const float x = EndX(player.x), near = player.y + Param->YRelative, half = player.y + Param->YRelativeMid;
  SetWay(CameraIn, m_cachePos, {x, near, Param->ZAbsolute});
  SetEnds(CameraOut, false, m_cachePos);
  const DialogueCounterpartConfRow counterpart = CounterpartOf(m_counterpartId);
  // Only a Promotor gets ends for the two-step approach. After a Prepare by tag the id is 0, so
  // this returns as well.
  if (!counterpart || static_cast<int>(counterpart.Type()) != Promotor) return;
  SetWay(CameraIn1, m_cachePos, {x, half, Param->ZAbsolute});
  if (!CameraIn2) return;
  // The first step has already reached the final x and z, so the second is given heights alone, in
  // its control 0.
  CameraIn2->SetControlVal(0, true, half);
  CameraIn2->SetControlVal(0, false, near);
}

// A named map element wins and is taken exactly. Otherwise the goal is the player's x, or for an
// Npc the middle between the two: player at 4 and Npc at 8 give 6. If the camera stands at 5.5 and
// XIgnoreOffset is 1, the difference of 0.5 is too small to matter, and x stays 5.5.
float DialogCameraControl::EndX(float playerX) const {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const Ptr<MapElement> element = Param->MapElementX.empty()
                                      ? nullptr
                                      : BLLInstruction_GetVarUtil::GetMapElementByNameParam(Param->MapElementX, nullptr);
  if (element) return element->transform().position().x;
  float x = playerX;
  const DialogueCounterpartConfRow counterpart = CounterpartOf(m_counterpartId);
  if (counterpart && static_cast<int>(counterpart.Type()) == Npc) {
    const auto& others = battle->PlayerObjMgr->FindPlayersByTag(counterpart.Tag());
    if (others.empty()) return x;
    x = (others.front()->Position().x + x) / 2;
  }
  return std::abs(x - m_cachePos.x) < Param->XIgnoreOffset ? m_cachePos.x : x;
}

void DialogCameraControl::In(bool twoSteps, int32_t step) {
  if (Waiting) return;
  const std::string sound = Param && Param->CameraAudio ? "sfx_ui_105" : "sfx_ui_141";
  // Without two steps the step number is ignored; with them, a number other than 1 or 2 starts
  // nothing.
  if (!twoSteps) StartCoroutine(Moving(CameraIn, sound, false));
  else if (step == 1) StartCoroutine(Moving(CameraIn1, sound, false));
  else if (step == 2) StartCoroutine(Moving(CameraIn2, "", false));
}

void DialogCameraControl::Out() {
  const Ptr<CameraDirector> camera = CameraDirector::Cur;
  if (Waiting || m_restored || !camera) return;
  // The start is read only now, since the camera may have come here by one step or by two. The end
  // was set in SetWays.
  SetEnds(CameraOut, true, camera->transform().position());
  StartCoroutine(Moving(CameraOut, Param && Param->CameraAudio ? "sfx_ui_108" : "sfx_ui_142", true));
}

Routine DialogCameraControl::Moving(Ptr<CameraManualControl> control, std::string sound, bool isLast) {
  const Busy busy(this);
  if (!control) co_return;
  control->Play();
  const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance();
  if (audio && !sound.empty()) audio->PlaySoundUI(sound);
  // The guard lives through this wait, so new requests are dropped until the move is over.
  if (control->Duration() > 0) co_await WaitSeconds(static_cast<double>(control->Duration()));
  // Moves inwards keep control of the camera, so that it stays near during the talk; only the way
  // out hands it back.
  if (isLast && control) control->ReleaseControl();
}

}  // namespace zarn::ZarnDialogue
