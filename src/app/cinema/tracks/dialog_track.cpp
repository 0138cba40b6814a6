/*
 * Shows what actors say in films, in the bubble of the actor's info board. Init finds that bubble,
 * either on a player of the battle or on the actor the film brought, and BindParts looks up its
 * texts. Then the mixer calls DoStart and DoStop as clips are entered and left, which lead to Play
 * and Stop on TLDialogData. If no bubble was ever bound, Play does nothing.
 */
#include "app/cinema/tracks/dialog_track.h"

#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/hud/preview/actor_preview.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/text/text_effect.h"
#include "app/ui/world/ui_bridge.h"
#include "config/xlsx/dialogue_counterpart_conf.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"

namespace zarn::CustomTimeline {

using Moxa::UI::UIExtensions;

namespace {

class TLDialogMixBehaviour : public TLMixBehaviour<TLDialogBehaviour> {
 public:
  TLDialogMixBehaviour(const TLDialogTrack& track, TimelineDirector& director)
      : TLMixBehaviour(track, director), Target(Cast<TLDialogData>(director.Binding(track))) {}

  void Process(const Ptr<Object>&, std::span<const TimelineInput> inputs) override {
    int32_t index = 0;
    ForClips(inputs, [&](TLDialogBehaviour& clip, TimelineClip& timing, double, bool isInside) {
      clip.index = index++;
      if (isInside && !clip.played) {
        // The target is given only on starting, and DoStop uses the one kept from then.
        clip.SetTarget(Target, &timing);
        clip.DoStart();
      } else if (!isInside && clip.played) {
        clip.DoStop();
      }
    });
  }

 private:
  const Ptr<TLDialogData> Target;
};

}  // namespace

const Type* TLDialogTrack::outputKind() const { return &TypeOf<TLDialogData>(); }
Ref<TimelineMixer> TLDialogTrack::CreateMixer(TimelineDirector& director) {
  return MakeRef<TLDialogMixBehaviour>(*this, director);
}

void TLDialogBehaviour::DoStart() {
  // Without a target played stays false, so the clip tries again on the next pass.
  if (!m_target) return;
  const bool isTag = strScriptSet.empty();
  // A clip of 5 seconds with a fullShowTime of 1 is typed in 4. With a fullShowTime of 6 the
  // result is -1, and Play then types at the effect's own speed, as it does for the -1 of clips
  // that don't go by length.
  const float duration = (speedBaseOnLength ? static_cast<float>(m_clip->duration) : -1) - fullShowTime;
  m_target->Play(isTag ? localeTag : strScriptSet, isTag, typeWriter, duration);
  played = true;
}

void TLDialogBehaviour::DoStop() {
  if (!m_target) return;
  m_target->Stop();
  played = false;
}

void TLDialogData::Init(bool dynamic, Ptr<TimelineTrack> track) {
  Ptr<GameObject> dialog;
  if (dynamic) {
    dialog = FindSpeaker(track);
  } else if (FixedActor) {
    // The interface of the actor has to be set up before its bridge is asked for the board.
    FixedActor->InitActorUI(nullptr, nullptr);
    const Ptr<GameObject> made = FixedActor->UIBridge ? FixedActor->UIBridge->GetInstance() : nullptr;
    const auto board = made ? made->GetComponent<PlayerUIInfoBoard>() : nullptr;
    if (board) dialog = board->Dialog;
  }
  if (dialog) BindParts(dialog->transform());
}

Ptr<GameObject> TLDialogData::FindSpeaker(Ptr<TimelineTrack> track) {
  const auto model = GetComponent<ActorModel>();
  // Only players have a board to speak from; for other owners no bubble is found.
  const Ptr<PlayerObj> speaker = model && model->Owner() ? model->Owner()->AsPlayer() : nullptr;
  if (!speaker) return nullptr;
  Actor = speaker;
  const Ptr<PlayerUIInfoBoard> board = speaker->RecheckInfoBoard(false);
  if (!board) return nullptr;
  const auto dialogTrack = Cast<TLDialogTrack>(track);
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (dialogTrack && dialogTrack->DialogBoxDirBaseOnPlayer && player) {
    // The bubble goes by where both stand when the film takes the speaker: a player at 2 and a
    // speaker at 5 give true. It is not adjusted here when they move later.
    board->SetDialogBoxPosition(player->PositionFp().x < speaker->PositionFp().x);
  }
  return board->Dialog;
}

void TLDialogData::BindParts(Transform& dialog) {
  DialogBox = dialog.Find("NodeStatement");
  if (!DialogBox) return;
  // The bubble stays hidden until the first Play.
  Parts::Show(DialogBox, false);
  TextComp = UIExtensions::Query<MeshText>(DialogBox, "TextStatement");
  TextEffect = TextComp ? TextComp->GetComponent<Moxa::UI::TextEffect>() : nullptr;
  TextSpeakerName = UIExtensions::Query<MeshText>(DialogBox, "TextName");
  ShowName();
}

void TLDialogData::ShowName() {
  if (!TextSpeakerName || !Actor || !Actor->TagMgr || Actor->TagMgr->Count() == 0) return;
  for (const DialogueCounterpartConfRow& row : Xlsx::DialogueCounterpartConf()) {
    // Only the first tag of the actor counts, and the first row with it wins. A row with the id 7
    // gives the text named "DialogCounterpart_7"; if none matches, the name is left as it is.
    if (row.Tag() != (*Actor->TagMgr)[0]) continue;
    UIExtensions::TextAuto(TextSpeakerName, GetText(Format("DialogCounterpart_{0}", row.Id()), true));
    return;
  }
}

void TLDialogData::UnInit() { Parts::Show(DialogBox, false); }

void TLDialogData::Play(const std::string& content, bool isTag, bool typeWrite, float durationAppoint) {
  if (!TextComp) return;
  Parts::Show(DialogBox, true);
  if (!gameObject().activeInHierarchy()) {
    Moxa::Debug::LogTool::LogError("Dialog", "try to play dialog on an inactive node.");
    return;
  }
  const std::string text = GetText(content, isTag);
  // Without an effect on the text it appears at once, even if typing was asked for. Where there is
  // one, it is also told to complete, as nothing is left to type.
  if (!typeWrite || !TextEffect) {
    UIExtensions::TextAuto(TextComp, text, true);
    if (TextEffect) TextEffect->TyperComplete(true);
  } else if (durationAppoint > 0) {
    TextEffect->TyperPlayAppointDuration(text, durationAppoint);
  } else {
    TextEffect->TyperPlay(text);
  }
}

// This replaces the words only; whether the bubble is visible is left to Play and Stop.
void TLDialogData::PlayNormal(const std::string& content, bool isTag) {
  if (!TextComp) return;
  m_typeWriter = false;
  UIExtensions::TextAuto(TextComp, GetText(content, isTag));
}

void TLDialogData::Stop() {
  // Typing ends before the text is cleared, so that nothing it still writes on completing remains
  // for the next line.
  if (TextEffect) TextEffect->TyperComplete(false);
  if (TextComp) TextComp->SetText("");
  Parts::Show(DialogBox, false);
}

std::string TLDialogData::GetText(const std::string& content, bool isTag) const {
  // Spaces around the content are cut for tags and plain texts alike. If there is no localization
  // manager, a tag is shown as it stands.
  const std::string text(Trim(content));
  const auto texts = Localization::LocalizationManager::Instance();
  return isTag && texts ? texts->GetString(text) : text;
}

}  // namespace zarn::CustomTimeline
