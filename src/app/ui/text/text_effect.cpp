/*
 * Types a text out by raising the number of visible characters over time, with an optional soft
 * edge and a fade for each new character. TyperPlay resets the progress kept in Typer, and Update
 * moves it on while State is Playing. The first TyperUpdate works out the duration from the text;
 * later ones add time, let RevealNext take the characters that are due and draw the result. Typing
 * ends when the time is over or through TyperComplete, and only the first of these broadcasts.
 */
#include "app/ui/text/text_effect.h"

#include <algorithm>

#include "app/ui/binding/ui_extensions.h"
#include "app/ui/text/characters.h"
#include "engine/ui/graphics/mesh_text.h"
#include "framework/time/clocks.h"
#include "host/script/js_manager.h"

namespace zarn::Moxa::UI {

void TextEffect::OnEnable() {
  if (Typer && Typer->TypeOnEnable) TyperPlay();
}

void TextEffect::TyperPlay(const std::string& content) {
  if (!HasTyper()) return;
  if (!content.empty()) UIExtensions::TextAuto(TextComponent, content, true);
  TextComponent->SetMaxVisibleCharacters(0);
  Typer->State = TextAnimState::Playing;
  Typer->TimePass = Typer->TimePassSinceLastCharIn = 0;
  Typer->Duration = Typer->DurationAppoint = -1;
  Typer->CharIndex.clear();
  Typer->CurIndex = -1;
  Typer->Speed = 1;
  Typer->ListInTimePoint.clear();
  const bool hasEdge = Typer->FadeInRange > 0;
  TextComponent->SetTypewriterOn(hasEdge);
  if (hasEdge) TextComponent->SetTypewriterWidth(Typer->FadeInRange);
  TextComponent->SetTypewriterPosition(hasEdge ? -Typer->FadeInRange
                                               : static_cast<float>(UIExtensions::GetCharCount(TextComponent)));
}

void TextEffect::TyperPlayAppointDuration(const std::string& content, float duration) {
  // TyperPlay sets DurationAppoint back to -1, so the wish has to be stored after it. It still
  // counts, because the duration is worked out in the first TyperUpdate.
  TyperPlay(content);
  if (HasTyper()) Typer->DurationAppoint = duration;
}

void TextEffect::Update() {
  if (!HasTyper() || Typer->State != TextAnimState::Playing || UIExtensions::GetCharCount(TextComponent) == 0) return;
  TyperUpdate(GameTime::deltaTime());
}

void TextEffect::TyperDurationInit() {
  const TextInfo& info = TextComponent->textInfo();
  for (int32_t i = 0; i < info.characterCount; ++i) {
    if (!IsPunctuation(static_cast<char32_t>(info.characterInfo[i].character))) continue;
    Typer->CharIndex.erase(i - 1);  // of marks that follow each other the last one counts
    Typer->CharIndex.insert(i);
  }
  const auto marks = static_cast<float>(Typer->CharIndex.size());
  const auto fade = static_cast<float>(Typer->FadeInCount);
  // A mark costs SymbolWaitMul waits instead of one, and the fade of the last character is added
  // at the end. Ten characters with two marks, a factor of 5 and FadeInCount 3 give 8 + 10 + 3 =
  // 21 waits, at 0.05 s each 1.05 s.
  const float units = (Typer->SymbolWaitMul - 1) * marks + static_cast<float>(info.characterCount) +
                      (Typer->FadeInCount >= 1 ? fade : std::max(Typer->FadeInRange, fade));
  Typer->Duration = std::max(units * Typer->TypeWaitTime, 0.0f);
  if (Typer->DurationAppoint <= 0) return;
  // Speed divides each wait: 1.05 s asked to last 2.1 s gives 0.5, so a wait grows from 0.05 to
  // 0.1 s. With a duration of 0 it stays 1, since a speed of 0 would be divided by later.
  if (Typer->Duration > 0) Typer->Speed = Typer->Duration / Typer->DurationAppoint;
  Typer->Duration = Typer->DurationAppoint;
}

float TextEffect::WaitAfter(int32_t character) const {
  return Typer->TypeWaitTime / Typer->Speed * (Typer->CharIndex.contains(character) ? Typer->SymbolWaitMul : 1);
}

void TextEffect::TyperUpdate(float seconds) {
  if (Typer->Duration < 0) TyperDurationInit();
  if (Typer->TimePass > Typer->Duration) {
    // Set before the broadcast, with nothing written after it, so a listener that starts the
    // typing again keeps its Playing state.
    Typer->State = TextAnimState::Finish;
    if (!Typer->BroadCastKey.empty()) JsManager::Broadcast(Typer->BroadCastKey, Typer->BroadCastVal);
    return;
  }
  const float wait = Typer->TypeWaitTime / Typer->Speed;
  if (Typer->CurIndex == -1) {  // the first one comes at once
    Typer->TimePass = Typer->TimePassSinceLastCharIn = wait;
  } else {
    Typer->TimePass += seconds;
    Typer->TimePassSinceLastCharIn += seconds;
  }
  const int32_t last = UIExtensions::GetCharCount(TextComponent) - 1;
  while (Typer->CurIndex < last && Typer->TimePassSinceLastCharIn >= WaitAfter(Typer->CurIndex)) RevealNext();
  TextComponent->SetMaxVisibleCharacters(Typer->CurIndex + 1);
  if (TextComponent->typewriterOn() && wait > 0) {
    const float reached = static_cast<float>(Typer->CurIndex) - Typer->FadeInRange + Typer->TimePassSinceLastCharIn / wait;
    // After a mark the time since the last character grows past one wait, and falls back when the
    // next one comes. Without the maximum the soft edge would jump backwards there.
    TextComponent->SetTypewriterPosition(std::max(TextComponent->typewriterPosition(), reached));
  }
  FadeIn();
}

void TextEffect::RevealNext() {
  // Must come before CurIndex moves on, as the wait belongs to the character before. The remainder
  // is kept, so a long frame can reveal several characters, each noted with the moment it was due.
  Typer->TimePassSinceLastCharIn -= WaitAfter(Typer->CurIndex);
  if (Typer->FadeInCount > 0) {
    // The list may hold one entry more than FadeInCount. That oldest one has aged at least the
    // whole fade time, so FadeIn gives it full alpha before it drops out.
    if (Typer->ListInTimePoint.Count() > Typer->FadeInCount) Typer->ListInTimePoint.RemoveAt(0);
    Typer->ListInTimePoint.push_back(Typer->TimePass - Typer->TimePassSinceLastCharIn);
  }
  ++Typer->CurIndex;
}

void TextEffect::FadeIn() {
  const float fadeTime = Typer->TypeWaitTime / Typer->Speed * static_cast<float>(Typer->FadeInCount);
  if (!(fadeTime > 0)) return;
  TextComponent->ForceMeshUpdate();
  for (int32_t i = 0; i < Typer->ListInTimePoint.Count(); ++i) {
    // The newest entry is at the back and belongs to CurIndex, so both are walked backwards
    // together.
    const float age = Typer->TimePass - Typer->ListInTimePoint[Typer->ListInTimePoint.Count() - 1 - i];
    TextComponent->SetCharacterAlpha(Typer->CurIndex - i, static_cast<int>(std::clamp(age / fadeTime, 0.0f, 1.0f) * 255));
  }
}

void TextEffect::TyperComplete(bool showAll) {
  if (!HasTyper() || Typer->State == TextAnimState::Finish) return;
  Typer->State = TextAnimState::Finish;
  Typer->Duration = -1;
  if (!showAll) return;
  TextComponent->SetMaxVisibleCharacters(INT32_MAX);
  const int32_t count = UIExtensions::GetCharCount(TextComponent);
  TextComponent->SetTypewriterPosition(static_cast<float>(count));
  if (Typer->FadeInCount <= 0) return;
  for (int32_t i = 0; i < count; ++i) TextComponent->SetCharacterAlpha(i, 255);
}

}  // namespace zarn::Moxa::UI
