/*
 * Tests at each update whether the local player stands in the region, and runs an operation when
 * the answer changes. Update compares the new result with IsTriggering; notifyEnter and notifyExit
 * hand the chosen operation to doOperation, which changes the player's selector label or plays or
 * stops the listed sounds.
 */
#include "app/battle/map/audio_selector_region.h"

#include <cmath>

#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "config/xlsx/scene_style_base.h"

namespace zarn {

// The box stays parallel to the axes even if the object is turned, and its border counts as
// inside. A mirrored object has a negative scale, hence std::abs: width 4 at scale -2 gives 8, so
// 4 to either side.
bool AudioSelectorRegion::IsInside(const PlayerObj& player) const {
  const Vector3 center = transform().position(), scale = transform().lossyScale();
  const float width = Width() * (UseTransformScale ? std::abs(scale.x) : 1);
  const float height = Height() * (UseTransformScale ? std::abs(scale.y) : 1);
  const Vector2 place = player.Position();
  return std::abs(center.x - place.x) <= width / 2 && std::abs(center.y - place.y) <= height / 2;
}

void AudioSelectorRegion::Update() {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (!player) return;
  // The new state is stored before any operation runs, so each crossing is reported once. Without
  // a player the old state stays until there is one again.
  const bool wasInside = std::exchange(IsTriggering, IsInside(*player));
  if (wasInside && !IsTriggering) notifyExit(player);
  if (!wasInside && IsTriggering) notifyEnter(player);
}

void AudioSelectorRegion::notifyExit(Ptr<PlayerObj> player) {
  // Unlike entering, leaving does nothing once the battle has no stage model.
  if (BattleBase::Cur && BattleBase::Cur->CurStageModel()) doOperation(player, ExitOperation);
}

void AudioSelectorRegion::doOperation(Ptr<PlayerObj> player, OperationType op) {
  switch (op) {
    case OperationType::SetLabel: return setLabel(player);
    case OperationType::RestoreLabel: return restoreLabel(player);
    case OperationType::Play: return audioAssistsPlay();
    case OperationType::Stop: return audioAssistsStop();
    case OperationType::None: break;
  }
}

void AudioSelectorRegion::setLabel(Ptr<PlayerObj> player) {
  if (player && player->AudioAssist()) player->AudioAssist()->SetSelectorLabel(Label);
}

// That of the ground in the stage's style.
void AudioSelectorRegion::restoreLabel(Ptr<PlayerObj> player) {
  const Ptr<StageMapModel> stage = BattleBase::Cur ? BattleBase::Cur->CurStageModel() : nullptr;
  if (!player || !player->AudioAssist() || !stage || stage->Style.empty()) return;
  const SceneStyleBaseRow style = Xlsx::SceneStyleBase().Get(stage->Style, XlsxReader::ErrType::Warning);
  if (style) player->AudioAssist()->SetSelectorLabel(style.GroundAudioLabel());
  else player->AudioAssist()->UnsetSelectorLabel(Label);
}

void AudioSelectorRegion::audioAssistsPlay() {
  for (const Ptr<SonavoxAudioAssist>& sounds : AudioAssists) {
    if (sounds) sounds->PlaySoundAll();
  }
}

void AudioSelectorRegion::audioAssistsStop() {
  for (const Ptr<SonavoxAudioAssist>& sounds : AudioAssists) {
    if (sounds) sounds->StopSoundNormal();
  }
}

}  // namespace zarn
