#include "app/ui/text/text_effect.h"

namespace zarn::Moxa::UI {

void TextEffect::TyperPlay(const std::string&) {}
void TextEffect::TyperPlayAppointDuration(const std::string&, float) {}
void TextEffect::TyperComplete(bool) {}

}  // namespace zarn::Moxa::UI
