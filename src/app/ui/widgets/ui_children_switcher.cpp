#include "app/ui/widgets/ui_children_switcher.h"

namespace zarn::Moxa::UI {

void UIChildrenSwitcher::SetState(const std::string&) {}
void UIChildrenSwitcher::SetState(int32_t) {}

}  // namespace zarn::Moxa::UI
