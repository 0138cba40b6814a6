/*
 * Small independent components beside a text or graphic: link clicks, a face colour, a localised
 * label, a timed reveal and a material instance. They share no state. Only the type writer works
 * over several frames: Play starts it, Update moves its edge by real time, and it disables itself
 * when done.
 */
#include "app/ui/text/text_parts.h"

#include <algorithm>

#include "app/ui/binding/ui_extensions.h"
#include "engine/core/frame_time.h"
#include "engine/core/text.h"
#include "framework/locale/localization_manager.h"

namespace zarn::Moxa::UI {

void RunetextLinkHandler::Awake() {
  text = GetComponent<MeshText>();
  if (text) text->raycastTarget = true;
}

void RunetextLinkHandler::OnPointerClick(PointerEvent& event) {
  const int index = text ? text->FindIntersectingLink(event.position, event.enterCamera()) : -1;
  if (index < 0) return;
  const LinkInfo link = text->textInfo().linkInfo[index];
  // The loop walks a copy, so a call that changes wiredPointerClick doesn't disturb it. Wired
  // calls get the id first, then the listeners in code get the whole link.
  const List<WiredCall> calls = wiredPointerClick;
  for (const WiredCall& call : calls) call.Call(link.linkID);
  onPointerClick.Raise(link);
}

void RunetextTextFaceColorHdr::UpdateColor() {
  if (!m_text) m_text = GetComponent<MeshText>();
  if (m_text) m_text->SetFaceColor(m_hdrColor);
}

void UILocale::RefreshText() {
  const auto texts = Localization::LocalizationManager::Instance();
  if (m_localeKey.empty() || !texts) return;
  const std::string text = texts->GetString(std::string(Trim(m_localeKey)));
  if (const auto plain = GetComponent<Text>()) plain->SetText(text);
  UIExtensions::TextAuto(GetComponent<MeshText>(), text);
}

void UIRunetextTypeWriter::OnEnable() {
  if (Target) Target->SetTypewriterOn(true);
}

void UIRunetextTypeWriter::Play(const std::string& content, float duration) {
  // Update switches the component off at the end of each run, so a new run has to switch it on
  // again.
  SetEnabled(true);
  if (!Target) return;
  UIExtensions::TextAuto(Target, content);
  Target->ForceMeshUpdate();
  Target->SetTypewriterOn(true);
  Target->SetTypewriterWidth(std::max(TypeWriterGradiantRange, 1.0f));
  m_RealStartTime = FrameTime::realtimeSinceStartup;
  m_durationCached = duration;
  MoveTo(0);
}

void UIRunetextTypeWriter::Update() {
  const int32_t count = UIExtensions::GetCharCount(Target);
  if (count == 0) return;
  const auto elapsed = static_cast<float>(FrameTime::realtimeSinceStartup - m_RealStartTime);
  // A duration of 0 or less counts as done, which also keeps it out of the division below. With 40
  // characters and 2 s, the edge stands at 10 after 0.5 s.
  const bool isDone = elapsed > m_durationCached || m_durationCached <= 0;
  MoveTo(static_cast<float>(count) * (isDone ? 1 : elapsed / m_durationCached));
  if (isDone) SetEnabled(false);
}

void UIRunetextTypeWriter::MoveTo(float position) {
  TypeWriterPosition = position;
  Target->SetTypewriterPosition(position);
}

void UIMaterialInstancier::OnEnable() { UIExtensions::GetInstanceMaterial(m_target ? m_target : GetComponent<Graphic>()); }

}  // namespace zarn::Moxa::UI
