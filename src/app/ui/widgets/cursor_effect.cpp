#include "app/ui/widgets/cursor_effect.h"

namespace zarn::Moxa::UI {

void CursorEffect::Play() {}
void CursorEffect::Stop() {}

}  // namespace zarn::Moxa::UI
