#pragma once

#include <string>

#include "engine/ui/controls/wired_call.h"
#include "engine/ui/events/event_handlers.h"
#include "engine/ui/graphics/mesh_text.h"

// Small components beside a text.
namespace zarn::Moxa::UI {

// Tells which link of the text was clicked.
class RunetextLinkHandler : public Component, public IPointerClickHandler {
 public:
  using RunetextEvent = Event<LinkInfo>;
  RunetextEvent onPointerClick;
  List<WiredCall> wiredPointerClick;  // those that take the value get the link's id

  HIDDEN void Awake() override;
  HIDDEN void OnPointerClick(PointerEvent& event) override;

 private:
  Ptr<MeshText> text;
};

// A colour that glows.
class RunetextTextFaceColorHdr : public Component {
 public:
  Color m_hdrColor{1, 1, 1, 1};
  Ptr<MeshText> m_text;  // null: the one beside it

  void UpdateColor();
  HIDDEN void Awake() override { UpdateColor(); }
};

// Gives a label its text in the player's language, once.
class UILocale : public Component {
 public:
  std::string m_localeKey;

  void RefreshText();
  void AddToLocalization() {}
  HIDDEN void Awake() override { RefreshText(); }
};

// Lets a text appear in a given time, also while the game stands still. No character is made anew for it.
class UIRunetextTypeWriter : public Component {
 public:
  Ptr<MeshText> Target;
  float TypeWriterGradiantRange = 1;  // characters that the soft edge covers, at least 1
  float TypeWriterPosition = 1000;    // how far it has come, in characters

  void Play(const std::string& content, float duration);
  HIDDEN void OnEnable() override;

 private:
  void Update() override;
  void MoveTo(float position);

  double m_RealStartTime = 0;
  float m_durationCached = 1;
};

// Gives a graphic a material of its own, so that its values can change alone.
class UIMaterialInstancier : public Component {
 public:
  Ptr<Graphic> m_target;  // null: the one beside it

  HIDDEN void OnEnable() override;
};

}  // namespace zarn::Moxa::UI
