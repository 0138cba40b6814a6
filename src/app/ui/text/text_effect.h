#pragma once

#include <set>
#include <string>

#include "engine/core/list.h"
#include "engine/scene/component.h"

namespace zarn {
class MeshText;
}

namespace zarn::Moxa::UI {

enum class TextAnimState : int32_t { None = 0, Playing = 1, Pause = 2, Finish = 3 };

// How a text is typed, and how far it has come. Times are in seconds.
class TyperConfig : public Object {
 public:
  TextAnimState State = TextAnimState::None;
  bool TypeOnEnable = true;
  float TypeWaitTime = 0.05f;  // for each character
  float SymbolWaitMul = 5;     // so much longer after a punctuation mark
  float FadeInRange = 2;       // characters that the soft edge covers; 0: none
  int32_t FadeInCount = 3;     // characters' times in which each one fades in; 0: at once
  std::string BroadCastKey, BroadCastVal;  // told to the scripts at the end; empty: nothing
  UNSAVED float Duration = -1;  // of all; below 0 until it is known
  UNSAVED std::set<int32_t> CharIndex;  // the marks after which it waits
  UNSAVED int32_t CurIndex = -1;        // the last character that is seen
  UNSAVED float TimePass = 0, TimePassSinceLastCharIn = 0;
  UNSAVED int32_t CharCount = 0;
  UNSAVED List<float> ListInTimePoint;  // when the last characters came
  UNSAVED float Speed = 1;
  UNSAVED float DurationAppoint = -1;   // asked for; 0 or less: as long as it takes
};

// Shows a text character by character, slower after punctuation.
class TextEffect : public Component {
 public:
  Ptr<MeshText> TextComponent;
  Ref<TyperConfig> Typer = MakeRef<TyperConfig>();

  PROPERTY bool Finish() const { return !Typer || Typer->State == TextAnimState::Finish; }
  void TyperPlay(const std::string& content = "");  // empty: the text that is there
  void TyperPlayAppointDuration(const std::string& content, float duration);
  void TyperComplete(bool showAll);
  void TyperUpdateEditor(float) {}

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override { TyperComplete(true); }

 private:
  void Update() override;
  void TyperUpdate(float seconds);
  void TyperDurationInit();
  float WaitAfter(int32_t character) const;
  void RevealNext();
  void FadeIn();
  bool HasTyper() const { return Typer && TextComponent; }
};

}  // namespace zarn::Moxa::UI
